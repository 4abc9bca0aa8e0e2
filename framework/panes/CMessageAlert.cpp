/*
 * Runs a modal alert whose window is fitted to its labels and texts. Run starts from a size
 * estimated by the number of buttons; CreateContent then measures the real labels, widens the
 * window if they need it, creates the views and lets FitTexts settle the height. A pressed button
 * comes back through HandleCommand, which keeps its identifier and asks for the window to close,
 * so that Run can hand the answer out. The pointers to views hold only while there is content,
 * while the state of the check box and the text of the prompt are kept in the alert itself.
 */
#include "framework/panes/CMessageAlert.h"

#include <algorithm>
#include <array>

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/layout/WindowBuilders.h"
#include "framework/menus/MenuMessages.h"
#include "framework/panes/CCheckButton.h"
#include "framework/panes/CEditString.h"
#include "framework/panes/CPushButton.h"
#include "framework/panes/CStaticText.h"
#include "framework/panes/CValMsg.h"
#include "platform/Drawing.h"

namespace Vantor {
namespace {

const CWindowBuilder<CAlert> builder("CAlert");

constexpr std::int32_t kMargin = 13;
constexpr std::int32_t kTextLeftWithIcon = 88;
constexpr std::int32_t kIconPlace = 26;
constexpr std::int32_t kButtonGap = 16;
constexpr std::int32_t kLeastButtonWidth = 80;
constexpr std::int32_t kTextToButtons = 8;
constexpr std::int32_t kTextToExplanation = 6;
constexpr std::int32_t kFirstTextHeight = 64;  // that the window is made for
constexpr std::int32_t kLeastTextHeight = 32;
constexpr std::int32_t kHeight = 118;
constexpr std::int32_t kPromptHeight = 32;  // with the room around it
constexpr std::int32_t kTextToPrompt = 10;

constexpr const char* kCheckBoxLabel = "$$$/Vantor/Alert/DontShowAgain=Don^}t show again";

// A null id marks an empty place, since the rows below are all four places long.
struct ButtonKind {
  const CNamedObjID* id = nullptr;
  const char* label = nullptr;
};
constexpr ButtonKind kOk{&kAlertOk, "$$$/Vantor/SystemAlert/OK=OK"};
constexpr ButtonKind kCancel{&kAlertCancel, "$$$/Vantor/SystemAlert/Cancel=Cancel"};
constexpr ButtonKind kYes{&kAlertYes, "$$$/Vantor/SystemAlert/Yes=Yes"};
constexpr ButtonKind kNo{&kAlertNo, "$$$/Vantor/SystemAlert/No=No"};
constexpr ButtonKind kYesToAll{&kAlertYesToAll, "$$$/Vantor/SystemAlert/YesToAll=Yes to All"};
constexpr ButtonKind kRetry{&kAlertRetry, "$$$/Vantor/SystemAlert/Retry=Retry"};
constexpr ButtonKind kAbort{&kAlertAbort, "$$$/Vantor/SystemAlert/Abort=Abort"};
constexpr ButtonKind kIgnore{&kAlertIgnore, "$$$/Vantor/SystemAlert/Ignore=Ignore"};
constexpr ButtonKind kSave{&kAlertSave, "$$$/Vantor/SystemAlert/Save=Save"};
constexpr ButtonKind kDontSave{&kAlertDontSave, "$$$/Vantor/SystemAlert/DontSave=Don^}t Save"};
constexpr ButtonKind kApply{&kAlertApply, "$$$/Vantor/SystemAlert/Apply=Apply"};
constexpr ButtonKind kDontApply{&kAlertDontApply, "$$$/Vantor/SystemAlert/DontApply=Don^}t Apply"};

// By EAlertButtons, from left to right.
constexpr std::array<ButtonKind, 4> kButtonRows[] = {
    {kOk},
    {kOk, kCancel},
    {kYes, kNo},
    {kYes, kNo, kCancel},
    {kRetry, kCancel},
    {kRetry, kIgnore, kAbort},
    {kSave, kDontSave, kCancel},
    {kApply, kDontApply},
    {kApply, kDontApply, kCancel},
    {kYes, kYesToAll, kNo, kCancel},
};

const std::array<ButtonKind, 4>& FindButtonRow(EAlertButtons buttons) {
  // A value outside the table, a negative one included, turns into a large index here and gets the
  // row with OK alone.
  const auto index = static_cast<std::size_t>(buttons);
  return kButtonRows[index < std::size(kButtonRows) ? index : 0];
}

LPCWSTR FindIcon(EAlertIcon icon) {
  switch (icon) {
    case EAlertIcon::kNone:
      return nullptr;
    case EAlertIcon::kQuestion:
      return IDI_QUESTION;
    case EAlertIcon::kWarning:
      return IDI_EXCLAMATION;
    case EAlertIcon::kError:
      return IDI_HAND;
    default:
      return IDI_ASTERISK;
  }
}

// An estimate made before there is a port to measure with; CreateContent corrects it when it is
// too small. Three buttons with an icon give 306 + 75 + 0 + 0 + 20 = 401, and with a check box as
// well 306 + 75 + 0 + 20 + 55 = 456. The tables are indexed from one and end at four buttons, so a
// longer row needs longer tables.
std::int32_t ComputeWidth(std::size_t buttons, bool hasIcon, bool hasCheckBox) {
  constexpr std::int32_t kForButton[] = {0, 0, 0, 20, 60};
  constexpr std::int32_t kForButtonBesideCheckBox[] = {0, 0, 20, 35, 5};
  std::int32_t width = 306 + (hasIcon || hasCheckBox ? 75 : 0);
  for (std::size_t i = 1; i <= buttons; ++i) {
    width += kForButton[i] + (hasCheckBox ? kForButtonBesideCheckBox[i] : 0);
  }
  return width;
}

const CFont& GetTextFont() { return *CDrawTools::Get()->GetUIFont(); }

}  // namespace

// What MeasureRow finds out about the bottom line. The width includes the gaps between the
// buttons, and CreateContent raises freeWidth when it widens the window.
struct CMessageAlert::Row {
  std::vector<std::int32_t> buttonWidths;
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::int32_t checkBoxWidth = 0;
  std::int32_t freeWidth = 0;  // for the buttons
};

CMessageAlert::CMessageAlert(CExecutable* parent, EAlertButtons buttons, EAlertIcon icon,
                             CString message, CString explanation, CString title,
                             CObjID defaultButton, bool showsCheckBox, bool checked, bool hasPrompt)
    : CAlert(parent,
             kWin_CanMove | kWin_CanTarget | (hasPrompt ? kWin_NoFeatures : kWin_CanBullseye), {},
             CObjID()),
      icon_(icon),
      message_(message.Localize()),
      explanation_(explanation.Localize()),
      title_(title.Localize()),
      defaultButton_(defaultButton),
      showsCheckBox_(showsCheckBox),
      checked_(checked),
      hasPrompt_(hasPrompt) {
  // Empty places are left out, so that buttons_.size() is the true number that ComputeWidth and
  // IsCancel count on.
  for (const ButtonKind& kind : FindButtonRow(buttons)) {
    if (kind.id) buttons_.push_back({*kind.id, CString(kind.label).Localize()});
  }
}

void CMessageAlert::Run(CObjID& result, bool* dontShowAgain) {
  // Cleared first, so that an alert closed without a button gives null and not the answer of an
  // earlier run.
  pressed_ = CObjID();
  if (dontShowAgain) {
    checked_ = *dontShowAgain;
    if (checkBox_) checkBox_->SetChecked(checked_);
  }
  const std::int32_t width =
      ComputeWidth(buttons_.size(), icon_ != EAlertIcon::kNone, showsCheckBox_);
  const std::int32_t height = kHeight + (hasPrompt_ ? kPromptHeight : 0);
  SetWindowState(CWindowState(kMonitor_Main, {width, height}, {-50, -33}));
  CAlert::Run();
  // HandleValue has kept checked_ up to date, so the check box itself is not needed any more. The
  // state is handed back whichever button was pressed, Cancel included.
  if (dontShowAgain) *dontShowAgain = checked_;
  result = pressed_;
}

void CMessageAlert::Run() {
  CObjID result;
  Run(result);
}

// Content

CRect CMessageAlert::GetBody() const {
  const CRect& content = GetContent();
  return {content.left + kMargin, content.top + kMargin, content.right - kMargin,
          content.bottom - kMargin};
}

std::int32_t CMessageAlert::GetTextLeft() const {
  return GetContent().left + (icon_ == EAlertIcon::kNone ? kMargin : kTextLeftWithIcon);
}

CMessageAlert::Row CMessageAlert::MeasureRow() const {
  CSystemPort& port = *GetPort();
  const CFont& font = GetTextFont();
  Row row;
  // Starts one gap below zero because the loop adds a gap for each button, one more than lies
  // between them: widths of 80 and 100 give -16 + 96 + 116 = 196.
  row.width = -kButtonGap;
  for (const Button& button : buttons_) {
    const std::int32_t width =
        port.GetTextWidth(button.label, font) + CPushButton::GetTextPadding();
    row.buttonWidths.push_back(std::max(width, kLeastButtonWidth));
    row.width += row.buttonWidths.back() + kButtonGap;
  }
  row.height = CPushButton::GetHeightForFont(port.GetFontInfo(font));
  row.freeWidth = GetBody().GetWidth();
  if (showsCheckBox_) {
    row.checkBoxWidth = port.GetTextWidth(CString(kCheckBoxLabel).Localize(), font) +
                        CCheckButton::GetTextPadding();
    // The check box shares the line with the buttons and begins where the texts do, so the buttons
    // get what is left to its right, less one gap.
    row.freeWidth = GetBody().right - GetTextLeft() - row.checkBoxWidth - kButtonGap;
  }
  return row;
}

void CMessageAlert::CreateContent() {
  if (!title_.IsEmpty()) SetTitle(title_);
  Row row = MeasureRow();
  if (row.freeWidth < row.width) {
    // Half of what is missing, rounded up, goes to each side, which keeps the window centred where
    // it was. If 7 are missing, each side gets 4 and the free width grows by 8, so the row is sure
    // to fit.
    const std::int32_t missing = (row.width - row.freeWidth + 1) / 2;
    AdjustClientRect({-missing, 0, missing, 0});
    row.freeWidth += 2 * missing;
  }
  // Counted up from the bottom. With the body ending at 105 and buttons 24 high, the texts end at
  // 105 - 24 - 8 = 73, or at 41 when a prompt comes between.
  const std::int32_t textBottom =
      GetBody().bottom - row.height - kTextToButtons - (hasPrompt_ ? kPromptHeight : 0);
  CreateTexts(textBottom);
  if (hasPrompt_) CreatePrompt(textBottom + kTextToPrompt);
  if (showsCheckBox_) CreateCheckBox(row.checkBoxWidth);
  CreateButtons(row);
  // Has to follow the creation of the views: it asks the texts for their natural heights, and the
  // resizing carries the other views along by their bindings.
  FitTexts();
  FitOnScreen(false);
}

void CMessageAlert::CreateTexts(std::int32_t bottom) {
  const CRect body = GetBody();
  CRect area = {GetTextLeft(), body.top, body.right, bottom};
  // With an explanation the message gets only the least height for now, and the explanation the
  // rest. FitTexts divides the room anew once both can be measured.
  if (!explanation_.IsEmpty()) area.bottom = area.top + kLeastTextHeight;
  messageText_ = new CStaticText(this, area, kView_NoOptions, kBind_Sizeable, CObjID(), message_,
                                 GetTextFont(), kAlign_Left, kAlign_Top, kStatic_Wrap);
  if (explanation_.IsEmpty()) return;
  area.top = area.bottom + kTextToExplanation;
  area.bottom = bottom;
  explanationText_ = new CStaticText(this, area, kView_NoOptions, kBind_XSizeable | kBind_Bottom,
                                     CObjID(), explanation_, *CDrawTools::Get()->GetUISmallFont(),
                                     kAlign_Left, kAlign_Top, kStatic_Wrap);
}

void CMessageAlert::CreatePrompt(std::int32_t top) {
  // Created without height, because only the finished view can tell its natural one. The text put
  // in is what promptText_ last held, so an earlier entry comes back.
  prompt_ = new CEditString(this, {GetTextLeft(), top, GetBody().right, top}, kView_NoOptions,
                            kBind_XSizeable | kBind_Bottom, kAlertPrompt, {1, 1, 1, 1},
                            kEdit_NoOptions, GetTextFont(), kAlign_Left, 0);
  prompt_->SetSize(prompt_->GetBounds().GetWidth(), prompt_->GetNaturalSize().y);
  prompt_->SetText(promptText_, false, false);
}

void CMessageAlert::CreateCheckBox(std::int32_t width) {
  const std::int32_t left = GetTextLeft();
  const std::int32_t bottom = GetBody().bottom;
  checkBox_ =
      new CCheckButton(this, {left, bottom - CCheckButton::GetHeight(), left + width, bottom},
                       kView_NoOptions, kBind_FixedBottomLeft, kAlertDontShowAgain, GetTextFont(),
                       kCheckBoxLabel, checked_ ? kOn : kOff);
}

// Without a button named so the last one stands for it, unless Enter presses that.
bool CMessageAlert::IsCancel(const Button& button) const {
  if (button.id == kAlertCancel) return true;
  // Of Yes and No, No becomes the cancel button unless it is the default; a single OK never does.
  // The addresses are compared, so the argument must be the element of buttons_ itself and not a
  // copy.
  return buttons_.size() > 1 && &button == &buttons_.back() && button.id != defaultButton_;
}

void CMessageAlert::CreateButtons(const Row& row) {
  const CRect body = GetBody();
  // The row stands flush right beside a check box. Without one it moves left by half of the spare
  // room: with 280 free and a row of 196, by 42.
  std::int32_t left = body.right - row.width;
  if (!showsCheckBox_) left -= (row.freeWidth - row.width) / 2;
  for (std::size_t i = 0; i < buttons_.size(); ++i) {
    Button& button = buttons_[i];
    const std::int32_t right = left + row.buttonWidths[i];
    button.view = new CPushButton(this, {left, body.bottom - row.height, right, body.bottom},
                                  kView_NoOptions, kBind_FixedBottomRight, button.id, GetTextFont(),
                                  button.label, button.id == defaultButton_, IsCancel(button));
    left = right + kButtonGap;
  }
}

// The window grows or shrinks with its texts.
void CMessageAlert::FitTexts() {
  std::int32_t height = messageText_->GetNaturalSize().y + 2;
  std::int32_t explanationHeight = 0;
  if (explanationText_) {
    explanationHeight = explanationText_->GetNaturalSize().y + 2;
    height += explanationHeight + kTextToExplanation;
  }
  const bool hasIcon = icon_ != EAlertIcon::kNone;
  // An icon keeps the texts at the full first height, so the window does not shrink around it.
  // With neither icon nor prompt the lower limit is 32; with a prompt alone there is none.
  if (hasIcon) height = std::max(height, kFirstTextHeight);
  if (!hasPrompt_) height = std::max(height, kLeastTextHeight);
  // The first size allows kFirstTextHeight for the texts, so only the difference counts: a need of
  // 90 adds 26, and one of 32 takes 32 away.
  ResizeBy(0, height - kFirstTextHeight);
  if (!explanationText_) return;
  // Read after the resizing, which has changed the frames. The explanation keeps its bottom edge
  // and gets just the height it needs; the message takes all that is left above, spare room
  // included.
  CRect frame = explanationText_->GetFrame();
  frame.top = frame.bottom - explanationHeight;
  explanationText_->SetFrame(frame);
  CRect above = messageText_->GetFrame();
  above.bottom = frame.top - kTextToExplanation;
  messageText_->SetFrame(above);
}

void CMessageAlert::DestroyContent() {
  // Only the views are forgotten. The identifiers and labels stay, as CreateContent makes the
  // buttons from them.
  for (Button& button : buttons_) button.view = nullptr;
  checkBox_ = nullptr;
  prompt_ = nullptr;
  messageText_ = explanationText_ = nullptr;
}

void CMessageAlert::Draw(const CDrawRequest& request) {
  CAlert::Draw(request);
  const LPCWSTR name = FindIcon(icon_);
  // LoadIconW gives out a shared system icon, which must not be destroyed here.
  const CSystemIcon icon{name ? LoadIconW(nullptr, name) : nullptr, GetSystemMetrics(SM_CXICON),
                         GetSystemMetrics(SM_CYICON)};
  if (!icon.handle) return;
  const CPoint place = GetBounds().GetTopLeft() + CPoint{kIconPlace, kIconPlace};
  GetPort()->DrawIcon(icon, {place.x, place.y, place.x + icon.width, place.y + icon.height});
}

// Answers

CView* CMessageAlert::FindFirstTabStopEntry() {
  // The prompt goes before the default button, so that the user can type at once. Buttons without
  // a view are passed over.
  if (prompt_) return prompt_;
  for (const Button& button : buttons_) {
    if (button.view && button.id == defaultButton_) return button.view;
  }
  return CAlert::FindFirstTabStopEntry();
}

// Only this window closes: those that it belongs to stay open.
bool CMessageAlert::HandleCommand(const CCommandMessage& message) {
  const auto isPressed = [&message](const Button& each) { return each.id == message.GetID(); };
  if (std::ranges::none_of(buttons_, isPressed)) return CAlert::HandleCommand(message);
  // Kept before the request to close, so that the answer is in place whenever the closing takes
  // effect.
  pressed_ = message.GetID();
  SetCloseRequest(true);
  return true;
}

bool CMessageAlert::HandleValue(const CValueMessage& message) {
  if (prompt_ && message.GetID() == kAlertPrompt) {
    // Copied at each change, because GetPromptText must still have the text when the view is gone.
    promptText_ = prompt_->GetText();
    return true;
  }
  const auto* change = dynamic_cast<const CValMsg<EButtonValue>*>(&message);
  // Both the type of the value and the identifier have to match; all else is left to the base
  // class.
  if (!change || message.GetID() != kAlertDontShowAgain) return CAlert::HandleValue(message);
  checked_ = change->GetValue() == kOn;
  return true;
}

// So that cut and paste reach the line.
bool CMessageAlert::HandleMenu(const CMenuMessage& message) {
  if (!hasPrompt_ || message.GetID().GetValue() != kMenuEdit.GetValue()) {
    return CAlert::HandleMenu(message);
  }
  message.Enable(true);
  return true;
}

}  // namespace Vantor
