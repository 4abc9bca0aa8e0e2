// Text as pixels, for labels that become part of the picture. The program makes it with the fonts
// of its interface.
#pragma once

#include <memory>
#include <string_view>

#include "engine/image/Color.h"
#include "engine/image/Image.h"
#include "engine/image/PixelTypes.h"

namespace Calvora {

class LabelRenderer {
 public:
  virtual ~LabelRenderer() = default;

  // The text in the smallest font, in black, centred in a white box with a frame of one pixel. The
  // picture is opaque.
  virtual std::unique_ptr<Image<ImagePixel>> RenderLabel(std::u16string_view text,
                                                         const Color& frame) = 0;
};

}  // namespace Calvora
