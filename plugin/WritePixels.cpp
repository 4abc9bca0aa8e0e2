#include "plugin/CCanvaraFilter.h"
#include "plugin/ChannelTile.h"
#include "plugin/HostDocumentChange.h"

namespace Calvora {
namespace {

using Canvara::Channel;
using Canvara::ChannelPortsSuite;
using Vantor::CCanvaraError;
using Vantor::HostSuite;

void WriteSamples(const ChannelPortsSuite& ports, const Channel& channel, const IntRect& rect,
                  const void* samples) {
  std::uint8_t writable = 0;
  const Canvara::Rect32 hostRect = ToHostRect(rect);
  const Canvara::PixelMemory memory = ToHostMemory(samples, rect.width, channel.depth);
  if (ports.canWrite(channel.writePort, &writable) != 0 ||
      ports.write(channel.writePort, &hostRect, &memory) != 0) {
    throw CCanvaraError(Canvara::kUserCanceled);
  }
}

// The tiles of the host as they were before they were written.
class FormerTiles {
 public:
  explicit FormerTiles(const Canvara::BasicSuite* basic) : ports_(basic) {}

  const ChannelPortsSuite* GetPorts() const { return ports_.Get(); }

  // Reads the tile and keeps it. The samples stay in place.
  const void* Keep(const Channel& channel, const IntRect& rect) {
    const std::size_t bytes = std::size_t(rect.width) * rect.height * (channel.depth / 8);
    auto samples = std::make_unique_for_overwrite<std::uint8_t[]>(bytes);
    ChannelTile<ImagePixel>::ReadSamples(*ports_.Get(), channel, rect, samples.get());
    tiles_.push_back({&channel, rect, std::move(samples)});
    return tiles_.back().samples.get();
  }

  void PutBack() noexcept {
    for (; !tiles_.empty(); tiles_.pop_back()) {
      const Tile& tile = tiles_.back();
      try {
        WriteSamples(*ports_.Get(), *tile.channel, tile.rect, tile.samples.get());
      } catch (const CCanvaraError&) {  // the others may still go
      }
    }
  }

 private:
  struct Tile {
    const Channel* channel;
    IntRect rect;
    std::unique_ptr<std::uint8_t[]> samples;
  };

  HostSuite<ChannelPortsSuite> ports_;
  std::vector<Tile> tiles_;
};

// What the alpha of a tile's pixels comes to.
struct AlphaRange {
  std::uint32_t least;
  std::uint32_t most;
};

struct AlphaRangeKernel {
  template <class T>
  VECTORIZED AlphaRange Run(const T* pixels, int count) {
    ChannelOf<T> least = PixelTraits<T>::kFull;
    ChannelOf<T> most = 0;
    for (int i = 0; i < count; ++i) {
      least = std::min(least, pixels[i].alpha);
      most = std::max(most, pixels[i].alpha);
    }
    return {least, most};
  }
};

struct SplitKernel {
  template <class T>
  VECTORIZED void Run(const T* pixels, ChannelOf<T>* planes, int count) {
    for (int i = 0; i < count; ++i) {
      planes[i + kBlueElement * kTilePixels] = pixels[i].blue;
      planes[i + kGreenElement * kTilePixels] = pixels[i].green;
      planes[i + kRedElement * kTilePixels] = pixels[i].red;
      planes[i + kAlphaElement * kTilePixels] = pixels[i].alpha;
    }
  }
};

// Weight / full of `above`, the rest of `below`.
template <class T, class Product>
VECTORIZED Product Blend(Product above, Product below, Product weight) {
  constexpr Product kFull = PixelTraits<T>::kFull;
  const auto sum = static_cast<Product>((kFull - weight) * below + weight * above);
  return static_cast<Product>(DivideByFull<T>(sum));
}

// One colour of the result. Both loops are written without branches, which would keep them from
// being vectorized.
template <class T>
struct ColorKernel {
  using Sample = ChannelOf<T>;
  using Product = std::conditional_t<sizeof(Sample) == 1, std::uint16_t, std::uint32_t>;

