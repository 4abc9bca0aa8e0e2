#include "framework/panes/CStaticText.h"

#include <algorithm>

#include "framework/draw/CCursor.h"
#include "framework/draw/CSystemPort.h"
#include "framework/draw/CTheme.h"
#include "framework/foundation/CMessage.h"
#include "framework/window/CTracker.h"
#include "framework/window/CWindow.h"

namespace Vantor {
namespace {

constexpr std::int32_t kScrubCursor = 25066;
constexpr std::uint32_t kScrubIdle = 9;
constexpr std::int32_t kMargin = 1;  // free on the left and on the right

// A label that is given less to wrap in than the first is measured as if it had the second.
constexpr std::int32_t kLeastWrapWidth = 17;
constexpr std::int32_t kUsualWrapWidth = 256;

// The text colour of group boxes in the "BUTTON" theme.
constexpr std::int32_t kGroupBox = 4;
constexpr std::int32_t kNormalState = 1;
constexpr std::int32_t kTextColor = 3803;

const CPaneBuilder<CStaticText> builder("CStaticText");

// With its margins, in lines no wider than the width or, for 0, in one.
CPoint MeasureText(CSystemPort& port, const CString& text, const CFont& font, TextStyle style,
                   std::int32_t wrapWidth) {
  const std::int32_t lineHeight = port.GetFontInfo(font).GetLineHeight();
  if (wrapWidth == 0) return {port.GetTextWidth(text, font, style) + 2 * kMargin, lineHeight};
  const CPoint size = port.GetTextSize(text, font, wrapWidth, style | kTextWrap);
  return {size.x + 2 * kMargin, std::max(size.y, lineHeight)};
}

}  // namespace

CStaticText::CStaticText(CView* parent, CViewParams& params)
    : CPane(parent, params, kView_InvalidOnActivate),
      text_(params.GetText({})),
      font_(params.GetTextFont()),
      alignX_(params.GetTextAlignX(kAlign_Default)),
      alignY_(params.GetTextAlignY(kAlign_Default)),
      trim_(params.GetTextTrim(kTrim_None)),
      hotKeyID_(params.GetObjID("hotkey_id", CObjID())),
      scrubID_(params.GetObjID("scrub_id", CObjID())),
      wrap_(params.GetStaticOptions(0) & kStatic_Wrap),
      groupTitle_(params.GetStaticOptions(0) & kStatic_GroupTitle) {
  text_.Localize();
  UpdateMnemonic();
}

CStaticText::CStaticText(CView* parent, const CRect& frame, std::uint32_t options,
                         std::uint32_t binding, CObjID id, const CString& text, const CFont& font,
                         std::int32_t alignX, std::int32_t alignY, std::uint32_t staticOptions)
    : CPane(parent, frame, options | kView_InvalidOnActivate, binding, id),
      text_(text),
      font_(font),
      alignX_(alignX),
      alignY_(alignY),
      wrap_(staticOptions & kStatic_Wrap),
      groupTitle_(staticOptions & kStatic_GroupTitle) {
  text_.Localize();
}

// What it shows

void CStaticText::SetText(const CString& text, bool now) {
  text_ = text;
  text_.Localize();
  if (!hotKeyID_.IsNull()) UpdateMnemonic();
  measuredWidth_ = -1;
  RefreshAll(now);
}

void CStaticText::SetFont(const CFont& font, bool now) {
  font_ = font;
  measuredWidth_ = -1;
  RefreshAll(now);
}

void CStaticText::SetAlignX(std::int32_t align, bool now) {
  alignX_ = align;
  RefreshAll(now);
}

void CStaticText::SetAlignY(std::int32_t align, bool now) {
  alignY_ = align;
  RefreshAll(now);
}

void CStaticText::SetTrim(std::int32_t trim, bool now) {
  trim_ = trim;
  RefreshAll(now);
}

void CStaticText::SetHotKeyID(CObjID id, bool now) {
  hotKeyID_ = id;
  UpdateMnemonic();
  measuredWidth_ = -1;
  RefreshAll(now);
}

void CStaticText::SetScrubID(CObjID id, bool now) {
  scrubID_ = id;
  RefreshAll(now);
}

void CStaticText::SetWrap(bool wrap, bool now) {
  wrap_ = wrap;
  measuredWidth_ = -1;
  RefreshAll(now);
}

void CStaticText::SetGroupTitle(bool on, bool now) {
  groupTitle_ = on;
  RefreshAll(now);
}

void CStaticText::UpdateMnemonic() { SetMnemonic(hotKeyID_.IsNull() ? 0 : text_.GetMnemonic()); }

// Size

CPoint CStaticText::GetMinSize() const {
  const std::int32_t width = GetContent().GetWidth() - 2 * kMargin;
  if (GetPort() && measuredWidth_ != std::max(width, 0)) {
    measuredWidth_ = std::max(width, 0);
    naturalSize_ = Measure(width);
  }
  return naturalSize_;
}

CPoint CStaticText::Measure(std::int32_t width) const {
  const std::int32_t wrapWidth = !wrap_ ? 0 : width < kLeastWrapWidth ? kUsualWrapWidth : width;
  return MeasureText(*GetPort(), text_, font_, GetTextStyle(), wrapWidth);
}

// Drawing

void CStaticText::Draw(const CDrawRequest& request) {
  CSystemPort& port = *GetPort();
  UsesDrawBuffer() ? CView::Draw(request) : DrawParentBackground(request);

  CRect rect = GetContent();
  rect.left += kMargin;
  rect.right -= kMargin;
  const bool enabled = CanAct();
  TextStyle style = GetTextStyle();
  if (!enabled) style |= kTextDisabled;
  const CWindow* window = const_cast<CStaticText*>(this)->GetWindow();
  if (!window || !window->ShowsAccelerators()) style |= kTextHideMnemonics;

  CFont font = font_;
  if (groupTitle_ && enabled) {
    const CTheme theme(port, u"BUTTON");
    if (theme.IsOpen()) font.SetColor(theme.GetColor(kGroupBox, kNormalState, kTextColor));
  }
  if (wrap_) {
    port.DrawTextBox(text_, rect, font, alignX_, style);
    return;
  }
  CString shown = text_;
  port.TrimText(shown, font, rect.GetWidth(), trim_, style);
  port.DrawTextInRect(shown, rect, font, alignX_, alignY_, style);
}

// The views it serves

CPane* CStaticText::FindTarget(CObjID id) const {
  CView* parent = GetParentView();
  if (id.IsNull() || !parent) return nullptr;
  if (auto* ancestor = dynamic_cast<CPane*>(FindAncestorByID(id, true))) return ancestor;
  return dynamic_cast<CPane*>(parent->FindSubviewByID(id));
}

bool CStaticText::HandleMnemonic(const CKeyboardMessage& message) {
  CPane* target = FindHotKeyTarget();
  return target && target != this && target->HandleMnemonic(message);
}

bool CStaticText::CanScrubTarget() const {
  const CPane* target = FindScrubTarget();
  return target && target->IsUsable() && target->CanScrub();
}

void CStaticText::AdjustCursor(const CEventInfo&) {
  const bool scrubs = CanAct() && CanScrubTarget();
  (scrubs ? CSystemCursor::Get<kScrubCursor>() : CSystemCursor::GetArrow()).Set();
}

void CStaticText::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (!CanAct() || !CanScrubTarget()) return;
  CViewTracker(this, TracksIdle() ? kTrack_Idle : 0U).Track(event);
}

