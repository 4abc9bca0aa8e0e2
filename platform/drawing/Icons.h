// Icons and cursors from the inside.
#pragma once

#include <memory>
#include <vector>

#include "platform/Drawing.h"
#include "platform/drawing/Pixels.h"

struct IconRecord {
  int width = 0;
  int height = 0;
  POINT hotSpot{};
  bool isCursor = false;
  bool isShared = false;
  bool isMonochrome = false;
  bool hasAlpha = false;
  WORD number = 0;

  // With alpha, `colors` are laid over the screen (not premultiplied). Without, a pixel of the
  // screen becomes (pixel & keep) ^ color: black, white, unchanged or inverted.
  std::vector<std::uint32_t> colors;
  std::vector<std::uint32_t> keep;

  IconRecord() = default;
  IconRecord(int w, int h)
      : width(w),
        height(h),
        colors(static_cast<std::size_t>(w) * static_cast<std::size_t>(h)),
        keep(colors.size(), 0xFFFFFF) {}
};

namespace Platform {

HICON AdoptIcon(std::unique_ptr<IconRecord> icon);

// The system's own cursor or icon; null when it has none of the number.
std::unique_ptr<IconRecord> MakeSystemCursor(WORD number);
std::unique_ptr<IconRecord> MakeSystemIcon(WORD number);

// The same picture at another size.
std::unique_ptr<IconRecord> ScaledIcon(const IconRecord& icon, int width, int height);

}  // namespace Platform