  VECTORIZED void Run(const Sample* values, const Sample* alphas, const Sample* merged,
                      const Sample* coverage, const Sample* former, Sample* __restrict result,
                      int count) {
    constexpr int kFull = PixelTraits<T>::kFull;
    // The engine's picture has the edit blended over the picture as it was read, `merged`. Taken
    // out again, that leaves the edit's own colour.
    for (int i = 0; i < count; ++i) {
      const int alpha = alphas[i];
      const float below = static_cast<float>(kFull - alpha) * static_cast<float>(merged[i]);
      const float edit = (static_cast<float>(values[i]) * static_cast<float>(kFull) - below) /
                         static_cast<float>(alpha + (alpha == 0));
      result[i] = static_cast<Sample>(std::min(std::max(static_cast<int>(edit), 0), kFull));
    }
    // Where the host has nothing yet, that colour is all; elsewhere it is blended over the host's.
    for (int i = 0; i < count; ++i) {
      const Product alpha = alphas[i];
      const Product isAlone = (coverage[i] == 0) & (alpha != 0);
      const Product weight = alpha + (kFull - alpha) * isAlone;
      result[i] = static_cast<Sample>(Blend<T, Product>(result[i], former[i], weight));
    }
  }
};

template <class T>
struct CoverageKernel {
  using Sample = ChannelOf<T>;

  VECTORIZED void Run(const Sample* alphas, const Sample* coverage, Sample* __restrict result,
                      int count) {
    constexpr std::uint32_t kFull = PixelTraits<T>::kFull;
    for (int i = 0; i < count; ++i) {
      result[i] = static_cast<Sample>(Blend<T, std::uint32_t>(kFull, coverage[i], alphas[i]));
    }
  }
};

struct FlattenPlaneKernel {
  template <class Sample>
  VECTORIZED void Run(Sample* plane, const Sample* alpha, int count) {
    using T = std::conditional_t<sizeof(Sample) == 1, ImagePixel, ImagePixel16>;
    for (int i = 0; i < count; ++i) {
      plane[i] = static_cast<Sample>(FlattenSample<T>(plane[i], alpha[i]));
    }
  }
};

template <class T>
class TileWriter {
 public:
  using Sample = ChannelOf<T>;

  TileWriter(const Canvara::FilterRecord& record, FormerTiles& former)
      : ports_(*former.GetPorts()), former_(former), shown_(ChannelLists::OfDocument(record)) {
    const Canvara::DocumentInformation& document = *record.document;
    targets_ = document.targetChannels ? document.targetChannels : document.fallbackChannels;
    const Channel* transparency = document.targetTransparency;
    if (transparency && transparency->readPort) transparency_ = transparency;
  }

  // The tile lies in one block of the picture.
  void Write(const TiledImage<T>& image, const IntRect& tile) {
    const PixelPatch<const T> patch = image.ReadPatch(tile.x, tile.y, tile.width, tile.height);
    if (patch.stride == 0) return;  // there is no block, so nothing has been changed
    const T* pixels = Gather(patch);
    count_ = tile.width * tile.height;
    const AlphaRange alpha = RunVectorized<AlphaRangeKernel>(pixels, count_);
    if (alpha.most == 0) return;
    const bool isOpaque = alpha.least == PixelTraits<T>::kFull;

    RunVectorized<SplitKernel>(pixels, planes_.data(), count_);
    if (!isOpaque) ReadSurroundings(tile);
    for (const Channel* channel = targets_; channel; channel = channel->next) {
      if (!channel->readPort) continue;
      const Element element = GetElement(*channel);
      if (element < kAlphaElement) WriteColor(*channel, element, tile, isOpaque);
    }
    if (transparency_ && transparency_->type == Canvara::kTransparency) {
      const Sample* coverage = Convert(*transparency_, former_.Keep(*transparency_, tile));
      RunVectorized<CoverageKernel<T>>(GetPlane(kAlphaElement), coverage, result_.data(), count_);
      Put(*transparency_, tile, result_.data());
    }
  }

 private:
  // The pixels without a gap between rows.
  const T* Gather(const PixelPatch<const T>& patch) {
    if (patch.stride == patch.width) return patch.pixels;
    gathered_.resize(kTilePixels);
    for (int y = 0; y < patch.height; ++y) {
      std::copy_n(patch.Row(y), patch.width, gathered_.data() + y * patch.width);
    }
    return gathered_.data();
  }

