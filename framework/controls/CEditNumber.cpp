/*
 * Keeps a number behind a line of editable text: the number is shown formatted, and the text is
 * parsed, rounded and pinned to the range. ShowValue records the text together with the exact
 * value behind it, so ReadValue can return full precision for text that has not changed. value_ is
 * the pinned number that messages carry, while the text may be out of range until Commit or
 * AllowResign rewrites it. Arrow keys and scrubbing share StepValue and MoveTo. Several methods
 * hold a CViewWatch, since a message, a target switch or the alert may end the field's life
 * midway.
 */
#include "framework/controls/CEditNumber.h"

#include <algorithm>
#include <cmath>

#include "framework/foundation/NumberText.h"
#include "framework/foundation/Numeric.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/foundation/SystemAlert.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/panes/CValMsg.h"
#include "framework/window/CProcess.h"
#include "framework/window/CWindow.h"

namespace Vantor {
namespace {

const CPaneBuilder<CEditNumber> builder("CEditNumber");

// These bounds are the default range of a field from a layout, and also the limits that
// FormatValue needs before it converts to a 32-bit integer.
constexpr CNumber kLowest = INT32_MIN;
constexpr CNumber kHighest = INT32_MAX;

// With two digits, 3.14159 becomes 314.159, then 314, then 3.14. If scaling overflows, the value
// comes back unrounded rather than as infinity or NaN.
CNumber RoundTo(const CNumber& value, std::int32_t digits) {
  const CNumber scale = std::pow(10.0, digits);
  const CNumber rounded = RoundNearest(value * scale) / scale;
  return std::isfinite(rounded) ? rounded : value;
}

}  // namespace

CEditNumber::CEditNumber(CView* parent, CViewParams& params)
    : CEditString(parent, params, params.GetFrameInterior(parent),
                  params.GetWhiteSpace({1, 1, 1, 1}), params.GetViewOptions(0),
                  params.GetViewBinding(0), params.GetViewID(CObjID()),
                  params.GetTextOptions(0, kEdit_MultiLine), params.GetTextFont(),
                  params.GetTextAlignX(0), params.GetMaxCharacters(0)),
      value_(params.GetPlainNumberValue(0)),
      minimum_(params.GetPlainNumberMinimum(kLowest)),
      maximum_(params.GetPlainNumberMaximum(kHighest)),
      minorIncrement_(params.GetIncrement(1)),
      majorIncrement_(params.GetMajorIncrement()),
      format_(params.GetNumberFormat(0)),
      decimalDigits_(params.GetDecimalDigits(2)) {
  SetRejectedCharExits(true);
  // Pinning comes first, since ShowValue records value_ as the number behind the text.
  PinNumber(value_, minimum_, maximum_);
  ShowValue();
}

CEditNumber::CEditNumber(CView* parent, const CRect& frame, const CRect& whiteSpace,
                         std::uint32_t options, std::uint32_t binding, CObjID id,
                         std::uint32_t textOptions, const CFont& font, std::int32_t align,
                         std::int32_t maxCharacters, std::uint32_t numberFormat,
                         std::int32_t decimalDigits, const CNumber& value, const CNumber& minimum,
                         const CNumber& maximum, const CNumber& minorIncrement,
                         const CNumber& majorIncrement)
    : CEditString(parent, frame, options, binding, id, whiteSpace, textOptions & ~kEdit_MultiLine,
                  font, align, maxCharacters),
      value_(value),
      minimum_(minimum),
      maximum_(maximum),
      minorIncrement_(minorIncrement),
      majorIncrement_(majorIncrement),
      format_(numberFormat),
      decimalDigits_(decimalDigits) {
  SetRejectedCharExits(true);
  PinNumber(value_, minimum_, maximum_);
  ShowValue();
}

void CPaneBuilder<CEditNumber>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({NAMED(kNumber_Default), NAMED(kNumber_Integer), NAMED(kNumber_Decimal),
                          NAMED(kNumber_FixedDecimal), NAMED(kNumber_PadInteger),
                          NAMED(kNumber_ShowPlus), NAMED(kNumber_WrapAround)});
}

CView* CPaneBuilder<CEditNumber>::Build(CView* parent, CViewParams& params) {
  return new CEditNumber(parent, params);  // the parent owns it
}

// The value

