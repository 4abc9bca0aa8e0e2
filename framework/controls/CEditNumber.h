// A text field for a number inside a range. Each edit of the text becomes the value at once; the
// text itself is put in order when editing ends. The Up and Down keys step the value, and a label
// that is dragged scrubs it.
//
// It sends CValMsg<CNumber>. A series of changes that belong together begins with kValueEdited or
// kValueChangeBegins and ends with kValueEditEnds, kValueStepped or kValueCommitted;
// kValueChangeEnds closes a drag that ended where it began.
//
// A blank field shows no text: the things that it stands for have no common value. It becomes a
// number again when the user turns to it.
#pragma once

#include <functional>
#include <optional>

#include "framework/panes/CEditString.h"
#include "framework/panes/CSliderControl.h"

namespace Vantor {

// The layout language's names.
enum ENumberFormat : std::uint32_t {
  kNumber_Default = 0,
  kNumber_Integer = 0,
  kNumber_Decimal = 0x1,       // up to as many decimals as the field has digits
  kNumber_FixedDecimal = 0x2,  // always as many
  kNumber_PadInteger = 0x4,    // integers with at least as many digits
  kNumber_ShowPlus = 0x8,
  kNumber_WrapAround = 0x10,  // a step beyond the maximum goes on from the minimum
};

class CEditNumber : public CEditString {
 public:
  CEditNumber(CView* parent, CViewParams& params);
  CEditNumber(CView* parent, const CRect& frame, const CRect& whiteSpace, std::uint32_t options,
              std::uint32_t binding, CObjID id, std::uint32_t textOptions, const CFont& font,
              std::int32_t align, std::int32_t maxCharacters, std::uint32_t numberFormat,
              std::int32_t decimalDigits, const CNumber& value, const CNumber& minimum,
              const CNumber& maximum, const CNumber& minorIncrement, const CNumber& majorIncrement);
  ~CEditNumber() override { Dispose(); }

  // What the program sets is told to nobody. The value the field has already leaves a text alone
  // that is being typed.
  const CNumber& GetValue() const { return value_; }
  virtual CNumber GetMinimum() const { return minimum_; }
  virtual CNumber GetMaximum() const { return maximum_; }
  virtual void SetValue(const CNumber& value);
  virtual void SetMinimum(const CNumber& minimum) { SetRange(minimum, maximum_); }
  virtual void SetMaximum(const CNumber& maximum) { SetRange(minimum_, maximum); }
  virtual void SetRange(const CNumber& minimum, const CNumber& maximum);
  virtual void SetValueAndRange(const CNumber& value, const CNumber& minimum,
                                const CNumber& maximum);

  virtual bool IsBlank() const { return blank_; }
  virtual void SetBlank(bool blank);

  virtual void SetDecimal(bool on) { SetFormat(kNumber_Decimal, on); }
  virtual void SetFixedDecimal(bool on) { SetFormat(kNumber_FixedDecimal, on); }
  virtual void SetPadInteger(bool on) { SetFormat(kNumber_PadInteger, on); }
  virtual void SetShowPlus(bool on) { SetFormat(kNumber_ShowPlus, on); }
  virtual void SetDecimalDigits(std::int32_t count);

  // The step of an arrow key and of a pixel of scrubbing; the major one with Shift.
  virtual void SetMinorIncrement(const CNumber& step) { minorIncrement_ = step; }
  virtual void SetMajorIncrement(const CNumber& step) { majorIncrement_ = step; }
  virtual CNumber StepValue(const CNumber& value, const CNumber& delta) const;
  virtual void StepBy(const CNumber& delta);
  virtual void StepDown(const CNumber& delta) { StepBy(-delta); }

  bool CanScrub() const override { return IsUsable(); }
  void Scrub(const CMouseButtonEvent& event, std::int32_t steps, std::uint32_t phase) override {
    Scrub(event, steps, phase, true);
  }
  virtual void Scrub(const CMouseButtonEvent& event, std::int32_t steps, std::uint32_t phase,
                     bool takesTarget);

  // Between values and texts. A hook that answers false leaves it to the field.
  using FormatHook = std::function<bool(CEditNumber& field, CString& text, const CNumber& value)>;
  using ParseHook = std::function<bool(CEditNumber& field, const CString& text, CNumber& value)>;
  virtual const FormatHook& GetFormatHook() const { return formatHook_; }
  virtual const ParseHook& GetParseHook() const { return parseHook_; }
  virtual void SetFormatHook(FormatHook hook) { formatHook_ = std::move(hook); }
  virtual void SetParseHook(ParseHook hook) { parseHook_ = std::move(hook); }
  virtual CString FormatValue(const CNumber& value) const;
  virtual std::optional<CNumber> ParseText(const CString& text) const;  // none: it is no number
  // What the text stands for, perhaps out of the range. One that is no number leaves the last one
  // that the field has shown.
  virtual CNumber ReadValue();
  virtual CNumber UpdateValue();  // the same, made the field's value

  virtual bool ShowRangeAlert();  // false when it was not the time for it

  void Revert();  // gives back the number that stood there before the user typed
  bool Commit() override;
  bool AllowResign(bool force) override;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;

 protected:
  void NotifyChanged() override;
  bool AcceptsKey(const CKeyboardMessage& message) const override;
  KeyAnswer HandleEditKey(const CKeyboardMessage& message) override;
  void OnTargetGained() override;
  void OnUserTargeted() override;

 private:
  bool IsInRange(const CNumber& value) const { return minimum_ <= value && value <= maximum_; }
  void SetFormat(std::uint32_t bit, bool on);
  void ShowValue();
  void EndBlank();
  void MoveTo(const CNumber& value);
  void Report(std::uint32_t code, const CNumber& former);
  void ReportScrub(const CMouseButtonEvent& event, std::uint32_t code, const CNumber& former);

  CNumber value_;
  CNumber minimum_;
  CNumber maximum_;
  CNumber minorIncrement_;
  CNumber majorIncrement_;
  CNumber scrubStart_ = 0;
  std::uint32_t format_;
  std::int32_t decimalDigits_;
  bool blank_ = false;
  CString shownText_;  // what the field wrote last: it may say less than its value
  CNumber shownValue_ = 0;
  FormatHook formatHook_;
  ParseHook parseHook_;
};

template <>
class CPaneBuilder<CEditNumber> : public CPaneBuilder<CEditString> {
 public:
  using CPaneBuilder<CEditString>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
