// A text field over the system's own. While it holds the keyboard it is in edit mode; Enter, or the
// loss of the keyboard, commits the text.
//
// It tells its supervisor by a CValueMessage of its identifier: that editing has begun, each change
// by the user, and the commit. Enter also sends the identifier as a command.
#pragma once

#include <functional>

#include "framework/panes/CSystemControl.h"
#include "framework/window/CTimer.h"

namespace Vantor {

// The layout language's names.
enum EEditOption : std::uint32_t {
  kEdit_NoOptions = 0,
  kEdit_MultiLine = 0x1,
  kEdit_AutoGrow = 0x2,  // grows with its text
  kEdit_NoFrame = 0x4,
  kEdit_ReadOnly = 0x8,
  kEdit_Password = 0x10,
  kEdit_CanScroll = 0x20,      // with a scroll bar, when it has several lines
  kEdit_ReturnIsEnter = 0x40,  // commits also then
  kEdit_IgnoreFKeys = 0x80,
  kEdit_NoRangeAlert = 0x100,  // for number fields
};

class CEditString : public CSystemControl, public CTimer {
 public:
  CEditString(CView* parent, CViewParams& params);
  CEditString(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
              CObjID id, const CRect& whiteSpace, std::uint32_t textOptions, const CFont& font,
              std::int32_t align, std::int32_t maxCharacters);
  CEditString(CView* parent, CViewParams& params, const CRect& frame, const CRect& whiteSpace,
              std::uint32_t options, std::uint32_t binding, CObjID id, std::uint32_t textOptions,
              const CFont& font, std::int32_t align, std::int32_t maxCharacters);
  ~CEditString() override;

  virtual bool IsEditing() const;
  virtual void SetEditing(bool editing);

  CString GetText() const override;
  using CSystemControl::SetText;  // localises
  virtual void SetText(const CString& text, bool localize, bool redrawNow);
  virtual std::int32_t GetTextLength() const;
  virtual bool CanInsertCharacter() const;

  virtual bool HasSelection() const;
  virtual void GetSelection(std::uint32_t& start, std::uint32_t& end) const;
  virtual void SetSelection(std::int32_t start, std::int32_t end);  // -1: the end of the text
  virtual void SelectAll() { SetSelection(0, -1); }
  virtual std::int32_t GetLineCount() const;

  virtual bool IsAutoGrow() const;
  virtual void SetAutoGrow(bool grow);
  virtual void SetGrowLimits(std::int32_t anchor, std::int32_t minWidth, std::int32_t maxWidth,
                             std::int32_t minLines, std::int32_t maxLines);

  // Asked at each commit; false refuses it. Live: the field keeps the keyboard.
  using Validator = std::function<bool(CEditString& field, bool live)>;
  virtual void SetValidator(Validator validator);

  virtual void SetReturnIsEnter(bool on);
  virtual void SetIgnoreFKeys(bool on);
  virtual void SetNoRangeAlert(bool on);

  // Which keys the field leaves to the window.
  virtual void SetTabExits(bool on);
  virtual void SetEnterExits(bool on);
  virtual void SetReturnExits(bool on);
  virtual void SetEscapeExits(bool on);
  virtual void SetLeftRightExits(bool on);
  virtual void SetUpDownExits(bool on);
  virtual void SetRejectedCharExits(bool on);  // characters that AcceptsKey refuses

  virtual bool CanUndo() const;
  virtual bool CanPaste() const;
  virtual void Undo();
  virtual void Cut();
  virtual void Copy();
  virtual void Paste();
  virtual void Clear();

  virtual bool Commit();  // false when the validator refuses

 protected:
  virtual void NotifyEditBegin();
  virtual void NotifyChanged();  // the user has changed the text
  virtual bool AcceptsKey(const CKeyboardMessage& message) const;
  virtual bool IsExitKey(const CKeyboardMessage& message) const;
};

template <>
class CPaneBuilder<CEditString> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
