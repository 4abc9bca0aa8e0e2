/*
 * Tests the table that turns names into numbers, the identifiers built on it, the hash for byte
 * strings and the conversion of colours and patterns for the system. The first test has a table of
 * its own and can expect exact numbers; the second shares the program's table and compares only
 * relations.
 */
#include <gtest/gtest.h>

#include "framework/foundation/CColor.h"
#include "framework/foundation/Identifiers.h"
#include "framework/foundation/StandardIDs.h"

namespace Vantor {
namespace {

TEST(Identifiers, NumberNamesByFirstKind) {
  CIdentifierTable table;
  constexpr auto kObject = IdentifierKind::kObject;
  constexpr auto kCommand = IdentifierKind::kCommand;
  EXPECT_EQ(table.Register(kObject, "a"), 65536u);
  // The name keeps the number of its first kind, though commands start at 32768.
  EXPECT_EQ(table.Register(kCommand, "a"), 65536u);
  EXPECT_EQ(table.Register(kCommand, "Project/ZoomMenu/Base", 20), 32768u);
  EXPECT_EQ(table.Register(kCommand, "Project/ZoomMenu/Base", 20, 3), 32771u);
  // The block took 20 numbers, so the next is 32768 + 20.
  EXPECT_EQ(table.Register(kCommand, "b"), 32788u);
  EXPECT_EQ(table.Register(IdentifierKind::kMenu, "A"), 16000u);
  EXPECT_EQ(table.Register(kObject, ""), 0u);
  EXPECT_EQ(table.Register(kObject, nullptr), 0u);
}

TEST(Identifiers, AskForNamesWithoutRegisteringThem) {
  const CObjID known("Test/Known");
  EXPECT_TRUE(known.IsNamed("Test/Known"));
  EXPECT_FALSE(known.IsNamed("Test/Unknown"));
  EXPECT_FALSE(known.IsNamed(""));
  EXPECT_TRUE(CObjID().IsNamed(nullptr));
  std::uint32_t value;
  // The questions above must not have registered the name.
  EXPECT_FALSE(GetIdentifierTable().Lookup("Test/Unknown", value));

  EXPECT_TRUE(CObjID("Vantor/Alert/Ok") == kAlertYes);
  const std::uint32_t block = kTabPane.GetValue();
  EXPECT_GE(CObjID("Test/AfterBlock").GetValue(), block + 100);
}

TEST(Identifiers, HashLikeByteByByte) {
  const std::string name = "Vantor/Message/MouseDown\xFF";
  for (std::size_t length = 0; length <= name.size(); ++length) {
    std::uint32_t hash = 0;
    for (std::size_t i = 0; i < length; ++i) {
      // The remainder at each step keeps the shifted value within 32 bits. The cast matters for
      // the last byte, 0xFF, which could otherwise count as -1.
      hash = (hash << 8 | static_cast<std::uint8_t>(name[i])) % 1021;
    }
    EXPECT_EQ(HashBytes({name.data(), length}, 1021), hash);
  }
}

TEST(CColor, TurnsIntoTheSystemsForms) {
  const CColor color = ColorFromCOLORREF(RGB(0x12, 0x34, 0x56));
  EXPECT_EQ(color.GetValue(), 0xFF123456u);
  EXPECT_EQ(PackRGB(color), 0x02563412u);
  EXPECT_EQ((CPattern{0, 0}.ToBitmapBits()[5]), 0xFFFF);
  // A set pixel becomes a 0 bit: the first row 0x80 turns into 0x7F, and the unused high byte is
  // filled with ones.
  EXPECT_EQ((CPattern{0x80000000, 1}.ToBitmapBits()[0]), 0xFF7F);
  EXPECT_EQ((CPattern{0x80000000, 1}.ToBitmapBits()[7]), 0xFFFE);
}

}  // namespace
}  // namespace Vantor
