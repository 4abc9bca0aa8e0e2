/*
 * Runs a native EDIT control as a text field with an edit mode of its own. Gaining the keyboard,
 * being enabled or being activated can start that mode; losing any of these ends it through
 * EndEdit and Commit, which asks the validator and then sends the closing notice. Messages go up
 * through Tell, and a Silence holds back change notices and nested commits. A validator or a
 * receiver may destroy the field, so code that goes on after such a call first asks a CViewWatch.
 */
#include "framework/panes/CEditString.h"

#include <algorithm>

#include "framework/draw/CCursor.h"
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/foundation/CMessage.h"
#include "framework/window/CProcess.h"
#include "platform/Controls.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

const CPaneBuilder<CEditString> builder("CEditString");

constexpr std::uint32_t kForcedOptions = kView_TabStop | kView_InvalidOnActivate;
constexpr CRect kUsualWhiteSpace = {1, 1, 1, 1};
constexpr std::int32_t kMargin = 1;  // beside the text, inside of the frame

// Windows gives the blink time in milliseconds, the timer wants seconds: 530 becomes 0.53.
double GetBlinkSeconds() { return GetCaretBlinkTime() / 1000.0; }

}  // namespace

// Translates layout bits into the field's own flags. kEdit_NoFrame has the opposite sense of
// kFramed and so stays out of the table. With kEdit_MultiLine and kEdit_ReadOnly, 0x9, the result
// is 0x121A: the two exits set by default, the frame, and those two flags.
std::uint32_t CEditString::ToFlags(std::uint32_t textOptions) {
  static constexpr struct {
    std::uint32_t option, flag;
  } kRows[] = {
      {kEdit_MultiLine, kMultiLine},     {kEdit_AutoGrow, kAutoGrow},
      {kEdit_ReadOnly, kReadOnly},       {kEdit_Password, kPassword},
      {kEdit_CanScroll, kScrollBar},     {kEdit_ReturnIsEnter, kReturnIsEnter},
      {kEdit_IgnoreFKeys, kIgnoreFKeys}, {kEdit_NoRangeAlert, kNoRangeAlert},
  };
  std::uint32_t flags = kTabExits | kEscapeExits;
  if (!(textOptions & kEdit_NoFrame)) flags |= kFramed;
  for (const auto& row : kRows) {
    if (textOptions & row.option) flags |= row.flag;
  }
  return flags;
}

CEditString::CEditString(CView* parent, CViewParams& params)
    : CEditString(parent, params, params.GetFrameInterior(parent),
                  params.GetWhiteSpace(kUsualWhiteSpace), params.GetViewOptions(0),
                  params.GetViewBinding(0), params.GetViewID(CObjID()), params.GetTextOptions(0),
                  params.GetTextFont(), params.GetTextAlignX(0), params.GetMaxCharacters(0)) {}

CEditString::CEditString(CView* parent, const CRect& frame, std::uint32_t options,
                         std::uint32_t binding, CObjID id, const CRect& whiteSpace,
                         std::uint32_t textOptions, const CFont& font, std::int32_t align,
                         std::int32_t maxCharacters)
    : CSystemControl(parent, frame, {}, options | kForcedOptions, binding, id, font),
      CTimer(GetBlinkSeconds(), nullptr),
      flags_(ToFlags(textOptions)),
      whiteSpace_(whiteSpace),
      align_(align),
      maxCharacters_(maxCharacters) {
  Create();
}

// The constructor it delegates to has finished by the time this body runs, so the native control
// exists and the grow members hold their defaults. Those are passed as fallbacks, for example 3
// and 128 for the widths.
CEditString::CEditString(CView* parent, CViewParams& params, const CRect& frame,
                         const CRect& whiteSpace, std::uint32_t options, std::uint32_t binding,
                         CObjID id, std::uint32_t textOptions, const CFont& font,
                         std::int32_t align, std::int32_t maxCharacters)
    : CEditString(parent, frame, options, binding, id, whiteSpace, textOptions, font, align,
                  maxCharacters) {
  params.ApplyTips(*this);
  CEditString::SetGrowLimits(
      params.GetGrowAnchor(growAnchor_), params.GetMinGrowWidth(minGrowWidth_),
      params.GetMaxGrowWidth(maxGrowWidth_), params.GetMinGrowLines(minGrowLines_),
      params.GetMaxGrowLines(maxGrowLines_));
}

