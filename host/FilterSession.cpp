/*
 * Fills in the record that a filter works from, supplies the resource and property procedures
 * behind it, and makes the calls through the entry point. The resource procedures get no session
 * among their arguments, so they reach the document through a pointer for the whole file, which
 * the constructor sets and the destructor clears. Each call of a session passes the same record
 * and the same data word, and that word carries the filter's kept handle from one call to the
 * next.
 */
#include "host/FilterSession.h"

#include <algorithm>
#include <map>

#include "host/ColorPicker.h"
#include "host/DisplayPixels.h"
#include "host/Layer3D.h"
#include "host/Suites.h"

namespace {

using Canvara::Code;
using Canvara::Handle;
using Canvara::Result;

constexpr std::uint32_t kMaximumSpace = 512u << 20;
constexpr std::intptr_t kVersion = 0x000B0000;  // 11.0.0

// Used without a check by the resource procedures, which may therefore run only while a session
// exists.
Document* document = nullptr;  // of the session

// Resources

std::int16_t CountResources(Code type) { return document->CountResources(type); }
Handle GetResource(Code type, std::int16_t index) { return document->GetResource(type, index); }
void RemoveResource(Code type, std::int16_t index) { document->RemoveResource(type, index); }
Result AddResource(Code type, Handle data) {
  if (!data) return Canvara::kBadParameter;
  // The bytes are copied out; the handle isn't disposed of here and stays the caller's.
  document->AddResource(type, Memory::GetBytes(data));
  return 0;
}

constexpr Canvara::ResourceProcs kResourceProcs{
    4, 1, CountResources, GetResource, RemoveResource, AddResource};
constexpr Canvara::ResourceSuite kResourceSuite{
    {}, CountResources, GetResource, RemoveResource, AddResource};

// Properties

using PropertyKey = std::pair<Code, Code>;

std::map<PropertyKey, std::intptr_t>& Properties() {
  // Made once for the whole process, so a value that a filter sets is still there in the next
  // session.
  static std::map<PropertyKey, std::intptr_t> properties{
      {{Canvara::kHostSignature, Canvara::CodeOf("vers")}, kVersion},
      {{Canvara::kHostSignature, Canvara::CodeOf("tltp")}, 1},
      {{Canvara::kHostSignature, Canvara::CodeOf("wtch")}, 0},
  };
  return properties;
}

Result GetProperty(Code signature, Code key, std::int32_t, std::intptr_t* simple, Handle* complex) {
  const auto found = Properties().find({signature, key});
  if (found == Properties().end()) return Canvara::kBadParameter;
  *simple = found->second;
  *complex = nullptr;
  return 0;
}

Result SetProperty(Code signature, Code key, std::int32_t, std::intptr_t simple, Handle) {
  const auto found = Properties().find({signature, key});
  // Only keys already in the table can be set; others are refused rather than added.
  if (found == Properties().end()) return Canvara::kBadParameter;
  found->second = simple;
  return 0;
}

constexpr Canvara::PropertyProcs kPropertyProcs{2, 1, GetProperty, SetProperty};

// The older coordinates end where 16 bits do.
std::int16_t ToShort(std::int32_t value) {
  // A side of 40000 is given as 32767. The rectangle's full values are in bigDocument_.
  return static_cast<std::int16_t>(std::min(value, 0x7FFF));
}

}  // namespace

FilterSession::FilterSession(Canvara::EntryPoint entry, Document& opened, HWND window)
    : entry_(entry), platformData_{window} {
  document = &opened;
  Suites::Offer(&Document::kChannelPorts);
  Suites::Offer(&kResourceSuite);
  Layer3D::OfferSuites();

  const Canvara::Rect32 rect = opened.GetFilterRect();
  bigDocument_.filterRect = rect;
  descriptor_.playInfo = 1;

  record_.filterRect = {ToShort(rect.top), ToShort(rect.left), ToShort(rect.bottom),
                        ToShort(rect.right)};
  record_.maximumSpace = kMaximumSpace;
  record_.hostSignature = Canvara::kHostSignature;
  record_.imageMode = opened.GetMode();
  record_.imageHeight = ToShort(opened.GetBounds().bottom);
  record_.imageWidth = ToShort(opened.GetBounds().right);
  record_.platformData = &platformData_;
  record_.bufferProcs = &Memory::kBufferProcs;
  record_.resourceProcs = &kResourceProcs;
  record_.displayPixels = DisplayPixels;
  record_.handleProcs = &Memory::kHandleProcs;
  record_.colorServices = ChooseColor;
  record_.propertyProcs = &kPropertyProcs;
  record_.descriptorParameters = &descriptor_;
  record_.document = opened.GetInformation();
  record_.basicSuite = &Suites::kBasicSuite;
  record_.pluginReference = this;
  record_.bigDocument = &bigDocument_;
}

FilterSession::~FilterSession() {
  // Both handles may be null, as when no filter has run; dispose lets that pass.
  Memory::kHandleProcs.dispose(GetKeptHandle());
  Memory::kHandleProcs.dispose(descriptor_.descriptor);
  document = nullptr;
}

Result FilterSession::Call(std::int16_t selector) {
  // Starts as success, so a filter that writes no result counts as having succeeded.
  Result result = 0;
  entry_(selector, &record_, &data_, &result);
  return result;
}

Result FilterSession::Run() {
  // The order is part of the agreement with the filter. When kPrepare fails, for instance, kStart
  // and those after it aren't called.
  for (const auto selector : {Canvara::kParameters, Canvara::kPrepare, Canvara::kStart,
                              Canvara::kContinue, Canvara::kFinish}) {
    const Result result = Call(selector);
    if (result != 0) return result;
  }
  return 0;
}

Result FilterSession::CallAbout(Canvara::EntryPoint entry, HWND window) {
  // This call takes a record of its own and no document, so it works without a session.
  Canvara::PlatformData platformData{window};
  Canvara::AboutRecord record{&platformData, &Suites::kBasicSuite, nullptr};
  std::intptr_t data = 0;
  Result result = 0;
  entry(Canvara::kAbout, &record, &data, &result);
  return result;
}

std::string FilterSession::GetKeptData() const {
  // GetBytes reads through the handle without a check, so zero, meaning nothing kept, is dealt
  // with here.
  return data_ ? Memory::GetBytes(GetKeptHandle()) : std::string();
}

std::string FilterSession::GetLayerFile() const {
  return Layer3D::GetSceneFile(descriptor_.descriptor);
}

void FilterSession::SetKeptData(const std::string& data) {
  Memory::kHandleProcs.dispose(GetKeptHandle());
  // The new handle belongs to the session, which disposes of it at the end unless the filter has
  // replaced it in the data word.
  data_ = reinterpret_cast<std::intptr_t>(Memory::MakeHandle(data));
}
