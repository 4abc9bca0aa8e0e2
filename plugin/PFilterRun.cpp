// The filter's run: from the host's start call to its answer.
#include <utility>

#include "editor/LabelFonts.h"
#include "editor/PDialog.h"
#include "editor/StoredPlanes.h"
#include "engine/measure/RenderOverlays.h"
#include "engine/selection/SelectionMatte.h"
#include "framework/foundation/ScopeExit.h"
#include "plugin/CCanvaraError.h"
#include "plugin/HostDocument.h"
#include "plugin/KeptClipboard.h"
#include "plugin/PFilter.h"
#include "plugin/PixelTransfer.h"
#include "plugin/Return3DLayer.h"

namespace Project {
namespace {

// The maker sits in a local static, so it exists from the first call on, even if another static's
// initialiser is what calls SetDialogMaker.
PFilter::WindowMaker& DialogMaker() {
  static PFilter::WindowMaker maker;
  return maker;
}

std::unique_ptr<Vantor::CWindow> MakeDialog(PFilter& filter) {
  // An empty std::function tests false, so the editor's dialog is made as long as no maker has
  // been set.
  if (DialogMaker()) return DialogMaker()(filter);
  return std::make_unique<PDialog>(&filter, filter);
}

// An empty picture of the document's size, for the dialog to open with.
std::unique_ptr<Calvora::SourceImage> MakePlaceholder(const Canvara::FilterRecord& record) {
  // OfDocument throws kBadParameter when the host has no channels to read, so such a start ends
  // here, before a window opens.
  auto picture = std::make_unique<Calvora::TiledImage<Calvora::ImagePixel>>(
      Calvora::ChannelLists::OfDocument(record).GetSize(), false);
  return std::make_unique<Calvora::SourceImage>(
      std::make_unique<Calvora::ImageVariant>(std::move(picture), nullptr), u"");
}

}  // namespace

void PFilter::SetDialogMaker(WindowMaker make) { DialogMaker() = std::move(make); }

bool PFilter::DoStart() {
  // StoreDocument sets this as its last step. The reset keeps an earlier run's answer out of this
  // one, so a run without a store returns false.
  applied_ = false;
  if (!HasHandleProcs()) throw Vantor::CCanvaraError(Canvara::kBadParameter);
  document_.GetData().SetSourceImage(MakePlaceholder(*GetFilterRecord()));
  SuspendHostWatch();
  const Vantor::ScopeExit resume([this] { ResumeHostWatch(); });
  SetBigCoordinates(true);
  RunDialog();
  return applied_;
}

void PFilter::RunDialog() {
  FilterSettings& settings = GetSettings();
  Open();
  // In this order also when something throws: the dialog goes, then the process closes.
  const Vantor::ScopeExit close([this] { Close(); });
  const std::unique_ptr<Vantor::CWindow> dialog = MakeDialog(*this);
  dialog_ = dialog.get();
  // Guards run in reverse order: dialog_ becomes null first, then the dialog is destroyed, so
  // GetDialog doesn't hand out a dying window.
  const Vantor::ScopeExit forget([this] { dialog_ = nullptr; });

  dialog->SetWindowState(settings.windowState);
  dialog->Open();
  if (dialog->IsReady() && !dialog->IsTarget()) dialog->SwitchTarget(false);
  ApplySettings(settings);
  LoadDocument();
  dialog->InvalidateAll();
  document_.GetData().SetTool(Calvora::ToolID::kEditPlane);
  // ApplySettings and LoadDocument have changed the document by now; the user's undo history has
  // to begin after them.
  document_.GetData().GetUndoer().Clear();
  dialog->Run();

  // The state has to be read while the window still exists. These steps run whether or not the
  // edit was applied, but not when Run throws.
  settings.windowState = dialog->GetWindowState();
  ReadBackSettings(settings);
  SavePreferences(settings);
}

void PFilter::LoadDocument() {
  Calvora::LoadHostDocument(document_);
  document_.GetData().SetHostSelection(
      std::make_shared<Calvora::SelectionMatte>(Calvora::ReadSelectionMask(*this)));
  Calvora::LoadPseudoClipboard(document_, *this);
  ReadStoredPlanes(document_, this);
}

// For the editor

void PFilter::DisplayPixels(const Calvora::PixelBuffer& buffer, const Vantor::CRect& source,
                            Vantor::CSystemPort& port, std::int32_t x, std::int32_t y) {
  // The host wants red first, and our pixels end with it.
  constexpr std::int32_t kRed = 2;
  const Calvora::IntSize size = buffer.GetSize();
  Canvara::PixelMap map{};
  map.version = 1;
  map.bounds = {0, 0, size.height, size.width};
  map.imageMode = Canvara::kRGBColor;
  map.rowStep = static_cast<std::int32_t>(buffer.GetRowBytes());
  map.columnStep = sizeof(Calvora::ImagePixel);
  // Red is at byte 2 of a pixel, so a step of -1 leads to green at 1 and blue at 0.
  map.planeStep = -1;
  map.pixels = buffer.GetData() + kRed;
  CCanvaraFilter::DisplayPixels(map, source, port, x, y);
}

void PFilter::StoreDocument() {
  WriteStoredPlanes(document_, this);

  Calvora::KeptClipboard clipboard(document_, *this);
  LabelFonts labels;
  const Calvora::RenderedOverlays overlays(document_, labels);
  Calvora::HostDocumentChange change;
  // This comes before the pixels: where the host can't take the layer, it throws before
  // StoreToHost has begun.
  if (document_.GetData().GetReturn3DLayer()) {
    Return3DLayer(document_, *GetFilterRecord(), change);
  }
  Calvora::StoreToHost(document_, change);
  change.Commit();
  clipboard.Store();
  applied_ = true;
}

HostContent PFilter::ReadHostContent() { return Calvora::ReadHostContent(); }

}  // namespace Project
