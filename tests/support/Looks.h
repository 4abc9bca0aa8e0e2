// Writes down how the cells of a picture look, a letter for each: cells that look alike have the
// same letter.
//
//   Looks looks;
//   for (const CRect& button : {rest, hot, disabled}) looks.Add(picture, button);
//   EXPECT_EQ(looks.Take(), "abc");
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

class Looks {
 public:
  // A blank cell is '.', and one that has left something in the margin around it '!'. The picture
  // tells a pixel's colour by At(x, y).
  template <class Picture, class Rect>
  void Add(const Picture& picture, const Rect& cell, int margin = 3) {
    const std::uint32_t background = picture.At(cell.left - margin, cell.top - margin);
    std::vector<std::uint32_t> look = {static_cast<std::uint32_t>(cell.right - cell.left)};
    bool isBlank = true;
    bool isTight = true;
    for (int y = cell.top - margin; y < cell.bottom + margin; ++y) {
      for (int x = cell.left - margin; x < cell.right + margin; ++x) {
        const std::uint32_t color = picture.At(x, y);
        const bool isInside = x >= cell.left && x < cell.right && y >= cell.top && y < cell.bottom;
        if (isInside) look.push_back(color);
        (isInside ? isBlank : isTight) &= color == background;
      }
    }
    const auto known = std::find(known_.begin(), known_.end(), look);
    const auto index = static_cast<std::size_t>(known - known_.begin());
    if (isTight && !isBlank && known == known_.end()) known_.push_back(std::move(look));
    letters_ += !isTight ? '!' : isBlank ? '.' : kLetters.at(index);
  }

  // The letters so far. The next cell is an 'a' again.
  std::string Take() {
    known_.clear();
    return std::exchange(letters_, {});
  }

 private:
  static inline const std::string kLetters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";

  std::vector<std::vector<std::uint32_t>> known_;
  std::string letters_;
};
