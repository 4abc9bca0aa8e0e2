/*
 * Turns the settings into a container of nested chunks and back. One function, VisitBlock, lists
 * the stored fields for both directions, with Reader or Writer as its visitor, so loading and
 * saving can't differ in order. Load works on a copy, skips chunks it doesn't know by their
 * length, and takes the copy over after its numbers have been clamped. Save leaves room for the
 * outer header and fills it in last, when the length is known.
 */
#include "plugin/FilterSettings.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "plugin/HostInterface.h"

namespace Project {
namespace {

using Canvara::CodeOf;
using Vantor::CContainer;
using Vantor::CMemoryContainer;
using Vantor::CWindowState;

constexpr std::uint32_t kFramework = CodeOf("Vntr");
constexpr std::uint32_t kProject = CodeOf("Proj");
constexpr std::uint32_t kWindowState = CodeOf("WnSt");
constexpr std::uint32_t kSettings = CodeOf("Sett");
constexpr std::uint64_t kGranularity = 4096;

// Five values of four bytes make the 20 of kSize. A header that isn't known matches no owner and
// type, so its content is skipped.
struct Header {
  static constexpr std::uint64_t kSize = 20;
  std::uint32_t owner;
  std::uint32_t type;
  std::uint32_t length;
  bool isKnown;

  bool Is(std::uint32_t wantedOwner, std::uint32_t wantedType) const {
    return isKnown && owner == wantedOwner && type == wantedType;
  }
};

// The rest of a header whose first value has been read.
Header ReadHeader(CContainer& data, std::uint32_t owner) {
  const std::uint32_t type = data.ReadLong();
  data.ReadLong();
  const bool isKnown = data.ReadLong() == 0;
  return {owner, type, data.ReadLong(), isKnown};
}

void WriteHeader(CContainer& data, std::uint32_t owner, std::uint32_t type, std::uint64_t length) {
  data.WriteLong(owner);
  data.WriteLong(type);
  data.WriteLong(0);
  data.WriteLong(0);
  data.WriteLong(static_cast<std::uint32_t>(length));
}

// The overload follows from a field's declared type, so changing that type in FilterSettings
// changes the stored layout. Writer needs a matching overload of the same width for each one here.
class Reader {
 public:
  explicit Reader(CContainer& data) : data_(data) {}
  void operator()(CWindowState& value) const { value.Read(data_); }
  void operator()(std::uint8_t& value) const { value = data_.ReadByte(); }
  void operator()(bool& value) const { value = data_.ReadBool(); }
  void operator()(std::int32_t& value) const {
    value = static_cast<std::int32_t>(data_.ReadLong());
  }
  void operator()(std::uint32_t& value) const { value = data_.ReadLong(); }
  void operator()(double& value) const { value = std::bit_cast<double>(data_.Read64()); }

 private:
  CContainer& data_;
};

class Writer {
 public:
  explicit Writer(CContainer& data) : data_(data) {}
  void operator()(const CWindowState& value) const { value.Write(data_); }
  void operator()(std::uint8_t value) const { data_.WriteByte(value); }
  void operator()(bool value) const { data_.WriteBool(value); }
  void operator()(std::int32_t value) const { data_.WriteLong(static_cast<std::uint32_t>(value)); }
  void operator()(std::uint32_t value) const { data_.WriteLong(value); }
  void operator()(double value) const { data_.Write64(std::bit_cast<std::uint64_t>(value)); }