void CEditString::Create() {
  // From here on the white space includes the frame: the usual 1 on each side becomes 3.
  if (Has(kFramed)) {
    whiteSpace_ = {whiteSpace_.left + kFrame.left, whiteSpace_.top + kFrame.top,
                   whiteSpace_.right + kFrame.right, whiteSpace_.bottom + kFrame.bottom};
  }
  // A multi-line control without ES_AUTOHSCROLL wraps its lines at the field's width; a single
  // line scrolls sideways instead.
  DWORD style = Has(kMultiLine) ? ES_MULTILINE | ES_AUTOVSCROLL : ES_AUTOHSCROLL;
  if (Has(kMultiLine) && Has(kScrollBar)) style |= WS_VSCROLL;
  if (align_ == kAlign_Center) style |= ES_CENTER;
  if (align_ == kAlign_Right) style |= ES_RIGHT;
  if (Has(kReadOnly)) style |= ES_READONLY;
  if (Has(kPassword)) style |= ES_PASSWORD;
  CreateNative(u"EDIT", style, Has(kFramed) ? WS_EX_CLIENTEDGE : 0);
  if (!GetNativeControl()) return;
  // The low word is the left margin and the high word the right one, so the value is 0x10001.
  SendMessageW(GetNativeControl(), EM_SETMARGINS, EC_LEFTMARGIN | EC_RIGHTMARGIN,
               kMargin | kMargin << 16);
  ShowNative();
  FitToText();
}

CEditString::~CEditString() { Dispose(); }

// The text that goes with the field is committed by nobody.
void CEditString::Dispose() {
  // The edit flag is cleared directly because SetEditing(false) would commit. If the base class
  // then takes the keyboard away, SetEditing finds nothing to end.
  flags_ = (flags_ | kSilent) & ~kEditing;
  Stop();
  CSystemControl::Dispose();
}

// Edit mode

bool CEditString::IsEditing() const { return Has(kEditing); }

// The flag changes before anybody is told, so a nested call with the same value returns at once.
// The notice or commit comes last because it may destroy the field; no member may be touched after
// it.
void CEditString::SetEditing(bool editing) {
  if (editing == IsEditing()) return;
  Set(kEditing, editing);
  editing ? Start() : Stop();
  editing ? NotifyEditBegin() : EndEdit();
}

void CEditString::OnTargetGained() {
  CSystemControl::OnTargetGained();
  if (IsActive()) SetEditing(true);
}

void CEditString::OnTargetLost() {
  // Ending the edit mode commits, and whoever hears of it may delete this field. The base class is
  // called only if it survived; OnDisable and Deactivate follow the same order.
  const CViewWatch watch(this);
  SetEditing(false);
  if (watch.IsAlive()) CSystemControl::OnTargetLost();
}

// Catches up when the field already was active and held the keyboard. If editing has begun before,
// SetEditing ignores the call.
void CEditString::OnEnable() {
  CSystemControl::OnEnable();
  if (IsActive() && IsTarget()) SetEditing(true);
}

void CEditString::OnDisable() {
  const CViewWatch watch(this);
  SetEditing(false);
  if (watch.IsAlive()) CSystemControl::OnDisable();
}

void CEditString::Activate() {
  CSystemControl::Activate();
  if (IsEnabledNow() && IsTarget()) SetEditing(true);
}

void CEditString::Deactivate() {
  const CViewWatch watch(this);
  SetEditing(false);
  if (watch.IsAlive()) CSystemControl::Deactivate();
}

// What it tells

CEditString::Silence::Silence(CEditString& field)
    : watch_(&field), field_(field), before_(field.IsSilent()) {
  field.Set(kSilent, true);
}

// Restores the former state instead of clearing the flag, so an inner Silence does not end an
// outer one. The field may be gone by now.
CEditString::Silence::~Silence() {
  if (watch_.IsAlive()) field_.Set(kSilent, before_);
}

bool CEditString::Tell(const CValueMessage& message) {
  const CViewWatch watch(this);
  // A counter and not a bool, since a receiver can cause the field to send another message before
  // this one returns.
  ++telling_;
  const bool answered = PassUpValue(message);
  if (watch.IsAlive()) --telling_;
  return answered;
}

bool CEditString::Tell(const CCommandMessage& message) {
  const CViewWatch watch(this);
  ++telling_;
  const bool answered = PassUpCommand(message);
  if (watch.IsAlive()) --telling_;
  return answered;
}

void CEditString::SendNotice(std::uint32_t code) {
  if (!GetID().IsNull()) Tell(CValueMessage(this, GetID(), code));
}

void CEditString::NotifyEditBegin() { SendNotice(kValueEditBegins); }

void CEditString::NotifyChanged() {
  if (!IsSilent()) SendNotice(kValueEdited);
}

bool CEditString::Commit() {
  // A commit that comes from inside the validator, or while the field is being disposed of, ends
  // here and counts as accepted.
  if (IsSilent()) return true;
  const CViewWatch watch(this);
  // Text that the validator sets raises no change notice. SendNotice does not look at the silence
  // itself, so the closing notice below still goes out.
  const Silence silence(*this);
  const CProcess* process = CProcess::GetProcess();
  const bool live = process && process->IsAppActive() && IsUsable();
  // Running a copy keeps the function alive even if it calls SetValidator or destroys the field.
  const Validator validator = validator_;  // which may be replaced by itself
  const bool valid = !validator || validator(*this, live);
  if (valid && watch.IsAlive()) SendNotice(kValueEditEnds);
  return valid;
}

