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

  // A text that the program sets is told to nobody, and is selected.
  void SetText(const CString& text) override { SetText(text, true, false); }
  virtual void SetText(const CString& text, bool localize, bool redrawNow);
  virtual std::int32_t GetTextLength() const;  // in characters
  virtual bool CanInsertCharacter() const;

  virtual bool HasSelection() const;
  virtual void GetSelection(std::uint32_t& start, std::uint32_t& end) const;  // in UTF-16 units
  virtual void SetSelection(std::int32_t start, std::int32_t end);  // -1: the end of the text
  virtual void SelectAll() { SetSelection(0, -1); }
  virtual std::int32_t GetLineCount() const;

  // The widths are those of the text. The anchor is the point that stays: 0 to 2 the top left,
  // middle and right, 3 to 5 the middle of the height, 6 to 8 the bottom.
  virtual bool IsAutoGrow() const;
  virtual void SetAutoGrow(bool grow);
  virtual void SetGrowLimits(std::int32_t anchor, std::int32_t minWidth, std::int32_t maxWidth,
                             std::int32_t minLines, std::int32_t maxLines);

  // Asked at each commit; false refuses it. Live: the field keeps the keyboard.
  using Validator = std::function<bool(CEditString& field, bool live)>;
  virtual void SetValidator(Validator validator);
  virtual void ClearValidator() { SetValidator(nullptr); }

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

  // Undoing is left to the document: its changes come from live fields.
  virtual bool CanUndo() const { return false; }
  virtual bool CanPaste() const;
  virtual void Undo();
  virtual void Cut();
  virtual void Copy();
  virtual void Paste();
  virtual void Clear();

  virtual bool Commit();                           // false when the validator refuses
  bool IsTelling() const { return telling_ > 0; }  // a message of the field is under way

  // The size of a field for what a layout says of its text, with a frame and white space around it.
  static CPoint MeasureField(CSystemPort& port, const CViewParams& params, const CFont& font,
                             const CRect& frame, const CRect& whiteSpace);
  static constexpr CRect kFrame = {2, 2, 2, 2};

  CPoint GetMinSize() const override;
  CPoint GetNaturalSize() const override;
  const CBrush* GetBackgroundBrush(CPoint& patternOrigin) const override;
  void AdjustCursor(const CEventInfo& event) override;
  void Activate() override;
  void Deactivate() override;
  bool HandleMenu(const CMenuMessage& message) override;
  bool HandleCommand(const CCommandMessage& message) override;

 protected:
  // While one lives, neither changes of the text nor commits are told.
  class Silence {
   public:
    explicit Silence(CEditString& field);
    ~Silence();

   private:
    CViewWatch watch_;
    CEditString& field_;
    bool before_;
  };
  bool IsSilent() const { return Has(kSilent); }
  bool HasNoRangeAlert() const { return Has(kNoRangeAlert); }

  // All that the field tells goes up by these.
  bool Tell(const CValueMessage& message);
  bool Tell(const CCommandMessage& message);

  virtual void NotifyEditBegin();
  virtual void NotifyChanged();  // the user has changed the text
  virtual void EndEdit() { Commit(); }
  virtual bool SendCommand();                                      // true: somebody has answered it
  virtual bool AcceptsKey(const CKeyboardMessage& message) const;  // to be typed into the text
  virtual bool IsExitKey(const CKeyboardMessage& message) const;

  // What the field does with a key before the native control gets it.
  enum class KeyAnswer { kUnhandled, kHandled, kToWindow };
  virtual KeyAnswer HandleEditKey(const CKeyboardMessage& message);

  void Dispose() override;
  bool HandleNotification(std::uint16_t notification) override;
  LRESULT HandleKeyMessage(const NativeMessage& message) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnTargetGained() override;
  void OnTargetLost() override;
  void OnUserTargeted() override { SelectAll(); }

 private:
  enum Flag : std::uint32_t {
    kEditing = 0x1,
    kMultiLine = 0x2,
    kAutoGrow = 0x4,
    kFramed = 0x8,
    kReadOnly = 0x10,
    kPassword = 0x20,
    kScrollBar = 0x40,
    kReturnIsEnter = 0x80,
    kIgnoreFKeys = 0x100,
    kTabExits = 0x200,
    kEnterExits = 0x400,
    kReturnExits = 0x800,
    kEscapeExits = 0x1000,
    kLeftRightExits = 0x2000,
    kUpDownExits = 0x4000,
    kRejectedCharExits = 0x8000,
    kSilent = 0x10000,
    kNoRangeAlert = 0x80000,
  };
  static std::uint32_t ToFlags(std::uint32_t textOptions);
  bool Has(std::uint32_t flag) const { return flags_ & flag; }
  void Set(std::uint32_t flag, bool on) { flags_ = on ? flags_ | flag : flags_ & ~flag; }

  void Create();
  void SendNotice(std::uint32_t code);
  CPoint Measure(const CString& text) const;

  struct EditCommand;
  static const EditCommand kEditCommands[];
  static const EditCommand* FindEditCommand(CCommandID id);
  bool CanCut() const { return !Has(kReadOnly) && HasSelection(); }

  void FitToText();
  void FitWidth();
  void FitHeight();

  std::uint32_t flags_;
  std::uint32_t telling_ = 0;
  CRect whiteSpace_;
  std::int32_t align_;
  std::int32_t maxCharacters_;  // that can be typed; below 1: any number
  std::int32_t growAnchor_ = 0;
  std::int32_t minGrowWidth_ = 3;
  std::int32_t maxGrowWidth_ = 128;
  std::int32_t minGrowLines_ = 1;
  std::int32_t maxGrowLines_ = 3;
  Validator validator_;
};

template <>
class CPaneBuilder<CEditString> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
