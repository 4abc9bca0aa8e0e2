/*
 * Writes the planes as a scene file into a temporary folder and gives the host a descriptor with
 * the file's path, by way of the record's descriptor parameters. What the host must offer is
 * checked before a file is written. Guards free the descriptor and the path string however the
 * function ends, while the handle made from the descriptor stays for the host. If the storing
 * fails later, the change puts the former handle back.
 */
#include "plugin/Return3DLayer.h"

#include <string>

#include "editor/ExportCommands.h"
#include "editor/ExportFiles.h"
#include "engine/export/WriteSceneFiles.h"
#include "engine/tools/SurfacesModeManager.h"
#include "framework/foundation/CFile.h"
#include "framework/foundation/ScopeExit.h"
#include "plugin/CCanvaraError.h"
#include "plugin/HostSuite.h"

namespace Project {
namespace {

using Canvara::LayerSuite;
using Canvara::StringSuite;
using Vantor::CCanvaraError;
using Vantor::HostSuite;
using Vantor::ScopeExit;

Canvara::HostString MakeString(const StringSuite& suite, const Vantor::CString& text) {
  // The host counts the bytes of the text in UTF-8, where it may be longer.
  std::u16string units = text.ToWide();
  // The padding keeps a reader of `count` units within the buffer. One accented letter can be 1
  // unit but 2 bytes: count is 2, and the buffer grows to 3 units, the last ones zero.
  const std::uint32_t count = text.GetByteLength();
  units.resize(count + 1);
  Canvara::HostString string = nullptr;
  CCanvaraError::ThrowIfError(suite.make(units.c_str(), count, &string));
  return string;
}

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

  // On false the function returns without an exception, so StoreDocument goes on and stores the
  // pixels without a layer.
  if (!TellLeftOutPlanes(document, Calvora::CountScenePlanes(document))) return;

  const Vantor::CDirectory folder(Vantor::CDirectory(Vantor::EFolderKind::kTemporary),
                                  "_QD_EXPORT_TEMP_", true);
  constexpr char kFileName[] = "temp.3ds";
  ExportFiles files(folder);
  Calvora::WriteSceneFiles(document, u"temp.3ds", files);
  Canvara::LayerDescriptor descriptor = nullptr;
  CCanvaraError::ThrowIfError(layers->make(&descriptor));
  const ScopeExit freeDescriptor([&] { layers->free(descriptor); });
  const Canvara::HostString path =
      MakeString(*strings.Get(), Vantor::CFile(folder, kFileName, false).GetPath());
  const ScopeExit releasePath([&] {
    if (strings->release) strings->release(path);
  });
  CCanvaraError::ThrowIfError(layers->putString(descriptor, LayerSuite::kFile, path));

  const Canvara::Handle former = parameters->descriptor;
  CCanvaraError::ThrowIfError(layers->makeHandle(descriptor, &parameters->descriptor));
  // This may run after the function has returned, so everything is captured by value. Where the
  // handle is still the former one, there is nothing to dispose of.
  change.OnFailure([parameters, former, procs = record.handleProcs] {
    if (parameters->descriptor == former) return;
    procs->dispose(parameters->descriptor);
    parameters->descriptor = former;
  });
}

}  // namespace Project
