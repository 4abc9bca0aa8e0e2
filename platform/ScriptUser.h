// The user that a script describes, one command a line. README.md lists the commands.
#pragma once

#include <cstddef>
#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "platform/Keys.h"
#include "platform/User.h"

namespace Platform {

// It acts at a steady pace on the virtual clock. A command begins only once the program has nothing
// left to do, so that it meets what a person would see. What can't be carried out ends the process
// with exit code 2 after a line that names the script's line.
//
// When the script is over, windows that still stand are closed by their close boxes.
class ScriptUser : public User {
 public:
  // Throws std::runtime_error, with a text for the user, when the file can't be read or understood.
  explicit ScriptUser(const std::string& path);

  // The program has no windows any more and asks for no input: carries out what is left.
  void Finish();

  std::optional<UserAction> NextAction() override;
  void Wait(std::uint64_t milliseconds) override;
  void Show(const Raster&, const Region&) override {}
  std::optional<std::u16string> TakeAnswer() override;
  void RefuseAnswer(const std::u16string& reason) override;
  void Notice(const std::u16string& text) override;

 private:
  friend class ScriptReader;

  struct Command {
    int line;
    std::function<void()> perform;
  };

  // What commands do
  void Move(POINT position);
  void Press(int button);
  void Release(int button);
  void Click(POINT position, int button);
  void DoubleClick(POINT position, int button);
  void Drag(POINT from, POINT to, int steps);
  void Turn(int notches);
  void Hold(Key key);
  void Let(Key key);
  void Strike(const std::vector<Key>& keys);
  void Type(const std::u16string& text);
  void Rest(int milliseconds);
  void Prepare(const std::u16string& answer);
  void EnterWindow(const std::u16string& title);
  void Shoot(const std::string& path);
  void ShootWindow(const std::u16string& title, const std::string& path);
  void ListWindows();

  void Add(const UserAction& action);
  void MoveOnDesktop(POINT position);
  POINT OnDesktop(POINT position) const;
  bool Holds(int virtualKey) const { return heldKeys_.contains(static_cast<WORD>(virtualKey)); }
  void BeginNextCommand();
  void LeaveDesktop();  // after the last command
  [[noreturn]] void Fail(const std::string& reason) const;
  [[noreturn]] void Fail(int line, const std::string& reason) const;

  std::string path_;
  std::vector<Command> commands_;
  std::size_t next_ = 0;          // commands_[0, next_) have begun
  std::deque<UserAction> steps_;  // of the command at hand
  std::uint64_t due_ = 0;         // when the next step or command may come

  // As they will be once all steps are done.
  POINT position_{};
  std::set<int> heldButtons_;
  std::map<WORD, Key> heldKeys_;
  std::u16string window_;  // whose client area positions refer to; empty: the desktop's
  POINT lastClick_{};
  std::uint64_t lastClickTime_ = 0;  // 0: none yet

  struct Answer {
    int line;
    std::u16string text;
  };
  std::deque<Answer> answers_;
  int answerLine_ = 0;  // of the answer taken last

  std::uint64_t endTime_ = 0;  // when the last command had been done; 0 before
  std::set<HWND> closedWindows_;
};

}  // namespace Platform
