// A drop-down list, or, when it is editable, one with a field to type in. The text that is typed is
// looked up among the items: the one that it names becomes current.
//
// A change of the current item comes as a CValMsg<std::uint32_t>, as from every pop-up menu. The
// field tells by plain CValueMessages that editing begins (kValueEditBegins), of each change
// (kValueCommitted) and of the end (kValueEditEnds); Enter also sends the identifier as a command.
#pragma once

#include "framework/panes/CRadioPopup.h"

namespace Vantor {

// The layout language's names.
enum EComboOption : std::uint32_t {
  kCombo_NoOptions = 0,
  kCombo_Editable = 1,
  kCombo_CustomItems = 2
};

class CComboBox : public CRadioPopup {
 public:
  CComboBox(CView* parent, CViewParams& params);
  ~CComboBox() override { Dispose(); }

  bool IsEditable() const { return field_; }

  virtual CString GetEditText() const;
  virtual void SetEditText(const CString& text, bool localize, bool redrawNow);
  virtual std::uint32_t FindItem(const CString& text) const;  // exactly, else in any case; 0: none
  virtual bool MatchTextToItem();                             // true: another item is current now
  virtual CString GetItemOrEditText(std::uint32_t number) const;

  // Moves on to the nearest item that can be chosen, unless this one can. False: there is none.
  virtual bool FindSelectable(std::uint32_t& number, bool backward) const;

  virtual CRect GetTextRect() const;      // without the button
  virtual CRect GetTextInterior() const;  // inside its frame
  virtual CRect GetButtonRect() const;

  void InsertItem(std::unique_ptr<CRadioPopupItem> item, std::uint32_t number, bool sync,
                  bool redraw) override;
  void SyncSelection(bool redraw) override;
  CPoint GetNaturalSize() const override { return GetSizeFor("00"); }
  CPoint GetPreferredSize() const override { return GetSizeFor("To Do"); }
  bool HandleValue(const CValueMessage& message) override;
  bool HandleKey(const CKeyboardMessage& message) override;

 protected:
  void Dispose() override;
  bool DrawItem(const DRAWITEMSTRUCT& request) override;
  bool HandleNotification(std::uint16_t notification) override;
  void SendSelectionMessage(std::uint32_t start, std::uint32_t former, std::uint32_t present,
                            bool tracking, bool post) override;

  // Which keys reach the text that is being typed: not those that FilterKey names, nor those that
  // HandleEditKey has handled, and only characters that AcceptChar admits. Unless it was handled, a
  // key that is kept out goes to the window; `passOn` sends it there in any case.
  virtual bool FilterKey(const CKeyboardMessage& message) const;
  virtual bool HandleEditKey(const CKeyboardMessage& message, bool& passOn);
  virtual bool AcceptChar(const CKeyboardMessage& message) const;

 private:
  class Field;
  CPoint GetSizeFor(const char* text) const;
  void TextChanged(std::uint32_t code);
  void StepItem(bool backward);

  Field* field_ = nullptr;  // a subview, over the text of the list
};

template <>
class CPaneBuilder<CComboBox> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
