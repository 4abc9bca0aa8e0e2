/*
 * Turns a photograph into the linked channels, ports and resource handles that filters work on,
 * and back into bytes to store. The constructor gives the ports the photograph's own planes, so
 * writes through a port change photograph_ directly; Select adds a selection in the same way.
 * Resources live as handles until Encode copies them back into the photograph. information_ and
 * the channels hold bare pointers into the document's members, so those must stay where they are.
 */
#include "host/Document.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "host/FileWriting.h"

namespace {

using Canvara::Channel;
using Canvara::Code;
using Canvara::Handle;

std::string ToText(Code code) {
  std::string text;
  // High byte first, the reverse of ToCode: 0x41424344 is ABCD.
  for (int shift = 24; shift >= 0; shift -= 8) text += static_cast<char>(code >> shift);
  return text;
}

// The mean of the colours, sample by sample.
template <typename Sample>
void Average(const Photograph& mask, std::vector<std::uint8_t>& plane) {
  const std::size_t colors = mask.isColor ? 3 : 1;
  auto* out = reinterpret_cast<Sample*>(plane.data());
  for (std::size_t i = 0; i < plane.size() / sizeof(Sample); ++i) {
    std::uint32_t sum = 0;
    for (std::size_t c = 0; c < colors; ++c) {
      sum += reinterpret_cast<const Sample*>(mask.planes[c].data())[i];
    }
    // The mean is cut down, so a pixel of 1, 0, 0 counts as not selected. Three 16-bit samples
    // can't overflow the 32-bit sum.
    out[i] = static_cast<Sample>(sum / colors);
  }
}

}  // namespace

Code ToCode(const std::string& text) {
  Code code = 0;
  for (const char c : text) code = code << 8 | static_cast<std::uint8_t>(c);
  return code;
}

Document::Document(Photograph photograph) : photograph_(std::move(photograph)) {
  const int depth = photograph_.depth;
  constexpr Canvara::ChannelType kColors[] = {Canvara::kRed, Canvara::kGreen, Canvara::kBlue};
  Channel* last = nullptr;
  for (std::size_t i = 0; i < (photograph_.isColor ? 3u : 1u); ++i) {
    Channel* channel = AddChannel(kColors[i], photograph_.planes[i], depth);
    if (last) {
      last->next = channel;
    } else {
      information_.mergedChannels = channel;
    }
    last = channel;
  }
  // One layer: what is seen is what is changed.
  information_.targetChannels = information_.mergedChannels;
  information_.fallbackChannels = information_.mergedChannels;
  if (photograph_.hasAlpha) {
    // Alpha is the last plane and stays out of the list of colours linked by next.
    Channel* alpha = AddChannel(Canvara::kTransparency, photograph_.planes.back(), depth);
    information_.mergedTransparency = alpha;
    information_.targetTransparency = alpha;
  }
  for (const Photograph::Resource& resource : photograph_.resources) {
    AddResource(ToCode(resource.type), resource.data);
  }
}

Document::~Document() {
  for (const Resource& resource : resources_) Memory::kHandleProcs.dispose(resource.data);
}

Channel* Document::AddChannel(Canvara::ChannelType type, std::vector<std::uint8_t>& plane,
                              int depth) {
  // Only the address of the plane is kept, so it must outlive the port. A deque doesn't move its
  // elements when it grows at the end, which keeps &ports_.back() and the returned channel valid.
  ports_.push_back({&plane, photograph_.width, photograph_.height, depth});
  Channel& channel = channels_.emplace_back();
  channel.readPort = channel.writePort = &ports_.back();
  channel.bounds = GetBounds();
  channel.depth = depth;
  channel.type = type;
  return &channel;
}

