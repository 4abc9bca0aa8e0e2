/*
 * Turns the planes of a network into lines of numbers and back. WriteSurfaceRecords numbers each
 * plane just before writing it, so a parent must come earlier in the list than its children. When
 * reading, the constructor takes the count, ReadNext parses and checks one record at a time, and
 * Finish restores the order of the children. The reader keeps plain pointers to the planes it has
 * handed out, to look up parents.
 */
#include "engine/document/SurfaceRecords.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <istream>
#include <ostream>
#include <utility>

namespace Calvora {

namespace {

constexpr std::array<NodeID, 4> kSides{1, 5, 7, 3};

void WriteVanishRay(std::ostream& stream, const VanishRay& ray) {
  WritePoint(stream, ray.origin);
  stream << '\n';
  WritePoint(stream, ray.end);
  stream << '\n' << ray.spoofed << '\n' << ray.vanishPoint << '\n' << ray.side << '\n';
}

void WriteSurfaceRecord(std::ostream& stream, const Surface& surface, const SurfaceIDs& ids) {
  const SurfaceBox& box = surface.GetBox();
  const Surface* parent = surface.GetParent();
  stream << ids.at(&surface) << '\n' << (parent ? ids.at(parent) : 0) << '\n';
  WriteDouble(stream, box.GetAngle());
  stream << box.GetCachedVP() << '\n';
  WritePoint(stream, box.GetVPLocationCache(box.GetCachedVP(), true));
  stream << '\n';
  for (const NodeID side : kSides) WriteVanishRay(stream, box.GetVanishRay(side));
}

// Tested before the cast to the enum, while the value still has all its bits.
bool IsVanishPoint(std::uint64_t value) { return value <= kVanishPoint2; }

// Far outside of every picture; what is drawn there has whole numbers for coordinates.
bool IsInReach(const Quad& corners) {
  constexpr double kFarthest = 1e8;
  return std::ranges::all_of(corners.corners, [](const Point<double>& corner) {
    // A NaN fails the comparison and is refused as well.
    return std::abs(corner.x) <= kFarthest && std::abs(corner.y) <= kFarthest;
  });
}

}  // namespace

// imbue, flags and precision each return the former setting, which the members keep for the
// destructor. Under a locale with a decimal comma, 0.5 would otherwise be written as 0,5.
PlainNumbers::PlainNumbers(std::ios& stream)
    : stream_(stream),
      locale_(stream.imbue(std::locale::classic())),
      flags_(stream.flags(std::ios::dec | std::ios::skipws)),
      precision_(stream.precision(6)) {}

PlainNumbers::~PlainNumbers() {
  stream_.precision(precision_);
  stream_.flags(flags_);
  stream_.imbue(locale_);
}

void WriteDouble(std::ostream& stream, double value) {
  // Infinity and NaN would be printed as words that a stream may fail to read back, which would
  // end the reading there.
  stream << (std::isfinite(value) ? value : 0) << '\n';
}

void WritePoint(std::ostream& stream, const Point<double>& point) {
  WriteDouble(stream, point.x);
  WriteDouble(stream, point.y);
}

bool ReadPoint(std::istream& stream, Point<double>& point) {
  return static_cast<bool>(stream >> point.x >> point.y);
}

// A list of R, C, B, A, where C hangs from B, becomes R, A, B, C, so B has its number before C
// refers to it.
std::vector<Surface*> GetGroupPlanesForWriting(const SurfaceRelations& network) {
  std::vector<Surface*> surfaces = network.GetSurfaces(true);
  // The network has the root first and then every plane after those that hang from it.
  if (!surfaces.empty()) std::reverse(surfaces.begin() + 1, surfaces.end());
  return surfaces;
}

void WriteSurfaceRecords(std::ostream& stream, const std::vector<Surface*>& surfaces,
                         SurfaceIDs& ids) {
  stream << surfaces.size() << '\n';
  for (const Surface* surface : surfaces) {
    // Comes before the record, which looks up its own number. The number follows from the size of
    // ids, so a second network written with the same ids counts on: after 3 planes the next is 4.
    ids.emplace(surface, ids.size() + 1);
    WriteSurfaceRecord(stream, *surface, ids);
  }
}

struct SurfaceRecordReader::Record {
  struct Side {
    VanishRay ray;
    std::uint64_t vanishPoint;
    std::uint64_t side;
  };

