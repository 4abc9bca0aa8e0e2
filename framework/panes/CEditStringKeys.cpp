// The keys and menu commands of text fields.
#include "framework/foundation/StandardIDs.h"
#include "framework/foundation/SystemAlert.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/menus/MenuMessages.h"
#include "framework/panes/CEditString.h"
#include "platform/Clipboard.h"
#include "platform/Controls.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

// Matched against each letter of the key table in HandleEditKey.
constexpr CKeyModifiers kCommandKey(CKeyModifiers::kCommand);

// The second unit of a character whose first has been typed.
bool EndsPair(std::uint32_t unit) { return unit >= 0xDC00 && unit <= 0xDFFF; }

}  // namespace

// Keys

bool CEditString::AcceptsKey(const CKeyboardMessage& message) const {
  return message.GetID() == kMessageKeyChar;
}

// HandleKeyMessage asks this before any editing, so an exit key reaches CSystemControl even if the
// field could use it itself. Arrows are looked for in the key-down message because they produce no
// character; the other exits are looked for in the character message.
bool CEditString::IsExitKey(const CKeyboardMessage& message) const {
  const CKeyStroke& stroke = message.GetStroke();
  if (message.GetID() == kMessageKeyDown) {
    return (Has(kLeftRightExits) && stroke.IsHorizontalArrow()) ||
           (Has(kUpDownExits) && stroke.IsVerticalArrow());
  }
  if (message.GetID() != kMessageKeyChar) return false;
  // Return and Enter are told apart by their character, so a field can let go of the keyboard on
  // one and not on the other.
  return (Has(kTabExits) && stroke.character == '\t') ||
         (Has(kEnterExits) && stroke.character == 3 && stroke.IsEnter()) ||
         (Has(kReturnExits) && stroke.character == '\r') ||
         (Has(kEscapeExits) && stroke.IsEscape()) ||
         (Has(kRejectedCharExits) && !AcceptsKey(message));
}

// Tells HandleKeyMessage what is left to do: nothing (kHandled), let the native control have the
// key (kUnhandled), or pass it to CSystemControl (kToWindow).
CEditString::KeyAnswer CEditString::HandleEditKey(const CKeyboardMessage& message) {
  // Each row has a letter that counts with the command key and a function key that does the same;
  // kNone means that there is no such key.
  static constexpr struct {
    EKeyCode letter, functionKey;
    void (CEditString::*perform)();
  } kKeys[] = {
      {EKeyCode::kX, EKeyCode::kF2, &CEditString::Cut},
      {EKeyCode::kC, EKeyCode::kF3, &CEditString::Copy},
      {EKeyCode::kV, EKeyCode::kF4, &CEditString::Paste},
      {EKeyCode::kA, EKeyCode::kNone, &CEditString::SelectAll},
  };
  for (const auto& key : kKeys) {
    const bool isFunctionKey = key.functionKey != EKeyCode::kNone && !Has(kIgnoreFKeys) &&
                               message.IsKeyDown(key.functionKey);
    if (!isFunctionKey && !message.Matches(key.letter, kCommandKey, true)) continue;
    (this->*key.perform)();
    // Also when the command had nothing to do, as Cut without a selection. The native control must
    // not act on the same key again.
    return KeyAnswer::kHandled;
  }

  if (!message.IsEnter()) return KeyAnswer::kUnhandled;
  // In a field with several lines Return belongs to the native control, which breaks the line,
  // unless kReturnIsEnter makes it commit.
  const bool breaksLine = Has(kMultiLine) && !Has(kReturnIsEnter);
  if (breaksLine && message.GetStroke().character == '\r') return KeyAnswer::kUnhandled;
  // Whoever has moved the keyboard on doesn't want the key there.
  const CViewWatch watch(this);
  // Commit can end in the view being gone, so the watch is asked before IsEditing touches a
  // member. A commit that fails uses up the key, and no command is sent.
  if (!Commit() || !watch.IsAlive() || !IsEditing()) return KeyAnswer::kHandled;
  const bool answered = SendCommand();
  return answered || !watch.IsAlive() || !IsEditing() ? KeyAnswer::kHandled : KeyAnswer::kToWindow;
}

