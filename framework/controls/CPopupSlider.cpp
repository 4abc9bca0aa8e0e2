/*
 * Holds a number behind a button and lets a slider in a pop-up change it. The first press makes
 * the pop-up, and each opening hands it the current value and limits. Its changes come back
 * through HandleValue, which stores them and passes them up in the button's name; its closing
 * comes back through HandleCommand, which ends the pressed look. The number is thus kept on both
 * sides, and SetValues updates both.
 */
#include "framework/controls/CPopupSlider.h"

#include "framework/controls/DrawButtonFace.h"
#include "framework/foundation/Rects.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/panes/CValMsg.h"

namespace Vantor {
namespace {

// HandlePrimaryDown moves the pop-up by this many pixels, depending on the placement: a menuX of 0
// gives 3 * (1 - 0) = 3, 0.5 gives 0 and 1 gives -3. menuY works likewise.
constexpr std::int32_t kPopupFrame = 3;

const CPaneBuilder<CPopupSlider> builder("CPopupSlider");

}  // namespace

CPopupSlider::CPopupSlider(CView* parent, CViewParams& params)
    : CPane(parent, params, params.GetFrameInterior(parent),
            params.GetViewOptions(0, 0, kView_Target | kView_InvalidOnActivate),
            params.GetViewBinding(0), params.GetViewID({})),
      CSliderControl(params.GetNumberValue(0), params.GetNumberMinimum(0),
                     params.GetNumberMaximum(0)),
      graphic_(CreateButtonFace(params)),
      look_(params),
      icon_(params.GetIcon()),
      iconOffset_(params.GetIconOffset({})),
      placement_(params) {
  ClampValue();
}

void CPopupSlider::Dispose() {
  // The pop-up was made with a pointer to this pane, so it goes while the pane is still whole. A
  // second call finds nothing to reset.
  popup_.reset();
  CPane::Dispose();
}

void CPopupSlider::SetValues(const CNumber& value, const CNumber& minimum, const CNumber& maximum) {
  StoreValues(value, minimum, maximum);
  // Passes on what has been stored, not the arguments, so that both sides agree even if
  // StoreValues has adjusted them.
  if (popup_) popup_->SetValues(GetValue(), GetMinimum(), GetMaximum());
}

// The pop-up

void CPopupSlider::SetState(std::uint32_t flags, bool redrawNow) {
  if (flags == flags_) return;
  flags_ = flags;
  RefreshAll(redrawNow);
}

void CPopupSlider::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (!CanAct()) {
    // Even a button that can't act closes other pop-ups, but not the one it stands in, if its
    // window is one.
    CPopup::CloseAllExcept(dynamic_cast<CPopup*>(GetWindow()), false);
    return;
  }
  if (!popup_) popup_ = std::make_unique<CSliderPopup>(this, kPopupSliderPopup, look_);
  if (popup_->IsOpen()) {
    CPopup::CloseThrough(popup_.get(), false);  // whose notice brings back the normal look
    return;
  }

  SetState(flags_ | kPressed, true);
  // SetValues passes over a pop-up that doesn't exist yet, so one made just now has to get the
  // values here.
  popup_->SetValues(GetValue(), GetMinimum(), GetMaximum());
  // The pop-up's own frame doesn't cover the button.
  const CPoint frame{static_cast<std::int32_t>(kPopupFrame * (1 - 2 * placement_.menuX)),
                     static_cast<std::int32_t>(kPopupFrame * (1 - 2 * placement_.menuY))};
  popup_->OpenFor(*this, event, placement_.GetAnchor(GetBounds()) + frame, placement_.menuX,
                  placement_.menuY, KeepFraction);
}

bool CPopupSlider::HandleCommand(const CCommandMessage& message) {
  // Other pop-ups can send the same message, so the source has to match too.
  if (message.GetID() != kMessagePopupClosed || !popup_ || message.GetSource() != popup_.get()) {
    return false;
  }
  SetState(flags_ & ~kPressed, true);
  return true;
}

bool CPopupSlider::HandleValue(const CValueMessage& message) {
  const auto* change = dynamic_cast<const CValMsg<CNumber>*>(&message);
  if (!change || message.GetID() != kPopupSliderPopup) return false;
  // StoreValues rather than SetValues, which would send the value back to the pop-up it came from.
  StoreValues(change->GetValue(), GetMinimum(), GetMaximum());
  PassUpValue(CValMsg<CNumber>(this, GetID(), *change));
  return true;
}

// The button

CPoint CPopupSlider::GetNaturalSize() const {
  const CRect insets = graphic_->GetInsets();
  const CRect outsets = graphic_->GetOutsets();
  const bool hasIcon = icon_.GetWidth() > 0;
  // An icon 16 wide with insets of 4 and outsets of 1 on each side gives 16 + 8 + 2 = 26. Without
  // an icon the graphic's default size takes its place.
  const std::int32_t width = hasIcon ? icon_.GetWidth() : graphic_->GetDefaultWidth();
  const std::int32_t height = hasIcon ? icon_.GetHeight() : graphic_->GetDefaultHeight();
  return {width + insets.left + insets.right + outsets.left + outsets.right,
          height + insets.top + insets.bottom + outsets.top + outsets.bottom};
}

void CPopupSlider::Draw(const CDrawRequest& request) {
  // The state has to be set before the face is drawn, and the content rectangle is read only after
  // that.
  graphic_->SetState(IsEnabledNow(), IsActive(), flags_ & kPressed, flags_ & kRollover);
  if (DrawButtonFace(*this, *graphic_, request)) DrawIcon(request, graphic_->GetContentRect());
}

void CPopupSlider::DrawIcon(const CDrawRequest&, const CRect& content) {
  GetPort()->DrawPicture(
      icon_.GetStateImage(IsEnabledNow(), IsActive(), flags_ & kPressed, flags_ & kRollover),
      GetMiddle(content) + iconOffset_, 0.5, 0.5, KeepFraction);
}

void CPaneBuilder<CPopupSlider>::ResolveSize(CWindow* context, CViewParams& params) {
  CompleteFaceSize(params);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CPopupSlider>::Build(CView* parent, CViewParams& params) {
  return new CPopupSlider(parent, params);
}

}  // namespace Vantor
