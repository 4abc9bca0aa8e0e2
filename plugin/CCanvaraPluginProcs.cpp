// The host's procedures, as CCanvaraPlugin wraps them.
#include "plugin/CCanvaraError.h"
#include "plugin/CCanvaraPlugin.h"

namespace Vantor {
namespace {

// Whether the block is there and has procedures up to the n-th.
template <typename Block>
bool Has(const Block* block, std::int32_t n) {
  // A member beyond the count must not be read, so this test comes before any use of a procedure.
  // It doesn't tell whether the pointer itself is set, which is why the Has... methods below test
  // their pointers as well.
  return block && block->count >= n;
}

constexpr Canvara::Code kMain = Canvara::kHostSignature;
constexpr Canvara::Code kWatch = Canvara::CodeOf("wtch");

}  // namespace

// What the host passed

const Canvara::HandleProcs* CCanvaraPlugin::GetHandleProcs() const {
  // Unlike the three getters that follow, this one has no fallback to the about record, so the
  // handle wrappers find no procedures while there is no filter record.
  const Canvara::FilterRecord* record = GetFilterRecord();
  return record ? record->handleProcs : nullptr;
}

const Canvara::BasicSuite* CCanvaraPlugin::GetBasicSuite() const {
  // The filter record has precedence even when its own pointer is null; the about record counts
  // when there is no filter record.
  if (const Canvara::FilterRecord* record = GetFilterRecord()) return record->basicSuite;
  return aboutRecord_ ? aboutRecord_->basicSuite : nullptr;
}

Canvara::PlatformData* CCanvaraPlugin::GetPlatformData() const {
  if (const Canvara::FilterRecord* record = GetFilterRecord()) return record->platformData;
  return aboutRecord_ ? aboutRecord_->platformData : nullptr;
}

void* CCanvaraPlugin::GetPluginReference() const {
  if (const Canvara::FilterRecord* record = GetFilterRecord()) return record->pluginReference;
  return aboutRecord_ ? aboutRecord_->pluginReference : nullptr;
}

bool CCanvaraPlugin::HasDisplayPixels() const {
  const Canvara::FilterRecord* record = GetFilterRecord();
  return record && record->displayPixels;
}

bool CCanvaraPlugin::HasBufferProcs() const {
  const Canvara::FilterRecord* record = GetFilterRecord();
  // Asks for the full set of five, while each buffer wrapper below asks just for the count up to
  // its own procedure. A host with three could still lock and unlock, yet this returns false.
  if (!record || !Has(record->bufferProcs, 5)) return false;
  const Canvara::BufferProcs& procs = *record->bufferProcs;
  return procs.allocate && procs.lock && procs.unlock && procs.free && procs.getSpace;
}

bool CCanvaraPlugin::HasHandleProcs() const {
  const Canvara::HandleProcs* procs = GetHandleProcs();
  // Seven are enough here. The eighth, disposeRegular, is optional and is tested where it is used.
  return Has(procs, 7) && procs->make && procs->dispose && procs->getSize && procs->setSize &&
         procs->lock && procs->unlock && procs->recoverSpace;
}

bool CCanvaraPlugin::HasResourceProcs() const {
  // Resource data travel in handles, so they are of no use without the handle procedures. A true
  // result also means that there is a filter record, which the next line relies on.
  if (!HasHandleProcs()) return false;
  const Canvara::ResourceProcs* procs = GetFilterRecord()->resourceProcs;
  return Has(procs, 4) && procs->countType && procs->get && procs->remove && procs->add;
}

bool CCanvaraPlugin::HasPropertyProcs() const {
  // Complex properties are handles, hence the same condition, and the same guarantee of a record,
  // as for resources.
  if (!HasHandleProcs()) return false;
  const Canvara::PropertyProcs* procs = GetFilterRecord()->propertyProcs;
  return Has(procs, 2) && procs->get && procs->set;
}

bool CCanvaraPlugin::HasChannelPorts() {
  const Canvara::FilterRecord* record = GetFilterRecord();
  if (!record || !record->document) return false;
  // Ports in the record itself suffice; Obtain is tried for the member when the record has none.
  return record->channelPorts || Obtain(channelPorts_);
}

bool CCanvaraPlugin::HasBigDocument() const {
  const Canvara::FilterRecord* record = GetFilterRecord();
  return record && record->bigDocument;
}

void CCanvaraPlugin::SetOption1(bool set) { SetOption(kOption1, set); }

// Handles

Canvara::Handle CCanvaraPlugin::NewHandle(std::int32_t size) {
  const Canvara::HandleProcs* procs = GetHandleProcs();
  // A missing procedure and a failed allocation both end in kMemoryFull, so a caller never gets
  // null.
  const Canvara::Handle handle = Has(procs, 1) ? procs->make(size) : nullptr;
  if (!handle) throw CCanvaraError(Canvara::kMemoryFull);
  return handle;
}

void CCanvaraPlugin::DisposeHandle(Canvara::Handle handle) {
  const Canvara::HandleProcs* procs = GetHandleProcs();
  // Null is passed over, so clean-up code can call this without a test; GetSimpleProperty depends
  // on that.
  if (handle && Has(procs, 2)) procs->dispose(handle);
}

void CCanvaraPlugin::DisposeRegularHandle(Canvara::Handle handle) {
  const Canvara::HandleProcs* procs = GetHandleProcs();
  // A host whose block ends at seven procedures gets the ordinary disposal, which also deals with
  // null.
  if (!handle || !Has(procs, 8)) return DisposeHandle(handle);
  procs->disposeRegular(handle);
}

std::int32_t CCanvaraPlugin::GetHandleSize(Canvara::Handle handle) {
  const Canvara::HandleProcs* procs = GetHandleProcs();
  // A result of 0 can mean an empty handle or a host without the procedure.
  return Has(procs, 3) ? procs->getSize(handle) : 0;
}

void CCanvaraPlugin::SetHandleSize(Canvara::Handle handle, std::int32_t size) {
  const Canvara::HandleProcs* procs = GetHandleProcs();
  // The host's error is thrown; without the procedure the call has no effect.
  if (Has(procs, 4)) CCanvaraError::ThrowIfError(procs->setSize(handle, size));
}

char* CCanvaraPlugin::LockHandle(Canvara::Handle handle, bool moveHigh) {
  const Canvara::HandleProcs* procs = GetHandleProcs();
  // Null when the host lacks the procedure, so the result needs a test before use.
  return Has(procs, 5) ? procs->lock(handle, moveHigh) : nullptr;
}

void CCanvaraPlugin::UnlockHandle(Canvara::Handle handle) {
  const Canvara::HandleProcs* procs = GetHandleProcs();
  if (Has(procs, 6)) procs->unlock(handle);
}

std::int32_t CCanvaraPlugin::RecoverSpace(std::int32_t size) {
  const Canvara::HandleProcs* procs = GetHandleProcs();
  return Has(procs, 7) ? procs->recoverSpace(size) : 0;
}

// Buffers

Canvara::Buffer CCanvaraPlugin::AllocateBuffer(std::int32_t size) {
  const Canvara::FilterRecord* record = GetFilterRecord();
  Canvara::Buffer buffer = nullptr;
  // The host's own error is thrown as it is. A missing procedure, or success without a buffer,
  // falls through to kMemoryFull, so a normal return means a buffer that isn't null.
  if (record && Has(record->bufferProcs, 1)) {
    CCanvaraError::ThrowIfError(record->bufferProcs->allocate(size, &buffer));
  }
  if (!buffer) throw CCanvaraError(Canvara::kMemoryFull);
  return buffer;
}

char* CCanvaraPlugin::LockBuffer(Canvara::Buffer buffer, bool moveHigh) {
  const Canvara::FilterRecord* record = GetFilterRecord();
  // As with LockHandle, null stands for a missing procedure and has to be tested for.
  return record && Has(record->bufferProcs, 2) ? record->bufferProcs->lock(buffer, moveHigh)
                                               : nullptr;
}

void CCanvaraPlugin::UnlockBuffer(Canvara::Buffer buffer) {
  const Canvara::FilterRecord* record = GetFilterRecord();
  if (record && Has(record->bufferProcs, 3)) record->bufferProcs->unlock(buffer);
}

void CCanvaraPlugin::FreeBuffer(Canvara::Buffer buffer) {
  const Canvara::FilterRecord* record = GetFilterRecord();
  // The count is asked for the fourth procedure alone, so a host without getSpace can still free
  // its buffers. Null is passed over.
  if (buffer && record && Has(record->bufferProcs, 4)) record->bufferProcs->free(buffer);
}

std::int32_t CCanvaraPlugin::BufferSpace() {
  const Canvara::FilterRecord* record = GetFilterRecord();
  // Also 0 when the host can't tell, so 0 doesn't prove that memory is used up.
  return record && Has(record->bufferProcs, 5) ? record->bufferProcs->getSpace() : 0;
}

// Resources

std::int32_t CCanvaraPlugin::CountResources(Canvara::Code type) {
  const Canvara::FilterRecord* record = GetFilterRecord();
  return record && Has(record->resourceProcs, 1) ? record->resourceProcs->countType(type) : 0;
}

Canvara::Handle CCanvaraPlugin::GetResource(Canvara::Code type, std::int16_t index) {
  const Canvara::FilterRecord* record = GetFilterRecord();
  return record && Has(record->resourceProcs, 2) ? record->resourceProcs->get(type, index)
                                                 : nullptr;
}

void CCanvaraPlugin::DeleteResource(Canvara::Code type, std::int16_t index) {
  const Canvara::FilterRecord* record = GetFilterRecord();
  if (record && Has(record->resourceProcs, 3)) record->resourceProcs->remove(type, index);
}

void CCanvaraPlugin::AddResource(Canvara::Code type, Canvara::Handle data) {
  const Canvara::FilterRecord* record = GetFilterRecord();
  if (!record || !Has(record->resourceProcs, 4)) return;
  // An error from the host is thrown. The handle isn't disposed here, whether the call succeeds or
  // not.
  CCanvaraError::ThrowIfError(record->resourceProcs->add(type, data));
}

// Properties

std::optional<std::intptr_t> CCanvaraPlugin::GetSimpleProperty(Canvara::Code signature,
                                                               Canvara::Code key,
                                                               std::int32_t index) {
  const Canvara::FilterRecord* record = GetFilterRecord();
  // An empty result stands for a missing procedure or a host error, which keeps both apart from a
  // property whose value is 0.
  if (!record || !Has(record->propertyProcs, 1)) return std::nullopt;
  std::intptr_t simple = 0;
  Canvara::Handle complex = nullptr;
  const Canvara::Result result =
      record->propertyProcs->get(signature, key, index, &simple, &complex);
  // The host may hand out a handle beside the number. Nobody else gets to see it, so it is
  // disposed here, before the result is looked at; if none came, it is still null and passed over.
  DisposeHandle(complex);
  return result == 0 ? std::optional(simple) : std::nullopt;
}

void CCanvaraPlugin::SetSimpleProperty(Canvara::Code signature, Canvara::Code key,
                                       std::int32_t index, std::intptr_t value) {
  const Canvara::FilterRecord* record = GetFilterRecord();
  if (record && record->propertyProcs && record->propertyProcs->set) {
    record->propertyProcs->set(signature, key, index, value, nullptr);
  }
}

Canvara::Handle CCanvaraPlugin::GetComplexProperty(Canvara::Code signature, Canvara::Code key,
                                                   std::int32_t index) {
  const Canvara::FilterRecord* record = GetFilterRecord();
  if (!record || !Has(record->propertyProcs, 1)) return nullptr;
  std::intptr_t simple = 0;
  Canvara::Handle complex = nullptr;
  // The handle passes to the caller, who has to dispose it, as GetSimpleProperty does with one it
  // has no use for. Null stands for an error as well as for a property without a handle.
  return record->propertyProcs->get(signature, key, index, &simple, &complex) == 0 ? complex
                                                                                   : nullptr;
}

void CCanvaraPlugin::SetComplexProperty(Canvara::Code signature, Canvara::Code key,
                                        std::int32_t index, Canvara::Handle value) {
  const Canvara::FilterRecord* record = GetFilterRecord();
  if (record && Has(record->propertyProcs, 2)) {
    record->propertyProcs->set(signature, key, index, 0, value);
  }
}

bool CCanvaraPlugin::IsPlipSet() {
  // A property that can't be read counts as not set.
  return GetSimpleProperty(kMain, Canvara::CodeOf("plip"), 0).value_or(0) != 0;
}

// The value 1 suspends and 0 resumes. Nothing is counted here, so pairs of calls should not be
// nested.
void CCanvaraPlugin::SuspendHostWatch() { SetSimpleProperty(kMain, kWatch, 0, 1); }
void CCanvaraPlugin::ResumeHostWatch() { SetSimpleProperty(kMain, kWatch, 0, 0); }

// The descriptor

bool CCanvaraPlugin::IsSilentPlay() const {
  const Canvara::FilterRecord* record = GetFilterRecord();
  // Without descriptor parameters a run isn't silent. This is not the opposite of
  // ShouldShowDialog: with playInfo 0 both return false.
  return record && record->descriptorParameters && record->descriptorParameters->playInfo == 2;
}

bool CCanvaraPlugin::ShouldShowDialog() const {
  const Canvara::FilterRecord* record = GetFilterRecord();
  // Without a record or descriptor parameters there is nothing that speaks against the dialog, so
  // the answer is true. With parameters, only a playInfo of 1 asks for it.
  return !record || !record->descriptorParameters || record->descriptorParameters->playInfo == 1;
}

bool CCanvaraPlugin::CanReadDescriptor() const {
  // Makes sure of the handle procedures and, through them, of the record that the next line uses.
  if (!HasHandleProcs()) return false;
  const Canvara::DescriptorParameters* parameters = GetFilterRecord()->descriptorParameters;
  // Reading needs a descriptor from the host besides the procedures. The count must reach 18, so a
  // shorter block is refused as a whole.
  return parameters && parameters->descriptor && Has(parameters->readProcs, 18);
}

bool CCanvaraPlugin::CanWriteDescriptor() const {
  if (!HasHandleProcs()) return false;
  const Canvara::DescriptorParameters* parameters = GetFilterRecord()->descriptorParameters;
  // Writing, unlike reading, doesn't depend on a descriptor having been passed.
  return parameters && Has(parameters->writeProcs, 14);
}

}  // namespace Vantor
