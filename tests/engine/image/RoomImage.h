// The picture of the room as an image of the engine.
#pragma once

#include <memory>

#include "engine/image/TiledImage.h"
#include "tests/engine/geometry/RoomPicture.h"

namespace Calvora {

// All that the camera sees, at any size. Alpha: 0 to 255, whatever the depth.
template <class T>
std::unique_ptr<TiledImage<T>> PaintRoom(const PinholeScene& scene, IntSize size, int alpha) {
  auto picture = std::make_unique<TiledImage<T>>(size, true);
  const double step = 1000.0 / size.width;
  const auto level = [](double value) {
    return static_cast<ChannelOf<T>>(value * (PixelTraits<T>::kFull / 255));
  };
  for (int y = 0; y < size.height; ++y) {
    for (int x = 0; x < size.width; ++x) {
      const RoomColor seen = LookIntoRoom(scene, {x * step, y * step});
      picture->SetPixel(x, y, {level(seen.blue), level(seen.green), level(seen.red), level(alpha)});
    }
  }
  return picture;
}

}  // namespace Calvora
