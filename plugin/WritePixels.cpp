/*
 * Merges the engine's picture into the host's target channels, and can put the old samples back
 * when a later step fails. WriteImage joins the two halves: FormerTiles keeps what the host had,
 * and TileWriter goes over the filter's area tile by tile. A tile with a visible edit is kept,
 * split into planes, worked on in strips and written back whole. The least and greatest alpha of a
 * strip decide how much work it needs. A tile must be kept before it is written, as both the merge
 * and the undoing read the kept samples.
 */
#include "plugin/CCanvaraFilter.h"
#include "plugin/ChannelTile.h"
#include "plugin/HostDocumentChange.h"

namespace Calvora {
namespace {

using Canvara::Channel;
using Canvara::ChannelPortsSuite;
using Vantor::CCanvaraError;
using Vantor::HostSuite;

// The samples must be packed, with rows rect.width apart, and in the channel's own depth. A call
// that fails becomes kUserCanceled.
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

  // Null when the host lacks the suite. WriteImage tests this once at the start; Keep and PutBack
  // use the ports without asking again.
  const ChannelPortsSuite* GetPorts() const { return ports_.Get(); }

  // Reads the tile and keeps it. The samples stay in place.
  const void* Keep(const Channel& channel, const IntRect& rect) {
    // Bytes in the channel's own depth: 100 by 50 samples of 16 bits take 10000. The cast makes
    // the whole product a size_t.
    const std::size_t bytes = std::size_t(rect.width) * rect.height * (channel.depth / 8);
    auto samples = std::make_unique_for_overwrite<std::uint8_t[]>(bytes);
    ChannelTile<ImagePixel>::ReadSamples(*ports_.Get(), channel, rect, samples.get());
    // The entry is added after the read has succeeded, so a failed read leaves nothing false to
    // put back. The vector may move its entries as it grows, but not the buffers they own, so the
    // returned pointer lasts until PutBack removes the entry.
    tiles_.push_back({&channel, rect, std::move(samples)});
    return tiles_.back().samples.get();
  }

