// A photograph of 6000 by 4000 pixels on its way from the host into the engine and back, against
// copying the same bytes.
#include <malloc.h>

#include <cstring>
#include <memory>

#include "bench/Ratio.h"
#include "framework/foundation/CService.h"
#include "host/FilterSession.h"
#include "plugin/CCanvaraFilter.h"
#include "plugin/HostDocumentChange.h"
#include "plugin/PixelTransfer.h"

namespace {

constexpr int kWidth = 6000;
constexpr int kHeight = 4000;
constexpr std::size_t kPlaneBytes = std::size_t{kWidth} * kHeight;

Photograph MakePhotograph() {
  Photograph photograph{.width = kWidth, .height = kHeight, .isColor = true};
  for (int plane = 0; plane < 3; ++plane) {
    photograph.planes.emplace_back(kPlaneBytes);
    for (std::size_t i = 0; i < kPlaneBytes; ++i) {
      // Wraps at 256: pixel 1200 of plane 2 gets 8400 + 2 + 2 = 8404, which is kept as 212.
      photograph.planes.back()[i] = static_cast<std::uint8_t>(i * 7 + i / 600 + plane);
    }
  }
  return photograph;
}

class Transfer {
 public:
  Transfer() : document_(MakePhotograph()), session_(nullptr, document_, nullptr) {
    filter_.HandlePrepare(&session_.GetRecord(), nullptr);
  }
  ~Transfer() { Vantor::CService::DestroyAll(); }

  std::unique_ptr<Calvora::TiledImage<Calvora::ImagePixel>> Read() {
    const Canvara::FilterRecord& record = session_.GetRecord();
    return Calvora::ReadImage8(record, Calvora::ChannelLists::OfDocument(record));
  }

  // Every run starts with a new change, and committing it is part of the measured time.
  void Write(const Calvora::TiledImage<Calvora::ImagePixel>& image) {
    Calvora::HostDocumentChange change;
    Calvora::WriteImage8(filter_, image, change);
    change.Commit();
  }

  void Copy() {
    // Left uninitialized, so that clearing 72000000 bytes is not counted. The allocation is
    // counted, as Read also returns a new image in each run.
    const auto copy = std::make_unique_for_overwrite<std::uint8_t[]>(3 * kPlaneBytes);
    for (std::size_t i = 0; i < 3; ++i) {
      std::memcpy(copy.get() + i * kPlaneBytes, document_.GetPhotograph().planes[i].data(),
                  kPlaneBytes);
    }
    // Keeps the compiler from dropping copies that nothing reads.
    benchmark::DoNotOptimize(copy.get());
  }

 private:
  // Members are built in this order: session_ is given document_, which must therefore come first
  // and be destroyed after it.
  Document document_;
  FilterSession session_;
  Vantor::CCanvaraFilter filter_;
};

// Memory that is given back to the system comes fresh, page by page, which takes longer than
// anything measured here.
void KeepMemory() {
  constexpr int kLarge = 1 << 30;
  // Both limits are far above the 72000000 bytes that Copy asks for at once.
  mallopt(M_MMAP_THRESHOLD, kLarge);
  mallopt(M_TRIM_THRESHOLD, kLarge);
}

void ReadPhotograph(benchmark::State& state) {
  // Comes before Transfer, whose constructor already allocates the planes.
  KeepMemory();
  Transfer transfer;
  MeasureRatio(
      state, [&] { transfer.Read(); }, [&] { transfer.Copy(); }, "memcpy");
}

void WritePhotograph(benchmark::State& state) {
  KeepMemory();
  Transfer transfer;
  const auto image = transfer.Read();
  const auto alpha = static_cast<std::uint8_t>(state.range(0));
  // The patches' coordinates are ignored, as every pixel gets the same alpha. This is done ahead
  // of the measurement, which covers Write alone.
  Calvora::ForEachPatch(*image, image->GetBounds(), [&](const auto& patch, int, int) {
    for (int y = 0; y < patch.height; ++y) {
      for (int x = 0; x < patch.width; ++x) patch.Row(y)[x].alpha = alpha;
    }
  });
  MeasureRatio(
      state, [&] { transfer.Write(*image); }, [&] { transfer.Copy(); }, "memcpy");
}

BENCHMARK(ReadPhotograph)->Iterations(1);
// The three cases are clear, about half covered and opaque, over the same colours.
BENCHMARK(WritePhotograph)->ArgName("alpha")->Arg(0)->Arg(128)->Arg(255)->Iterations(1);

}  // namespace
