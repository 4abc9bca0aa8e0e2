// The process: root of all executables and messengers, and the one that handles the events. There
// is one at a time; it is the current process and the target from its construction on.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "framework/foundation/CCriticalSection.h"
#include "framework/foundation/CDirectory.h"
#include "framework/foundation/CProcessAccess.h"
#include "framework/foundation/CProcessEvent.h"
#include "framework/foundation/Events.h"
#include "framework/window/CExecutable.h"
#include "platform/Windows.h"

namespace Vantor {

class CMemoryContainer;
class CMenuBar;
class CTracker;
class CView;
class CWindow;

// Takes the keys before the windows get them, such as the shortcuts of all menus.
class CKeyHandler {
 public:
  virtual ~CKeyHandler() = default;
  virtual void Activate() {}  // the application has become active again
  virtual bool HandleKey(const CKeyboardMessage& message) = 0;  // true: it ends here
};

// Undoes for the whole program. The commands are kCommandUndo, Redo, UndoRedo and the two steps.
class CUndoHandler {
 public:
  virtual ~CUndoHandler() = default;
  virtual bool CanDo(CCommandID command, CString& menuText) = 0;
  virtual void Do(CCommandID command) = 0;
};

// Room that the parts of a program share.
struct CAuxTable {
  std::array<void*, 64> entries{};
  std::uint32_t unit = 4;
  std::uint32_t pageSize = 4096;
};

class CProcess : public CExecutable, public CProcessAccess {
 public:
  CProcess();
  ~CProcess() override;

  static CProcess* GetProcess();  // null when there is none

  // ---- Events ----

  // Handles one message or one posted event, and waits for a message when there is nothing to do.
  // False when it came to the idle work: an idle task and the timers. What a handler throws is
  // reported to the user.
  enum : std::uint32_t { kStep_NoWait = 1, kStep_NoIdle = 2, kStep_NoCursor = 4 };
  bool DoEventStep(std::uint32_t flags = 0);

  // The same for as long as a mouse button is held: the tracker gets the mouse's place, the windows
  // their keys, paints and timers. Stops the tracker when the button has been released; the release
  // stays in the queue. What a handler throws passes on. Waits about 10 ms when nothing happens.
  bool DoTrackingStep(CTracker& tracker);

  // Posted events run by priority, those of equal priority in the order they were posted. One above
  // 0 runs before everything else, one of 0 before the messages that came after it, and one below 0
  // when no message waits.
  void PostProcessEvent(std::unique_ptr<CProcessEvent> event) override;
  void ForgetMessengerEvents(CMessenger* messenger) override;
  const CProcessEvent* PeekProcessEvent() const;  // the next to run, or null
  bool HasPendingEvents() const;                  // messages included

  // The message being handled.
  const MSG& GetCurrentMessage() const { return message_; }
  double GetCurrentMessageTime() const;  // seconds on the tick clock
  CKeyModifiers GetCurrentModifiers() const { return CKeyModifiers(true); }

  // How many seconds something that goes on by itself may wait between two steps. A program that is
  // not active leaves the others more time.
  double GetWaitInterval(bool isUrgent) const;

  // Lets the view under the mouse set the cursor.
  void AdjustCursor(const CEventInfo& event);

  // ---- The application ----

  bool IsAppActive() const { return appActive_; }
  void SuspendTree() override;  // the application has become inactive
  void ResumeTree(bool activate) override;
  void BringToFront();

  // How the system wants the program's first main window to open, as an SW_ number; 0 when it is
  // open already or nothing was asked for.
  int TakeStartShowCommand();
  virtual CMenuBar* GetMenuBar() const { return nullptr; }  // for the frame of all documents

  void BeginModal() override;  // the desktop counts them
  void EndModal() override;
  // The first modal window has come up, or the last one has gone: menus may offer other commands.
  virtual void ModalChanged();

  // Puts the grip into the corner of a window with kWin_HasSizeBox, for a program that has panes.
  virtual void MakeSizeBox(CWindow&) {}

  // Shows the help text of a view where its window has room for it.
  virtual void ShowHelpText(const CString& text, CView* view);