  void PutBack() noexcept {
    // The last tile goes first, so if a place was kept twice, its oldest samples win. Each entry
    // is removed once it has been tried, and a second call finds nothing left.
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

// Collects the bits of every alpha instead of stopping at the first, which keeps the loop free of
// branches. IsVisible does the stopping, between strips.
struct VisibilityKernel {
  template <class T>
  VECTORIZED bool Run(const T* pixels, int count) {
    ChannelOf<T> alphas = 0;
    for (int i = 0; i < count; ++i) alphas |= pixels[i].alpha;
    return alphas != 0;
  }
};

struct SampleRange {
  std::uint32_t least;
  std::uint32_t most;
};

struct SampleRangeKernel {
  template <class Sample>
  VECTORIZED SampleRange Run(const Sample* samples, int count) {
    // There must be at least one sample, as the first is read before the loop. Split is called
    // with strips that aren't empty.
    Sample least = samples[0];
    Sample most = samples[0];
    for (int i = 0; i < count; ++i) {
      const Sample sample = samples[i];
      least = least < sample ? least : sample;
      most = most > sample ? most : sample;
    }
    return {least, most};
  }
};

// The planes are planeSize apart, not `count`, so a strip lands at its own place within planes as
// large as a whole tile.
struct SplitKernel {
  template <class T>
  VECTORIZED void Run(const T* pixels, ChannelOf<T>* __restrict planes, std::ptrdiff_t planeSize,
                      int count) {
    for (int i = 0; i < count; ++i) {
      planes[i + kBlueElement * planeSize] = pixels[i].blue;
      planes[i + kGreenElement * planeSize] = pixels[i].green;
      planes[i + kRedElement * planeSize] = pixels[i].red;
      planes[i + kAlphaElement * planeSize] = pixels[i].alpha;
    }
  }
};

// Weight / full of `above`, the rest of `below`.
template <class T, class Product>
VECTORIZED Product Blend(Product above, Product below, Product weight) {
  // With 8 bits, 200 above 100 at weight 51 gives (204 * 100 + 51 * 200) / 255 = 120. The sum is
  // at most 255 * 255 = 65025 and so fits into 16 bits.
  constexpr Product kFull = PixelTraits<T>::kFull;
  const auto sum = static_cast<Product>((kFull - weight) * below + weight * above);
  return static_cast<Product>(DivideByFull<T>(sum));
}

// What an edit came from: the engine's picture has it blended over the picture as it was read. A
// quotient is rounded down and kept between 0 and the full scale.
//
// For 8 bits everything fits into 16, and a product with 65535 / alpha, rounded down, is the
// quotient or one less than it.
struct InverseKernel {
  VECTORIZED void Run(const std::uint8_t* alphas, std::uint16_t* __restrict inverses, int count) {
    for (int i = 0; i < count; ++i) {
      const int alpha = alphas[i];
      // Alpha 0 divides by 1 instead of 0. What comes of it doesn't matter, as such a pixel gets
      // weight 0. For alpha 128 the quotient 511.99 becomes 511.
      const float inverse = 65535.0f / static_cast<float>(alpha + (alpha == 0));
      inverses[i] = static_cast<std::uint16_t>(static_cast<int>(inverse));
    }
  }
};

// Undoes value = ((255 - alpha) * merged + alpha * edit) / 255 to get the edit back. An opaque
// value of 200 has dividend 51000 and inverse 257; the product shifted by 16 gives 199, the rest
// is 255, not less than alpha, and so the result is corrected to 200.
VECTORIZED std::uint16_t TakeOut(std::uint8_t value, std::uint8_t merged, std::uint8_t alpha,
                                 std::uint16_t inverse) {
  const std::uint16_t all = value * 255;
  const std::uint16_t below = (255 - alpha) * merged;
  // Rounding can leave the value below what the merged colour alone accounts for, and an unsigned
  // difference would wrap around. With the larger of the two in front, it stops at 0.
  const std::uint16_t dividend = std::max(all, below) - below;
  const auto quotient = static_cast<std::uint16_t>((std::uint32_t{dividend} * inverse) >> 16);
  const auto rest = static_cast<std::uint16_t>(dividend - quotient * alpha);
  // A small alpha can give far too much: value 255 over 0 at alpha 1 comes to 65025, which is cut
  // to 255.
  return std::min<std::uint16_t>(quotient + (rest >= alpha), 255);
}

VECTORIZED std::uint32_t TakeOut(std::uint16_t value, std::uint16_t merged, std::uint16_t alpha) {
  constexpr int kFull = PixelTraits<ImagePixel16>::kFull;
  // The 16-bit way uses float, where a negative difference does no harm before the clamp, so it
  // needs neither the table of inverses nor the correction. Alpha 0 divides by 1 here too.
  const float below = static_cast<float>(kFull - alpha) * static_cast<float>(merged);
  const float edit = (static_cast<float>(value) * static_cast<float>(kFull) - below) /
                     static_cast<float>(alpha + (alpha == 0));
  return std::min(std::max(static_cast<int>(edit), 0), kFull);
}

// Where no edit has been, the host's colour stays.
struct UntouchedKernel {
  template <class Sample>
  VECTORIZED void Run(Sample* __restrict values, const Sample* alphas, const Sample* former,
                      int count) {
    for (int i = 0; i < count; ++i) values[i] = alphas[i] == 0 ? former[i] : values[i];
  }
};

// Turns one colour of the picture into that of the result: the edit's own over the host's.
struct ColorKernel {
  // Two pictures of the host take part. `merged` is the colour the user saw, which the edit was
  // blended over and has to be freed from; `former` is the target channel's own sample, which the
  // edit is then laid on. `values` holds the picture's colour on entry and the result on return.
  VECTORIZED void Run(std::uint8_t* __restrict values, const std::uint8_t* merged,
                      const std::uint8_t* alphas, const std::uint16_t* inverses,
                      const std::uint8_t* weights, const std::uint8_t* former, int count) {
    for (int i = 0; i < count; ++i) {
      const std::uint16_t edit = TakeOut(values[i], merged[i], alphas[i], inverses[i]);
      values[i] =
          static_cast<std::uint8_t>(Blend<ImagePixel, std::uint16_t>(edit, former[i], weights[i]));
    }
  }
  // The inverses have no name here because this depth doesn't use them. The parameter is there so
  // that Merge can call both overloads alike.
  VECTORIZED void Run(std::uint16_t* __restrict values, const std::uint16_t* merged,
                      const std::uint16_t* alphas, const std::uint16_t*,
                      const std::uint16_t* weights, const std::uint16_t* former, int count) {
    for (int i = 0; i < count; ++i) {
      const std::uint32_t edit = TakeOut(values[i], merged[i], alphas[i]);
      values[i] = static_cast<std::uint16_t>(
          Blend<ImagePixel16, std::uint32_t>(edit, former[i], weights[i]));
    }
  }
};

// How much of the edit's colour shows: its alpha, but all of it where the host has nothing yet.
template <class T>
struct WeightKernel {
  using Sample = ChannelOf<T>;

  VECTORIZED void Run(const Sample* alphas, const Sample* coverage, Sample* __restrict weights,
                      int count) {
    constexpr Sample kFull = PixelTraits<T>::kFull;
    for (int i = 0; i < count; ++i) {
      // Under coverage 0 the host's colour has no meaning and must not tint the edit. With alpha
      // 64 there, the weight is 255, so the colour is the edit's own, while CoverageKernel still
      // gives the pixel a coverage of 64.
      const bool isAlone = (coverage[i] == 0) & (alphas[i] != 0);
      weights[i] = isAlone ? kFull : alphas[i];
    }
  }
};

// Turns the edit's alpha into the coverage of the result, in place: full coverage is blended over
// the host's. For coverage 100 and alpha 51 this is (204 * 100 + 51 * 255) / 255 = 131.
template <class T>
struct CoverageKernel {
  using Sample = ChannelOf<T>;

  VECTORIZED void Run(Sample* __restrict alphas, const Sample* coverage, int count) {
    constexpr std::uint32_t kFull = PixelTraits<T>::kFull;
    for (int i = 0; i < count; ++i) {
      alphas[i] = static_cast<Sample>(Blend<T, std::uint32_t>(kFull, coverage[i], alphas[i]));
    }
  }
};

// The result goes to a buffer of its own, since `plane` may be the kept tile, which the blending
// still needs as it was.
template <class T>
struct FlattenPlaneKernel {
  using Sample = ChannelOf<T>;

  VECTORIZED void Run(const Sample* plane, const Sample* alphas, Sample* __restrict flat,
                      int count) {
    for (int i = 0; i < count; ++i) {
      flat[i] = static_cast<Sample>(FlattenSample<T>(plane[i], alphas[i]));
    }
  }
};

// Merges the picture into the host's document, tile by tile.
template <class T>
class TileWriter {
 public:
  using Sample = ChannelOf<T>;

  TileWriter(const Canvara::FilterRecord& record, FormerTiles& former)
      : ports_(*former.GetPorts()), former_(former), shown_(ChannelLists::OfDocument(record)) {
    // OfDocument has thrown already if there is no document, so the reference is sound here.
    const Canvara::DocumentInformation& document = *record.document;
    const Channel* channels =
        document.targetChannels ? document.targetChannels : document.fallbackChannels;
    // What is seen is what is written: it needs no second look.
    if (shown_.colors == channels) shown_.colors = nullptr;
    for (const Channel* channel = channels; channel; channel = channel->next) {
      const Element element = GetElement(*channel);
      // The merge needs a channel's former samples, so one without a read port is passed over, as
      // are channels that aren't blue, green or red.
      if (channel->readPort && element < kAlphaElement) targets_.push_back({channel, element});
    }
    const Channel* transparency = document.targetTransparency;
    if (transparency && transparency->readPort) transparency_ = {transparency, kAlphaElement};
  }

  // The tile lies in one block of the picture.
  void Write(const TiledImage<T>& image, const IntRect& tile) {
    const PixelPatch<const T> patch = image.ReadPatch(tile.x, tile.y, tile.width, tile.height);
    if (patch.stride == 0) return;  // there is no block, so nothing has been changed
    const T* pixels = Gather(patch);
    const int count = tile.width * tile.height;
    // A tile without an edit is left before it is kept, so the host's samples are neither read nor
    // written.
    if (!IsVisible(pixels, count)) return;

    for (Target& target : targets_) Keep(target, tile);
    if (transparency_.channel) Keep(transparency_, tile);
    // The shown picture is read at most once per tile, and not at all if no strip has to be
    // merged.
    bool isShownTileRead = false;
    for (int start = 0; start < count; start += kStrip) {
      const int size = std::min(kStrip, count - start);
      const SampleRange alphas = Split(pixels + start, start, size);
      // The next strip is fetched while this one is computed.
      const T* next = pixels + start + size;
      // One fetch for every 64 bytes. After the last strip the bound is 0 and nothing is fetched.
      for (int i = 0; i < std::min(kStrip, count - start - size); i += 64 / sizeof(T)) {
        __builtin_prefetch(next + i);
      }
      // The tile is written whole, so even a strip without an edit needs its result filled in,
      // with the former samples. Where every alpha is full, the planes from Split are the result
      // already, coverage included.
      if (alphas.most == 0) {
        PutFormer(start, size);
      } else if (IsPictureTheResult()) {
        if (alphas.least == 0) KeepUntouched(start, size);
      } else if (alphas.least < PixelTraits<T>::kFull) {  // else the edit is all that there is
        if (!std::exchange(isShownTileRead, true)) shownTile_.Read(ports_, shown_, tile, nullptr);
        Merge(start, size);
      }
    }
    for (const Target& target : targets_) Put(target, tile);
    // A channel of another type still weighs the colours in Merge, but isn't written itself.
    if (transparency_.channel && transparency_.channel->type == Canvara::kTransparency) {
      Put(transparency_, tile);
    }
  }

 private:
  using Other = std::conditional_t<std::is_same_v<T, ImagePixel>, ImagePixel16, ImagePixel>;

  // So many pixels that all that belongs to them stays in the fastest cache.
  static constexpr int kStrip = 1024;

  struct Target {
    const Channel* channel = nullptr;
    Element element = kElements;
    // Points into the buffer that FormerTiles owns, or into `converted` when the depths differ.
    // Keep sets it anew for each tile.
    const Sample* former = nullptr;  // the tile as it was
    std::vector<Sample> converted = {};

    bool HasSameDepth() const { return channel->depth == 8 * static_cast<int>(sizeof(Sample)); }
  };

  // The pixels without a gap between rows.
  const T* Gather(const PixelPatch<const T>& patch) {
    // Without gaps the picture's own memory is used and nothing is copied. Otherwise the result
    // lasts until the next call, which fills the same buffer.
    if (patch.stride == patch.width) return patch.pixels;
    gathered_.resize(kTilePixels);
    for (int y = 0; y < patch.height; ++y) {
      std::copy_n(patch.Row(y), patch.width, gathered_.data() + y * patch.width);
    }
    return gathered_.data();
  }

  void Keep(Target& target, const IntRect& tile) {
    // FormerTiles keeps the host's own depth, so putting a tile back involves no conversion and no
    // rounding. Only the copy for the merge is converted.
    const void* samples = former_.Keep(*target.channel, tile);
    if (target.HasSameDepth()) {
      target.former = static_cast<const Sample*>(samples);
      return;
    }
    // What isn't of this depth is taken to be of the other, so channels must be 8 or 16 bits deep.
    const auto* source = static_cast<const ChannelOf<Other>*>(samples);
    target.converted.resize(kTilePixels);
    std::transform(source, source + tile.width * tile.height, target.converted.begin(),
                   ConvertChannel<T, Other>);
    target.former = target.converted.data();
  }

  void Put(const Target& target, const IntRect& tile) {
    const Sample* samples = GetResult(target.element);
    if (target.HasSameDepth()) return WriteSamples(ports_, *target.channel, tile, samples);
    // The result is converted back to the channel's depth in a buffer that the channels share; it
    // is written before the next one fills it.
    foreign_.resize(kTilePixels);
    std::transform(samples, samples + tile.width * tile.height, foreign_.begin(),
                   ConvertChannel<Other, T>);
    WriteSamples(ports_, *target.channel, tile, foreign_.data());
  }

  // Goes strip by strip, so that it can end at the first strip with an edit.
  static bool IsVisible(const T* pixels, int count) {
    for (int start = 0; start < count; start += kStrip) {
      if (Processor::Run<VisibilityKernel>(pixels + start, std::min(kStrip, count - start))) {
        return true;
      }
    }
    return false;
  }

  // Begins the result of a strip with the picture's planes, and returns what its alpha comes to.
  SampleRange Split(const T* pixels, int start, int count) {
    // SplitKernel counts the planes from the address it is given, so blue must be element 0 here
    // as well.
    Processor::Run<SplitKernel>(pixels, GetResult(kBlueElement) + start, kTilePixels, count);
    return Processor::Run<SampleRangeKernel>(GetResult(kAlphaElement) + start, count);
  }

  void PutFormer(int start, int count) {
    // The transparency is copied too, because its result plane holds the edit's alpha after Split,
    // which is 0 in such a strip.
    const auto put = [&](const Target& target) {
      std::copy_n(target.former + start, count, GetResult(target.element) + start);
    };
    for (const Target& target : targets_) put(target);
    if (transparency_.channel) put(transparency_);
  }

  // The picture was read from what is written, without transparency. Then it has each edit over the
  // host's colour already, and the user gets exactly what the canvas has shown.
  bool IsPictureTheResult() const {
    return !transparency_.channel && !shown_.colors && !shown_.transparency;
  }

  // The picture's pixels with alpha 0 give way to the host's exact samples; the rest of the strip
  // already shows the edit over the host's colour.
  void KeepUntouched(int start, int count) {
    for (const Target& target : targets_) {
      Processor::Run<UntouchedKernel>(GetResult(target.element) + start,
                                      GetResult(kAlphaElement) + start, target.former + start,
                                      count);
    }
  }

  // Merges the picture's planes into the host's.
  void Merge(int start, int count) {
    // The alphas are read by the weights and by every colour, so they must stay as Split left them
    // until the last step.
    Sample* const alphas = GetResult(kAlphaElement) + start;
    if constexpr (sizeof(Sample) == 1) {
      Processor::Run<InverseKernel>(alphas, inverses_.data(), count);
    }
    // With an opaque host the edit's alpha is the weight as it stands. With transparency the
    // weights get a buffer of their own, as they can differ from the alphas.
    const Sample* weights = alphas;
    const Sample* coverage = nullptr;
    if (transparency_.channel) {
      coverage = transparency_.former + start;
      Processor::Run<WeightKernel<T>>(alphas, coverage, weights_.data(), count);
      weights = weights_.data();
    }
    for (const Target& target : targets_) {
      Processor::Run<ColorKernel>(GetResult(target.element) + start,
                                  GetMerged(target, start, count), alphas, inverses_.data(),
                                  weights, target.former + start, count);
    }
    // This has to come last: it overwrites the alphas, from which ColorKernel takes out the edit.
    if (coverage) Processor::Run<CoverageKernel<T>>(alphas, coverage, count);
  }

  // The picture as it was read, on white.
  const Sample* GetMerged(const Target& target, int start, int count) {
    const ChannelTile<T>& shown = shownTile_;
    // When what is seen is also what is written, the constructor has cleared shown_.colors, and
    // the kept tile serves in place of a second read. The transparency may still have been read,
    // and then the colour is put on white, as the engine's picture was.
    const Sample* merged = (shown_.colors ? shown.GetPlane(target.element) : target.former) + start;
    if (!shown_.transparency) return merged;
    Processor::Run<FlattenPlaneKernel<T>>(merged, shown.GetPlane(kAlphaElement) + start,
                                          flat_.data(), count);
    // The buffer is shared, so the result is good until the next target's call.
    return flat_.data();
  }

  // Planes are kTilePixels apart whatever the tile's size, the same step that SplitKernel is
  // given.
  Sample* GetResult(Element element) { return result_.data() + element * kTilePixels; }

  const ChannelPortsSuite& ports_;
  FormerTiles& former_;
  ChannelLists shown_;  // without colours where they are those of the targets
  std::vector<Target> targets_;
  Target transparency_;  // without a channel when everything is opaque

  ChannelTile<T> shownTile_;
  std::vector<Sample> result_ = std::vector<Sample>(kElements * kTilePixels);
  std::array<std::uint16_t, kStrip> inverses_;
  std::array<Sample, kStrip> weights_;
  std::array<Sample, kStrip> flat_;
  std::vector<ChannelOf<Other>> foreign_;
  std::vector<T> gathered_;
};

template <class T>
void WriteImage(const Vantor::CCanvaraFilter& filter, const TiledImage<T>& image,
                HostDocumentChange& change) {
  Canvara::FilterRecord& record = *filter.GetFilterRecord();
  // The handler below shares ownership, as the change may fail after this function has returned,
  // and the tiles must still be there.
  const auto former = std::make_shared<FormerTiles>(record.basicSuite);
  if (!former->GetPorts()) throw Vantor::CException();
  // Registered before the first write, so a failure in the middle of the picture can be undone as
  // well.
  change.OnFailure([former] { former->PutBack(); });
  record.writeOptions = 0;

  ReportingFailures([&] {
    const Vantor::CRect rect = filter.GetFilterRect();
    // What the document, the picture and the filter's rectangle have in common. Outside it the
    // host isn't touched.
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
