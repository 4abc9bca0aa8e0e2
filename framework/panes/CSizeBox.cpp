#include "framework/panes/CSizeBox.h"

#include "framework/draw/CCursor.h"
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/draw/CTheme.h"
#include "framework/foundation/CMessage.h"
#include "framework/foundation/Rects.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/panes/CLiveResizer.h"
#include "framework/window/CWindow.h"
#include "platform/Drawing.h"

namespace Vantor {
namespace {

const CPaneBuilder<CSizeBox> builder("CSizeBox");

constexpr std::int32_t kSide = GetScrollbarThickness();

CRect GetCorner(const CRect& rect) {
  return {rect.right - kSide, rect.bottom - kSide, rect.right, rect.bottom};
}

}  // namespace

CSizeBox::CSizeBox(CView* parent, CViewParams& params)
    : CPane(parent, params),
      live_(params.GetSizeLive(false)),
      filler_(params.GetSizeFiller(false)) {}

CSizeBox::CSizeBox(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
                   CObjID id, bool live, bool filler)
    : CPane(parent, frame, options | kView_InvalidOnActivate, binding, id),
      live_(live),
      filler_(filler) {}

CSizeBox::CSizeBox(CWindow& window)
    : CSizeBox(&window, GetCorner(window.GetImage()), 0, kBind_Right | kBind_Bottom, kWindowSizeBox,
               window.HasFeature(kWin_LiveResize), false) {}

bool CSizeBox::IsGripActive() const {
  const auto* window = dynamic_cast<const CWindow*>(GetContext());
  return window && !window->IsScreenZoomed() && CanAct() && IsRestored();
}

CPoint CSizeBox::GetNaturalSize() const { return {kSide, kSide}; }

void CSizeBox::Draw(const CDrawRequest&) {
  constexpr std::int32_t kGrip = 10;
  constexpr std::int32_t kRightAligned = 1;
  CSystemPort& port = *GetPort();
  const CTheme theme(port, u"SCROLLBAR");
  if (HasGrip() && !theme.IsOpen()) {
    RECT rect = ToRECT(GetBounds());
    DrawFrameControl(port.GetDC(), &rect, DFC_SCROLL, DFCS_SCROLLSIZEGRIP);
    return;
  }
  port.FillRect(GetBounds(), *CDrawTools::Get()->GetButtonBrush());
  if (HasGrip()) theme.DrawBackground(port.GetDC(), kGrip, kRightAligned, GetBounds());
}

void CSizeBox::AdjustCursor(const CEventInfo&) {
  HasGrip() ? CSystemCursor::GetSizeNWSE().Set() : CSystemCursor::GetArrow().Set();
}

void CSizeBox::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (!HasGrip()) return;
  const CViewWatch watch(this);
  PassUpCommand(CCommandMessage(this, kMessageSizeBoxBegin));
  if (!watch.IsAlive()) return;
  if (IsRestored() && GetWindow()) {
    CMouseButtonEvent onScreen = event;
    onScreen.location = LocalToScreen(event.location);
    CLiveResizer(*GetWindow()).Track(onScreen);
  }
  if (watch.IsAlive()) PassUpCommand(CCommandMessage(this, kMessageSizeBoxEnd));
}

void CPaneBuilder<CSizeBox>::ResolveSize(CWindow* context, CViewParams& params) {
  params.CompleteSize(kSide, kSide);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CSizeBox>::Build(CView* parent, CViewParams& params) {
  return new CSizeBox(parent, params);  // the parent owns it
}

}  // namespace Vantor
