#include "host/Options.h"

#include <filesystem>
#include <stdexcept>

namespace {

std::string EditedName(const std::filesystem::path& photograph) {
  std::filesystem::path name = photograph;
  name.replace_filename(photograph.stem().string() + "-edited.png");
  return name.string();
}

}  // namespace

Options Options::Parse(int count, char** arguments) {
  Options options;
  bool onlyNames = false;
  for (int i = 1; i < count; ++i) {
    const std::string argument = arguments[i];
    std::string* value = nullptr;
    if (!onlyNames && argument == "--") {
      onlyNames = true;
      continue;
    }
    if (!onlyNames && argument == "-o") {
      value = &options.output;
    } else if (!onlyNames && argument == "--script") {
      value = &options.script;
    } else if (!onlyNames && argument.size() > 1 && argument[0] == '-') {
      throw std::runtime_error("unknown option " + argument);
    }
    if (value) {
      if (++i == count) throw std::runtime_error(argument + " needs a file name");
      *value = arguments[i];
    } else if (options.photograph.empty()) {
      options.photograph = argument;
    } else {
      throw std::runtime_error("one picture at a time, please");
    }
  }
  if (options.photograph.empty()) {
    throw std::runtime_error("usage: run [-o FILE] [--script FILE] PHOTO.png");
  }
  if (options.output.empty()) options.output = EditedName(options.photograph);

  const std::filesystem::path folder = std::filesystem::path(options.output).parent_path();
  std::error_code error;
  if (!folder.empty() && !std::filesystem::is_directory(folder, error)) {
    throw std::runtime_error(options.output + ": there is no folder " + folder.string());
  }
  return options;
}