  // Each is made when it is first asked for; null when the program has none.
  CKeyHandler* GetKeyHandler();
  CUndoHandler* GetUndoHandler();
  CAuxTable* GetAuxTable();

  virtual CString GetProcessName() const { return {}; }
  CString GetUILanguage() override;
  bool LookupHostString(CString&) override { return false; }

  // How windows are registered and told from others: the name of the class of a kind (2 modal, 3
  // floating, 4 pop-up, 5 layered, 6 document frame, 7 document, else plain), and the mark of
  // windows (0), the document frame's client (1), native controls (2), pop-up buttons (3) and combo
  // boxes (4).
  virtual LPCWSTR GetWindowClassName(std::uint32_t kind) const;
  virtual std::uint32_t GetWindowSignature(std::uint32_t kind) const;

  // The file of the library, and its folder.
  CFile GetModuleFile() const;
  CDirectory GetModuleFolder() const;
  // The same of the application: here too the library, which runs in another's program.
  virtual CFile GetApplicationFile() const { return GetModuleFile(); }
  CDirectory GetApplicationFolder() const { return CDirectory(GetApplicationFile()); }

  // ---- Preferences ----

  // The user's preferences as a value of the registry, or as a file of the preferences folder. All
  // names may be localisable. After a failure the container is empty; its position is always 0.
  bool ReadPreferences(const CString& key, const CString& valueName, const CString& fileName,
                       CMemoryContainer& container, bool useRegistry) const;
  bool WritePreferences(const CString& key, const CString& valueName, const CString& fileName,
                        const CMemoryContainer& container, bool useRegistry) const;
  virtual CDirectory GetPreferencesFolder() const;

  // ---- For the modal loop ----

  // How often the system has asked the program to quit. Each modal loop that was running then asks
  // its executable to close; PassQuitOn hands the last request to whoever runs the loop outside.
  std::uint32_t GetQuitCount() const { return quitCount_; }
  void PassQuitOn();

  // ---- As a messenger ----

  CMessenger* GetMessenger() override { return this; }
  CExecutable* GetExecutable() override { return this; }
  bool HandleCommand(const CCommandMessage& message) override;
  bool HandleKey(const CKeyboardMessage& message) override;
  bool HandleMenu(const CMenuMessage& message) override;

 protected:
  virtual int GetStartShowCommand() const { return 0; }
  virtual std::unique_ptr<CKeyHandler> MakeKeyHandler() { return nullptr; }
  virtual std::unique_ptr<CUndoHandler> MakeUndoHandler() { return nullptr; }
  virtual std::unique_ptr<CAuxTable> MakeAuxTable() { return std::make_unique<CAuxTable>(); }

  // What a message goes through before its window gets it. GetAccelerators may name another window
  // to get the commands.
  virtual bool PreTranslateMessage(const MSG& message);  // false: it ends here
  virtual HWND GetMDIClient() const { return nullptr; }
  virtual HACCEL GetAccelerators(HWND&) const { return nullptr; }
  virtual bool TranslateKeyMessage(const MSG& message);  // true: it ends here

 private:
  bool DoUnguardedStep(std::uint32_t flags);
  bool IsEventDue(bool messageWaits) const;
  void RunProcessEvent();
  bool TakeMessage(bool wait);
  bool HandleMessage(MSG message);  // true when the step ends with it

  std::vector<std::unique_ptr<CProcessEvent>> events_;  // by priority; the last one is the next
  mutable CCriticalSection eventLock_;
  MSG message_{};
  UINT_PTR wakeTimer_ = 0;  // ends the wait for messages every 100 ms, for timers and idle tasks
  std::unique_ptr<CKeyHandler> keyHandler_;
  std::unique_ptr<CUndoHandler> undoHandler_;
  std::unique_ptr<CAuxTable> auxTable_;
  bool appActive_ = true;
  bool started_ = false;  // its first main window has opened
  std::uint32_t quitCount_ = 0;
  std::optional<int> quitCode_;  // not passed on yet
};

// The current process's answers; the framework's own when there is no process.
LPCWSTR FindWindowClassName(std::uint32_t kind);
std::uint32_t FindWindowSignature(std::uint32_t kind);

}  // namespace Vantor
