/*
 * Turns a script, one command to a line, into functions that a ScriptUser carries out later. Read
 * passes each line to ReadLine, which cuts off the command's name and, except for the two commands
 * that take plain text, splits the rest into words_. The Take methods use these up in order
 * through used_ and throw std::invalid_argument for what doesn't fit; Read adds the path and line.
 * Everything is checked before the first command runs. The functions keep a pointer to the user,
 * who has to outlive them.
 */
#include "platform/users/ScriptReader.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "platform/Text.h"

namespace Platform {
namespace {

// What no script needs more of.
constexpr int kFarthest = 100'000;  // pixels
constexpr int kMostSteps = 10'000;
constexpr int kMostNotches = 100;

// std::getline leaves the carriage return of a Windows line end in place, so it counts as blank.
constexpr std::string_view kBlanks = " \t\r";

bool IsBlank(char c) { return kBlanks.find(c) != std::string_view::npos; }

std::string_view Trim(std::string_view text) {
  const std::size_t first = text.find_first_not_of(kBlanks);
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
}

// Text may hold a '#': there, only one with blanks on both sides starts a comment.
std::string_view WithoutComment(std::string_view text) {
  for (std::size_t at = text.find('#'); at != std::string_view::npos; at = text.find('#', at + 1)) {
    const bool blankBefore = at == 0 || IsBlank(text[at - 1]);
    const bool blankAfter = at + 1 == text.size() || IsBlank(text[at + 1]);
    if (blankBefore && blankAfter) return Trim(text.substr(0, at));
  }
  return Trim(text);
}

std::string_view WithoutQuotes(std::string_view text) {
  // Two characters at least, or a lone quotation mark would be both the opening and the closing
  // one.
  const bool quoted = text.size() >= 2 && text.front() == '"' && text.back() == '"';
  return quoted ? text.substr(1, text.size() - 2) : text;
}

}  // namespace

std::vector<ScriptUser::Command> ScriptReader::Read(const std::string& path) {
  std::ifstream file(path);
  // Opening a directory as a file can succeed on some systems, and it would then pass for an empty
  // script.
  if (!file || std::filesystem::is_directory(path)) {
    throw std::runtime_error(path + ": the script can't be read");
  }

  std::vector<ScriptUser::Command> commands;
  std::string line;
  for (int number = 1; std::getline(file, line); ++number) {
    try {
      // Blank lines and comments give no function and are left out, but still count in the line
      // numbers.
      if (Perform perform = ReadLine(line)) commands.push_back({number, std::move(perform)});
    } catch (const std::invalid_argument& error) {
      throw std::runtime_error(path + ":" + std::to_string(number) + ": " + error.what());
    }
  }
  return commands;
}

// Returns an empty function for a line with nothing to do. The line is a view of a buffer that
// Read fills again for the next one, so the functions hold copies of their texts.
ScriptReader::Perform ScriptReader::ReadLine(std::string_view line) {
  line = Trim(line);
  if (line.empty() || line.front() == '#') return nullptr;
  const std::size_t nameEnd = std::min(line.find_first_of(kBlanks), line.size());
  const std::string name(line.substr(0, nameEnd));
  const std::string_view rest = line.substr(nameEnd);

  // These two take the rest of the line as it stands, with its inner blanks. Quotation marks are
  // typed like any other character, while an answer loses a pair around it, which allows for an
  // empty one or blanks at its ends.
  if (name == "type" || name == "answer") {
    const std::string_view text = WithoutComment(rest);
    if (text.empty()) throw std::invalid_argument(name + " needs a text");
    if (name == "type") return [user = &user_, wide = ToUtf16(text)] { user->Type(wide); };
    return [user = &user_, wide = ToUtf16(WithoutQuotes(text))] { user->Prepare(wide); };
  }

  SplitWords(rest);
  // A reader that doesn't know the name returns an empty function and takes no word, so the next
  // can try. Words left over after either are an error.
  Perform perform = ReadMouseCommand(name);
  if (!perform) perform = ReadOtherCommand(name);
  if (!perform) throw std::invalid_argument("unknown command " + name);
  if (!AtEnd()) throw std::invalid_argument(name + " doesn't take \"" + words_[used_].text + '"');
  return perform;
}

ScriptReader::Perform ScriptReader::ReadMouseCommand(const std::string& name) {
  ScriptUser* user = &user_;
  if (name == "move") {
    // The arguments are taken while the function is made, not when it runs, so a mistake is
    // reported with its line.
    return [user, to = TakePoint()] { user->Move(to); };
  }
  if (name == "press") {
    return [user, button = TakeButton()] { user->Press(button); };
  }
  if (name == "release") {
    return [user, button = TakeButton()] { user->Release(button); };
  }
  if (name == "click" || name == "doubleclick") {
    const auto click = name == "click" ? &ScriptUser::Click : &ScriptUser::DoubleClick;
    const POINT at = TakePoint();
    return [user, click, at, button = TakeButton()] { (user->*click)(at, button); };
  }
  if (name == "drag") {
    // Separate statements keep the order of the words: start, end, then the steps, which are 10 if
    // left out.
    const POINT from = TakePoint();
    const POINT to = TakePoint();
    const int steps = AtEnd() ? 10 : TakeNumber("a number of steps", 1, kMostSteps);
    return [=] { user->Drag(from, to, steps); };
  }
  if (name == "wheel") {
    return [user, notches = TakeNumber("a number of notches", -kMostNotches, kMostNotches)] {
      user->Turn(notches);
    };
  }
  return nullptr;
}

ScriptReader::Perform ScriptReader::ReadOtherCommand(const std::string& name) {
  ScriptUser* user = &user_;
  if (name == "hold") {
    return [user, key = TakeKey()] { user->Hold(key); };
  }
  if (name == "let") {
    return [user, key = TakeKey()] { user->Let(key); };
  }
  if (name == "key") {
    return [user, keys = TakeKeys()] { user->Strike(keys); };
  }
  if (name == "wait") {
    return [user, time = TakeNumber("milliseconds", 0, INT_MAX)] { user->Rest(time); };
  }
  if (name == "window") {
    return [user, title = ToUtf16(TakeTitle())] { user->EnterWindow(title); };
  }
  if (name == "windows") {
    return [user] { user->ListWindows(); };
  }
  if (name == "shot") {
    // A copy, since what follows depends on how many words there are: one is the file for the
    // whole screen, two are a window's title and its file. Only a title has to be quoted.
    const Word first = TakeWord("a file name");
    if (AtEnd()) return [user, path = first.text] { user->Shoot(path); };
    if (!first.quoted) throw std::invalid_argument("a window's title stands in quotes");
    return [user, title = ToUtf16(first.text), path = TakeWord("a file name").text] {
      user->ShootWindow(title, path);
    };
  }
  return nullptr;
}

// `"Save as" b.png # x` gives the words Save as, marked as quoted, and b.png. A '#' starts a
// comment only at the beginning of a word, so a#b stays whole, and between quotation marks it is
// plain text.
void ScriptReader::SplitWords(std::string_view text) {
  words_.clear();
  used_ = 0;
  for (text = Trim(text); !text.empty() && text.front() != '#'; text = Trim(text)) {
    const bool quoted = text.front() == '"';
    if (quoted) text.remove_prefix(1);
    const std::size_t end = quoted ? text.find('"') : text.find_first_of(kBlanks);
    if (quoted && end == std::string_view::npos) {
      throw std::invalid_argument("a quotation mark is missing");
    }
    words_.push_back({std::string(text.substr(0, end)), quoted});
    // Drops the blank or closing quotation mark as well. After the last word there is none, and
    // the min keeps the cut within the text.
    text.remove_prefix(std::min(end == std::string_view::npos ? end : end + 1, text.size()));
  }
}

// The reference points into words_ and holds until SplitWords runs for the next line.
const ScriptReader::Word& ScriptReader::TakeWord(const char* what) {
  if (AtEnd()) throw std::invalid_argument(std::string(what) + " is missing");
  return words_[used_++];
}

std::string ScriptReader::TakeTitle() {
  const Word& word = TakeWord("a window's title in quotes");
  if (!word.quoted) throw std::invalid_argument("a window's title stands in quotes");
  return word.text;
}

int ScriptReader::TakeNumber(const char* what, int least, int most) {
  const std::string& text = TakeWord(what).text;
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole word has to be a number: "12px" stops before its end, "+5" fails at its sign, and
  // one too large for an int gives an error.
  if (error != std::errc() || end != text.data() + text.size() || number < least || number > most) {
    throw std::invalid_argument('"' + text + "\" is not " + what);
  }
  return number;
}

POINT ScriptReader::TakePoint() {
  const int x = TakeNumber("an x coordinate", -kFarthest, kFarthest);
  const int y = TakeNumber("a y coordinate", -kFarthest, kFarthest);
  return {x, y};
}

int ScriptReader::TakeButton() {
  // Without a word it is the left button. The numbers are those that the screen's ButtonOf gives.
  if (AtEnd()) return 0;
  const std::string& name = TakeWord("a button").text;
  if (name == "left") return 0;
  if (name == "right") return 1;
  if (name == "middle") return 2;
  throw std::invalid_argument("unknown mouse button " + name);
}

std::vector<Key> ScriptReader::TakeKeys() {
  const std::string& text = TakeWord("a key").text;
  std::vector<Key> keys;
  for (std::size_t start = 0; start < text.size();) {
    // The last key may be "+" itself.
    const std::size_t end = std::min(text.find('+', start + 1), text.size());
    const std::string name = text.substr(start, end - start);
    const std::optional<Key> key = KeyNamed(name);
    if (!key) throw std::invalid_argument("unknown key " + name);
    keys.push_back(*key);
    start = end + 1;
    if (start == text.size()) throw std::invalid_argument("a key is missing after the last +");
  }
  // Only an empty pair of quotation marks comes this far without a key.
  if (keys.empty()) throw std::invalid_argument("a key is missing");
  return keys;
}

Key ScriptReader::TakeKey() {
  const std::vector<Key> keys = TakeKeys();
  if (keys.size() != 1) throw std::invalid_argument("only one key at a time");
  return keys.front();
}

}  // namespace Platform
