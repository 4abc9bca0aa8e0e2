// What the command line asks for.
#pragma once

#include <string>

struct Options {
  std::string photograph;
  std::string output;  // where the edited picture goes
  std::string script;  // empty: a person at the screen

  // Throws std::runtime_error, with a text for the user.
  static Options Parse(int count, char** arguments);
};