bool CEditString::SendCommand() {
  return !GetID().IsNull() && Tell(CCommandMessage(this, GetID()));
}

bool CEditString::HandleNotification(std::uint16_t notification) {
  if (notification == EN_SETFOCUS) SwitchTarget(true);
  if (notification == EN_CHANGE) {
    // The size is fitted first, so the receiver of the notice finds it up to date; the notice
    // comes last as it may destroy the field.
    FitToText();
    NotifyChanged();
  }
  return false;
}

// The text

void CEditString::SetText(const CString& text, bool localize, bool redrawNow) {
  CString shown = text;
  if (localize) shown.Localize();
  // Compared after localizing, so an equal text is not written again. The selection and the redraw
  // below happen in either case.
  if (!(shown == GetText())) {
    const Silence silence(*this);
    if (GetNativeControl()) SetWindowTextW(GetNativeControl(), shown.ToWide().c_str());
    // Windows sends no EN_CHANGE when the text of a multi-line control is set this way, so the
    // fitting cannot be left to HandleNotification.
    FitToText();
  }
  SelectAll();
  if (IsShown()) RefreshAll(redrawNow);
}

std::int32_t CEditString::GetTextLength() const {
  return static_cast<std::int32_t>(GetText().GetLength());
}

// The selection will give way to the character.
bool CEditString::CanInsertCharacter() const {
  if (maxCharacters_ < 1) return true;
  std::uint32_t start, end;
  GetSelection(start, end);
  // The selection counts UTF-16 units, so it is cut out of the wide text, while the limit counts
  // characters of the CString. With limit 5 and the text Hello, nothing can be typed; with units 1
  // to 3 selected, 3 characters remain and one more fits.
  std::u16string text = GetText().ToWide();
  // Both ends are held to the text's length, since erase throws when it starts beyond the end.
  const std::size_t from = std::min<std::size_t>(start, text.size());
  text.erase(from, std::min<std::size_t>(end, text.size()) - from);
  return CString(text).GetLength() < static_cast<std::uint32_t>(maxCharacters_);
}

bool CEditString::HasSelection() const {
  std::uint32_t start, end;
  GetSelection(start, end);
  return end > start;
}

void CEditString::GetSelection(std::uint32_t& start, std::uint32_t& end) const {
  DWORD first = 0, last = 0;
  if (GetNativeControl()) {
    // The pointers deliver full 32-bit positions; the message's return value has room for just 16
    // bits each. Without a native control both stay 0.
    SendMessageW(GetNativeControl(), EM_GETSEL, reinterpret_cast<WPARAM>(&first),
                 reinterpret_cast<LPARAM>(&last));
  }
  start = first;
  end = last;
}

void CEditString::SetSelection(std::int32_t start, std::int32_t end) {
  if (GetNativeControl()) {
    SendMessageW(GetNativeControl(), EM_SETSEL, static_cast<WPARAM>(start), end);
  }
}

std::int32_t CEditString::GetLineCount() const {
  if (!Has(kMultiLine) || !GetNativeControl()) return 1;
  const LRESULT count = SendMessageW(GetNativeControl(), EM_GETLINECOUNT, 0, 0);
  return std::max(static_cast<std::int32_t>(count), 1);
}

// A null validator accepts every text, which is how ClearValidator works.
void CEditString::SetValidator(Validator validator) { validator_ = std::move(validator); }

// How it behaves

void CEditString::SetReturnIsEnter(bool on) { Set(kReturnIsEnter, on); }
void CEditString::SetIgnoreFKeys(bool on) { Set(kIgnoreFKeys, on); }
void CEditString::SetNoRangeAlert(bool on) { Set(kNoRangeAlert, on); }
void CEditString::SetTabExits(bool on) { Set(kTabExits, on); }
void CEditString::SetEnterExits(bool on) { Set(kEnterExits, on); }
void CEditString::SetReturnExits(bool on) { Set(kReturnExits, on); }
void CEditString::SetEscapeExits(bool on) { Set(kEscapeExits, on); }
void CEditString::SetLeftRightExits(bool on) { Set(kLeftRightExits, on); }
void CEditString::SetUpDownExits(bool on) { Set(kUpDownExits, on); }
void CEditString::SetRejectedCharExits(bool on) { Set(kRejectedCharExits, on); }

const CBrush* CEditString::GetBackgroundBrush(CPoint& patternOrigin) const {
  patternOrigin = {};
  return CDrawTools::Get()->GetWindowBrush();
}

void CEditString::AdjustCursor(const CEventInfo& event) {
  // The strip at the right edge that is as wide as a system scroll bar shows the arrow. With a
  // right edge of 200 and a width of 17, it starts at x = 183.
  const bool onBar =
      Has(kScrollBar) && event.location.x >= GetBounds().right - GetSystemMetrics(SM_CXVSCROLL);
  const bool onText = CanAct() && !onBar;
  (onText ? CSystemCursor::GetIBeam() : CSystemCursor::GetArrow()).Set();
}

}  // namespace Vantor
