// Cursors and bitmaps from a module's resources, whole and damaged.
#include <gtest/gtest.h>

#include <vector>

#include "platform/Modules.h"
#include "tests/platform/MemoryPicture.h"

namespace {

using Bytes = std::vector<unsigned char>;

// Puts the lowest byte first, as both file formats need it: 22 in four bytes becomes 22, 0, 0, 0.
// A size above 4 would shift a 32-bit value too far.
void Append(Bytes& bytes, std::uint32_t value, int size) {
  for (int i = 0; i < size; ++i) bytes.push_back(static_cast<unsigned char>(value >> 8 * i));
}

// The fields written take 16 bytes and the resize adds 24 zeros, which makes the 40 bytes stated
// first. The zeros also stand for uncompressed pixels.
void AppendHeader(Bytes& bytes, int width, int height, int bits) {
  Append(bytes, 40, 4);
  Append(bytes, static_cast<std::uint32_t>(width), 4);
  Append(bytes, static_cast<std::uint32_t>(height), 4);
  Append(bytes, 1, 2);
  Append(bytes, static_cast<std::uint32_t>(bits), 2);
  bytes.resize(bytes.size() + 24);
}

// A cursor of 4 x 2 pixels. Above: black, white, the screen, the inverted screen; below: black.
Bytes CursorFile() {
  Bytes file;
  for (const std::uint32_t word : {0, 2, 1}) Append(file, word, 2);
  for (const std::uint32_t byte : {4, 2, 2, 0}) Append(file, byte, 1);
  Append(file, 3, 2);
  Append(file, 1, 2);
  // The size of the image (header, two palette entries, four rows of four bytes), then its offset:
  // 6 bytes of file header and 16 of directory entry make 22.
  Append(file, 40 + 8 + 16, 4);
  Append(file, 22, 4);
  // The height counts the colour rows and the mask rows together, so 2 visible rows are given as
  // 4.
  AppendHeader(file, 4, 4, 1);
  Append(file, 0x000000, 4);
  Append(file, 0xFFFFFF, 4);
  // Rows run from the bottom, colours before mask. The upper row has colour bits 0101 and mask
  // bits 0011, so its pixels pair up as black, white, screen and inverted screen.
  for (const std::uint32_t row : {0x00, 0x50, 0x00, 0x30}) Append(file, row, 4);
  return file;
}

// Two red pixels above two blue ones.
Bytes BitmapFile() {
  Bytes file = {'B', 'M'};
  Append(file, 54 + 16, 4);
  Append(file, 0, 4);
  Append(file, 54, 4);
  AppendHeader(file, 2, 2, 24);
  // The bottom row comes first. 0x0000FF is stored as FF 00 00, which is blue, since the file
  // orders blue, green, red. Two zeros pad each row from 6 to 8 bytes.
  for (const std::uint32_t color : {0x0000FF, 0xFF0000}) {
    Append(file, color, 3);
    Append(file, color, 3);
    Append(file, 0, 2);
  }
  return file;
}

Platform::EmbeddedResource offered;

// Offers one resource for as long as it lives.
class Offer {
 public:
  Offer(const char* type, const Bytes& bytes) {
    // Only pointers into the caller's bytes are kept, so the vector must outlive the offer. The
    // record is shared, so two offers must not overlap.
    offered = {type, "7", bytes.data(), bytes.data() + bytes.size()};
    Platform::AddResources(&offered, 1);
  }
  ~Offer() { Platform::RemoveResources(&offered); }
};

const LPCWSTR kName = MAKEINTRESOURCEW(7);

TEST(ImageResources, CursorsInvertAndKnowTheirSpot) {
  const Bytes file = CursorFile();
  const Offer offer("12", file);
  const HCURSOR cursor = LoadCursorW(GetModuleHandleW(nullptr), kName);
  ASSERT_NE(cursor, nullptr);
  EXPECT_EQ(Platform::IconNumber(cursor), 7);
  ICONINFO info{};
  GetIconInfo(cursor, &info);
  EXPECT_FALSE(info.fIcon);
  EXPECT_EQ(info.xHotspot, 3u);
  EXPECT_EQ(info.yHotspot, 1u);
  DeleteObject(info.hbmMask);
  // The background shows both mask effects: 0x00FF80 stays at x = 2 and turns into its inverse
  // 0xFF007F at x = 3.
  MemoryPicture picture(4, 2, 0x00FF80);
  DrawIconEx(picture.context, 0, 0, cursor, 0, 0, 0, nullptr, DI_NORMAL);
  EXPECT_EQ(picture.At(0, 0), 0x000000u);
  EXPECT_EQ(picture.At(1, 0), 0xFFFFFFu);
  EXPECT_EQ(picture.At(2, 0), 0x00FF80u);
  EXPECT_EQ(picture.At(3, 0), 0xFF007Fu);
  EXPECT_EQ(picture.At(3, 1), 0x000000u);
}

TEST(ImageResources, BitmapsStandUpright) {
  const Bytes file = BitmapFile();
  const Offer offer("2", file);
  const HANDLE bitmap = LoadImageW(GetModuleHandleW(nullptr), kName, IMAGE_BITMAP, 0, 0, 0);
  ASSERT_NE(bitmap, nullptr);
  MemoryPicture picture(2, 2);
  const HDC dc = CreateCompatibleDC(nullptr);
  const HGDIOBJ first = SelectObject(dc, bitmap);
  BitBlt(picture.context, 0, 0, 2, 2, dc, 0, 0, SRCCOPY);
  EXPECT_EQ(picture.Shape(0xFF0000), "##\n..\n");
  EXPECT_EQ(picture.Shape(0x0000FF), "..\n##\n");
  // A bitmap can't be deleted while a context has it selected.
  SelectObject(dc, first);
  DeleteObject(bitmap);
  DeleteDC(dc);
}

TEST(ImageResources, DamagedFilesAreRefused) {
  const HMODULE program = GetModuleHandleW(nullptr);
  EXPECT_EQ(LoadCursorW(program, kName), nullptr) << "there is none";
  // Copies of exactly their size, so that reading on is noticed.
  const Bytes cursor = CursorFile();
  // The whole file has 86 bytes, so every length from 1 to 85 is tried.
  for (std::size_t size = 1; size < cursor.size(); ++size) {
    const Bytes part(cursor.begin(), cursor.begin() + static_cast<std::ptrdiff_t>(size));
    const Offer offer("12", part);
    EXPECT_EQ(LoadCursorW(program, kName), nullptr) << size;
  }
  const Bytes bitmap = BitmapFile();
  for (std::size_t size = 1; size < bitmap.size(); ++size) {
    const Bytes part(bitmap.begin(), bitmap.begin() + static_cast<std::ptrdiff_t>(size));
    const Offer offer("2", part);
    EXPECT_EQ(LoadImageW(program, kName, IMAGE_BITMAP, 0, 0, 0), nullptr) << size;
  }
}

}  // namespace