  // The picture as it was read, and the host's own coverage.
  void ReadSurroundings(const IntRect& tile) {
    merged_.Read(ports_, shown_, tile, nullptr);
    if (shown_.transparency) {
      for (const Element element : {kBlueElement, kGreenElement, kRedElement}) {
        RunVectorized<FlattenPlaneKernel>(merged_.GetPlane(element), GetMerged(kAlphaElement),
                                          count_);
      }
    }
    if (transparency_) {
      merged_.ReadChannel(ports_, *transparency_, tile, coverage_.data(), nullptr);
    }
  }
  const Sample* GetMerged(Element element) const { return merged_.GetPlane(element); }

  const Sample* GetPlane(Element element) const { return planes_.data() + element * kTilePixels; }

  void WriteColor(const Channel& channel, Element element, const IntRect& tile, bool isOpaque) {
    const void* former = former_.Keep(channel, tile);
    if (isOpaque) return Put(channel, tile, GetPlane(element));  // the edit is all that there is
    RunVectorized<ColorKernel<T>>(GetPlane(element), GetPlane(kAlphaElement), GetMerged(element),
                                  static_cast<const Sample*>(coverage_.data()),
                                  Convert(channel, former), result_.data(), count_);
    Put(channel, tile, result_.data());
  }

  static bool HasSameDepth(const Channel& channel) {
    return channel.depth == 8 * static_cast<int>(sizeof(Sample));
  }

  const Sample* Convert(const Channel& channel, const void* samples) {
    if (HasSameDepth(channel)) return static_cast<const Sample*>(samples);
    converted_.resize(kTilePixels);
    const auto* source = static_cast<const ChannelOf<Other>*>(samples);
    for (int i = 0; i < count_; ++i) converted_[i] = ConvertChannel<T, Other>(source[i]);
    return converted_.data();
  }

  void Put(const Channel& channel, const IntRect& tile, const Sample* samples) {
    if (HasSameDepth(channel)) return WriteSamples(ports_, channel, tile, samples);
    foreign_.resize(kTilePixels);
    for (int i = 0; i < count_; ++i) foreign_[i] = ConvertChannel<Other, T>(samples[i]);
    WriteSamples(ports_, channel, tile, foreign_.data());
  }

  using Other = std::conditional_t<std::is_same_v<T, ImagePixel>, ImagePixel16, ImagePixel>;

  const ChannelPortsSuite& ports_;
  FormerTiles& former_;
  ChannelLists shown_;
  const Channel* targets_;
  const Channel* transparency_ = nullptr;

  int count_ = 0;  // of the tile's pixels
  std::vector<Sample> planes_ = std::vector<Sample>(kElements * kTilePixels);  // of the picture
  ChannelTile<T> merged_;
  std::vector<Sample> coverage_ = std::vector<Sample>(kTilePixels, PixelTraits<T>::kFull);
  std::vector<Sample> result_ = std::vector<Sample>(kTilePixels);
  std::vector<Sample> converted_;
  std::vector<ChannelOf<Other>> foreign_;
  std::vector<T> gathered_;
};

template <class T>
void WriteImage(const Vantor::CCanvaraFilter& filter, const TiledImage<T>& image,
                HostDocumentChange& change) {
  Canvara::FilterRecord& record = *filter.GetFilterRecord();
  const auto former = std::make_shared<FormerTiles>(record.basicSuite);
  if (!former->GetPorts()) throw Vantor::CException();
  change.OnFailure([former] { former->PutBack(); });
  record.writeOptions = 0;

  ReportingFailures([&] {
    const Vantor::CRect rect = filter.GetFilterRect();
    const IntRect area = IntRect::Of(ChannelLists::OfDocument(record).GetSize())
                             .Intersect(image.GetBounds())
                             .Clip(rect.left, rect.top, rect.right, rect.bottom);
    TileWriter<T> writer(record, *former);
    TileProgress progress(area);
    ForEachTile(area, [&](const IntRect& tile) {
      writer.Write(image, tile);
      progress.Add(tile);
    });
  });
}

}  // namespace

void WriteImage8(const Vantor::CCanvaraFilter& filter, const TiledImage<ImagePixel>& image,
                 HostDocumentChange& change) {
  WriteImage(filter, image, change);
}

void WriteImage16(const Vantor::CCanvaraFilter& filter, const TiledImage<ImagePixel16>& image,
                  HostDocumentChange& change) {
  WriteImage(filter, image, change);
}

}  // namespace Calvora
