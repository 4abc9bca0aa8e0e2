/*
 * Turns the words of the command line into Options. Each word that looks like an option is looked
 * up in one of two tables, for those that take a value and for plain switches; what is left over
 * is the picture. Checks of the whole come last, when all words have been read.
 */
#include "host/Options.h"

#include <filesystem>
#include <stdexcept>

const char Options::kUsage[] =
    "usage: run [-o FILE] [--selection MASK.png] [--script FILE] [--print-resource TYPE] PHOTO.png"
    " | --about | --print-properties | --help";

namespace {

struct ValueOption {
  const char* name;
  // The member to fill in, so that one branch of the parser serves every row.
  std::string Options::*value;
  const char* what;
};
constexpr ValueOption kValueOptions[] = {
    {"-o", &Options::output, "a file name"},
    {"--script", &Options::script, "a file name"},
    {"--selection", &Options::selection, "a file name"},
    {"--print-resource", &Options::printResource, "a type of four characters"},
};

struct Switch {
  const char* name;
  bool Options::*value;
};
constexpr Switch kSwitches[] = {
    {"-h", &Options::help},
    {"--help", &Options::help},
    {"--about", &Options::about},
    {"--print-properties", &Options::printProperties},
};

// Works for both tables, as it needs only a `name` in each row; null means that there is no such
// option.
template <typename Table>
auto Find(const Table& table, const std::string& name) -> decltype(&table[0]) {
  for (const auto& entry : table) {
    if (name == entry.name) return &entry;
  }
  return nullptr;
}

}  // namespace

Options Options::Parse(int count, char** arguments) {
  Options options;
  bool onlyNames = false;
  for (int i = 1; i < count; ++i) {
    const std::string argument = arguments[i];
    // A lone "-" counts as a name, as does anything that follows "--".
    const bool isOption = !onlyNames && argument.size() > 1 && argument[0] == '-';
    if (isOption && argument == "--") {
      onlyNames = true;
    } else if (const ValueOption* option = isOption ? Find(kValueOptions, argument) : nullptr) {
      // Steps on to the value, which is taken even if it begins with a dash. A final "-o" ends in
      // "-o needs a file name".
      if (++i == count) throw std::runtime_error(argument + " needs " + option->what);
      options.*option->value = arguments[i];
    } else if (const Switch* flag = isOption ? Find(kSwitches, argument) : nullptr) {
      options.*flag->value = true;
    } else if (isOption) {
      throw std::runtime_error("unknown option " + argument);
    } else if (options.photograph.empty()) {
      options.photograph = argument;
    } else {
      throw std::runtime_error("one picture at a time, please");
    }
  }
  // These need no picture, so the checks below don't apply to them.
  if (options.help || options.about || options.printProperties) return options;
  if (options.photograph.empty()) throw std::runtime_error(kUsage);
  if (!options.printResource.empty() && options.printResource.size() != 4) {
    throw std::runtime_error("--print-resource needs a type of four characters");
  }

  // "out/room.png" gives "out". A bare "room.png", or no output at all, gives an empty path, and
  // there is nothing to check.
  const std::filesystem::path folder = std::filesystem::path(options.output).parent_path();
  // With this, a folder that can't be looked at counts as missing instead of raising an error of
  // the library's own.
  std::error_code error;
  if (!folder.empty() && !std::filesystem::is_directory(folder, error)) {
    throw std::runtime_error(options.output + ": there is no folder " + folder.string());
  }
  return options;
}
