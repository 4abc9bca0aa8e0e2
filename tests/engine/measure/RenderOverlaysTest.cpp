/*
 * Lays out planes and measurements, draws them into the work image, and compares that image
 * before, during and after. A RenderedOverlays object puts the drawing in when it is made and has
 * to take it out again when its scope closes, so the copies taken inside and outside that scope
 * are what the test works with. The label renderer below draws plain framed boxes and keeps the
 * texts it was asked for, which lets the test check wording and count without a font.
 */
#include <gtest/gtest.h>

#include <string>

#include "MeasuredRoom.h"
#include "engine/measure/RenderOverlays.h"

namespace Calvora {
namespace {

// Boxes of the text's length.
struct PlainLabels final : LabelRenderer {
  std::unique_ptr<Image<ImagePixel>> RenderLabel(std::u16string_view text,
                                                 const Color& frame) override {
    // One char per UTF-16 unit, so a text's size() stays right even where a letter doesn't fit
    // into a char.
    texts.emplace_back(text.begin(), text.end());
    // "2.50" gives 4 * 6 + 4 = 28 by 13 pixels.
    const IntSize size{static_cast<int>(text.size()) * 6 + 4, 13};
    auto label = std::make_unique<Image<ImagePixel>>(size, false);
    for (int y = 0; y < size.height; ++y) {
      for (int x = 0; x < size.width; ++x) {
        const bool isEdge = x == 0 || y == 0 || x + 1 == size.width || y + 1 == size.height;
        label->SetPixel(isEdge ? ImagePixel{frame.blue, frame.green, frame.red, 255}
                               : ImagePixel{255, 255, 255, 255},
                        x, y);
      }
    }
    return label;
  }
  std::vector<std::string> texts;
};

class RenderOverlays : public testing::Test, public MeasuredRoom {
 protected:
  std::vector<ImagePixel> CopyPixels() const {
    std::vector<ImagePixel> pixels;
    const TiledImage<ImagePixel>& image = *data.GetSourceImage()->GetWorkImage()->Get8();
    for (int y = 0; y < kSize.height; ++y) {
      for (int x = 0; x < kSize.width; ++x) pixels.push_back(image.GetPixel(x, y));
    }
    return pixels;
  }

  PlainLabels labels;
};

TEST_F(RenderOverlays, AreInThePictureOnlyWhileItIsStored) {
  LayPlanes();
  Measure({0.5, 3, -0.5}, {3, 3, -1.2});
  measurements.SetMeasurementLength(2.5, true, true);
  Measure({0.5, 0.5, 0}, {1, 0.5, 0});
  const std::vector<ImagePixel> before = CopyPixels();
  { const RenderedOverlays nothing(document, labels); }
  // Neither switch has been set yet, so no label may have been asked for.
  EXPECT_TRUE(labels.texts.empty());

  data.SetRenderGrids(true);
  data.SetRenderMeasurements(true);
  // Two rounds: the second draws the same only if the first has put the picture back.
  std::vector<ImagePixel> results[2];
  for (std::vector<ImagePixel>& result : results) {
    const RenderedOverlays overlays(document, labels);
    result = CopyPixels();
  }
  EXPECT_EQ(CopyPixels(), before);
  EXPECT_EQ(results[0], results[1]);
  EXPECT_EQ(labels.texts[0], "2.50");
  EXPECT_EQ(labels.texts[1].size(), 5u);  // the angle, with its sign

  // What has been drawn is opaque, so that it replaces the host's pixels; the rest is untouched.
  const ImagePixel outline{204, 75, 28, 255};
  int outlined = 0;
  for (std::size_t i = 0; i < before.size(); ++i) {
    outlined += results[0][i] == outline;
    if (results[0][i].alpha != 255) {
      ASSERT_EQ(results[0][i], before[i]);
    }
  }
  EXPECT_GT(outlined, 800);
  SavePicture("rendered-overlays", kSize.width, kSize.height, results[0].data(), kSize.width * 4);
}

}  // namespace
}  // namespace Calvora