void CStaticText::ScrubTarget(const CViewTracker& tracker, std::int32_t amount,
                              std::uint32_t phase) const {
  CPane* target = FindScrubTarget();
  if (!target) return;
  CMouseButtonEvent event = tracker.GetStart();
  static_cast<CEventInfo&>(event) = tracker.GetEvent();
  target->Scrub(event, amount, phase);
}

bool CStaticText::TrackStart(CViewTracker& tracker) {
  ScrubTarget(tracker, 0, kValueChangeBegins);
  return true;
}

bool CStaticText::TrackMove(CViewTracker& tracker, bool, bool modifiersChanged) {
  const std::int32_t amount = tracker.GetEvent().location.x - tracker.GetPrevious().location.x;
  if (modifiersChanged || amount != 0) ScrubTarget(tracker, amount, kValueChanging);
  return true;
}

bool CStaticText::TrackIdle(CViewTracker&, const CEventInfo&) {
  if (CPane* target = FindScrubTarget()) {
    target->PassUpValue(CValueMessage(this, GetID(), kScrubIdle));
  }
  return true;
}

void CStaticText::TrackEnd(CViewTracker& tracker, bool) {
  ScrubTarget(tracker, 0, kValueChangeEnds);
}

// From layouts

void CPaneBuilder<CStaticText>::RegisterConstants(CViewParams& params) {
  params.DefineConstants(
      {NAMED(kStatic_NoOptions), NAMED(kStatic_Wrap), NAMED(kStatic_GroupTitle)});
}

void CPaneBuilder<CStaticText>::ResolveSize(CWindow* context, CViewParams& params) {
  const bool hasWidth = params.IsGiven(LayoutField::kWidth);
  if (!hasWidth || !params.IsGiven(LayoutField::kHeight)) {
    CSystemPort& port = *context;
    const CFont font = params.GetTextFont();
    const TextStyle style =
        params.GetObjID("hotkey_id", CObjID()).IsNull() ? 0U : TextStyle{kTextMnemonics};
    CString text = params.GetText({});
    text.Localize();
    std::int32_t wrapWidth = 0;
    if (params.GetStaticOptions(0) & kStatic_Wrap) {
      const std::int32_t width = params.GetField(LayoutField::kWidth) - 2 * kMargin;
      // Too little to wrap in gives one line.
      wrapWidth = !hasWidth                                         ? kUsualWrapWidth
                  : width > 2 * port.GetFontInfo(font).maximumWidth ? width
                                                                    : 0;
    }
    const CPoint size = MeasureText(port, text, font, style, wrapWidth);
    params.CompleteSize(size.x + params.GetPadWidth(0), size.y + params.GetPadHeight(0));
  }
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CStaticText>::Build(CView* parent, CViewParams& params) {
  return new CStaticText(parent, params);  // the parent owns it
}

}  // namespace Vantor
