// What has been measured in one font, so that drawing the same labels again and again doesn't
// measure them each time.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "framework/foundation/CString.h"

namespace Vantor {

class TextMeasures {
 public:
  // The width of a text, by `measure` when it is not known. Mnemonics are measured without their
  // "&".
  template <typename Measure>
  std::int32_t GetWidth(std::string_view text, bool hasMnemonics, Measure measure) {
    auto& widths = widths_[hasMnemonics];
    const auto found = widths.find(text);
    if (found != widths.end()) return found->second;
    const std::int32_t width = measure();
    Keep(widths, std::string(text), width);
    return width;
  }

  // What is left of a text that was trimmed before; `trim` does it when it was not.
  template <typename Trim>
  CString GetTrimmed(std::string_view text, std::int32_t width, std::int32_t code,
                     bool hasMnemonics, Trim trim) {
    std::string key(text);
    for (const std::int32_t part : {width, code, std::int32_t{hasMnemonics}}) {
      key.append(reinterpret_cast<const char*>(&part), sizeof part);
    }
    const auto found = trimmed_.find(key);
    if (found != trimmed_.end()) return found->second;
    const CString result = trim();
    Keep(trimmed_, std::move(key), result);
    return result;
  }

 private:
  struct Hash {
    using is_transparent = void;
    std::size_t operator()(std::string_view text) const {
      return std::hash<std::string_view>()(text);
    }
  };
  template <typename Value>
  using Map = std::unordered_map<std::string, Value, Hash, std::equal_to<>>;

  // Texts that change all the time, such as coordinates, must not pile up.
  static constexpr std::size_t kMaximumTexts = 1024;

  template <typename Value>
  static void Keep(Map<Value>& map, std::string key, const Value& value) {
    if (map.size() >= kMaximumTexts) map.clear();
    map.emplace(std::move(key), value);
  }

  Map<std::int32_t> widths_[2];
  Map<CString> trimmed_;
};

}  // namespace Vantor
