/*
 * Runs one routine over containers on memory, on a caller's block and on a file, so that position,
 * growth and end-of-data errors stay alike on all three. The stream tests fix the byte order and
 * the copying of containers; the port tests fix relative access and the system error codes of
 * failures. Files lie in a TestFolder, whose Linux path lets a test change a file behind the back
 * of an open container.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "framework/foundation/CContainer.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/CFile.h"
#include "tests/framework/foundation/TestFolder.h"

namespace Vantor {
namespace {

// True only for a CError that carries the end-of-data key, wants an alert and is not silent. A
// CError with another text gives false, as does an action that throws nothing; exceptions of other
// types pass through.
bool EndsData(const std::function<void()>& action) {
  try {
    action();
  } catch (const CError& error) {
    return error.GetMessageText().BeginsWith("$$$/Vantor/Container/Error/EndOfData=", true) &&
           error.WantsAlert() && !error.IsSilent();
  }
  return false;
}

// The same on every kind of container.
void UseContainer(CContainer& container) {
  ASSERT_EQ(container.GetLength(), 0u);
  container.Write("0123456789", 10);
  container.SetPosition(2);
  container.Write("abc", 3);
  EXPECT_EQ(container.GetLength(), 10u);
  char text[11] = {};
  container.SetPosition(0);
  container.Read(text, 10);
  EXPECT_STREQ(text, "01abc56789");

  // The position stands at the end here, where a read of zero bytes is still allowed.
  container.Read(text, 0);
  container.SetPosition(7);
  EXPECT_TRUE(EndsData([&] { container.Read(text, 4); }));
  EXPECT_TRUE(EndsData([&] { container.Advance(4); }));
  // Added to position 7, this distance wraps round to 6, so a check that compares only the sum
  // with the length would let it pass.
  EXPECT_TRUE(EndsData([&] { container.Advance(~std::uint64_t{0}); }));
  EXPECT_TRUE(EndsData([&] { container.SetPosition(11); }));
  EXPECT_EQ(container.GetPosition(), 7u);

  // Cutting the data below the position, here 7, pulls the position back to the new end.
  container.SetLength(4);
  EXPECT_EQ(container.GetPosition(), 4u);
  container.Skip(3);
  container.SetPositionGrow(8);
  EXPECT_EQ(container.GetLength(), 8u);
  container.SetPosition(3);
  container.Read(text, 5);
  // Offset 3 keeps its 'b', while offsets 4 to 7 were cut off and regained. They must read as
  // zero, not as the "c567" that stood there before.
  EXPECT_EQ(std::string(text, 5), std::string("b\0\0\0\0", 5));
}

TEST(CContainer, MovesReadsAndGrowsAlikeOnMemoryAndFiles) {
  CMemoryContainer memory(32);
  UseContainer(memory);
  CMemoryBlock block;
  CBlockContainer overBlock(block);
  UseContainer(overBlock);
  // The container works on the caller's block itself, so its final length shows up here.
  EXPECT_EQ(block.GetSize(), 8u);
  const TestFolder folder;
  const CFile file(folder.Get(), "data", true);
  CFileContainer overFile(file, EFileAccess::kReadWrite);
  UseContainer(overFile);
}

TEST(CStream, OrdersBytesByTheSwapFlag) {
  CMemoryContainer container(1);
  for (const std::uint8_t byte : {1, 2, 3, 4, 5, 6, 7, 8}) container.WriteByte(byte);
  container.SetPosition(0);
  // Without the flag the first byte is the lowest, with it the highest.
  EXPECT_EQ(container.Read64(), 0x0807060504030201u);
  container.SetSwapped(true);
  container.SetPosition(0);
  EXPECT_EQ(container.Read64(), 0x0102030405060708u);
  container.SetPosition(0);
  container.WriteShort(0x0203);
  container.WriteColor(CColor(1, 2, 3, 4));
  container.WriteBool(true);
  // With the flag set, the short keeps its high byte first, and the colour's fourth component
  // comes before the other three.
  EXPECT_EQ(std::string(container.GetBlock().As<char>(), 7), "\2\3\4\1\2\3\1");
  container.SetPosition(0);
  EXPECT_EQ(container.ReadShort(), 0x0203u);
  EXPECT_EQ(container.ReadColor(), CColor(1, 2, 3, 4));
  EXPECT_TRUE(container.ReadBool());
}

TEST(CStream, CarriesContainers) {
  CMemoryContainer source(1);
  source.SetSwapped(true);
  CMemoryContainer part(1);
  part.WriteLong(7);
  source.WriteContainer(part);
  source.SetPosition(0);
  CMemoryContainer copy(1);
  // Reading replaces what the copy held, rewinds it and gives it the source's swap flag. The bytes
  // 7, 0, 0, 0 therefore read back as 0x07000000.
  source.ReadContainer(copy, 4);
  EXPECT_EQ(copy.GetPosition(), 0u);
  EXPECT_EQ(copy.ReadLong(), 0x07000000u);  // by the source's order
  source.ReadContainer(copy, 0);
  EXPECT_EQ(copy.GetLength(), 0u);

  // A damaged count asks for no memory.
  source.SetPosition(0);
  EXPECT_TRUE(EndsData([&] { source.ReadContainer(copy, std::uint64_t{1} << 60); }));
}

TEST(CFilePort, ReadsFullyOrFails) {
  const TestFolder folder;
  const CFile file(folder.Get(), "data", true);
  std::ofstream(folder.GetLinuxPath() / "data") << "0123456789";
  CFileContainer container(file, EFileAccess::kRead);
  // The file shrinks after the container was opened on ten bytes. The read then fails with a
  // system code instead of the end-of-data error, and the position does not move.
  std::filesystem::resize_file(folder.GetLinuxPath() / "data", 6);
  char text[11] = {};
  EXPECT_EQ(FailureOf([&] { container.Read(text, 10); }), 38u);
  EXPECT_EQ(container.GetPosition(), 0u);
  EXPECT_EQ(FailureOf([&] { container.Write("x", 1); }), 5u);
  // The container still holds the file open, so a second opening for writing is refused.
  EXPECT_EQ(FailureOf([&] { CFilePort(file, EFileAccess::kReadWrite); }), 32u);
}

TEST(CFilePort, GoesOnFromWhereItStands) {
  const TestFolder folder;
  const CFile file(folder.Get(), "data", true);
  CFilePort port(file, EFileAccess::kReadWrite);
  port.WriteBytes("0123456789", 10);
  char text[3] = {};
  // Offsets count from the current position, and each transfer moves it. From 10 this reads at 4
  // and ends at 6; the write goes to 7 and ends at 9; the last read starts at 6 and finds "6a".
  port.ReadAtRelative(text, 2, -6);
  EXPECT_STREQ(text, "45");
  port.WriteAtRelative("ab", 2, 1);
  port.ReadAtRelative(text, 2, -3);
  EXPECT_STREQ(text, "6a");
}

TEST(CFilePort, ReportsWhatStandsInItsWay) {
  const TestFolder folder;
  CFile file(folder.Get(), "data", true);
  {
    const FileSizeLimit limit(1000);
    CFileContainer container(file, EFileAccess::kReadWrite);
    const std::string text(900, 'x');
    container.Write(text.data(), text.size());
    // The second 900 bytes would pass the limit of 1000. The failed write must leave the length
    // and the first 900 bytes as they were.
    EXPECT_NE(FailureOf([&] { container.Write(text.data(), text.size()); }), 0u);
    EXPECT_EQ(container.GetLength(), 900u);  // and what is safe stays
    std::string copy(900, 0);
    container.SetPosition(0);
    container.Read(copy.data(), copy.size());
    EXPECT_EQ(copy, text);
  }
  std::filesystem::permissions(folder.GetLinuxPath() / "data", std::filesystem::perms(0444));
  CFilePort port;
  EXPECT_EQ(FailureOf([&] { port.Open(file, EFileAccess::kReadWrite); }), 5u);
  EXPECT_FALSE(port.IsOpen());
  // A failed Open leaves the port closed but usable, so the same object can open the file for
  // reading.
  port.Open(file, EFileAccess::kReadShared);
  port.SetPosition(10);
  port.Move(-3);
  EXPECT_EQ(port.GetPosition(), 7u);
  // From 7 this would lead to -1, before the start of the file.
  EXPECT_EQ(FailureOf([&] { port.Move(-8); }), 131u);
  file.SetPath(folder.Get().GetWidePath() + u"no\\data");
  EXPECT_EQ(FailureOf([&] { port.Open(file, EFileAccess::kRead); }), 3u);
}

}  // namespace
}  // namespace Vantor
