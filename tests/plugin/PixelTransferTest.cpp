// The picture's way into the engine and back, through a whole run of the filter.
#include <cmath>

#include "plugin/HostDocument.h"
#include "plugin/PixelTransfer.h"
#include "tests/plugin/HostedFilter.h"
#include "tests/support/VectorForms.h"

namespace Project {
namespace {

using Calvora::ImagePixel;
using Calvora::ImagePixel16;
using Calvora::IntRect;
using Calvora::PixelTraits;
using Calvora::TiledImage;

// Lays a colour over the engine's picture with the given opacity, as a brush does.
template <class T>
void Paint(TiledImage<T>& image, const IntRect& rect, int color, int alpha) {
  constexpr int kFull = PixelTraits<T>::kFull;
  for (int y = rect.y; y < rect.Bottom(); ++y) {
    for (int x = rect.x; x < rect.Right(); ++x) {
      T pixel = image.GetPixel(x, y);
      const auto mix = [&](int below) {
        // Integer division truncates, and the expected values below allow for it. With kFull 255,
        // colour 63 and alpha 128 over 200 this gives (8064 + 25400) / 255 = 131.
        return static_cast<Calvora::ChannelOf<T>>((color * alpha + below * (kFull - alpha)) /
                                                  kFull);
      };
      // The colour is mixed, but alpha is replaced: it records how opaque the edit is, not what
      // lay below.
      pixel = {mix(pixel.blue), mix(pixel.green), mix(pixel.red),
               static_cast<Calvora::ChannelOf<T>>(alpha)};
      image.SetPixel(x, y, pixel);
    }
  }
}

// The generic visitor lets one function paint at both depths. At 8 bits the colour is 63 and the
// alpha 128.
void PaintHalf(Calvora::Document& document, const IntRect& rect) {
  document.GetData().GetSourceImage()->GetWorkImage()->Visit([&]<class T>(TiledImage<T>& image) {
    Paint(image, rect, PixelTraits<T>::kFull / 4, PixelTraits<T>::kFull / 2 + 1);
  });
}

class PixelTransferTest : public HostedFilter {
 protected:
  // One sample as a filter sees it.
  static int Sample(const Photograph& photograph, int plane, int x, int y) {
    // Widening y first keeps the product from overflowing an int in large pictures.
    const std::size_t at = std::size_t(y) * photograph.width + x;
    const std::uint8_t* bytes = photograph.planes[plane].data();
    if (photograph.depth == 8) return bytes[at];
    const int sample = reinterpret_cast<const std::uint16_t*>(bytes)[at];
    // Stored samples reach 65535, while a filter gets them from 0 to 32768. A stored 32768 becomes
    // 16384.25, rounded to 16384.
    return static_cast<int>(std::lround(sample * 32768.0 / 65535));
  }
};

// The dialog only stores. With alpha, the noise has pixels of zero coverage too, and the colour
// hidden under them must survive as well.
TEST_F(PixelTransferTest, APictureWithoutEditsComesBackBitForBit) {
  steps = {Accept};
  for (const int depth : {8, 16}) {
    for (const bool hasAlpha : {false, true}) {
      Document document(MakeNoise(300, 260, depth, hasAlpha));
      const auto before = document.GetPhotograph().planes;
      FilterSession session(Entry, document, nullptr);
      EXPECT_EQ(session.Run(), 0);
      EXPECT_EQ(document.GetPhotograph().planes, before) << depth << hasAlpha;
    }
  }
}

// The edit's own colour, over what the host had: by its coverage's presence for the colour, and in
// proportion for the coverage. What is opaque is what the picture showed, to the last level.
TEST_F(PixelTransferTest, AHalfOpaqueEditMatchesTheFormula) {
  // The rectangle is given by corner and size: columns 200 to 289 and rows 3 to 252.
  const IntRect edited{200, 3, 90, 250};
  steps = {[&](ScriptedDialog& dialog) { PaintHalf(dialog.filter.GetDocument(), edited); }, Accept};
  for (const int depth : {8, 16}) {
    for (const bool hasAlpha : {false, true}) {
      SCOPED_TRACE(std::to_string(depth) + (hasAlpha ? " with alpha" : " opaque"));
      Document document(MakeNoise(300, 260, depth, hasAlpha));
      // This has to be a copy, because the run writes into the document's own photograph.
      const Photograph before = document.GetPhotograph();
      FilterSession session(Entry, document, nullptr);
      ASSERT_EQ(session.Run(), 0);

      // These figures repeat what PaintHalf paints, in the filter's scale, and have to change
      // along with it. At 16 bits the colour is 8192 and the alpha 16385.
      const int full = depth == 8 ? 255 : 32768;
      const int alpha = full / 2 + 1;
      const double share = double(alpha) / full;
      const double color = full / 4;
      int worstColor = 0;
      int worstCoverage = 0;
      int changedOutside = 0;
      const Photograph& after = document.GetPhotograph();
      for (int y = 0; y < 260; ++y) {
        for (int x = 0; x < 300; ++x) {
          const int coverage = hasAlpha ? Sample(before, 3, x, y) : full;
          for (int plane = 0; plane < 3 + hasAlpha; ++plane) {
            const int was = Sample(before, plane, x, y);
            const int is = Sample(after, plane, x, y);
            if (!edited.Contains(x, y)) {
              changedOutside += was != is;
            } else if (plane == 3) {
              // Coverage moves towards full by the edit's share: 100 becomes 128 + 49.8 = 177.8 at
              // 8 bits.
              const double wanted = full * share + was * (1 - share);
              // The cast drops the fraction of the deviation, so a limit of 0 still admits
              // anything less than one level.
              worstCoverage = std::max(worstCoverage, static_cast<int>(std::fabs(is - wanted)));
            } else {
              // Under zero coverage the old colour was invisible and does not count, so the edit's
              // colour stands alone. Elsewhere they mix: 200 becomes 31.6 + 99.6 = 131.2.
              const double wanted = coverage == 0 ? color : color * share + was * (1 - share);
              worstColor = std::max(worstColor, static_cast<int>(std::fabs(is - wanted)));
            }
          }
        }
      }
      EXPECT_EQ(changedOutside, 0);
      EXPECT_LE(worstColor, hasAlpha ? 2 : 0);  // each step rounds down
      EXPECT_LE(worstCoverage, 1);
    }
  }
}

// Every colour over every other: with transparency as single precision and truncation have it, else
// as the picture shows it.
TEST_F(PixelTransferTest, AnEditIsTakenOutExactly) {
  constexpr int kAlphas[] = {1, 2, 3, 85, 100, 128, 254};
  // The picture is 2048 wide. Each block of 256 columns runs through all values at one alpha and
  // the last block mixes alphas, while the 256 rows supply the colours below.
  constexpr int kWidth = 256 * (std::size(kAlphas) + 1);
  const auto getAlpha = [&](int i) {
    // The index is first reduced to its column, then to its block. Column 1800 in row 3 lies in
    // block 7, past the list, and gets (12600 + 39) % 256 = 95. As 7 is odd, each row of that
    // block meets every alpha once.
    const int block = i % kWidth / 256;
    return block < int{std::size(kAlphas)} ? kAlphas[block]
                                           : (i % kWidth * 7 + i / kWidth * 13) % 256;
  };
  steps = {[&](ScriptedDialog& dialog) {
             auto& image =
                 *dialog.filter.GetDocument().GetData().GetSourceImage()->GetWorkImage()->Get8();
             for (int i = 0; i < kWidth * 256; ++i) {
               // The cast wraps the column at 256, so every block starts again at 0.
               const auto value = static_cast<std::uint8_t>(i % kWidth);
               const auto alpha = static_cast<std::uint8_t>(getAlpha(i));
               image.SetPixel(i % kWidth, i / kWidth, {value, value, value, alpha});
             }
           },
           Accept};
  for (const bool hasAlpha : {false, true}) {
    InEachVectorForm([&] {
      Photograph photograph{.width = kWidth, .height = 256, .isColor = true, .hasAlpha = hasAlpha};
      // All planes start at 255, and the loop below overwrites only the three colours. The alpha
      // plane, if present, stays opaque.
      photograph.planes.assign(3 + hasAlpha, std::vector<std::uint8_t>(kWidth * 256, 255));
      for (int plane = 0; plane < 3; ++plane) {
        for (int i = 0; i < kWidth * 256; ++i) {
          photograph.planes[plane][i] = static_cast<std::uint8_t>(i / kWidth);
        }
      }
      Document document(std::move(photograph));
      FilterSession session(Entry, document, nullptr);
      EXPECT_EQ(session.Run(), 0);

      int wrong = 0;
      for (int i = 0; i < kWidth * 256; ++i) {
        const int value = i % 256;
        const int below = i / kWidth;
        const int alpha = getAlpha(i);
        // The mix is solved for the edit's own colour. For value 100 at alpha 128 over 50 it is
        // (25500 - 6350) / 128 = 149.6, cut to 149. Mixed again it gives 25422 / 255 = 99. A
        // divisor of at least 1 covers alpha 0.
        const float edit =
            (value * 255.0f - float(255 - alpha) * float(below)) / float(std::max(alpha, 1));
        // Some values cannot be reached at a low alpha: 200 at alpha 1 over 0 would need 51000,
        // and is held at 255.
        const int color = std::clamp(static_cast<int>(edit), 0, 255);
        const int merged = ((255 - alpha) * below + color * alpha) / 255;
        // With transparency the rounding loss of the second mix is expected, 99 in the example
        // above. Without it the shown 100 must come out. Alpha 0 leaves the colour below in both
        // cases.
        const int wanted = hasAlpha || alpha == 0 ? merged : value;
        for (int plane = 0; plane < 3; ++plane) {
          wrong += document.GetPhotograph().planes[plane][i] != wanted;
        }
      }
      EXPECT_EQ(wrong, 0) << hasAlpha;
    });
  }
}

// The whole picture is painted, so the selection alone can keep pixels from being written. The
// dialog also checks the mask that the engine gets.
TEST_F(PixelTransferTest, OnlyTheSelectionIsWritten) {
  const auto paint = [](ScriptedDialog& dialog) {
    const auto matte = Calvora::ReadSelectionMask(dialog.filter);
    ASSERT_TRUE(matte);
    EXPECT_NEAR(matte->GetPixel(10, 5).alpha, 200, 1);
    EXPECT_EQ(matte->GetPixel(9, 5).alpha, 0);
    PaintHalf(dialog.filter.GetDocument(), {0, 0, 600, 300});
  };
  steps = {paint, Accept};
  for (const int depth : {8, 16}) {  // of the selection
    Document document(MakeNoise(600, 300, 8, false));
    const Photograph before = document.GetPhotograph();
    Photograph mask{.width = 600, .height = 300, .depth = depth};
    mask.planes.emplace_back(600 * 300 * depth / 8);
    // The loop sets bytes, not samples. At 16 bits both bytes are 200, which makes 200 * 257 =
    // 51400, the same share of 65535 as 200 of 255. So both depths expect the same mask.
    for (int i = 0; i < 290 * depth / 8; ++i) {  // a row of 290 pixels
      mask.planes[0][(5 * 600 + 10) * depth / 8 + i] = 200;
    }
    document.Select(mask);
    FilterSession session(Entry, document, nullptr);
    ASSERT_EQ(session.Run(), 0);
    const Photograph& after = document.GetPhotograph();
    // The selection covers columns 10 to 299 of row 5. These are the pixels just left and just
    // right of it and one in the row below.
    EXPECT_EQ(Sample(after, 0, 9, 5), Sample(before, 0, 9, 5));
    EXPECT_EQ(Sample(after, 0, 300, 5), Sample(before, 0, 300, 5));
    EXPECT_EQ(Sample(after, 0, 50, 6), Sample(before, 0, 50, 6));
    // Something has to have been written, or the three checks above would prove nothing.
    EXPECT_NE(after.planes[0], before.planes[0]);
  }
}

// Column 39990 does not fit into a signed 16-bit number, so a coordinate cut down on the way would
// put the edit elsewhere or lose it.
TEST_F(PixelTransferTest, ReachesBeyond16BitCoordinates) {
  steps = {[](ScriptedDialog& dialog) {
             PaintHalf(dialog.filter.GetDocument(), {39990, 0, 5, 2});
           },
           Accept};
  Document document(MakeNoise(40000, 2, 8, false));
  const Photograph before = document.GetPhotograph();
  FilterSession session(Entry, document, nullptr);
  ASSERT_EQ(session.Run(), 0);
  const auto& was = before.planes[0];
  const auto& is = document.GetPhotograph().planes[0];
  // The first difference lies in row 0, where the index is the column.
  EXPECT_EQ(std::mismatch(was.begin(), was.end(), is.begin()).first - was.begin(), 39990);
}

TEST_F(PixelTransferTest, TakesTheListsThatThereAre) {
  steps = {[](ScriptedDialog& dialog) {
             PaintHalf(dialog.filter.GetDocument(), {0, 0, 20, 20});
           },
           Accept};
  Document document(MakeNoise(20, 20, 8, false));
  Document other(MakeNoise(20, 20, 8, false));
  // Both documents start equal. This one keeps only its fallback channels, and the results must
  // still agree.
  other.GetInformation()->mergedChannels = other.GetInformation()->targetChannels = nullptr;
  for (Document* each : {&document, &other}) {
    FilterSession session(Entry, *each, nullptr);
    EXPECT_EQ(session.Run(), 0);
  }
  EXPECT_EQ(document.GetPhotograph().planes, other.GetPhotograph().planes);

  // With the last list gone there are no colour channels to work on, and the run has to refuse.
  other.GetInformation()->fallbackChannels = nullptr;
  FilterSession session(Entry, other, nullptr);
  EXPECT_EQ(session.Run(), Canvara::kBadParameter);
}

TEST_F(PixelTransferTest, MeetsChannelsOfOtherDepths) {
  steps = {[](ScriptedDialog& dialog) {
             PaintHalf(dialog.filter.GetDocument(), {0, 0, 300, 260});
           },
           Accept};
  Document document(MakeNoise(300, 260, 8, false));
  Document deeper(MakeNoise(300, 260, 16, true));
  Canvara::DocumentInformation& information = *document.GetInformation();
  // The colours stay at 8 bits while transparency is read from and written to the 16-bit document,
  // which therefore has to outlive the sessions.
  information.mergedTransparency = deeper.GetInformation()->mergedTransparency;
  information.targetTransparency = deeper.GetInformation()->targetTransparency;
  const Photograph before = deeper.GetPhotograph();
  EXPECT_EQ(FilterSession(Entry, document, nullptr).Run(), 0);
  for (int i = 0; i < 300; ++i) {
    // The 8-bit alpha 128 is laid over the deeper coverage: 16384 becomes about 16448 + 8160 =
    // 24608. The tolerance is 256, two steps of an 8-bit level in this scale.
    const double wanted = 32768 * (128 / 255.0) + Sample(before, 3, i, 259) * (127 / 255.0);
    EXPECT_NEAR(Sample(deeper.GetPhotograph(), 3, i, 259), wanted, 32768 / 255 * 2);
  }
  // A depth of 32 has to be refused as a bad parameter.
  information.mergedChannels->depth = 32;
  EXPECT_EQ(FilterSession(Entry, document, nullptr).Run(), Canvara::kBadParameter);
}

TEST_F(PixelTransferTest, ReadsAFurtherPictureWithItsChecksum) {
  Document document(MakeNoise(20, 20, 8, false));
  Document further(MakeNoise(300, 20, 16, true));
  // Selection and transparency are one channel here, so the alpha checked at the end equals plane
  // 3 whichever of the two it comes from.
  further.GetInformation()->selection = further.GetInformation()->mergedTransparency;
  document.GetInformation()->furtherImage = further.GetInformation();
  std::uint32_t sum = 0;
  for (int plane = 0; plane < 4; ++plane) {
    // The expected checksum is the plain sum of all samples in the filter's scale. It stays below
    // 24000 * 32768, about 786 million, so it does not wrap.
    for (int i = 0; i < 6000; ++i) sum += Sample(further.GetPhotograph(), plane, i % 300, i / 300);
  }
  FilterSession session(Entry, document, nullptr);
  std::uint32_t checksum = 0;
  // The further picture is already attached, but the record's flag decides: until it is set,
  // nothing is loaded.
  EXPECT_EQ(Calvora::LoadClipImage(session.GetRecord(), checksum), nullptr);
  session.GetRecord().hasFurtherImage = 1;
  const auto clip = Calvora::LoadClipImage(session.GetRecord(), checksum);
  // The further picture keeps its 16 bits although the document has 8.
  ASSERT_TRUE(clip && clip->Get16());
  EXPECT_EQ(checksum, sum);
  EXPECT_EQ(clip->Get16()->GetPixel(299, 7).alpha, Sample(further.GetPhotograph(), 3, 299, 7));
}

}  // namespace
}  // namespace Project
