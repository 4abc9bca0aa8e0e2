// The way of the pixels between the host's document and the engine's pictures. They travel channel
// by channel, in tiles, through the host's channel ports.
//
// The document arrives as the user sees it: flattened over white, with alpha 0 everywhere. The
// engine's edits raise the alpha, and on the way back it is the weight with which a pixel's colour
// replaces the host's. A pixel that still has alpha 0 stays in the host as it is. Where the
// document has no transparency, the picture's colour is the result.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/image/ImageVariant.h"
#include "plugin/HostInterface.h"

namespace Vantor {
class CCanvaraFilter;
}

namespace Calvora {

class HostDocumentChange;

// The channels that a picture of the document is read from. The lists may be null.
struct ChannelLists {
  const Canvara::Channel* colors;
  const Canvara::Channel* transparency;

  // What the user sees. Throws a CCanvaraError when the host offers nothing to read.
  static ChannelLists OfDocument(const Canvara::FilterRecord& record);

  IntSize GetSize() const;  // of the first colour channel
};

// Without transparency every alpha is 0. `checksum`, when it is wanted, becomes the sum of all
// samples read. Null without colours. Throws a CCanvaraError.
std::unique_ptr<TiledImage<ImagePixel>> ReadImage8(const Canvara::FilterRecord& record,
                                                   const ChannelLists& lists,
                                                   std::uint32_t* checksum = nullptr);
std::unique_ptr<TiledImage<ImagePixel16>> ReadImage16(const Canvara::FilterRecord& record,
                                                      const ChannelLists& lists,
                                                      std::uint32_t* checksum = nullptr);

// Puts the picture on white; its alpha becomes 0.
void FlattenOverWhite8(TiledImage<ImagePixel>& image);
void FlattenOverWhite16(TiledImage<ImagePixel16>& image);

// What is selected in the host, in a picture of the document's size. Null when there is no
// selection.
std::unique_ptr<TiledImage<MattePixel>> ReadSelectionMask(const Vantor::CCanvaraFilter& filter);

// The further picture that the host may offer beside the document. Null when there is none.
std::unique_ptr<ImageVariant> LoadClipImage(const Canvara::FilterRecord& record,
                                            std::uint32_t& checksum);

// Merges the picture into the host's document, where the filter is to change it. The picture itself
// stays as it is.
void WriteImage8(const Vantor::CCanvaraFilter& filter, const TiledImage<ImagePixel>& image,
                 HostDocumentChange& change);
void WriteImage16(const Vantor::CCanvaraFilter& filter, const TiledImage<ImagePixel16>& image,
                  HostDocumentChange& change);

}  // namespace Calvora
