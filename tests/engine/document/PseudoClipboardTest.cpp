/*
 * Checks that a clipboard, with its picture, area and plane, comes through its written record and
 * that damaged records are refused. Pictures are built in memory, written through one document and
 * read into a fresh one. The stamp and a flag lead the record, and the test reads these two itself
 * before the document takes the rest. A last test covers the in-memory stream buffer that the
 * reading relies on.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "engine/document/MemoryBuffer.h"
#include "engine/document/PseudoClipboard.h"
#include "engine/document/PseudoClipboardRecord.h"
#include "tests/engine/geometry/PinholeScene.h"

namespace Calvora {
namespace {

template <class T>
std::shared_ptr<SourceImage> MakePicture() {
  auto image = std::make_unique<TiledImage<T>>(IntSize{300, 520}, false);
  image->AllocateRect({260, 0, 10, 300});  // two cells on the right
  // The loops fill just those two cells, x from 256 and y up to 511. The left side and the last 8
  // rows stay without pixels, so the round trip has to keep gaps as well.
  for (int y = 0; y < 512; ++y) {
    for (int x = 256; x < 300; ++x) {
      // The product outgrows even 16 bits, 299 * 511 being 152789, and the cast cuts it down to
      // the channel.
      const auto level = static_cast<ChannelOf<T>>(x * y);
      image->SetPixel(x, y,
                      {level, static_cast<ChannelOf<T>>(level + 1),
                       static_cast<ChannelOf<T>>(level + 2), static_cast<ChannelOf<T>>(y)});
    }
  }
  return std::make_shared<SourceImage>(std::make_unique<ImageVariant>(std::move(image)), u"clip");
}

template <class T>
bool HaveSamePixels(const SourceImage& a, const SourceImage& b) {
  // A null here means that the picture has another depth, which counts as different.
  const TiledImage<T>* first = a.GetWorkImage()->Get<T>();
  const TiledImage<T>* second = b.GetWorkImage()->Get<T>();
  if (!first || !second || first->GetSize() != second->GetSize()) return false;
  for (int y = 0; y < first->GetHeight(); ++y) {
    for (int x = 0; x < first->GetWidth(); ++x) {
      if (first->PixelRef(x, y) != second->PixelRef(x, y)) return false;
    }
  }
  // Equal pixels are not enough: the copy must not have allocated more or less than the original.
  return first->GetAllocatedBounds() == second->GetAllocatedBounds();
}

// Of a room whose planes end here; the clipboard's copies stay.
std::shared_ptr<PseudoClipboard> CopyOffWall(std::shared_ptr<SourceImage> image) {
  const RoomCorner room;
  return std::make_shared<PseudoClipboard>(std::move(image), *room.sideWall, XYRect{1, 2, 3.5, 4});
}

std::string Write(const Document& document) {
  std::ostringstream stream;
  document.WritePseudoClipboard(stream);
  return stream.str();
}

bool Read(Document& document, const std::string& record) {
  basic_membuf buffer(record.data(), record.size());
  std::istream stream(&buffer);
  std::uint32_t stamp = 0;
  bool hasArea = false;
  stream >> stamp >> hasArea;
  return hasArea && document.ReadPseudoClipboard(stream);
}

template <class T>
void ExpectRoundTrip() {
  Document document;
  DocumentData& data = document.GetData();
  data.pseudoClipboard = CopyOffWall(MakePicture<T>());
  // Above the largest signed 32-bit number, 2147483647, so the stamp has to be written and read as
  // unsigned.
  data.pseudoClipboardStamp = 4000000000;
  const std::string record = Write(document);
  EXPECT_TRUE(record.starts_with("4000000000\n1\n"));

  Document next;
  ASSERT_TRUE(Read(next, record));
  const PseudoClipboard& restored = *next.GetData().pseudoClipboard;
  EXPECT_TRUE(HaveSamePixels<T>(*restored.GetImage(), *data.pseudoClipboard->GetImage()));
  EXPECT_EQ(restored.GetImage()->GetName(), u"clip");
  EXPECT_EQ(restored.GetArea(), (XYRect{1, 2, 3.5, 4}));
  EXPECT_NE(restored.GetSurface()->GetParent(), nullptr);
  // The copied wall brings its relatives along, three planes in all.
  EXPECT_EQ(restored.GetSurface()->GetRelations()->GetSurfaces(true).size(), 3u);
  Point<double> was;
  Point<double> is;
  // Compares the two matrices by where they send one corner of the area.
  TransformPoint({1, 2}, was, data.pseudoClipboard->GetSurface()->GetSurfaceToImageMatrix(nullptr));
  TransformPoint({1, 2}, is, restored.GetSurface()->GetSurfaceToImageMatrix(nullptr));
  ExpectNear(is, was, 0.01);  // the record has six digits
}

TEST(PseudoClipboard, OutlivesTheEditInItsRecord) {
  ExpectRoundTrip<ImagePixel>();
  ExpectRoundTrip<ImagePixel16>();
}

TEST(PseudoClipboard, LeavesOutWhatTheHostHas) {
  Document document;
  document.GetData().pseudoClipboardStamp = 7;
  EXPECT_EQ(Write(document), "7\n0\n");
  document.GetData().pseudoClipboard = CopyOffWall(MakePicture<ImagePixel>());
  const PseudoClipboard& copied = *document.GetData().pseudoClipboard;
  // The new clipboard is complete before the assignment releases the old one, to which copied
  // refers. Given the whole picture as its source rectangle, it is left out of the record.
  document.GetData().pseudoClipboard = std::make_shared<PseudoClipboard>(
      copied.GetImage(), *copied.GetSurface(), copied.GetArea(), IntRect{0, 0, 300, 520});
  EXPECT_EQ(Write(document), "7\n0\n");
}

// Whatever becomes of the record, reading it ends, and a record that is not whole changes nothing.
TEST(PseudoClipboard, SurvivesDamage) {
  Document document;
  document.GetData().pseudoClipboard = CopyOffWall(MakePicture<ImagePixel>());
  const std::string record = Write(document);
  // The first byte of this value marks where the text ends and the picture's block begins.
  const std::size_t text = record.find('\x08');
  ASSERT_NE(text, std::string::npos);

  // Tries every cut through the text and 40 bytes beyond, then goes on in steps of 9999.
  for (std::size_t length = 0; length < record.size() - 1;
       length += length < text + 40 ? 1 : 9999) {
    Document next;
    EXPECT_FALSE(Read(next, record.substr(0, length))) << length;
    EXPECT_EQ(next.GetData().pseudoClipboard, nullptr);
  }
  for (std::size_t at = 4; at < text + 40; ++at) {
    for (const char wrong : {'9', '-', '\n', 'x'}) {
      std::string damaged = record;
      damaged[at] = wrong;
      Document next;
      // The result is not checked, since a changed digit can still make a valid record; the call
      // only has to return.
      Read(next, damaged);
    }
  }
  const auto withBlock = [&](const std::string& block) {
    Document next;
    return Read(next, record.substr(0, text) + block + record.substr(text));
  };
  // In place of the picture's own block.
  EXPECT_FALSE(
      withBlock("\x08"
                "2000000000\n2000000000\n0\n0\n2000000000\n2000000000\n"));
  // 400000 * 400000 is 160000000000, more than 32 bits can count.
  EXPECT_FALSE(
      withBlock("\x10"
                "400000\n400000\n0\n0\n400000\n400000\n"));
  // The size is modest, but adding a width of 2147483647 to a position of 2147483647 overflows a
  // signed 32-bit number.
  EXPECT_FALSE(
      withBlock("\x08"
                "30\n30\n2147483647\n2147483647\n2147483647\n2147483647\n"));
}

TEST(MemoryBuffer, MovesInsideTheBlockOnly) {
  basic_membuf buffer("0123456789", 10);
  std::istream stream(&buffer);
  struct Case {
    std::streamoff offset;
    std::ios::seekdir from;
    std::streamoff reached;  // from 4
  };
  // The end itself, 10, can be reached, one step beyond cannot. A refused move returns -1 and
  // leaves the position at 4.
  for (const Case& test :
       {Case{10, std::ios::beg, 10}, Case{11, std::ios::beg, -1}, Case{-4, std::ios::cur, 0},
        Case{-5, std::ios::cur, -1}, Case{6, std::ios::cur, 10}, Case{-10, std::ios::end, 0},
        Case{1, std::ios::end, -1}}) {
    EXPECT_EQ(buffer.pubseekpos(4), 4);
    EXPECT_EQ(buffer.pubseekoff(test.offset, test.from), test.reached);
    EXPECT_EQ(buffer.pubseekoff(0, std::ios::cur), test.reached == -1 ? 4 : test.reached);
  }
}

}  // namespace
}  // namespace Calvora
