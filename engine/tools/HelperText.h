// The line of help below the canvas. Each tool has a text; trackers put others in its place for a
// moment. The program makes one object that shows them; without it nothing is shown.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Calvora {

class HelperText {
 public:
  using Parameters = std::vector<std::u16string>;

  static constexpr std::uint32_t kTextCount = 34;  // ids 0 to 33; 0 is an empty line

  // The text as a localisable string, "$$$/key=default".
  static const char* GetLocalizable(std::uint32_t id);

  static HelperText& Get();

  HelperText(const HelperText&) = delete;
  HelperText& operator=(const HelperText&) = delete;

  // The tool has changed.
  void SetText(std::uint32_t id);

  // The parameters take the places of ^0, ^1 and so on.
  void ShowTemporary(std::uint32_t id, const Parameters& parameters = {});
  void Restore();  // the tool's text

 protected:
  HelperText();
  virtual ~HelperText();

  virtual void Show(std::uint32_t id, const Parameters& parameters) = 0;

 private:
  std::uint32_t current_ = 0;  // the tool's
  std::uint32_t shown_ = 0;
};

}  // namespace Calvora
