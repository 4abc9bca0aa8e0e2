/*
 * Writes a copied area and its planes as text with raw pixels at the end, and builds a new
 * clipboard from such a record. Writer and reader must go through the values in the same order, as
 * nothing in the record names them. The image block can also be written and read by itself.
 * Reading collects everything in local objects and touches the document only in its last step.
 */
#include "engine/document/PseudoClipboardRecord.h"

#include <cmath>
#include <cstdint>
#include <istream>
#include <ostream>
#include <vector>

#include "engine/document/PseudoClipboard.h"
#include "engine/document/SurfaceRecords.h"

namespace Calvora {

namespace {

// The depth is written as a raw byte but read with >>, which skips white space. Bytes 9 to 13
// would be lost that way; 8 and 16 are not white space and come through.
constexpr char kDepth8 = 8;
constexpr char kDepth16 = 16;
constexpr double kUsualGridSize = 25;

// Longer sides are damage: even the empty grid of such a picture would fill the memory.
constexpr int kLongestSide = 1 << 19;

template <class T>
void WritePixels(std::ostream& stream, const TiledImage<T>& image) {
  // Only the allocated part is stored, along with the full size, so a small area in a large
  // picture makes a small record.
  const IntRect part = image.GetAllocatedBounds();
  stream << image.GetWidth() << '\n' << image.GetHeight() << '\n';
  for (const int value : {part.x, part.y, part.width, part.height}) stream << value << '\n';
  if (part.IsEmpty()) return;
  std::vector<T> row(part.width);
  for (int y = part.y; y < part.Bottom(); ++y) {
    for (int i = 0; i < part.width; ++i) {
      const T& pixel = image.PixelRef(part.x + i, y);
      row[i] = {pixel.alpha, pixel.red, pixel.green, pixel.blue};
    }
    // Rows go out as they lie in memory, without separators, so channels of more than one byte
    // have the machine's byte order.
    stream.write(reinterpret_cast<const char*>(row.data()), row.size() * sizeof(T));
  }
}

// The stream stands at the line feed before the pixels.
template <class T>
std::unique_ptr<TiledImage<T>> ReadPixels(std::istream& stream, IntSize size, const IntRect& part) {
  auto image = std::make_unique<TiledImage<T>>(size, false);
  if (part.IsEmpty()) return image;
  // Takes exactly the one line feed. Skipping white space instead would also eat pixels: an alpha
  // of 10 is the same byte as a line feed.
  stream.get();
  // Counted in 64 bits: a part of 2^19 by 2^19 has 2^38 pixels, far more than an int holds.
  const std::int64_t length = std::int64_t{part.width} * part.height * sizeof(T);
  // Both checks come before the allocation, so a false size costs no memory. in_avail counts what
  // the stream's buffer has at hand, which for a block in memory is all the rest; a buffer that
  // holds only some of its source may report too little, and the picture is refused.
  if (part.Intersect(image->GetBounds()) != part || stream.rdbuf()->in_avail() < length) {
    return nullptr;
  }
  image->AllocateRect(part);
  std::vector<T> row(part.width);
  for (int y = part.y; y < part.Bottom(); ++y) {
    stream.read(reinterpret_cast<char*>(row.data()), row.size() * sizeof(T));
    // A row may be handed out in several patches, where x is the patch's first column in the
    // picture. With part.x at 100, a patch that starts at 128 takes its pixels from row[28] on.
    ForEachPatch(*image, {part.x, y, part.width, 1}, [&](const PixelPatch<T>& patch, int x, int) {
      for (int i = 0; i < patch.width; ++i) {
        const T& stored = row[x - part.x + i];
        patch.pixels[i] = {stored.alpha, stored.red, stored.green, stored.blue};
      }
    });
  }
  return image;
}

bool IsFinite(const XYRect& rect) {
  return std::isfinite(rect.x) && std::isfinite(rect.y) && std::isfinite(rect.width) &&
         std::isfinite(rect.height);
}

}  // namespace

void WriteImageBlock(std::ostream& stream, const SourceImage& image) {
  const ImageVariant* picture = image.GetWorkImage();
  // Writes nothing at all, not even a depth, so a block that should end the record is simply
  // absent.
  if (!picture || picture->GetKind() == ImageKind::Empty) return;
  stream.put(picture->Get8() ? kDepth8 : kDepth16);
  picture->Visit([&](const auto& pixels) { WritePixels(stream, pixels); });
}

std::unique_ptr<SourceImage> ReadImageBlock(std::istream& stream) {
  char depth = 0;
  IntSize size{};
  IntRect part{};
  stream >> depth >> size.width >> size.height >> part.x >> part.y >> part.width >> part.height;
  if (!stream || size.width <= 0 || size.height <= 0 || size.width > kLongestSide ||
      size.height > kLongestSide) {
    return nullptr;
  }
  // Starts out empty and stays so for any depth but the two known ones, which then ends in null
  // below.
  auto picture = std::make_unique<ImageVariant>();
  if (depth == kDepth8) {
    picture = std::make_unique<ImageVariant>(ReadPixels<ImagePixel>(stream, size, part));
  } else if (depth == kDepth16) {
    picture = std::make_unique<ImageVariant>(ReadPixels<ImagePixel16>(stream, size, part));
  }
  if (picture->GetKind() == ImageKind::Empty) return nullptr;
  return std::make_unique<SourceImage>(std::move(picture), u"clip");
}

void WritePseudoClipboardRecord(const Document& document, std::ostream& stream) {
  const PlainNumbers plain(stream);
  const DocumentData& data = document.GetData();
  const PseudoClipboard* clipboard = data.pseudoClipboard.get();
  const bool isKept = clipboard && !clipboard->HasPixelRect();
  // The stamp and the flag are written in any case, so the stamp is kept even when no area
  // follows.
  stream << data.pseudoClipboardStamp << '\n' << isKept << '\n';
  if (!isKept) return;

  const Surface* surface = clipboard->GetSurface();
  const SurfaceRelations& network = *surface->GetRelations();
  WritePoint(stream, network.GetRelationsProjectionData().centre);
  WriteDouble(stream, network.GetGridSize());
  SurfaceIDs ids;
  // Fills ids, so it has to come before the numbers of the plane and its parent are looked up.
  WriteSurfaceRecords(stream, GetGroupPlanesForWriting(network), ids);

  const Surface* parent = surface->GetParent();
  stream << ids.at(surface) << '\n' << (parent != nullptr) << '\n';
  if (parent) stream << ids.at(parent) << '\n';
  const XYRect& area = clipboard->GetArea();
  for (const double value : {area.x, area.y, area.width, area.height}) WriteDouble(stream, value);
  WriteImageBlock(stream, *clipboard->GetImage());
  stream << '\n';
}

bool ReadPseudoClipboardRecord(Document& document, std::istream& stream) {
  const PlainNumbers plain(stream);
  Point<double> centre;
  double gridSize = 0;
  ReadPoint(stream, centre);
  stream >> gridSize;
  // A grid size such as 0 or -3 is replaced by 25 rather than costing the whole area. The measure
  // length gets the same value and is linked to it.
  if (!PlaneService::IsUsableLength(gridSize)) gridSize = kUsualGridSize;
  const auto network =
      std::make_shared<SurfaceRelations>(nullptr, nullptr, gridSize, gridSize, true, &centre);

  SurfaceRecordReader reader(stream, network, true);
  // These planes live only until the function returns. The clipboard makes its own copy of their
  // tree, so nothing in the document points to them.
  std::vector<std::unique_ptr<Surface>> surfaces;
  while (auto surface = reader.ReadNext()) surfaces.push_back(std::move(surface));
  reader.Finish();

  std::uint64_t id = 0;
  std::uint64_t parentID = 0;
  bool hasParent = false;
  XYRect area;
  stream >> id >> hasParent;
  if (hasParent) stream >> parentID;  // the planes know
  stream >> area.x >> area.y >> area.width >> area.height;
  const auto surface = reader.GetSurfaces().find(id);
  // One check serves all the reads above, since a stream that has failed stays failed. The number
  // must also belong to a plane that was really read.
  if (!stream || surface == reader.GetSurfaces().end() || !IsFinite(area)) return false;

  std::shared_ptr<SourceImage> image = ReadImageBlock(stream);
  if (!image) return false;
  document.GetData().pseudoClipboard =
      std::make_shared<PseudoClipboard>(std::move(image), *surface->second, area);
  return true;
}

}  // namespace Calvora
