/*
 * Shows a colour on a bevelled button face and lets the user choose another by pressing it. A
 * press opens the host's picker as a modal step, during which isPicking_ changes how Draw shows
 * the face. A colour that differs afterwards is stored, redrawn and then passed up as a committed
 * value. The builder at the end makes the pane from a layout, 32 by 32 unless the layout says
 * otherwise.
 */
#include "editor/CLEColorPane.h"

#include "editor/PDialog.h"
#include "framework/draw/CBrush.h"
#include "framework/draw/CButtonGraphic.h"
#include "framework/foundation/ScopeExit.h"
#include "framework/panes/CValMsg.h"
#include "framework/window/CDesktop.h"
#include "platform/Windows.h"

namespace Calvora {

using namespace Vantor;

namespace {

const CPaneBuilder<CLEColorPane> builder("CLEColorPane");

}  // namespace

CLEColorPane::CLEColorPane(CView* parent, CViewParams& params)
    : CPane(parent, params), host_(Project::PDialog::GetHostOf(*this)) {}

// Passes no value up, so the caller does not hear back about a colour that it has set itself.
void CLEColorPane::SetColor(CColor color, bool now) {
  if (color == color_) return;
  color_ = color;
  RefreshAll(now);
}

void CLEColorPane::Draw(const CDrawRequest& request) {
  const auto face = CButtonGraphic::CreateByStyle(kButtonStyle_Bevel);
  face->SetRect(GetBounds());
  face->SetState(IsEnabledNow(), IsActive(), isPicking_, false);
  if (face->IsTransparent()) DrawBackdrop(request);
  GetPort()->DrawGraphic(*face);

  CColor shown = color_;
  if (host_.GetColorSpace() == Project::EditorHost::kGraySpace) {
    // Rounds up: 0, 0, 1 gives 3 / 3 = 1. White gives 767 / 3 = 255, which still fits a byte.
    const auto gray =
        static_cast<std::uint8_t>((color_.GetRed() + color_.GetGreen() + color_.GetBlue() + 2) / 3);
    shown = {gray, gray, gray};
  }
  constexpr std::int32_t kMargin = 2;
  const CRect content = face->GetContentRect();
  GetPort()->FillRect({content.left + kMargin, content.top + kMargin, content.right - kMargin,
                       content.bottom - kMargin},
                      CBrush(shown));
}

void CLEColorPane::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (!host_.CanPickColor() || !IsActive() || !IsEnabledNow()) return;
  const CViewWatch watch(this);
  std::optional<CColor> chosen;
  const auto show = [this](bool picking) {
    isPicking_ = picking;
    RefreshAll(true);
  };
  show(true);
  try {
    CServiceT<CDesktop>::Get(true)->BeginModal();
    // Takes the handle now, so that it needs neither the pane nor its window later. It also runs
    // when PickColor throws, before the catch block.
    const ScopeExit comeBack([window = GetWindow() ? GetWindow()->GetHandle() : nullptr] {
      if (window) BringWindowToTop(window);
      CServiceT<CDesktop>::Get(true)->EndModal();
    });
    chosen = host_.PickColor(color_);
  } catch (...) {
    if (watch.IsAlive()) show(false);
    throw;
  }
  // The pane may have been destroyed while the picker was open.
  if (!watch.IsAlive()) return;
  // Read only now, so that a colour set while the picker was open survives a cancelled choice.
  const CColor former = color_;
  color_ = chosen.value_or(former);
  show(false);
  if (color_ == former) return;
  // Comes last, as the receivers may do anything; no member is touched after it.
  PassUpValue(CValMsg<CColor>(this, event.modifiers, event.time, GetID(), kValueCommitted, color_,
                              former, former));
}

}  // namespace Calvora

namespace Vantor {

using Calvora::CLEColorPane;

void CPaneBuilder<CLEColorPane>::ResolveSize(CWindow* context, CViewParams& params) {
  params.CompleteSize(32, 32);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CLEColorPane>::Build(CView* parent, CViewParams& params) {
  return new CLEColorPane(parent, params);  // the parent owns it
}

}  // namespace Vantor
