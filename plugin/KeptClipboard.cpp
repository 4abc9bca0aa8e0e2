/*
 * Brings the copied area in from the handle that the host keeps, and prepares that handle for the
 * next record. Loading weighs the kept record against a picture that the host offers and fills the
 * document's pseudo clipboard from one of them. For saving, the KeptClipboard constructor does all
 * that can fail, Store only copies bytes, and the destructor unlocks the handle and settles its
 * size. PFilter::DoParameters must have created the handle before.
 */
#include "plugin/KeptClipboard.h"

#include <cstring>
#include <istream>
#include <limits>
#include <sstream>
#include <stdexcept>

#include "engine/document/MemoryBuffer.h"
#include "engine/document/PseudoClipboard.h"
#include "engine/geometry/BoxConstruction.h"
#include "plugin/CCanvaraError.h"
#include "plugin/PixelTransfer.h"

namespace Calvora {
namespace {

using Vantor::CCanvaraFilter;
using Vantor::HandleLock;

Canvara::Handle GetHandle(const CCanvaraFilter& filter) {
  const std::intptr_t* data = filter.GetHostData();
  if (!data || !*data) throw std::runtime_error("No handle available in PFilter::DoStart");
  return reinterpret_cast<Canvara::Handle>(*data);
}

void RequireLocked(const HandleLock& lock) {
  if (!lock.GetData()) throw std::runtime_error("Can't lock our handle in PFilter::DoStart");
}

// The picture becomes the content of a flat plane of its size. Null for one without an extent.
std::shared_ptr<PseudoClipboard> MakeClipboard(const DocumentData& data,
                                               std::unique_ptr<ImageVariant> picture) {
  // Taken before the picture is moved into the SourceImage, as the last line still needs it.
  const IntRect bounds = picture->GetBounds();
  const double right = bounds.x + bounds.width;
  const double bottom = bounds.y + bounds.height;
  const double left = bounds.x;
  const double top = bounds.y;
  const SurfaceBox box =
      MakeSurfaceBoxFromCorners({left, top}, {right, top}, {right, bottom}, {left, bottom});
  if (!box.IsValid()) return nullptr;

  const double gridSize = data.GetPlanes()->GetGridSize();
  const Point<double> centre = data.GetViewCenter();
  const auto network =
      std::make_shared<SurfaceRelations>(nullptr, nullptr, gridSize, gridSize, false, &centre);
  const Surface surface(box, network, nullptr, true);
  const SurfaceProjectionData& projection =
      network->GetRelationsProjectionData().GetProjectionData(&surface);
  if (!projection.valid) return nullptr;

  const auto& lengths = projection.unitLengths;
  // Dividing by gridScale turns the lengths back into unscaled ones: a length of 50 at a scale of
  // 0.25 gives a side of 200.
  const XYRect area{0, 0, lengths.begin()->second / projection.gridScale,
                    lengths.rbegin()->second / projection.gridScale};
  auto image = std::make_shared<SourceImage>(std::move(picture), u"clip");
  image->SetKeepAlpha(true);
  return std::make_shared<PseudoClipboard>(std::move(image), surface, area, bounds);
}

}  // namespace

void LoadPseudoClipboard(Document& document, const CCanvaraFilter& filter) {
  std::uint32_t checksum = 0;
  std::unique_ptr<ImageVariant> offered = LoadClipImage(*filter.GetFilterRecord(), checksum);

  const HandleLock lock(*filter.GetHandleProcs(), GetHandle(filter), true);
  RequireLocked(lock);
  basic_membuf buffer(lock.GetData(), lock.GetBytes().size());
  std::istream stream(&buffer);
  // The classic locale keeps digit grouping of the user's locale out of the numbers.
  stream.imbue(std::locale::classic());
  std::uint32_t stamp = 0;
  bool hasArea = false;
  stream >> stamp >> hasArea;

  DocumentData& data = document.GetData();
  // The kept area wins when no picture is offered, or when its stamp shows that this same picture
  // was already there. With a checksum of 17, a stamp of 17 keeps the area and a stamp of 9 gives
  // way to the picture. The picture also steps in when the record can't be read.
  const bool isNewest = !offered || stamp == checksum;
  if (hasArea && isNewest && document.ReadPseudoClipboard(stream)) {
    data.pseudoClipboardStamp = stamp;
  } else if (offered) {
    data.pseudoClipboardStamp = checksum;
    if (auto clipboard = MakeClipboard(data, std::move(offered))) {
      data.pseudoClipboard = std::move(clipboard);
    }
  }
}

KeptClipboard::KeptClipboard(const Document& document, const CCanvaraFilter& filter)
    : procs_(*filter.GetHandleProcs()), handle_(GetHandle(filter)) {
  std::ostringstream stream;
  document.WritePseudoClipboard(stream);
  record_ = std::move(stream).str();

  // The former size stands until Store replaces it, so a run that stops early gets it back.
  finalSize_ = procs_.getSize(handle_);
  if (record_.size() > std::numeric_limits<std::int32_t>::max()) {
    throw Vantor::CCanvaraError(Canvara::kMemoryFull);
  }
  const auto size = static_cast<std::int32_t>(record_.size());
  if (size != finalSize_) procs_.unlock(handle_);  // the host may have kept it locked
  // Only growing happens here; shrinking now would cut the former record. From 40 bytes, a record
  // of 100 grows the handle at once, while one of 25 leaves it at 40 until the destructor runs
  // after Store.
  if (size > finalSize_) {
    procs_.setSize(handle_, size);
    if (procs_.getSize(handle_) < size) throw Vantor::CCanvaraError(Canvara::kMemoryFull);
  }
  // Locked only after the resizing, which may move the memory, and held until the destructor so
  // that Store has a fixed target.
  lock_.emplace(procs_, handle_, true);
  RequireLocked(*lock_);
}

void KeptClipboard::Store() noexcept {
  std::memcpy(lock_->GetData(), record_.data(), record_.size());
  finalSize_ = static_cast<std::int32_t>(record_.size());
}

KeptClipboard::~KeptClipboard() {
  // The lock has to go before the size changes.
  lock_.reset();
  if (procs_.getSize(handle_) != finalSize_) procs_.setSize(handle_, finalSize_);
}

}  // namespace Calvora
