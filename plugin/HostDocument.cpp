/*
 * Carries the picture and the saved planes between the host's document and the engine's. Loading
 * reads both into a HostContent first and only then hands them to the document. Storing writes the
 * picture and then swaps the planes resource; both report to the caller's HostDocumentChange, so
 * leaving without Commit takes them back, last step first. Both directions need a current filter
 * with its record.
 */
#include "plugin/HostDocument.h"

#include <cstring>
#include <optional>

#include "plugin/CCanvaraError.h"
#include "plugin/CCanvaraFilter.h"
#include "plugin/PixelTransfer.h"

namespace Calvora {
namespace {

using Canvara::HandleProcs;
using Canvara::ResourceSuite;
using Vantor::CCanvaraError;
using Vantor::CCanvaraFilter;
using Vantor::HandleLock;
using Vantor::HostSuite;
using Vantor::OwnedHandle;

std::unique_ptr<SourceImage> ReadPicture(const Canvara::FilterRecord& record) {
  const ChannelLists lists = ChannelLists::OfDocument(record);
  std::unique_ptr<ImageVariant> picture;
  // Depth 8 takes the 8-bit path, any other depth the 16-bit one. ImageVariant gets the image in
  // one of its two places and null in the other, and StoreToHost picks the writer by that.
  if (lists.colors->depth == 8) {
    auto image = ReadImage8(record, lists);
    if (lists.transparency) FlattenOverWhite8(*image);
    picture = std::make_unique<ImageVariant>(std::move(image), nullptr);
  } else {
    auto image = ReadImage16(record, lists);
    if (lists.transparency) FlattenOverWhite16(*image);
    picture = std::make_unique<ImageVariant>(nullptr, std::move(image));
  }
  return std::make_unique<SourceImage>(std::move(picture), u"");
}

// The saved planes that the host has. Going on without them would lose them.
std::string ReadPlanesResource(const HandleProcs& procs, const ResourceSuite& resources) {
  const Canvara::Handle handle = resources.get(kPlanesResource, 1);
  if (!handle) throw CCanvaraError(Canvara::kMemoryFull);
  // An empty resource gives an empty text without a lock. ReadHostContent still sets savedPlanes
  // then, unlike the nullopt that it leaves when there is no resource.
  if (procs.getSize(handle) == 0) return {};
  const HandleLock lock(procs, handle, false);
  if (!lock.GetData()) throw CCanvaraError(Canvara::kMemoryFull);
  return {lock.GetBytes().begin(), lock.GetBytes().end()};
}

OwnedHandle MakeHandle(const HandleProcs& procs, const std::string& bytes) {
  OwnedHandle handle(procs, procs.make(static_cast<std::int32_t>(bytes.size())));
  if (!handle) throw CCanvaraError(Canvara::kMemoryFull);
  if (bytes.empty()) return handle;
  const HandleLock lock(procs, handle.Get(), false);
  if (!lock.GetData()) throw CCanvaraError(Canvara::kMemoryFull);
  std::memcpy(lock.GetData(), bytes.data(), bytes.size());
  return handle;
}

// Replaces the saved planes. Whatever needs memory is done before the old ones go.
void StorePlanes(const HandleProcs& procs, const Canvara::BasicSuite* basic,
                 const std::string& text, HostDocumentChange& change) {
  // Shared because the undo step needs the suite after this function has returned, and
  // std::function takes only copyable captures, which HostSuite and OwnedHandle are not.
  const auto resources = std::make_shared<HostSuite<ResourceSuite>>(basic);
  if (!*resources) throw Vantor::CException();
  const ResourceSuite& suite = *resources->Get();
  const auto count = static_cast<std::uint16_t>(suite.countType(kPlanesResource));
  // Several sets are left alone; ReadHostContent loads none of them either.
  if (count > 1) return;

  const OwnedHandle stored = MakeHandle(procs, text);
  std::shared_ptr<OwnedHandle> former;
  if (count == 1) {
    // A copy of our own, since the handle that `get` answers belongs to the host and its resource
    // is about to be removed.
    former = std::make_shared<OwnedHandle>(MakeHandle(procs, ReadPlanesResource(procs, suite)));
  }
  // Registered before the removal, so that it fits wherever the swap stops. If the add fails, the
  // count is 0 and the former text is just added again. If a later step of the change fails, the
  // count is 1 and the new set is removed first.
  change.OnFailure([resources, former] {
    const ResourceSuite& undoing = *resources->Get();
    if (undoing.countType(kPlanesResource) == 1) undoing.remove(kPlanesResource, 1);
    if (former) undoing.add(kPlanesResource, former->Get());
  });
  if (count == 1) suite.remove(kPlanesResource, 1);
  CCanvaraError::ThrowIfError(suite.add(kPlanesResource, stored.Get()));
}

}  // namespace

Project::HostContent ReadHostContent() {
  const Canvara::FilterRecord& record = *CCanvaraFilter::GetCurrentFilter()->GetFilterRecord();
  Project::HostContent content{ReadPicture(record), std::nullopt};
  const HostSuite<ResourceSuite> resources(record.basicSuite);
  if (!resources) throw CCanvaraError(Canvara::kUserCanceled);
  if (resources->countType(kPlanesResource) == 1) {
    content.savedPlanes = ReadPlanesResource(*record.handleProcs, *resources.Get());
  }
  return content;
}

void LoadHostDocument(Document& document) {
  Project::HostContent content = ReadHostContent();
  document.GetData().SetSourceImage(std::move(content.picture));
  if (content.savedPlanes) document.GetData().SetSavedPlanes(std::move(*content.savedPlanes));
}

void StoreToHost(Document& document, HostDocumentChange& change) {
  SourceImage* source = document.GetData().GetSourceImage();
  // Without a picture the planes aren't stored either.
  if (!source) return;
  source->ReleaseProxy();  // the full picture goes back
  const CCanvaraFilter& filter = *CCanvaraFilter::GetCurrentFilter();
  const ImageVariant& picture = *source->GetWorkImage();
  if (const auto* image = picture.Get8()) WriteImage8(filter, *image, change);
  if (const auto* image = picture.Get16()) WriteImage16(filter, *image, change);

  const Canvara::FilterRecord& record = *filter.GetFilterRecord();
  StorePlanes(*record.handleProcs, record.basicSuite, document.GetData().GetSavedPlanes(), change);
}

}  // namespace Calvora