  std::uint64_t id;
  std::uint64_t parentID;
  double angle;
  std::uint64_t cachedVP;
  Point<double> cachedLocation;
  std::array<Side, 4> sides;
};

SurfaceRecordReader::SurfaceRecordReader(std::istream& stream,
                                         std::shared_ptr<SurfaceRelations> network, bool hasAngles,
                                         std::size_t mostPlanes)
    : stream_(stream),
      network_(std::move(network)),
      hasAngles_(hasAngles),
      mostPlanes_(mostPlanes) {
  stream_ >> left_;
}

bool SurfaceRecordReader::ReadRecord(Record& record) {
  stream_ >> record.id >> record.parentID;
  if (hasAngles_) {
    stream_ >> record.angle >> record.cachedVP;
    ReadPoint(stream_, record.cachedLocation);
  }
  for (auto& [ray, vanishPoint, side] : record.sides) {
    ReadPoint(stream_, ray.origin);
    ReadPoint(stream_, ray.end);
    stream_ >> ray.spoofed >> vanishPoint >> side;
  }
  // After a failed read the later ones do nothing, so one test covers the whole record.
  return static_cast<bool>(stream_);
}

std::unique_ptr<Surface> SurfaceRecordReader::MakeSurface(const Record& record) {
  std::array<VanishRay, 4> rays;
  for (std::size_t i = 0; i < rays.size(); ++i) {
    const Record::Side& side = record.sides[i];
    // The codes of all four sides are there when none is wrong and none is there twice: the box
    // knows. They only have to fit.
    if (!IsVanishPoint(side.vanishPoint) || side.side > 7 || side.side % 2 == 0) return nullptr;
    rays[i] = side.ray;
    rays[i].vanishPoint = static_cast<EVanishPoint>(side.vanishPoint);
    rays[i].side = static_cast<NodeID>(side.side);
  }

  // The first plane accepted must be the root and no later one may be: parent 7 on the first, or
  // parent 0 on the second, is refused. Refused planes never enter surfaces_, so their children
  // find no parent.
  const auto parent = surfaces_.find(record.parentID);
  const bool isRoot = record.parentID == 0;
  if (inOrder_.size() >= mostPlanes_ || record.id == 0 || isRoot != inOrder_.empty() ||
      (!isRoot && parent == surfaces_.end())) {
    return nullptr;
  }
  try {
    SurfaceBox box(rays[0], rays[1], rays[2], rays[3]);
    if (!IsInReach(box.GetQuad())) return nullptr;
    if (hasAngles_) {
      if (!IsVanishPoint(record.cachedVP)) return nullptr;
      const auto cachedVP = static_cast<EVanishPoint>(record.cachedVP);
      if (!box.HasVP(cachedVP)) return nullptr;
      box = box.WithAngle(record.angle, cachedVP, record.cachedLocation);
    }
    EVanishPoint common{};
    if (!isRoot && !FindCommonVP(parent->second->GetBox(), box, common)) return nullptr;
    return std::make_unique<Surface>(box, network_, isRoot ? nullptr : parent->second, true);
  } catch (const std::logic_error&) {  // a shape without its four sides
    return nullptr;
  }
}

std::unique_ptr<Surface> SurfaceRecordReader::ReadNext() {
  Record record;
  while (left_ > 0 && ReadRecord(record)) {
    --left_;
    if (auto surface = MakeSurface(record)) {
      // A repeated number means the newer plane from here on; inOrder_ keeps both.
      surfaces_[record.id] = surface.get();
      inOrder_.push_back(surface.get());
      return surface;
    }
  }
  return nullptr;
}

void SurfaceRecordReader::Finish() {
  // Children stand reversed in the text, so those read as C, B, A are attached again as A, B, C.
  for (auto surface = inOrder_.rbegin(); surface != inOrder_.rend(); ++surface) {
    (*surface)->SetParent((*surface)->GetParent());
  }
  network_->UpdateVPLocations();
}

}  // namespace Calvora
