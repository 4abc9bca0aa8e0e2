// Where the names and texts of a layout lie during a build. They stay in place until the pool goes.
#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <string_view>
#include <vector>

namespace Vantor {

class CStringPool {
 public:
  CStringPool() = default;
  CStringPool(const CStringPool&) = delete;
  CStringPool& operator=(const CStringPool&) = delete;

  // Also an empty text has a place.
  std::string_view Store(std::string_view text) {
    if (!next_ || text.size() > free_) {
      free_ = std::max<std::size_t>(text.size(), 3900);
      chunks_.push_back(std::make_unique_for_overwrite<char[]>(free_));
      next_ = chunks_.back().get();
    }
    char* stored = next_;
    std::ranges::copy(text, stored);
    next_ += text.size();
    free_ -= text.size();
    return {stored, text.size()};
  }

 private:
  std::vector<std::unique_ptr<char[]>> chunks_;
  char* next_ = nullptr;  // in the newest chunk
  std::size_t free_ = 0;
};

}  // namespace Vantor
