// Pictures loaded from a module's resources: the contents of .bmp, .ico and .cur files.
#include <algorithm>
#include <cstring>
#include <map>
#include <optional>
#include <span>
#include <string>

#include "platform/Kernel.h"
#include "platform/drawing/DrawingObjects.h"
#include "platform/drawing/Icons.h"

using namespace Platform;

namespace {

using Bytes = std::span<const std::uint8_t>;

// Offsets come from the file's own fields, so the bound is tested before the subtraction, which
// would otherwise wrap. The copy is needed because a record may start at any byte, aligned or not.
template <class Record>
std::optional<Record> ReadRecord(Bytes bytes, std::size_t offset) {
  if (offset > bytes.size() || bytes.size() - offset < sizeof(Record)) return std::nullopt;
  Record record;
  std::memcpy(&record, bytes.data() + offset, sizeof record);
  return record;
}

// Rows are padded to whole groups of 32 bits. A row of 33 pixels at 1 bit takes (33 + 31) / 32 * 4
// = 8 bytes, and one of 3 pixels at 24 bits takes 12.
std::size_t RowBytes(int width, int bits) {
  return (static_cast<std::size_t>(width) * static_cast<std::size_t>(bits) + 31) / 32 * 4;
}

// A picture as files hold it: header, colours, then the rows, the lowest first.
struct StoredPicture {
  // Filled for depths up to 8 bits and empty for the deeper ones. ReadPicture leaves
  // `pixels.table` empty, so a caller has to set it from here before it loads the pixels.
  std::vector<std::uint32_t> table;
  Pixels pixels;
  std::size_t end = 0;  // of its rows
};

// `parts` pictures lie over one another in the height that the header tells.
std::optional<StoredPicture> ReadPicture(Bytes bytes, int parts, std::size_t rowsAt = 0) {
  // Bounds each side to 16384, so that even at 32 bits the rows take at most 65536 * 16384 = 2^30
  // bytes and the size computed below can't overflow.
  constexpr int kMostPixels = 1 << 14;
  const auto header = ReadRecord<BITMAPINFOHEADER>(bytes, 0);
  // Longer headers are accepted, as their first fields are the same. Because biSize is within the
  // bytes, the subtraction for the colour table can't wrap.
  if (!header || header->biSize < sizeof(BITMAPINFOHEADER) || header->biSize > bytes.size() ||
      header->biCompression != BI_RGB) {
    return std::nullopt;
  }
  const int bits = header->biBitCount;
  // An icon of 32 by 32 tells a height of 64, which two parts bring back to 32. Negative heights,
  // which mean rows stored from the top, are refused below.
  const int height = header->biHeight / parts;
  const int width = header->biWidth;
  const bool isKnownDepth = bits == 1 || bits == 8 || bits == 24 || bits == 32;
  if (!isKnownDepth || width <= 0 || width > kMostPixels || height <= 0 || height > kMostPixels) {
    return std::nullopt;
  }
  StoredPicture picture;
  std::size_t position = header->biSize;
  if (bits <= 8) {
    // The table gets an entry for every index that a pixel can hold, even if the file has fewer.
    // At 8 bits with biClrUsed of 16, 64 bytes are read and the other 240 entries stay black. A
    // biClrUsed of 0 means a full table.
    const std::size_t most = std::size_t{1} << bits;
    const std::size_t count =
        header->biClrUsed ? std::min<std::size_t>(header->biClrUsed, most) : most;
    if (bytes.size() - position < count * 4) return std::nullopt;
    picture.table.resize(most);
    std::memcpy(picture.table.data(), bytes.data() + position, count * 4);
    // The fourth byte of an entry is no part of the colour.
    for (std::uint32_t& color : picture.table) color &= 0xFFFFFF;
    position += count * 4;
  }
  // A place told by the file header wins over the one right after the colours; 0 means that none
  // was told.
  if (rowsAt != 0) position = rowsAt;
  const std::size_t rowBytes = RowBytes(width, bits);
  const std::size_t size = rowBytes * static_cast<std::size_t>(height);
  if (position > bytes.size() || bytes.size() - position < size) return std::nullopt;
  // Only ever read.
  auto* rows = const_cast<std::uint8_t*>(bytes.data() + position);
  // The pointer goes to the last stored row, which is the top one, and the negative stride walks
  // back. Three rows of 12 bytes start at byte 24 and step by -12.
  picture.pixels = {
      width, height, bits, rows + size - rowBytes, -static_cast<std::ptrdiff_t>(rowBytes), {}};
  picture.end = position + size;
  return picture;
}

#pragma pack(push, 1)
// These records are laid over file bytes, so their sizes must stay exactly 6, 16 and 14.
struct IconDirectory {
  WORD reserved;
  WORD type;  // 1 for icons, 2 for cursors
  WORD count;
};
struct IconEntry {
  BYTE width;  // 0 for 256
  BYTE height;
  BYTE colors;
  BYTE reserved;
  // In a cursor these two words are the hot spot. In an icon they describe the format and aren't
  // used, since the picture's own header tells it.
  WORD planesOrHotX;
  WORD bitsOrHotY;
  DWORD size;
  // Counted from the start of the whole contents, not from this entry.
  DWORD offset;
};
// Without the packing, `size` would move to byte 4 and the record would grow from 14 to 16 bytes.
struct BitmapFileHeader {
  char mark[2];  // "BM"
  DWORD size;
  DWORD reserved;
  DWORD rowsAt;
};
#pragma pack(pop)

// An image is a colour picture followed directly by a mask of one bit a pixel. Both have the same
// width and height, which is why the header tells twice the height.
std::unique_ptr<IconRecord> ReadIconImage(Bytes bytes, const IconEntry& entry, bool isCursor) {
  if (entry.offset > bytes.size()) return nullptr;
  bytes = bytes.subspan(entry.offset);
  auto image = ReadPicture(bytes, 2);
  if (!image) return nullptr;
  image->pixels.table = image->table;
  const int width = image->pixels.width;
  const int height = image->pixels.height;
  const std::size_t maskRow = RowBytes(width, 1);
  const std::size_t maskSize = maskRow * static_cast<std::size_t>(height);
  // ReadPicture has made sure that `end` lies within the bytes, so this can't wrap.
  if (bytes.size() - image->end < maskSize) return nullptr;

  auto icon = std::make_unique<IconRecord>(width, height);
  icon->colors = image->pixels.LoadAll();
  // A mask bit of 0 keeps nothing of the screen and the colour replaces it. A bit of 1 keeps the
  // screen, which a black colour then leaves unchanged and a white one inverts.
  static constexpr std::uint32_t kMask[] = {0, 0xFFFFFF};
  auto* mask = const_cast<std::uint8_t*>(bytes.data() + image->end);
  const Pixels maskPixels{
      width, height, 1, mask + maskSize - maskRow, -static_cast<std::ptrdiff_t>(maskRow), kMask};
  icon->keep = maskPixels.LoadAll();
  icon->isCursor = isCursor;
  icon->isMonochrome = image->pixels.bits == 1;
  // Many 32-bit images leave the top byte at zero throughout. Taken as alpha, that would make them
  // wholly invisible, so such images go by their mask.
  icon->hasAlpha =
      image->pixels.bits == 32 && std::any_of(icon->colors.begin(), icon->colors.end(),
                                              [](std::uint32_t pixel) { return pixel >> 24 != 0; });
  icon->hotSpot =
      isCursor ? POINT{entry.planesOrHotX, entry.bitsOrHotY} : POINT{width / 2, height / 2};
  return icon;
}

// The image whose width comes closest; of equals the first. 0 asks for the first of all.
std::unique_ptr<IconRecord> ReadIcon(Bytes bytes, int width) {
  const auto directory = ReadRecord<IconDirectory>(bytes, 0);
  if (!directory || (directory->type != 1 && directory->type != 2)) return nullptr;
  std::optional<IconEntry> best;
  const auto distance = [&](const IconEntry& entry) {
    // Wanted 20 wide, entries of 16 and 24 are both 4 away, and the strict comparison below keeps
    // the earlier.
    return std::abs((entry.width ? entry.width : 256) - width);
  };
  for (std::size_t i = 0; i < directory->count; ++i) {
    const auto entry = ReadRecord<IconEntry>(bytes, sizeof(IconDirectory) + i * sizeof(IconEntry));
    // One entry cut short rejects the whole directory, even if a good one came before.
    if (!entry) return nullptr;
    if (!best || (width > 0 && distance(*entry) < distance(*best))) best = entry;
  }
  return best ? ReadIconImage(bytes, *best, directory->type == 2) : nullptr;
}

// Always in the screen's depth.
HBITMAP ReadBitmap(Bytes bytes, int width, int height) {
  std::size_t rowsAt = 0;
  // The file header is optional: a bitmap in a resource usually starts at its BITMAPINFOHEADER.
  if (const auto file = ReadRecord<BitmapFileHeader>(bytes, 0);
      file && std::memcmp(file->mark, "BM", 2) == 0) {
    // rowsAt counts from the file header, which is skipped: 54 becomes 40, right behind a header
    // of 40 bytes. Values up to 14 are refused, since the result would wrap or be 0, which
    // ReadPicture takes as not told.
    if (file->rowsAt <= sizeof(BitmapFileHeader)) return nullptr;
    rowsAt = file->rowsAt - sizeof(BitmapFileHeader);
    bytes = bytes.subspan(sizeof(BitmapFileHeader));
  }
  auto picture = ReadPicture(bytes, 1, rowsAt);
  if (!picture) return nullptr;
  picture->pixels.table = picture->table;
  const std::vector<std::uint32_t> pixels = picture->pixels.LoadAll();
  const HBITMAP bitmap =
      CreateBitmap(picture->pixels.width, picture->pixels.height, 1, 32, pixels.data());
  // With a size asked for, the caller gets the copy, and the flag has the first bitmap deleted.
  if (width <= 0 && height <= 0) return bitmap;
  return static_cast<HBITMAP>(CopyImage(bitmap, IMAGE_BITMAP, width, height, LR_COPYDELETEORG));
}

// The result is a view of the module's resource, not a copy, and is empty if there is none.
Bytes FindImage(HINSTANCE module, LPCWSTR name, WORD type) {
  const HRSRC resource = FindResourceW(module, name, MAKEINTRESOURCEW(type));
  if (!resource) return {};  // the search has set the error
  const void* data = LockResource(LoadResource(module, resource));
  return {static_cast<const std::uint8_t*>(data), SizeofResource(module, resource)};
}

// A name given as text has no number and yields 0.
WORD NumberOf(LPCWSTR name) {
  return IS_INTRESOURCE(name) ? static_cast<WORD>(reinterpret_cast<ULONG_PTR>(name)) : WORD{0};
}

// Without a module the name is the number of a system picture, and `bytes` isn't looked at.
std::unique_ptr<IconRecord> MakeIcon(HINSTANCE module, LPCWSTR name, bool isCursor, int width,
                                     const Bytes& bytes) {
  std::unique_ptr<IconRecord> icon;
  if (module) {
    icon = ReadIcon(bytes, width);
  } else {
    icon = isCursor ? MakeSystemCursor(NumberOf(name)) : MakeSystemIcon(NumberOf(name));
  }
  if (icon) icon->number = NumberOf(name);
  return icon;
}

HANDLE LoadIconOrCursor(HINSTANCE module, LPCWSTR name, bool isCursor, int width, int height,
                        bool isShared) {
  Bytes bytes;
  if (module) {
    bytes = FindImage(module, name, isCursor ? kCursorGroupResource : kIconGroupResource);
    if (bytes.empty()) return nullptr;
  }
  // Known by their contents: a module's address may soon be another's.
  using Key = std::tuple<bool, WORD, int, int, std::string>;
  // Never deleted, so that the map is still there while other static objects are destroyed at
  // exit.
  static std::map<Key, HICON>* const shared = new std::map<Key, HICON>;
  Key key;
  if (isShared) {
    // The key holds the size as asked for, so 0 by 0 and 32 by 32 are separate entries even if the
    // pictures come out alike. Text names all count as 0 here and are told apart by the contents.
    key = {isCursor, NumberOf(name), width, height, std::string(bytes.begin(), bytes.end())};
    if (const auto found = shared->find(key); found != shared->end()) return found->second;
  }
  auto icon = MakeIcon(module, name, isCursor, width, bytes);
  if (!icon) {
    SetLastError(ERROR_INVALID_PARAMETER);
    return nullptr;
  }
  // A side of 0 keeps the picture's own measure.
  if (width > 0 || height > 0) {
    icon = ScaledIcon(*icon, width > 0 ? width : icon->width, height > 0 ? height : icon->height);
  }
  // Has to be set before AdoptIcon takes the record over.
  icon->isShared = isShared;
  const HICON handle = AdoptIcon(std::move(icon));
  if (isShared) shared->emplace(std::move(key), handle);
  return handle;
}

}  // namespace

