// A plane's texture of 4000 by 4000 pixels, rendered and written, against zlib alone at its fastest
// on the same pixels.
#include <zlib.h>

#include <cstring>

#include "bench/Ratio.h"
#include "engine/export/SurfaceTexture.h"
#include "engine/export/WritePNG.h"
#include "engine/geometry/BoxConstruction.h"
#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {
namespace {

constexpr int kSide = 4000;

// Drops the bytes and keeps only the position, so that the time holds rendering and packing but no
// disk. After a Seek, further writes count on from the new place.
struct NoFile final : OByteStream {
  void PutByte(std::uint8_t) override { ++position; }
  void Write(const std::uint8_t*, std::uint32_t count) override { position += count; }
  void Seek(std::uint64_t to) override { position = to; }
  std::uint64_t Tell() const override { return position; }
  std::uint64_t position = 0;
};

std::unique_ptr<SourceImage> MakePicture() {
  auto image = std::make_unique<TiledImage<ImagePixel>>(IntSize{kSide, kSide}, true);
  std::uint32_t noise = 1;
  ForEachPatch(*image, image->GetBounds(), [&](const PixelPatch<ImagePixel>& patch, int x, int y) {
    for (int row = 0; row < patch.height; ++row) {
      for (int column = 0; column < patch.width; ++column) {
        // One step of a linear congruential generator, which wraps at 32 bits. The fixed start
        // gives the same picture in each run. Only the top three bits are used, because the low
        // ones of such a generator repeat soon.
        noise = noise * 1664525 + 1013904223;
        // A ramp from 0 to 239 plus noise from 0 to 7 makes at most 246, which fits a byte. Column
        // 2169, for example, has 2169 / 9 = 241, which wraps to 1 before the noise. The mix leaves
        // the compressor something to find, but no flat areas.
        const auto level = [&](int base) {
          return static_cast<std::uint8_t>(base % 240 + (noise >> 29));
        };
        patch.Row(row)[column] = {level((x + column) / 9), level((y + row) / 7),
                                  level((x + column + y) / 5), 255};
      }
    }
  });
  return std::make_unique<SourceImage>(std::make_unique<ImageVariant>(std::move(image), nullptr),
                                       u"");
}

void ExportTexture(benchmark::State& state) {
  Document document;
  document.GetData().SetSourceImage(MakePicture());
  const auto network =
      std::make_shared<SurfaceRelations>(nullptr, &document, 30, 30, false, nullptr);
  // The corners lie within the 4000 by 4000 picture and form an uneven quadrilateral, so the
  // texture can't be had by copying rows.
  const Surface surface(MakeSurfaceBoxFromCorners({100, 200}, {3800, 50}, {3950, 3900}, {50, 3700}),
                        network, nullptr, true);
  // Shared by both lambdas: write fills it and deflateOnly reads it. This relies on MeasureRatio
  // calling the kernel before the yardstick, in the first untimed round as well as in each turn.
  ImageTileVariant texture;
  std::vector<std::uint8_t> packed;
  const auto write = [&] {
    texture = MakeSurfaceTexture(document, surface, nullptr);
    NoFile file;
    WritePNG(texture, file, nullptr);
  };
  const auto deflateOnly = [&] {
    const PixelBuffer& pixels = *texture.Get8()->GetBuffer();
    // Goes in as the room in packed and comes back as the packed length, so it has to be set anew
    // for each call. compressBound gives the worst case. The resize allocates in the first round
    // only, since the size stays the same afterwards.
    uLongf size = compressBound(pixels.GetByteCount());
    packed.resize(size);
    compress2(packed.data(), &size, pixels.GetData(), pixels.GetByteCount(), Z_BEST_SPEED);
  };
  MeasureRatio(state, write, deflateOnly, "zlib");
}
BENCHMARK(ExportTexture)->Iterations(1);

}  // namespace
}  // namespace Calvora
