// What a plug-in library says about itself.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "plugin/HostInterface.h"

class PropertyList {
 public:
  // The list of a loaded library. Throws std::runtime_error when it has none, or a damaged one.
  static PropertyList Load(HMODULE module);
  static PropertyList Parse(std::span<const std::uint8_t> bytes);

  // The data of a property; empty when it isn't there. Texts end at their length or their zero.
  std::string GetData(const std::string& key) const;
  std::string GetCountedText(const std::string& key) const;
  std::string GetText(const std::string& key) const;

  // Whether the filter serves documents of that mode.
  bool Allows(Canvara::ImageMode mode) const;

  // One property a line: its key and its data.
  std::string Describe() const;

 private:
  struct Property {
    std::string vendor;
    std::string key;
    std::string data;
  };
  std::vector<Property> properties_;
};