void CEditNumber::SetValue(const CNumber& value) {
  CNumber pinned = value;
  PinNumber(pinned, minimum_, maximum_);
  // Leaves the user's text alone while it already stands for this value: a half-typed "2." would
  // otherwise be replaced by the formatted 2.
  if (pinned == value_ && IsEditing()) return;
  value_ = pinned;
  ShowValue();
}

void CEditNumber::SetRange(const CNumber& minimum, const CNumber& maximum) {
  if (minimum != minimum_ || maximum != maximum_) SetValueAndRange(value_, minimum, maximum);
}

void CEditNumber::SetValueAndRange(const CNumber& value, const CNumber& minimum,
                                   const CNumber& maximum) {
  // The limits must be in place first, because SetValue pins to them.
  minimum_ = minimum;
  maximum_ = maximum;
  SetValue(value);
}

void CEditNumber::ShowValue() {
  CString text;
  // A blank field shows empty text but keeps value_. The hook has the first say, and its text
  // counts only if it returns true.
  if (!blank_ && !(formatHook_ && formatHook_(*this, text, value_))) text = FormatValue(value_);
  // The pair that ReadValue relies on: 3.14159 shown as "3.14" still reads back as 3.14159.
  shownText_ = text;
  shownValue_ = value_;
  SetText(text, false, false);
}

// The field's own text stands for its value with all decimals.
CNumber CEditNumber::ReadValue() {
  const CString text = GetText();
  // The result is not pinned, so that callers can tell whether the text was out of range. Text
  // that can't be parsed counts as the value last shown.
  if (blank_ || text == shownText_) return shownValue_;
  CNumber value;
  if (parseHook_ && parseHook_(*this, text, value)) return value;
  return ParseText(text).value_or(shownValue_);
}

CNumber CEditNumber::UpdateValue() {
  // With a range of 0 to 10, the text "12" sets value_ to 10. The text itself stays until
  // ShowValue runs.
  value_ = ReadValue();
  PinNumber(value_, minimum_, maximum_);
  return value_;
}

// Texts

CString CEditNumber::FormatValue(const CNumber& value) const {
  CString text;
  if (format_ & kNumber_Decimal) {
    text = FormatLocalNumber(value, decimalDigits_, format_ & kNumber_FixedDecimal);
  } else {
    // Converting a double beyond the 32-bit range to an integer is undefined, hence the clamp
    // before the cast.
    const CNumber limited = std::clamp(RoundNearest(value), kLowest, kHighest);
    text = FormatInteger(static_cast<std::int32_t>(limited));
    const auto length = static_cast<std::int32_t>(text.GetLength());
    // Here decimalDigits_ is the least length, a minus sign included: with 4, the number 7 becomes
    // "0007" and -7 becomes "-007".
    if ((format_ & kNumber_PadInteger) && length < decimalDigits_) {
      const std::uint32_t behindSign = limited < 0 ? 1 : 0;
      text.ReplaceChars(text.GetPos(behindSign), 0, '0', decimalDigits_ - length);
    }
  }
  if ((format_ & kNumber_ShowPlus) && value > 0) text.PrependChar('+');
  return text;
}

// As exact as the field will show it.
std::optional<CNumber> CEditNumber::ParseText(const CString& text) const {
  const std::optional<double> number = ParseLocalNumber(text);
  if (!number) return std::nullopt;
  // Without decimals "7.6" is read as 8, the same number that the field will then display.
  return RoundTo(*number, format_ & kNumber_Decimal ? decimalDigits_ : 0);
}

void CEditNumber::SetFormat(std::uint32_t bit, bool on) {
  if (on == bool(format_ & bit)) return;
  // The text must be read under the old format, since ParseText rounds by it. A typed "2.75" with
  // two decimals then shows as "3" once decimals are off, but keeps 2.75 behind it.
  UpdateValue();
  // Flipping is enough, as the test above has shown that the bit differs; it takes a single bit.
  format_ ^= bit;
  ShowValue();
}

void CEditNumber::SetDecimalDigits(std::int32_t count) {
  if (count == decimalDigits_) return;
  // Reads the text with the old number of digits, so that lowering the count doesn't round what
  // was typed.
  UpdateValue();
  decimalDigits_ = count;
  ShowValue();
}

// The blank state

