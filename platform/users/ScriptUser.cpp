/*
 * Plays a script as if someone sat at the desktop. All commands are read at construction. Wait
 * begins the next one only when due_ has passed and steps_ is empty; mouse and key commands merely
 * queue steps, which NextAction hands out one by one. The pointer's position and the held keys and
 * buttons therefore change when a step is queued, not when it is handed out. After the last
 * command the same path closes the windows, and a failure ends the process.
 */
#include "platform/ScriptUser.h"

#include <png.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include "platform/Clock.h"
#include "platform/Desktop.h"
#include "platform/Text.h"
#include "platform/Windows.h"
#include "platform/users/ScriptReader.h"

namespace Platform {
namespace {

constexpr std::uint64_t kPace = 10;          // milliseconds between two actions
constexpr std::uint64_t kPatience = 10'000;  // for windows to close after the script
constexpr int kClickReach = 4;               // pixels within which two clicks make a double click

using Kind = UserAction::Kind;

// Leaves the text unset, since only a key going down may carry one; Hold and Type fill it in.
UserAction KeyAction(Kind kind, Key key) {
  return {.kind = kind, .virtualKey = key.virtualKey, .extended = key.extended};
}

std::string Quoted(const std::u16string& title) { return '"' + ToUtf8(title) + '"'; }

// Left, top, width and height: the edges 10, 20, 110, 70 become "10 20 100 50".
std::string RectText(const RECT& rect) {
  return std::to_string(rect.left) + ' ' + std::to_string(rect.top) + ' ' +
         std::to_string(rect.right - rect.left) + ' ' + std::to_string(rect.bottom - rect.top);
}

// The whole title must match. Of several windows with one title the frontmost wins, as
// VisibleWindows lists from front to back.
std::optional<TopLevelWindow> FindWindowTitled(const std::u16string& title) {
  const std::vector<TopLevelWindow> windows = VisibleWindows();
  const auto found = std::ranges::find(windows, title, &TopLevelWindow::title);
  return found == windows.end() ? std::nullopt : std::optional(*found);
}

// Returns an error's text, empty when all went well.
std::string WritePng(const std::string& path, const Raster& surface) {
  // ClientPicture returns such an empty raster for a window that isn't shown.
  if (surface.pixels.empty()) return "there is nothing to see";
  std::vector<std::uint8_t> bytes;
  bytes.reserve(surface.pixels.size() * 3);
  for (const std::uint32_t pixel : surface.pixels) {
    // Red, green, blue, as PNG_FORMAT_RGB wants them: 0x00112233 gives 0x11, 0x22, 0x33. The top
    // byte is dropped.
    for (const int shift : {16, 8, 0}) bytes.push_back(static_cast<std::uint8_t>(pixel >> shift));
  }
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(surface.width);
  image.height = static_cast<png_uint_32>(surface.height);
  image.format = PNG_FORMAT_RGB;
  // A row stride of 0 tells libpng that the rows follow each other without gaps, as they do in
  // `bytes`.
  const bool written =
      png_image_write_to_file(&image, path.c_str(), 0, bytes.data(), 0, nullptr) != 0;
  return written ? "" : "can't write " + path + ": " + image.message;
}

}  // namespace

// The reader gets this object while it is still being built, so reading may tie commands to it but
// must not perform them.
ScriptUser::ScriptUser(const std::string& path)
    : path_(path), commands_(ScriptReader(*this).Read(path)) {}

// ---- Asked by the desktop ----

std::optional<UserAction> ScriptUser::NextAction() {
  // The next step is timed from now and not from the old due_, so a late call causes no burst: a
  // step taken at 1,003 ms puts the next at 1,013 or later.
  if (steps_.empty() || ClockMilliseconds() < due_) return std::nullopt;
  UserAction action = std::move(steps_.front());
  steps_.pop_front();
  due_ = ClockMilliseconds() + kPace;
  return action;
}

// Before due_ it lets time pass, but never beyond due_. Once due, it begins a command if no steps
// are left; otherwise it returns at once, so that the caller fetches the waiting step.
void ScriptUser::Wait(std::uint64_t milliseconds) {
  const std::uint64_t now = ClockMilliseconds();
  if (now < due_) {
    PassTime(std::min(milliseconds, due_ - now));
  } else if (steps_.empty()) {
    BeginNextCommand();
  }
}

std::optional<std::u16string> ScriptUser::TakeAnswer() {
  if (answers_.empty()) return std::nullopt;
  const Answer answer = std::move(answers_.front());
  answers_.pop_front();
  // Kept for RefuseAnswer, which must blame the line that prepared the answer and not the command
  // now running.
  answerLine_ = answer.line;
  return answer.text;
}

void ScriptUser::RefuseAnswer(const std::u16string& reason) { Fail(answerLine_, ToUtf8(reason)); }

// One line each, whatever the text.
void ScriptUser::Notice(const std::u16string& text) {
  std::string line = ToUtf8(text);
  std::ranges::replace(line, '\n', ' ');
  std::printf("%s\n", line.c_str());
}

// Drops the remaining steps instead of delivering them, but still performs each command. The loop
// ends before BeginNextCommand could reach LeaveDesktop.
void ScriptUser::Finish() {
  while (next_ < commands_.size() || !steps_.empty()) {
    if (!NextAction()) Wait(kPace);
  }
}

void ScriptUser::BeginNextCommand() {
  if (next_ == commands_.size()) {
    LeaveDesktop();
  } else {
    // next_ moves on before the command runs. Fail and Prepare rely on this to find the running
    // command at next_ - 1, and a Wait from within the command goes on to the following one.
    commands_[next_++].perform();
  }
}

// Lets go of everything, then closes one window after the other, the frontmost first.
void ScriptUser::LeaveDesktop() {
  const std::uint64_t now = ClockMilliseconds();
  // Wait comes here again and again after the script; an endTime_ of 0 marks the first time.
  if (endTime_ == 0) {
    endTime_ = now;
    // Goes over copies, because Release and Let erase from the containers that are being walked.
    for (const int button : std::set(heldButtons_)) Release(button);
    for (const auto& [virtualKey, key] : std::map(heldKeys_)) Let(key);
  }
  // Makes Wait pass 10 ms between two rounds instead of spinning. No window is asked to close
  // before the releases have gone out.
  due_ = now + kPace;
  if (!steps_.empty()) return;

  const std::vector<TopLevelWindow> windows = VisibleWindows();
  if (now - endTime_ >= kPatience) {
    std::fflush(stdout);
    const std::string what = windows.empty()
                                 ? "the program still runs"
                                 : "the window " + Quoted(windows.front().title) + " still stands";
    // The message spells out kPatience as 10 seconds, so the two must change together.
    std::fprintf(stderr, "%s: %s 10 seconds after the script's end\n", path_.c_str(), what.c_str());
    std::_Exit(2);
  }
  for (const TopLevelWindow& window : windows) {
    // A window that can't take the request now isn't noted and is tried again next round; one that
    // took it is not asked twice.
    if (!closedWindows_.contains(window.window) && RequestClose(window.window)) {
      closedWindows_.insert(window.window);
      return;
    }
  }
}

void ScriptUser::Fail(const std::string& reason) const {
  Fail(next_ == 0 ? 0 : commands_[next_ - 1].line, reason);
}

// The program's own loops would take an exception for one of theirs.
void ScriptUser::Fail(int line, const std::string& reason) const {
  // _Exit need not flush the streams, so what the script has printed could be lost without this.
  std::fflush(stdout);
  std::fprintf(stderr, "%s:%d: %s\n", path_.c_str(), line, reason.c_str());
  std::_Exit(2);
}

// ---- Commands: mouse ----

void ScriptUser::Add(const UserAction& action) { steps_.push_back(action); }

// Script positions count from the client area of the entered window, or from the desktop when none
// was entered. With the client at 100, 50 the position 5, 7 becomes 105, 57. The window is looked
// up each time, so it may have moved since.
POINT ScriptUser::OnDesktop(POINT position) const {
  if (window_.empty()) return position;
  const std::optional<TopLevelWindow> window = FindWindowTitled(window_);
  if (!window) Fail("no window is called " + Quoted(window_));
  return {position.x + window->client.left, position.y + window->client.top};
}

void ScriptUser::Move(POINT position) { MoveOnDesktop(OnDesktop(position)); }

void ScriptUser::MoveOnDesktop(POINT position) {
  position_ = position;
  Add({.kind = Kind::kMove, .position = position_});
}

void ScriptUser::Press(int button) {
  heldButtons_.insert(button);
  Add({.kind = Kind::kPress, .position = position_, .button = button});
}

void ScriptUser::Release(int button) {
  heldButtons_.erase(button);
  Add({.kind = Kind::kRelease, .position = position_, .button = button});
}

// Two clicks on one spot are two clicks: the second waits until they can't be a double click.
void ScriptUser::Click(POINT position, int button) {
  const POINT before = lastClick_;
  Move(position);
  const bool near = std::abs(position_.x - before.x) <= kClickReach &&
                    std::abs(position_.y - before.y) <= kClickReach;
  // With a last click at 1,000 ms and a double click time of 500, the next one starts at 1,510 at
  // the earliest. A lastClickTime_ of 0 means that there was none yet.
  const std::uint64_t earliest = lastClickTime_ + GetDoubleClickTime() + kPace;
  if (lastClickTime_ != 0 && near) due_ = std::max(due_, earliest);
  Press(button);
  Release(button);
  lastClick_ = position_;
  // Foretells when the release goes out: the move starts now or at due_, the press follows one
  // pace later and the release two.
  lastClickTime_ = std::max(due_, ClockMilliseconds()) + 2 * kPace;
}

void ScriptUser::DoubleClick(POINT position, int button) {
  Click(position, button);
  Press(button);
  Release(button);
  // The second press and release take two more paces. They follow without the wait that Click
  // would put before them.
  lastClickTime_ += 2 * kPace;
}

void ScriptUser::Drag(POINT from, POINT to, int steps) {
  // Both ends are fixed in desktop coordinates before anything moves, so a window that follows the
  // drag doesn't bend the path.
  const POINT start = OnDesktop(from);
  const POINT end = OnDesktop(to);
  MoveOnDesktop(start);
  Press(0);
  for (int step = 1; step <= steps; ++step) {
    const auto part = [&](LONG a, LONG b) {
      // Multiplies in 64 bits so that long distances don't overflow, and divides last so that the
      // final step lands exactly on the end. From 10 to 20 in 4 steps: 12, 15, 17, 20. With 0
      // steps the loop never divides.
      return static_cast<LONG>(a + std::int64_t{b - a} * step / steps);
    };
    MoveOnDesktop({part(start.x, end.x), part(start.y, end.y)});
  }
  Release(0);
}

void ScriptUser::Turn(int notches) {
  Add({.kind = Kind::kWheel, .position = position_, .wheel = notches});
}

// ---- Commands: keys ----

void ScriptUser::Hold(Key key) {
  UserAction action = KeyAction(Kind::kKeyDown, key);
  // Asks for the modifiers held before this key, which is entered only on the next line.
  action.text = TextOfKey(key.virtualKey, Holds(VK_SHIFT), Holds(VK_CONTROL), Holds(VK_MENU));
  heldKeys_[key.virtualKey] = key;
  Add(action);
}

void ScriptUser::Let(Key key) {
  heldKeys_.erase(key.virtualKey);
  Add(KeyAction(Kind::kKeyUp, key));
}

// Presses the keys in order and lets go of them in the opposite one. Those held before stay held.
void ScriptUser::Strike(const std::vector<Key>& keys) {
  std::vector<Key> pressed;
  for (std::size_t i = 0; i < keys.size(); ++i) {
    const bool last = i + 1 == keys.size();
    // With Ctrl already held, Ctrl+S presses and releases only S, as a skipped key never gets into
    // `pressed`. The last key is struck in any case.
    if (!last && Holds(keys[i].virtualKey)) continue;
    Hold(keys[i]);
    pressed.push_back(keys[i]);
  }
  for (auto key = pressed.rbegin(); key != pressed.rend(); ++key) Let(*key);
}

void ScriptUser::Type(const std::u16string& text) {
  for (const char16_t character : text) {
    const std::optional<Stroke> stroke = StrokeFor(character);
    // A character that no key produces still arrives, as text on kTextWithoutKey.
    const Key key{stroke ? stroke->virtualKey : kTextWithoutKey};
    // Shift is added only when the stroke needs it and it isn't down yet, which makes four steps:
    // Shift down, key down, key up, Shift up.
    const bool shift = stroke && stroke->shift && !Holds(VK_SHIFT);
    if (shift) Hold({VK_SHIFT});
    UserAction down = KeyAction(Kind::kKeyDown, key);
    // The text is the character itself and not TextOfKey's answer, so held modifiers don't change
    // it.
    down.text = character;
    Add(down);
    Add(KeyAction(Kind::kKeyUp, key));
    if (shift) Let({VK_SHIFT});
  }
}

// ---- Commands: the rest ----

void ScriptUser::Rest(int milliseconds) { due_ = ClockMilliseconds() + milliseconds; }

// Must be called from a running command, whose line it stores for RefuseAnswer.
void ScriptUser::Prepare(const std::u16string& answer) {
  answers_.push_back({commands_[next_ - 1].line, answer});
  PostMessageW(nullptr, WM_NULL, 0, 0);  // a dialog that is open looks for answers again
}

void ScriptUser::EnterWindow(const std::u16string& title) {
  if (!FindWindowTitled(title)) Fail("no window is called " + Quoted(title));
  // Keeps the title and not the handle, so a later window of the same title serves as well.
  window_ = title;
}

void ScriptUser::Shoot(const std::string& path) {
  if (const std::string error = WritePng(path, ComposeDesktop()); !error.empty()) Fail(error);
}

void ScriptUser::ShootWindow(const std::u16string& title, const std::string& path) {
  const std::optional<TopLevelWindow> window = FindWindowTitled(title);
  if (!window) Fail("no window is called " + Quoted(title));
  const std::string error = WritePng(path, ClientPicture(window->window));
  if (!error.empty()) Fail(error);
}

void ScriptUser::ListWindows() {
  for (const TopLevelWindow& window : VisibleWindows()) {
    std::printf("%s frame %s client %s\n", Quoted(window.title).c_str(),
                RectText(window.frame).c_str(), RectText(window.client).c_str());
  }
}

}  // namespace Platform
