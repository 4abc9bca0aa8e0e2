/*
 * Copies the host's channels into the engine's tiled pictures, one tile at a time. ReadImage is
 * the common path for both depths: a ChannelTile takes in the samples as separate planes, and
 * InterleaveKernel weaves them into the pixels of the picture. LoadClipImage chooses the depth and
 * then goes the same way, while ReadSelectionMask copies a single plane with no weaving.
 * Flattening is a step of its own that the caller has to ask for after reading.
 */
#include "plugin/CCanvaraFilter.h"
#include "plugin/ChannelTile.h"

namespace Calvora {
namespace {

using Canvara::Channel;
using Canvara::ChannelPortsSuite;
using Vantor::CCanvaraError;
using Vantor::HostSuite;

// The planes lie kTilePixels apart even when the tile is smaller, so `count` sets how far each is
// read but not where the next begins. `planes` is the blue plane's address, which needs blue to be
// element 0.
struct InterleaveKernel {
  template <class T>
  VECTORIZED void Run(const ChannelOf<T>* planes, T* pixels, int count) {
    const auto* blue = planes + kBlueElement * kTilePixels;
    const auto* green = planes + kGreenElement * kTilePixels;
    const auto* red = planes + kRedElement * kTilePixels;
    const auto* alpha = planes + kAlphaElement * kTilePixels;
    for (int i = 0; i < count; ++i) pixels[i] = {blue[i], green[i], red[i], alpha[i]};
  }
};

struct FlattenKernel {
  template <class T>
  VECTORIZED void Run(T* pixels, int count) {
    using Sample = ChannelOf<T>;
    for (int i = 0; i < count; ++i) {
      // The copy is needed because the pixel is overwritten, and its old alpha goes into three of
      // the new values. An alpha of 0 gives white.
      const T p = pixels[i];
      pixels[i] = {static_cast<Sample>(FlattenSample<T>(p.blue, p.alpha)),
                   static_cast<Sample>(FlattenSample<T>(p.green, p.alpha)),
                   static_cast<Sample>(FlattenSample<T>(p.red, p.alpha)), 0};
    }
  }
};

template <class T>
std::unique_ptr<TiledImage<T>> MakeImage(IntSize size) {
  // A large document can fail here; the host gets its own code for that instead of a C++ exception
  // it doesn't know.
  try {
    return std::make_unique<TiledImage<T>>(size, true);
  } catch (const std::bad_alloc&) {
    throw CCanvaraError(Canvara::kMemoryFull);
  }
}

template <class T>
std::unique_ptr<TiledImage<T>> ReadImage(const Canvara::FilterRecord& record,
                                         const ChannelLists& lists, std::uint32_t* checksum) {
  if (!lists.colors) return nullptr;
  const HostSuite<ChannelPortsSuite> ports(record.basicSuite);
  if (!ports) throw CCanvaraError(Canvara::kUserCanceled);

  std::unique_ptr<TiledImage<T>> image = MakeImage<T>(lists.GetSize());
  // Each tile adds to the sum, so it has to start from 0. It is unsigned and wraps around when it
  // overflows.
  if (checksum) *checksum = 0;
  ChannelTile<T> samples;
  TileProgress progress(image->GetBounds());
  ForEachTile(image->GetBounds(), [&](const IntRect& tile) {
    samples.Read(*ports.Get(), lists, tile, checksum);
    const PixelPatch<T> patch = image->WritePatch(tile.x, tile.y, tile.width, tile.height);
    Processor::Run<InterleaveKernel>(samples.GetPlane(kBlueElement), patch.pixels,
                                     tile.width * tile.height);
    progress.Add(tile);
  });
  return image;
}

// For pictures read with transparency: without it ReadImage leaves alpha 0 everywhere, which
// counts here as nothing on the white. It goes row by row, since a patch's rows may lie further
// apart than its width.
template <class T>
void FlattenOverWhite(TiledImage<T>& image) {
  ForEachPatch(image, image.GetBounds(), [](const PixelPatch<T>& patch, int, int) {
    for (int y = 0; y < patch.height; ++y) Processor::Run<FlattenKernel>(patch.Row(y), patch.width);
  });
}

}  // namespace

ChannelLists ChannelLists::OfDocument(const Canvara::FilterRecord& record) {
  const Canvara::DocumentInformation* document = record.document;
  if (!document) throw CCanvaraError(Canvara::kBadParameter);
  // The merged channels are preferred, and the fallback list serves when there are none. The
  // transparency may be null; readers take that as a document without any.
  const Channel* colors =
      document->mergedChannels ? document->mergedChannels : document->fallbackChannels;
  if (!colors) throw CCanvaraError(Canvara::kBadParameter);
  return {colors, document->mergedTransparency};
}

IntSize ChannelLists::GetSize() const {
  // `colors` must not be null here; OfDocument sees to that. Bounds from left 10 to right 110 give
  // a width of 100.
  const Canvara::Rect32 bounds = colors->bounds;
  return {bounds.right - bounds.left, bounds.bottom - bounds.top};
}

std::unique_ptr<TiledImage<ImagePixel>> ReadImage8(const Canvara::FilterRecord& record,
                                                   const ChannelLists& lists,
                                                   std::uint32_t* checksum) {
  return ReadImage<ImagePixel>(record, lists, checksum);
}

std::unique_ptr<TiledImage<ImagePixel16>> ReadImage16(const Canvara::FilterRecord& record,
                                                      const ChannelLists& lists,
                                                      std::uint32_t* checksum) {
  return ReadImage<ImagePixel16>(record, lists, checksum);
}

void FlattenOverWhite8(TiledImage<ImagePixel>& image) { FlattenOverWhite(image); }
void FlattenOverWhite16(TiledImage<ImagePixel16>& image) { FlattenOverWhite(image); }

std::unique_ptr<TiledImage<MattePixel>> ReadSelectionMask(const Vantor::CCanvaraFilter& filter) {
  const Canvara::FilterRecord& record = *filter.GetFilterRecord();
  const Channel* selection = record.document ? record.document->selection : nullptr;
  if (!selection || !selection->readPort) return nullptr;
  const HostSuite<ChannelPortsSuite> ports(record.basicSuite);
  // Here a missing suite counts as no selection, while ReadImage throws for it.
  if (!ports) return nullptr;

  auto matte =
      std::make_unique<TiledImage<MattePixel>>(ChannelLists::OfDocument(record).GetSize(), false);
  const Vantor::CRect selected = filter.GetFilterRect();
  // Memory is given to the filter's rectangle alone, clipped to the document, and just those tiles
  // are read.
  const IntRect area =
      matte->GetBounds().Clip(selected.left, selected.top, selected.right, selected.bottom);
  matte->AllocateRect(area);

  ChannelTile<ImagePixel> samples;
  // A mask has one 8-bit sample per pixel, so one plane of the tile serves as the buffer and the
  // others stay unused.
  std::uint8_t* plane = samples.GetPlane(kAlphaElement);
  TileProgress progress(area);
  ForEachTile(area, [&](const IntRect& tile) {
    ReportingFailures([&] { samples.ReadChannel(*ports.Get(), *selection, tile, plane, nullptr); });
    const auto patch = matte->WritePatch(tile.x, tile.y, tile.width, tile.height);
    // The plane packs its rows tile.width apart, but the picture's rows may lie further apart, so
    // each is copied by itself.
    for (int y = 0; y < tile.height; ++y) {
      std::memcpy(patch.Row(y), plane + y * tile.width, tile.width);
    }
    progress.Add(tile);
  });
  return matte;
}

std::unique_ptr<ImageVariant> LoadClipImage(const Canvara::FilterRecord& record,
                                            std::uint32_t& checksum) {
  const Canvara::DocumentInformation* further =
      record.hasFurtherImage && record.document ? record.document->furtherImage : nullptr;
  if (!further || !further->targetChannels) return nullptr;
  // Of a further picture, the list of the selection's place holds the transparency.
  const ChannelLists lists{further->targetChannels, further->selection};
  // The first channel's depth speaks for the whole list. The variant gets one picture, 8 or 16
  // bits deep, and null for the other. At another depth the result is null and `checksum` keeps
  // the caller's value.
  switch (lists.colors->depth) {
    case 8:
      return std::make_unique<ImageVariant>(ReadImage8(record, lists, &checksum), nullptr);
    case 16:
      return std::make_unique<ImageVariant>(nullptr, ReadImage16(record, lists, &checksum));
    default:
      return nullptr;
  }
}

}  // namespace Calvora
