// Labels for the picture, in the interface's smallest font.
#pragma once

#include "engine/measure/LabelRenderer.h"

namespace Project {

class LabelFonts final : public Calvora::LabelRenderer {
 public:
  std::unique_ptr<Calvora::Image<Calvora::ImagePixel>> RenderLabel(
      std::u16string_view text, const Calvora::Color& frame) override;
};

}  // namespace Project
