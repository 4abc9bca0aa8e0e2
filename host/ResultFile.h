// Where the edited picture goes: to the file that the user has named, or else to a new one beside
// the photograph.
#pragma once

#include <string>

class ResultFile {
 public:
  // No name: the photograph's with "-edited", and a number when that is taken. Throws
  // std::runtime_error, with a text for the user, when nothing can be written there.
  ResultFile(const std::string& name, const std::string& photograph);

  // Answers where the picture is: somewhere else when its place has failed meanwhile. `fault` then
  // tells why.
  std::string Store(const std::string& picture, std::string& fault) const;

 private:
  std::string name_;  // as the user has given it
  std::string photograph_;
};
