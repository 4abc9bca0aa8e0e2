/*
 * Checks scaling by nearest pixel against its plain definition, and the reduced working copy that
 * an image can carry. The scaled sources encode each pixel's position in its colour, so a pixel
 * fetched from the wrong place can't go unnoticed.
 */
#include <gtest/gtest.h>

#include "engine/image/ScaleImageArea.h"
#include "engine/image/SourceImage.h"
#include "tests/engine/image/FailingMemory.h"

namespace Calvora {
namespace {

template <class T>
std::unique_ptr<ImageVariant> MakeGradient(IntSize size) {
  auto image = std::make_unique<TiledImage<T>>(size, true);
  for (int y = 0; y < size.height; ++y) {
    for (int x = 0; x < size.width; ++x) {
      image->SetPixel(x, y,
                      ConvertPixel<T>(ImagePixel{std::uint8_t(x), std::uint8_t(y),
                                                 std::uint8_t(x >> 8 | y >> 8 << 4), 128}));
    }
  }
  return std::make_unique<ImageVariant>(std::move(image));
}

// The definition, pixel by pixel.
template <class T>
void ExpectScaled(const TiledImage<T>& source, const TiledImage<ImagePixel>& result,
                  const Matrix3& map, bool forceOpaque) {
  for (int y = 0; y < result.GetHeight(); ++y) {
    for (int x = 0; x < result.GetWidth(); ++x) {
      // Rounds halves away from zero: 2.5 gives 3 and -20.5 gives -21. The last row of the map is
      // not used, which the fourth map, with its sevens, puts to the test.
      const auto round = [](double v) { return static_cast<int>(v > 0 ? v + 0.5 : v - 0.5); };
      auto expected = ConvertPixel<ImagePixel>(source.GetPixel(
          round(map[0] * x + map[1] * y + map[2]), round(map[3] * x + map[4] * y + map[5])));
      if (forceOpaque) expected.alpha = 255;
      ASSERT_EQ(result.GetPixel(x, y), expected) << x << ", " << y;
    }
  }
}

TEST(ScaleImageAreaTest, TakesTheNearestPixel) {
  // Steps that doubles sum up exactly; inside and outside, mirrored, turned.
  const Matrix3 kMaps[] = {{{2.5, 0, 0, 0, 4, 0, 0, 0, 1}},
                           {{0.25, 0, 500.5, 0, -1, 310, 0, 0, 1}},
                           {{-3, 0, 700, 0, 3, -20.5, 0, 0, 1}},
                           {{0.5, -1.25, 300, 1.25, 0.5, -40, 7, 7, 7}}};
  const auto source8 = MakeGradient<ImagePixel>({600, 330});
  const auto source16 = MakeGradient<ImagePixel16>({600, 330});
  for (const Matrix3& map : kMaps) {
    for (const bool forceOpaque : {false, true}) {
      ImageVariant result(std::make_unique<TiledImage<ImagePixel>>(IntSize{290, 270}, true),
                          nullptr);
      // The rectangle reaches beyond the result on all sides and must be cut to it without
      // shifting the map.
      ScaleImageArea(*source8, result, {-5, -5, 9999, 9999}, map, forceOpaque);
      ExpectScaled(*source8->Get8(), *result.Get8(), map, forceOpaque);
      ScaleImageArea(*source16, result, result.GetBounds(), map, forceOpaque);
      ExpectScaled(*source16->Get16(), *result.Get8(), map, forceOpaque);
    }
  }
}

TEST(SourceImageTest, Proxy) {
  SourceImage image(MakeGradient<ImagePixel16>({1001, 601}), u"clip");
  // Only a scale between 0 and 1 makes a proxy; with these the image itself remains the work
  // image.
  for (const double scale : {1.5, 1.0, 0.0, -1.0}) {
    image.BuildProxy(scale);
    EXPECT_FALSE(image.HasProxy());
    EXPECT_EQ(image.GetScale(), 1);
  }
  image.BuildProxy(0.5);
  ASSERT_TRUE(image.HasProxy());
  EXPECT_EQ(image.GetWorkImage()->GetKind(), ImageKind::Depth8);
  // Sizes are rounded down, from 500.5 and 300.5. The proxy has 8 bits although its source has 16,
  // and it is opaque as long as keeping alpha isn't asked for.
  EXPECT_EQ(image.GetWorkImage()->GetSize(), (IntSize{500, 300}));
  EXPECT_EQ(image.GetSize(), (IntSize{1001, 601}));
  EXPECT_EQ(image.GetWorkImage()->Get8()->GetPixel(499, 3).alpha, 255);

  IntRect rect{3, 3, 3, 3};
  image.ScaleRect(rect);
  EXPECT_EQ(rect, (IntRect{1, 1, 1, 1}));
  Matrix3 matrix;
  Matrix3::MakeTranslation(matrix, 10, 20);
  image.ScaleMatrix(matrix);
  Point<double> point{4, 6};
  TransformPoint(point, point, matrix);
  // The scale is applied before the translation: 4 * 0.5 + 10 is 12 and 6 * 0.5 + 20 is 23.
  EXPECT_EQ(point, (Point<double>{12, 23}));

  image.SetKeepAlpha(true);
  image.BuildProxy(0.25);
  // Built from the full image, not from the previous proxy, which would give a width of 125.
  EXPECT_EQ(image.GetWorkImage()->GetSize(), (IntSize{250, 150}));
  EXPECT_EQ(image.GetWorkImage()->Get8()->GetPixel(249, 3).alpha, 127);

  SourceImage other(nullptr, u"");
  other = std::move(image);
  EXPECT_TRUE(other.HasProxy() && other.GetKeepAlpha());
  EXPECT_EQ(other.GetName(), u"clip");
  // Moving takes the pictures along with name and settings and leaves the old object without a
  // work image.
  EXPECT_EQ(image.GetWorkImage(), nullptr);

  // The fifth allocation fails. BuildProxy doesn't pass the exception on, and the earlier proxy is
  // gone too, so the image falls back to full size.
  const FailingMemory memory(4);
  other.BuildProxy(0.5);
  EXPECT_FALSE(other.HasProxy());
  EXPECT_EQ(other.GetScale(), 1);
}

}  // namespace
}  // namespace Calvora
