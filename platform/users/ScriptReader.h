// Turns a script's text into the commands of the user who will carry them out.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/ScriptUser.h"

namespace Platform {

class ScriptReader {
 public:
  explicit ScriptReader(ScriptUser& user) : user_(user) {}

  // All commands of the file at `path`. Throws std::runtime_error "PATH:LINE: reason" at the first
  // line that makes no sense, so that nothing of a wrong script is ever done.
  std::vector<ScriptUser::Command> Read(const std::string& path);

 private:
  using Perform = std::function<void()>;

  struct Word {
    std::string text;
    bool quoted = false;
  };

  Perform ReadLine(std::string_view line);
  Perform ReadMouseCommand(const std::string& name);
  Perform ReadOtherCommand(const std::string& name);
  void SplitWords(std::string_view text);

  // The next word, in the form that the command wants.
  bool AtEnd() const { return used_ == words_.size(); }
  const Word& TakeWord(const char* what);
  std::string TakeTitle();
  int TakeNumber(const char* what, int least, int most);
  POINT TakePoint();
  int TakeButton();  // the left one when there is no word left
  std::vector<Key> TakeKeys();
  Key TakeKey();

  ScriptUser& user_;
  std::vector<Word> words_;
  std::size_t used_ = 0;
};

}  // namespace Platform
