// A filter's library while it is loaded.
#pragma once

#include <memory>
#include <string>

#include "host/PropertyList.h"

class FilterLibrary {
 public:
  // Throws std::runtime_error, with a text for the user.
  explicit FilterLibrary(const std::string& path);

  // The one that lies beside the program.
  static std::string GetDefaultPath();

  const PropertyList& GetProperties() const { return properties_; }
  Canvara::EntryPoint GetEntryPoint() const { return entry_; }
  std::string GetName() const;  // as in the host's menu, but for the dots

 private:
  struct Unload {
    void operator()(HMODULE module) const;
  };

  std::unique_ptr<std::remove_pointer_t<HMODULE>, Unload> module_;
  PropertyList properties_;
  Canvara::EntryPoint entry_;
};