// Exit keys and keys without editing go straight to CSystemControl. The rest passes through
// HandleEditKey, and what that leaves is sorted here into keys for the window, refused characters
// and keys for the native control.
LRESULT CEditString::HandleKeyMessage(const NativeMessage& message) {
  const CKeyboardMessage key(message.message, message.wParam, message.lParam, false);
  if (!IsEditing() || IsExitKey(key)) return CSystemControl::HandleKeyMessage(message);

  const CViewWatch watch(this);
  KeyAnswer answer = HandleEditKey(key);
  // From here on members are used again, which a destroyed view no longer has.
  if (!watch.IsAlive()) return 0;
  if (answer == KeyAnswer::kUnhandled) {
    const CKeyStroke& stroke = key.GetStroke();
    const CKeyModifiers modifiers = key.GetModifiers();
    const bool isChar = key.GetID() == kMessageKeyChar;
    // Control together with Alt is how Windows reports AltGr, which types characters on many
    // keyboards, so it stays with the field. So do the horizontal arrows, with which the native
    // control moves by words.
    if (modifiers.HasControl() && !modifiers.HasAlt() && !stroke.IsHorizontalArrow()) {
      answer = KeyAnswer::kToWindow;
    } else if (isChar && !AcceptsKey(key)) {
      answer = KeyAnswer::kToWindow;
    } else if (isChar && stroke.IsPrintable() && !EndsPair(stroke.character) &&
               !CanInsertCharacter()) {
      // A full field beeps in place of taking the character. The second unit of a pair isn't
      // tested: U+1F600 comes as D83D and DE00, and refusing only DE00 would leave half a
      // character in the text.
      AlertBeep();
      answer = KeyAnswer::kHandled;
    }
  }
  if (answer == KeyAnswer::kToWindow) return CSystemControl::HandleKeyMessage(message);
  if (answer == KeyAnswer::kUnhandled) return CallNativeProc(message);
  return 0;
}

// The clipboard

bool CEditString::CanPaste() const {
  // Windows offers CF_TEXT for Unicode text too, so this one format is enough to ask for.
  return !Has(kReadOnly) && IsClipboardFormatAvailable(CF_TEXT);
}

void CEditString::Undo() {
  const HWND control = GetNativeControl();
  if (control && SendMessageW(control, EM_CANUNDO, 0, 0)) SendMessageW(control, EM_UNDO, 0, 0);
}

// The key table and HandleCommand call the editing methods without asking first, so each tests its
// own condition and does nothing if it fails.
void CEditString::Cut() {
  if (CanCut()) SendMessageW(GetNativeControl(), WM_CUT, 0, 0);
}

void CEditString::Copy() {
  if (HasSelection()) SendMessageW(GetNativeControl(), WM_COPY, 0, 0);
}

void CEditString::Paste() {
  if (CanPaste()) SendMessageW(GetNativeControl(), WM_PASTE, 0, 0);
}

void CEditString::Clear() {
  // Unlike WM_CUT, this leaves the clipboard as it is.
  if (CanCut()) SendMessageW(GetNativeControl(), WM_CLEAR, 0, 0);
}

// Menu commands

struct CEditString::EditCommand {
  const CNamedCommandID& id;
  bool (CEditString::*isPossible)() const;
  void (CEditString::*perform)();
};

// HandleMenu uses the conditions and HandleCommand the actions, so one row serves both. Undo isn't
// listed, since a listed command is claimed even when it can't be done.
const CEditString::EditCommand CEditString::kEditCommands[] = {
    {kCommandCut, &CEditString::CanCut, &CEditString::Cut},
    {kCommandCopy, &CEditString::HasSelection, &CEditString::Copy},
    {kCommandPaste, &CEditString::CanPaste, &CEditString::Paste},
    {kCommandClear, &CEditString::CanCut, &CEditString::Clear},
    {kCommandSelectAll, &CEditString::IsEditing, &CEditString::SelectAll},
};

const CEditString::EditCommand* CEditString::FindEditCommand(CCommandID id) {
  for (const EditCommand& command : kEditCommands) {
    if (id == command.id) return &command;
  }
  return nullptr;
}

// Undo and redo stay with others while the field has nothing to undo.
bool CEditString::HandleMenu(const CMenuMessage& message) {
  if (!IsEditing()) return false;
  const CCommandID id = message.GetCommand();
  if (const EditCommand* command = FindEditCommand(id)) {
    // An impossible command is still answered, as disabled, so nobody further on enables it for
    // something else.
    message.Enable((this->*command->isPossible)());
    return true;
  }
  const bool isMenu = message.GetID().GetValue() == kMenuEdit.GetValue();
  const bool isUndo = CanUndo() && id == kCommandUndo;
  if (isMenu || isUndo) message.Enable(true);
  // Redo is claimed along with Undo, but not enabled here.
  return isMenu || isUndo || (CanUndo() && id == kCommandRedo);
}

bool CEditString::HandleCommand(const CCommandMessage& message) {
  if (!IsEditing()) return false;
  const CCommandID id = message.GetCommand();
  if (id == kCommandUndo && CanUndo()) {
    Undo();
    return true;
  }
  const EditCommand* command = FindEditCommand(id);
  if (command) (this->*command->perform)();
  return command;
}

}  // namespace Vantor
