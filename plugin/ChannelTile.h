// The samples of one tile, plane by plane, between the channel ports and the engine's pictures.
#pragma once

#include <array>
#include <cstring>
#include <memory>
#include <vector>

#include "engine/image/Progress.h"
#include "plugin/CCanvaraError.h"
#include "plugin/PixelTransfer.h"
#include "processor/Vectorized.h"

namespace Calvora {

inline constexpr int kTileSize = TiledImage<ImagePixel>::kTileSize;
inline constexpr int kTilePixels = kTileSize * kTileSize;

// The planes of a tile, in the order of a pixel's elements.
enum Element { kBlueElement, kGreenElement, kRedElement, kAlphaElement, kElements };

// kElements for a channel that is no part of a picture.
inline Element GetElement(const Canvara::Channel& channel) {
  switch (channel.type) {
    case Canvara::kRed:
      return kRedElement;
    case Canvara::kGreen:
      return kGreenElement;
    case Canvara::kBlue:
      return kBlueElement;
    case Canvara::kTransparency:
    case Canvara::kLayerMask:
      return kAlphaElement;
    default:
      return kElements;
  }
}

// Divides a product of two values of the full scale by the full scale, rounded down.
template <class T>
constexpr std::uint32_t DivideByFull(std::uint32_t product) {
  if constexpr (PixelTraits<T>::kFull == 255) {
    return (product + 1 + (product >> 8)) >> 8;  // exact up to 255 * 255
  } else {
    return product >> 15;
  }
}

template <class T>
constexpr std::uint32_t FlattenSample(std::uint32_t sample, std::uint32_t alpha) {
  constexpr std::uint32_t kFull = PixelTraits<T>::kFull;
  return DivideByFull<T>(sample * alpha + (kFull - alpha) * kFull);
}

inline Canvara::Rect32 ToHostRect(const IntRect& rect) {
  return {rect.y, rect.x, rect.y + rect.height, rect.x + rect.width};
}

inline Canvara::PixelMemory ToHostMemory(const void* samples, int width, int depth) {
  return {const_cast<void*>(samples), width * depth, depth, 0, depth};
}

// Calls visit(rect) for each tile of the picture's grid that the area touches, cut to the area.
template <class Visit>
void ForEachTile(const IntRect& area, Visit visit) {
  for (int y = area.y; y < area.Bottom(); y = (y / kTileSize + 1) * kTileSize) {
    for (int x = area.x; x < area.Right(); x = (x / kTileSize + 1) * kTileSize) {
      const IntRect cell{x / kTileSize * kTileSize, y / kTileSize * kTileSize, kTileSize,
                         kTileSize};
      visit(cell.Intersect(area));
    }
  }
}

// Runs a part of a transfer whose failures are the user's to hear of, not the host's.
template <class Work>
auto ReportingFailures(Work work) {
  try {
    return work();
  } catch (const Vantor::CCanvaraError&) {
    throw Vantor::CException();
  }
}

// Reports each finished tile of an area.
class TileProgress {
 public:
  explicit TileProgress(const IntRect& area) : pixels_(double(area.width) * area.height) {}
  void Add(const IntRect& tile) {
    done_ += double(tile.width) * tile.height;
    range_.SetValue(done_ / pixels_);
  }

 private:
  Progress range_;
  double pixels_;
  double done_ = 0;
};

template <class T>
class ChannelTile {
 public:
  using Sample = ChannelOf<T>;

  Sample* GetPlane(Element element) { return planes_.data() + element * kTilePixels; }
  const Sample* GetPlane(Element element) const { return planes_.data() + element * kTilePixels; }

  // Reads a rectangle of at most one tile from every channel that can be read. Channels that are no
  // part of a picture count only in the checksum. Planes without a channel stay as they were: 0 at
  // first.
  void Read(const Canvara::ChannelPortsSuite& ports, const ChannelLists& lists, const IntRect& rect,
            std::uint32_t* checksum) {
    for (const Canvara::Channel* list : {lists.colors, lists.transparency}) {
      for (const Canvara::Channel* channel = list; channel; channel = channel->next) {
        if (!channel->readPort) continue;
        Element element = GetElement(*channel);
        if (element == kAlphaElement && !lists.transparency) element = kElements;
        if (element == kElements && !checksum) continue;
        ReadChannel(ports, *channel, rect, GetPlane(element), checksum);
      }
    }
  }

  // One channel, converted to the picture's depth.
  void ReadChannel(const Canvara::ChannelPortsSuite& ports, const Canvara::Channel& channel,
                   const IntRect& rect, Sample* plane, std::uint32_t* checksum) {
    const int pixels = rect.width * rect.height;
    const bool sameDepth = channel.depth == 8 * static_cast<int>(sizeof(Sample));
    void* samples = sameDepth ? static_cast<void*>(plane) : GetForeignSamples();
    ReadSamples(ports, channel, rect, samples);
    if (channel.depth == 8) {
      Take<ImagePixel>(static_cast<const std::uint8_t*>(samples), plane, pixels, checksum);
    } else {
      Take<ImagePixel16>(static_cast<const std::uint16_t*>(samples), plane, pixels, checksum);
    }
  }

  static void ReadSamples(const Canvara::ChannelPortsSuite& ports, const Canvara::Channel& channel,
                          const IntRect& rect, void* samples) {
    if (channel.depth != 8 && channel.depth != 16) {
      throw Vantor::CCanvaraError(Canvara::kBadParameter);
    }
    std::uint8_t readable = 0;
    const Canvara::Rect32 hostRect = ToHostRect(rect);
    const Canvara::PixelMemory memory = ToHostMemory(samples, rect.width, channel.depth);
    if (ports.canRead(channel.readPort, &readable) != 0 ||
        ports.read(channel.readPort, 0, &hostRect, &memory) != 0) {
      throw Vantor::CCanvaraError(Canvara::kUserCanceled);
    }
  }

 private:
  struct SumKernel {
    template <class S>
    VECTORIZED std::uint32_t Run(const S* samples, int count) {
      std::uint32_t sum = 0;
      for (int i = 0; i < count; ++i) sum += samples[i];
      return sum;
    }
  };

  template <class From>
  static void Take(const ChannelOf<From>* samples, Sample* plane, int count,
                   std::uint32_t* checksum) {
    if (checksum) *checksum += Processor::Run<SumKernel>(samples, count);
    if constexpr (!std::is_same_v<From, T>) {
      for (int i = 0; i < count; ++i) plane[i] = ConvertChannel<T, From>(samples[i]);
    }
  }

  // Room for samples of the other depth, and for channels that are not kept.
  std::uint16_t* GetForeignSamples() {
    foreign_.resize(kTilePixels);
    return foreign_.data();
  }

  std::vector<Sample> planes_ = std::vector<Sample>((kElements + 1) * kTilePixels);
  std::vector<std::uint16_t> foreign_;
};

}  // namespace Calvora