void Document::Select(const Photograph& mask) {
  if (mask.width != photograph_.width || mask.height != photograph_.height) {
    throw std::invalid_argument("the selection isn't as large as the picture");
  }
  selectionDepth_ = mask.depth;
  selection_.resize(mask.planes[0].size());
  if (mask.depth == 16) {
    Average<std::uint16_t>(mask, selection_);
  } else {
    Average<std::uint8_t>(mask, selection_);
  }
  if (std::ranges::count(selection_, 0) == static_cast<std::ptrdiff_t>(selection_.size())) {
    throw std::invalid_argument("nothing is selected");
  }
  information_.selection = AddChannel(Canvara::kTransparency, selection_, mask.depth);
}

Canvara::ImageMode Document::GetMode() const {
  const bool deep = photograph_.depth == 16;
  if (photograph_.isIndexed) return Canvara::kIndexedColor;
  if (photograph_.isColor) return deep ? Canvara::kRGB48 : Canvara::kRGBColor;
  return deep ? Canvara::kGray16 : Canvara::kGrayScale;
}

Canvara::Rect32 Document::GetFilterRect() const {
  if (selection_.empty()) return GetBounds();
  const int width = photograph_.width;
  const int step = selectionDepth_ / 8;
  // Starts inside out, top at the height and left at the width, so that the first selected row
  // replaces every side.
  Canvara::Rect32 rect{photograph_.height, width, 0, 0};
  for (int y = 0; y < photograph_.height; ++y) {
    const auto row = selection_.begin() + std::ptrdiff_t{y} * width * step;
    const auto isSelected = [](std::uint8_t byte) { return byte != 0; };
    const auto first = std::find_if(row, row + width * step, isSelected);
    if (first == row + width * step) continue;
    const auto last = std::find_if(std::make_reverse_iterator(row + width * step),
                                   std::make_reverse_iterator(first), isSelected);
    rect.top = std::min(rect.top, y);
    rect.bottom = y + 1;
    // Bytes were searched, and the divisions make pixels of them: with 16 bits and bytes 7 to 10
    // set, left is 7 / 2 = 3 and right is 10 / 2 + 1 = 6.
    rect.left = std::min(rect.left, static_cast<int>(first - row) / step);
    rect.right = std::max(rect.right, static_cast<int>(last.base() - row - 1) / step + 1);
  }
  return rect.bottom ? rect : Canvara::Rect32{};
}

// Resources

std::deque<Document::Resource>::const_iterator Document::FindResource(Code type, int index) const {
  // The index counts down only on resources of the type, so 2 finds the second one; 0 finds none.
  return std::ranges::find_if(
      resources_, [&](const Resource& resource) { return resource.type == type && --index == 0; });
}

std::int16_t Document::CountResources(Code type) const {
  return static_cast<std::int16_t>(std::ranges::count(resources_, type, &Resource::type));
}

Handle Document::GetResource(Code type, int index) const {
  const auto found = FindResource(type, index);
  return found == resources_.end() ? nullptr : found->data;
}

void Document::RemoveResource(Code type, int index) {
  const auto found = FindResource(type, index);
  if (found == resources_.end()) return;
  // A handle got from GetResource is dead after this, and later resources of the type move down by
  // one index.
  Memory::kHandleProcs.dispose(found->data);
  resources_.erase(found);
}

void Document::AddResource(Code type, const std::string& data) {
  resources_.push_back({type, Memory::MakeHandle(data)});
}

std::string Document::Encode() {
  // Rebuilt from the handles each time, so a second call stores nothing twice.
  photograph_.resources.clear();
  for (const Resource& resource : resources_) {
    photograph_.resources.push_back({ToText(resource.type), Memory::GetBytes(resource.data)});
  }
  // original is dropped only once a write has changed a sample; ports_ includes the selection's
  // port.
  if (std::ranges::any_of(ports_, &Canvara::PortData::hasChanged)) photograph_.original.clear();
  return photograph_.Encode();
}

// Encode finishes before WriteFile starts, so a failure in encoding leaves the file alone.
void Document::Save(const std::string& path) { WriteFile(path, Encode()); }
