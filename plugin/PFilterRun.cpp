// The filter's run: from the host's start call to its answer.
#include <sstream>
#include <utility>

#include "editor/PDialog.h"
#include "editor/StoredPlanes.h"
#include "plugin/CCanvaraError.h"
#include "plugin/HostDocument.h"
#include "plugin/KeptClipboard.h"
#include "plugin/PFilter.h"
#include "plugin/PixelTransfer.h"

namespace Project {
namespace {

PFilter::WindowMaker& DialogMaker() {
  static PFilter::WindowMaker maker;
  return maker;
}

std::unique_ptr<Vantor::CWindow> MakeDialog(PFilter& filter) {
  if (DialogMaker()) return DialogMaker()(filter);
  return std::make_unique<PDialog>(&filter, filter);
}

// An empty picture of the document's size, for the dialog to open with.
std::unique_ptr<Calvora::SourceImage> MakePlaceholder(const Canvara::FilterRecord& record) {
  auto picture = std::make_unique<Calvora::TiledImage<Calvora::ImagePixel>>(
      Calvora::ChannelLists::OfDocument(record).GetSize(), false);
  return std::make_unique<Calvora::SourceImage>(
      std::make_unique<Calvora::ImageVariant>(std::move(picture), nullptr), u"");
}

}  // namespace

void PFilter::SetDialogMaker(WindowMaker make) { DialogMaker() = std::move(make); }

bool PFilter::DoStart() {
  applied_ = false;
  if (!HasHandleProcs()) throw Vantor::CCanvaraError(Canvara::kBadParameter);
  document_.GetData().SetSourceImage(MakePlaceholder(*GetFilterRecord()));
  SuspendHostWatch();
  struct Resume {
    PFilter& filter;
    ~Resume() { filter.ResumeHostWatch(); }
  } const resume{*this};
  SetBigCoordinates(true);
  RunDialog();
  return applied_;
}

void PFilter::RunDialog() {
  FilterSettings& settings = GetSettings();
  Open();
  // In this order also when something throws: the dialog goes, then the process closes.
  struct Closer {
    PFilter& filter;
    ~Closer() { filter.Close(); }
  } const closer{*this};
  const std::unique_ptr<Vantor::CWindow> dialog = MakeDialog(*this);
  struct Place {
    Vantor::CWindow*& place;
    ~Place() { place = nullptr; }
  } const place{dialog_};
  dialog_ = dialog.get();

  dialog->SetWindowState(settings.windowState);
  dialog->Open();
  dialog->FitOnScreen(true);
  if (dialog->IsReady() && !dialog->IsTarget()) dialog->SwitchTarget(false);
  ApplySettings(settings);
  LoadPlanes();
  dialog->InvalidateAll();
  document_.GetData().SetTool(Calvora::ToolID::kEditPlane);
  document_.GetData().GetUndoer().Clear();
  dialog->Run();

  settings.windowState = dialog->GetWindowState();
  ReadBackSettings(settings);
  SavePreferences(settings);
}

void PFilter::LoadPlanes() {
  Calvora::LoadHostDocument(document_);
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
  map.planeStep = -1;
  map.pixels = buffer.GetData() + kRed;
  CCanvaraFilter::DisplayPixels(map, source, port, x, y);
}

void PFilter::StoreDocument() {
  const auto planes = document_.OpenWriteStream();
  document_.WritePlanes(*planes);
  document_.GetData().SetSavedPlanes(planes->str());

  Calvora::KeptClipboard clipboard(document_, *this);
  Calvora::HostDocumentChange change;
  Calvora::StoreToHost(document_, change);
  change.Commit();
  clipboard.Store();
  applied_ = true;
}

HostContent PFilter::ReadHostContent() { return Calvora::ReadHostContent(); }

}  // namespace Project
