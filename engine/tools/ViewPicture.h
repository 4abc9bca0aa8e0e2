// Draws a picture at a zoom: nearest pixels, at the speed of memory.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/image/ImageVariant.h"

namespace Calvora {

// Where the picture lies in the view: its pixel p is shown around origin + p / step.
struct ViewPlace {
  IntPoint origin;
  Point<double> step;  // picture pixels from one view pixel to the next
};

class ViewPicture {
 public:
  // Gets a part of the buffer, and the view position of its corner. The buffer's pixels are 8-bit
  // ImagePixels and change after the call. Their alpha is undefined.
  using Show =
      std::function<void(const PixelBuffer& buffer, const IntRect& part, const IntPoint& position)>;

  // Shows the view rectangle in bands. Where it exceeds the picture, the picture's outermost pixels
  // go on.
  void Draw(const ImageVariant& picture, const ViewPlace& place, const IntRect& viewRect,
            const Show& show);

 private:
  std::unique_ptr<PixelBuffer> band_;
  std::vector<int> columns_;  // the picture's, for each column of the view
};

}  // namespace Calvora