void CEditNumber::SetBlank(bool blank) {
  if (blank == blank_) return;
  CWindow* window = blank && IsTarget() ? GetWindow() : nullptr;
  const CViewWatch watch(this);
  // The target is given up while blank_ is still false, so that ReadValue can still take the typed
  // text. The switch may destroy the field, hence the check after it.
  if (window) window->SwitchTarget(true);
  if (!watch.IsAlive()) return;
  blank_ = blank;
  SetTargetLevels(true, true, !blank);
  ShowValue();
}

void CEditNumber::EndBlank() {
  SetBlank(false);
  InvalidateAll();
  // The number was kept while the field was blank, so this message carries the same value as new
  // and as former.
  if (!GetID().IsNull()) Report(kValueCommitted, value_);
}

void CEditNumber::HandlePrimaryDown(const CMouseButtonEvent&) {
  if (blank_ && CanAct()) EndBlank();
}

void CEditNumber::OnTargetGained() {
  const CViewWatch watch(this);
  CEditString::OnTargetGained();
  if (watch.IsAlive() && blank_) EndBlank();
}

void CEditNumber::OnUserTargeted() {
  UpdateValue();
  ShowValue();
}

// Messages

void CEditNumber::Report(std::uint32_t code, const CNumber& former) {
  // Without a scrub there is no separate starting value, so the former one fills both places.
  // ReportScrub passes scrubStart_ as the last.
  Tell(CValMsg<CNumber>(this, GetID(), code, value_, former, former));
}

void CEditNumber::ReportScrub(const CMouseButtonEvent& event, std::uint32_t code,
                              const CNumber& former) {
  Tell(CValMsg<CNumber>(this, event.modifiers, event.time, GetID(), code, value_, former,
                        scrubStart_));
}

// Editing

void CEditNumber::NotifyChanged() {
  if (IsSilent()) return;
  const CNumber former = value_;
  // Compares pinned values: with a maximum of 10, going from "12" to "123" leaves value_ at 10 and
  // sends nothing. The text isn't reformatted here, which would disturb typing.
  if (UpdateValue() != former && !GetID().IsNull()) Report(kValueEdited, former);
}

bool CEditNumber::Commit() {
  // Has to be asked before the next two lines, which replace the text by a value within the range.
  const bool inRange = IsInRange(ReadValue());
  UpdateValue();
  ShowValue();
  if (IsSilent()) return true;
  const CViewWatch watch(this);
  // Only an alert that was really shown refuses the commit; when it is held back, the pinned value
  // is accepted quietly.
  const bool refused = !inRange && ShowRangeAlert();
  if (watch.IsAlive() && !GetID().IsNull()) Report(kValueEditEnds, value_);
  return !refused;
}

void CEditNumber::Revert() {
  // Goes back to the text last shown by ShowValue. NotifyChanged then reads the exact value behind
  // it and reports it if value_ had moved.
  SetText(shownText_, false, false);
  NotifyChanged();
}

bool CEditNumber::AllowResign(bool force) {
  if (IsInRange(ReadValue())) return true;
  UpdateValue();
  ShowValue();
  // A forced resign skips the alert but still leaves the pinned value in the field.
  return force || !ShowRangeAlert();
}

bool CEditNumber::AcceptsKey(const CKeyboardMessage& message) const {
  if (!CEditString::AcceptsKey(message)) return false;
  const CKeyStroke& stroke = message.GetStroke();
  if (stroke.IsControlChar() || stroke.IsDigit()) return true;
  // Signs are admitted only where the range has a use for them. The test looks at the key and not
  // at its place in the text, so "1-2" can be typed and is left to the parser.
  if (stroke.character == '-') return minimum_ < 0;
  if (stroke.character == '+') return (format_ & kNumber_ShowPlus) && maximum_ >= 0;
  return (format_ & kNumber_Decimal) && stroke.IsDecimalPoint();
}

CEditString::KeyAnswer CEditNumber::HandleEditKey(const CKeyboardMessage& message) {
  const bool up = message.IsKeyDown(EKeyCode::kUp);
  if (!up && !message.IsKeyDown(EKeyCode::kDown)) return CEditString::HandleEditKey(message);
  const CNumber step = message.GetModifiers().HasShift() ? majorIncrement_ : minorIncrement_;
  up ? StepBy(step) : StepDown(step);
  return KeyAnswer::kHandled;
}

