// What the command line asks for.
#pragma once

#include <string>

struct Options {
  std::string photograph;
  std::string output;         // where the edited picture goes; empty: beside the photograph
  std::string script;         // empty: a person at the screen
  std::string selection;      // a picture that says what is selected; empty: everything
  std::string printResource;  // the type of the document's resources to print after the run
  bool help = false;
  bool about = false;
  bool printProperties = false;  // of the filter, and nothing else

  static const char kUsage[];

  // Throws std::runtime_error, with a text for the user.
  static Options Parse(int count, char** arguments);
};
