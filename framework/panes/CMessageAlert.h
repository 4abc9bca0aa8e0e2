// A modal message with an icon, an explanation in smaller type, a line for the user to fill in, a
// check box that asks not to show it again, and up to four buttons.
//
//   CMessageAlert alert(process, EAlertButtons::kSaveDontSaveCancel, EAlertIcon::kWarning, message,
//                       explanation, title, kAlertOk);
//   CObjID answer;
//   alert.Run(answer);  // kAlertSave, kAlertDontSave, kAlertCancel (see StandardIDs.h)
#pragma once

#include "framework/foundation/StandardIDs.h"
#include "framework/foundation/SystemAlert.h"
#include "framework/window/CWindow.h"

namespace Vantor {

class CCheckButton;
class CEditString;
class CPushButton;
class CStaticText;

class CAlert : public CWindow {
 public:
  CAlert(CExecutable* parent, std::uint32_t options, const CWindowState& state, CObjID id)
      : CWindow(parent, kWin_Alert, options, state, id) {}
  ~CAlert() override { Dispose(); }
};

class CMessageAlert : public CAlert {
 public:
  // Texts may be localisable. The explanation and the title may be empty. Enter presses the button
  // with the identifier `defaultButton`.
  CMessageAlert(CExecutable* parent, EAlertButtons buttons, EAlertIcon icon, CString message,
                CString explanation, CString title, CObjID defaultButton,
                bool showsCheckBox = false, bool checked = false, bool hasPrompt = false);
  ~CMessageAlert() override { Dispose(); }

  // The result is what the pressed button is named after, null when the alert was closed without
  // one. `dontShowAgain` gives the state of the check box and receives the new one.
  void Run(CObjID& result, bool* dontShowAgain = nullptr);
  void Run() override;  // for whoever needs no answer

  const CString& GetPromptText() const { return promptText_; }  // what the user has filled in

  void Draw(const CDrawRequest& request) override;
  CView* FindFirstTabStopEntry() override;
  bool HandleCommand(const CCommandMessage& message) override;
  bool HandleValue(const CValueMessage& message) override;
  bool HandleMenu(const CMenuMessage& message) override;

 protected:
  void CreateContent() override;
  void DestroyContent() override;

 private:
  struct Button {
    CObjID id;
    CString label;
    CPushButton* view = nullptr;
  };
  struct Row;

  bool IsCancel(const Button& button) const;
  CRect GetBody() const;  // the content without its margins
  std::int32_t GetTextLeft() const;
  Row MeasureRow() const;
  void CreateTexts(std::int32_t bottom);
  void CreatePrompt(std::int32_t top);
  void CreateCheckBox(std::int32_t width);
  void CreateButtons(const Row& row);
  void FitTexts();

  EAlertIcon icon_;
  CString message_;
  CString explanation_;
  CString title_;
  std::vector<Button> buttons_;  // as they stand, from left to right
  CObjID defaultButton_;
  CObjID pressed_;
  bool showsCheckBox_;
  bool checked_;
  bool hasPrompt_;
  CString promptText_;

  // While there is a native window.
  CStaticText* messageText_ = nullptr;
  CStaticText* explanationText_ = nullptr;
  CEditString* prompt_ = nullptr;
  CCheckButton* checkBox_ = nullptr;
};

}  // namespace Vantor