// With no width to match, this takes the first picture in its own size.
HCURSOR LoadCursorW(HINSTANCE module, LPCWSTR name) {
  return static_cast<HCURSOR>(LoadIconOrCursor(module, name, true, 0, 0, true));
}

// Takes the picture nearest to 32 wide, then scales it to 32 by 32.
HICON LoadIconW(HINSTANCE module, LPCWSTR name) {
  return static_cast<HICON>(LoadIconOrCursor(module, name, false, 32, 32, true));
}

HANDLE LoadImageW(HINSTANCE module, LPCWSTR name, UINT type, int width, int height, UINT flags) {
  if (type == IMAGE_BITMAP) {
    const Bytes bytes = FindImage(module, name, kBitmapResource);
    if (bytes.empty()) return nullptr;
    const HBITMAP bitmap = ReadBitmap(bytes, width, height);
    // FindImage's error stands when the resource is missing; this one tells of contents that can't
    // be read.
    if (!bitmap) SetLastError(ERROR_INVALID_PARAMETER);
    return bitmap;
  }
  if (type != IMAGE_ICON && type != IMAGE_CURSOR) {
    SetLastError(ERROR_INVALID_PARAMETER);
    return nullptr;
  }
  // Fills in only the sides left at 0.
  if (flags & LR_DEFAULTSIZE) {
    if (width == 0) width = 32;
    if (height == 0) height = 32;
  }
  return LoadIconOrCursor(module, name, type == IMAGE_CURSOR, width, height, flags & LR_SHARED);
}
