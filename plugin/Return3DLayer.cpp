#include "plugin/Return3DLayer.h"

#include <string>

#include "editor/ExportFiles.h"
#include "engine/export/WriteSceneFiles.h"
#include "engine/tools/SurfacesModeManager.h"
#include "framework/foundation/CFile.h"
#include "plugin/CCanvaraError.h"
#include "plugin/HostSuite.h"

namespace Project {
namespace {

using Canvara::LayerSuite;
using Canvara::StringSuite;
using Vantor::CCanvaraError;
using Vantor::HostSuite;

// The host's own objects, for the length of a scope.
class OwnedString {
 public:
  OwnedString(const StringSuite& suite, const Vantor::CString& text) : suite_(suite) {
    // The host counts the bytes of the text in UTF-8, where it may be longer.
    std::u16string units = text.ToWide();
    const std::uint32_t count = text.GetByteLength();
    units.resize(count + 1);
    CCanvaraError::ThrowIfError(suite.make(units.c_str(), count, &string_));
  }
  OwnedString(const OwnedString&) = delete;
  OwnedString& operator=(const OwnedString&) = delete;
  ~OwnedString() {
    if (suite_.release) suite_.release(string_);
  }
  Canvara::HostString Get() const { return string_; }

 private:
  const StringSuite& suite_;
  Canvara::HostString string_ = nullptr;
};

class OwnedDescriptor {
 public:
  explicit OwnedDescriptor(const LayerSuite& suite) : suite_(suite) {
    CCanvaraError::ThrowIfError(suite.make(&descriptor_));
  }
  OwnedDescriptor(const OwnedDescriptor&) = delete;
  OwnedDescriptor& operator=(const OwnedDescriptor&) = delete;
  ~OwnedDescriptor() { suite_.free(descriptor_); }
  Canvara::LayerDescriptor Get() const { return descriptor_; }

 private:
  const LayerSuite& suite_;
  Canvara::LayerDescriptor descriptor_ = nullptr;
};

}  // namespace

void Return3DLayer(Calvora::Document& document, const Canvara::FilterRecord& record,
                   Calvora::HostDocumentChange& change) {
  if (document.GetData().GetSurfacesModeManager()->IsEmpty()) return;
  const HostSuite<LayerSuite> layers(record.basicSuite);
  const HostSuite<StringSuite> strings(record.basicSuite);
  Canvara::DescriptorParameters* parameters = record.descriptorParameters;
  if (!layers || !strings || !strings->make || !parameters) {
    throw Vantor::CError(
        "$$$/Quadrane/Return3DLayer/Error=This program takes no 3D layers. Turn off the return "
        "of a 3D layer to go on.");
  }

  const Vantor::CDirectory folder(Vantor::CDirectory(Vantor::EFolderKind::kTemporary),
                                  "_QD_EXPORT_TEMP_", true);
  constexpr char kFileName[] = "temp.3ds";
  ExportFiles files(folder);
  Calvora::WriteSceneFiles(document, u"temp.3ds", files);
  const OwnedDescriptor descriptor(*layers.Get());
  const OwnedString path(*strings.Get(), Vantor::CFile(folder, kFileName, false).GetPath());
  CCanvaraError::ThrowIfError(layers->putString(descriptor.Get(), LayerSuite::kFile, path.Get()));

  const Canvara::Handle former = parameters->descriptor;
  CCanvaraError::ThrowIfError(layers->makeHandle(descriptor.Get(), &parameters->descriptor));
  change.OnFailure([parameters, former, procs = record.handleProcs] {
    if (parameters->descriptor == former) return;
    procs->dispose(parameters->descriptor);
    parameters->descriptor = former;
  });
}

}  // namespace Project