 private:
  CContainer& data_;
};

// The settings' chunk, in the order in which it is stored.
template <typename Settings, typename Visit>
void VisitBlock(Settings& s, const Visit& visit) {
  // The fold over the comma runs from left to right, so the order of the arguments below is the
  // order in the file. Moving a field makes existing files read wrongly.
  const auto all = [&](auto&... values) { (visit(values), ...); };
  all(s.blockWindowState, s.storedFlag);
  all(s.cloneDiameter, s.cloneHardness, s.cloneOpacity, s.cloneBlending, s.cloneAligned);
  all(s.paintDiameter, s.paintHardness, s.paintOpacity, s.paintBlending, s.paintColor);
  all(s.gridSize, s.calcProjection, s.autoRevert);
  all(s.marqueeMultiSurface, s.marqueeClipToSurface, s.brushMultiSurface, s.brushClipToSurface);
}

// A diameter of 0 becomes 1 and one of 900 becomes 500.
void Clamp(FilterSettings& s) {
  for (std::int32_t* diameter : {&s.cloneDiameter, &s.paintDiameter}) {
    *diameter = std::clamp(*diameter, 1, 500);
  }
  for (std::int32_t* hardness : {&s.cloneHardness, &s.paintHardness}) {
    *hardness = std::clamp(*hardness, 0, 100);
  }
  for (std::int32_t* opacity : {&s.cloneOpacity, &s.paintOpacity}) {
    *opacity = std::clamp(*opacity, 1, 100);
  }
  for (std::int32_t* blending : {&s.cloneBlending, &s.paintBlending}) {
    *blending = std::clamp(*blending, 0, 2);
  }
  // Such a grid size has no nearest sensible value, so it gets the default. NaN needs the isfinite
  // test, since comparing it with 0 yields false.
  if (!std::isfinite(s.gridSize) || s.gridSize <= 0) s.gridSize = FilterSettings().gridSize;
}

void WriteChunk(CContainer& data, std::uint32_t owner, std::uint32_t type,
                const CMemoryContainer& content) {
  // The length goes ahead of the content, which is why the content is first gathered in a
  // container of its own.
  WriteHeader(data, owner, type, content.GetLength());
  data.WriteContainer(content);
}

}  // namespace

void FilterSettings::Load(CMemoryContainer& data) {
  data.SetPosition(0);
  // 20 bytes or fewer hold at most the outer header and no chunk.
  if (data.GetLength() <= Header::kSize) return;
  const std::uint32_t magic = data.ReadLong();
  // A reversed code means the other byte order. Swapping is toggled before anything else is read,
  // so all later values come out right.
  if (magic == __builtin_bswap32(kFramework)) {
    data.SetSwapped(!data.IsSwapped());
  } else if (magic != kFramework) {
    return;
  }
  const Header header = ReadHeader(data, kFramework);
  if (!header.Is(kFramework, kProject) || header.length < 5) return;

  // Starting from the present values keeps those whose chunk is absent, and an exception while
  // reading leaves this object untouched.
  FilterSettings loaded = *this;
  while (const std::uint32_t owner = data.ReadLong()) {
    const Header chunk = ReadHeader(data, owner);
    // The end is fixed before the content is read. A chunk whose content starts at 40 with length
    // 30 leads to 70, however much of it was understood.
    const std::uint64_t end = data.GetPosition() + chunk.length;
    if (chunk.Is(kFramework, kWindowState)) loaded.windowState.Read(data);
    if (chunk.Is(kProject, kSettings)) VisitBlock(loaded, Reader(data));
    data.SetPosition(end);
  }
  Clamp(loaded);
  *this = loaded;
}

void FilterSettings::Save(CMemoryContainer& data) const {
  data.SetLength(0);
  // Room for the outer header, which is written at the end over these bytes.
  data.Skip(Header::kSize);
  CMemoryContainer chunk(kGranularity);
  windowState.Write(chunk);
  WriteChunk(data, kFramework, kWindowState, chunk);
  // The container is used again; without this the window state would be stored in the settings'
  // chunk too.
  chunk.SetLength(0);
  VisitBlock(*this, Writer(chunk));
  WriteChunk(data, kProject, kSettings, chunk);
  // Stands where the next owner would be and ends the loop in Load.
  data.WriteLong(0);

  data.SetPosition(0);
  // The length leaves out the header itself: 300 bytes in all are stored as 280.
  WriteHeader(data, kFramework, kProject, data.GetLength() - Header::kSize);
}

}  // namespace Project