// Stepping and scrubbing

CNumber CEditNumber::StepValue(const CNumber& value, const CNumber& delta) const {
  CNumber result = value + delta;
  if (!(format_ & kNumber_WrapAround)) {
    // Written as a negation so that NaN, which fails every comparison, ends at the minimum too.
    if (!(result >= minimum_)) return minimum_;
    return std::min(result, maximum_);
  }
  // The limits may be given in reverse order, so they are sorted before the span is taken.
  const auto [low, high] = std::minmax(minimum_, maximum_);
  const CNumber span = high - low;
  if (!(span > 0)) return minimum_;
  // Wraps the distance from the low end, not the value itself: from 0 to 360, a step of 20 from
  // 350 arrives at 10.
  result = Wrap(result - low, span);
  return std::isfinite(result) ? result + low : minimum_;
}

void CEditNumber::MoveTo(const CNumber& value) {
  // Ends the blank state without the kValueCommitted of EndBlank, as the callers send messages of
  // their own.
  SetBlank(false);
  SetValue(value);
  RefreshAll(true);
}

void CEditNumber::StepBy(const CNumber& delta) {
  const CNumber former = value_;
  const CNumber next = StepValue(former, delta);
  // A step against a limit ends here, with no redraw and no message.
  if (next == former) return;
  MoveTo(next);
  Report(kValueStepped, former);
}

void CEditNumber::Scrub(const CMouseButtonEvent& event, std::int32_t steps, std::uint32_t phase,
                        bool takesTarget) {
  const CViewWatch watch(this);
  // Every phase but these two starts a scrub, and scrubStart_ then stays fixed as the value to
  // compare with at the end.
  const bool begins = phase != kValueChanging && phase != kValueChangeEnds;
  if (begins) scrubStart_ = value_;
  if (takesTarget && IsReady() && !IsTarget() && !SwitchTargetByUser(SupressesSurrenders())) return;
  if (!watch.IsAlive()) return;

  if (begins) return ReportScrub(event, kValueChangeBegins, value_);
  if (phase == kValueChangeEnds) {
    if (value_ != scrubStart_) ReportScrub(event, kValueCommitted, scrubStart_);
    // A listener to kValueCommitted may have destroyed the field.
    if (watch.IsAlive()) ReportScrub(event, kValueChangeEnds, scrubStart_);
    return;
  }
  const CNumber former = value_;
  const CNumber step = event.modifiers.HasShift() ? majorIncrement_ : minorIncrement_;
  // Steps count from the current value, so a caller passes those since its last call, not since
  // the start. From 2, three steps of 0.5 lead to 3.5.
  const CNumber next = StepValue(former, steps * step);
  if (next != former) MoveTo(next);
  ReportScrub(event, kValueChanging, former);
}

// The alert. The field shows the nearest value by then.

bool CEditNumber::ShowRangeAlert() {
  CProcess* process = CProcess::GetProcess();
  if (HasNoRangeAlert() || !process || !process->IsAppActive() || !IsUsable()) return false;
  CString message =
      "$$$/Vantor/Alert/OutOfRange/Message=A value between ^0 and ^1 is^rrequired. "
      "Closest value inserted.";
  // The limits go in after localizing, because the translated text holds the ^0 and ^1 that they
  // replace.
  message.Localize().ExpandCarriageReturns();
  message.ReplaceParam(0, FormatLocalNumber(minimum_));
  message.ReplaceParam(1, FormatLocalNumber(maximum_));
  CString title = process->GetProcessName();
  if (title.IsEmpty()) title = "$$$/Vantor/Alert/OutOfRange/Title=Out of Range";

  // A popup or floating window is passed over in favour of the window that owns it; the search may
  // end with none.
  CWindow* owner = GetWindow();
  while (owner && (owner->IsPopup() || owner->IsFloating())) owner = owner->GetOwnerWindow();
  // Keeps the field silent while the alert is up: a Commit that comes in meanwhile returns early,
  // with no message and no second alert.
  const Silence silence(*this);
  ShowSystemAlert(EAlertButtons::kOk, EAlertIcon::kError, EAlertModality::kApplication, message,
                  CString(), title, kAlertOk, owner ? owner->GetHandle() : nullptr);
  return true;
}

}  // namespace Vantor
