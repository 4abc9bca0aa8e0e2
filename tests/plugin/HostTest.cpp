// The host's own parts: its files, and the colour that it lets the user choose.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "host/ColorPicker.h"
#include "host/Document.h"
#include "host/PngChunks.h"
#include "tests/plugin/HostedFilter.h"
#include "tests/support/ScriptedDesktop.h"

namespace {

class HostTest : public Project::HostedFilter {};

// The picture goes through the file twice, first as a bare photograph and then with resources
// added by a document. It is compared with the one in memory, so a loss in either round shows.
TEST_F(HostTest, KeepsEverythingInTheFile) {
  const std::string path = MakePicturePath("kept");
  for (const int depth : {8, 16}) {
    for (const bool hasAlpha : {false, true}) {
      Photograph photograph = MakeNoise(31, 7, depth, hasAlpha);
      // The lengths are spelled out because the data contains zero bytes, at which a plain C
      // string would end: 6 + 1 + 8 = 15 for the text.
      photograph.chunksBefore = {MakePngChunk("gAMA", std::string("\0\0\xB1\x8F", 4)),
                                 MakePngChunk("tEXt", std::string("Author\0Somebody", 15))};
      photograph.chunksAfter = {MakePngChunk("prVt", "anything")};
      photograph.Write(path);

      Document document(Photograph::Read(path));
      document.AddResource(Canvara::CodeOf("CaLv"), "planes");
      // A resource without content still has to be there after reading.
      document.AddResource(Canvara::CodeOf("Else"), "");
      document.Save(path);
      Document again(Photograph::Read(path));
      EXPECT_EQ(again.GetPhotograph().planes, photograph.planes);
      EXPECT_EQ(again.GetPhotograph().chunksBefore, photograph.chunksBefore);
      EXPECT_EQ(again.GetPhotograph().chunksAfter, photograph.chunksAfter);
      ASSERT_EQ(again.CountResources(Canvara::CodeOf("CaLv")), 1);
      EXPECT_EQ(Memory::GetBytes(again.GetResource(Canvara::CodeOf("CaLv"), 1)), "planes");
      EXPECT_EQ(again.CountResources(Canvara::CodeOf("Else")), 1);
    }
  }
  std::filesystem::remove(path);
}

TEST_F(HostTest, RefusesDamagedFiles) {
  const std::string path = MakePicturePath("damaged");
  // The stream is a temporary, closed at the end of its statement, so the whole file is on disk
  // before Read opens it.
  const auto refuses = [&](const std::string& file) {
    std::ofstream(path, std::ios::binary) << file;
    EXPECT_THROW(Photograph::Read(path), std::runtime_error);
  };
  Document document(MakeNoise(5, 5, 8, false));
  document.AddResource(Canvara::CodeOf("CaLv"), "planes");
  document.Save(path);
  std::ifstream sound(path, std::ios::binary);
  std::string file{std::istreambuf_iterator<char>(sound), {}};
  // One byte of the resource changes and the length stays, so the chunk no longer matches its
  // checksum.
  refuses(file.replace(file.find("planes"), 1, "q"));
  // A few bytes that claim to be 50 GB.
  const std::string size("\0\2\0\0\0\2\0\0\x08\2\0\0\0", 13);
  // The signature takes 8 bytes and the header chunk 4 + 4 + 13 + 4 = 25, so the rest starts at
  // 33. The new header claims 131072 by 131072 pixels of 3 bytes, about 51.5 billion bytes.
  refuses(file.substr(0, 8) + MakePngChunk("IHDR", size) + file.substr(33));
  std::filesystem::remove(path);
}

TEST(ColorPickerTest, GivesTheChosenColor) {
  struct Case {
    std::string script;
    Canvara::Result result;
    int red, green, blue;
  };
  // A colour is typed in hexadecimal, picked with two clicks, or typed and then cancelled. The
  // last case expects the initial 10, 20, 30 back, although another colour had been entered.
  const Case cases[] = {
      {"wait 10\ntype 3080C0" + WindowShot("Color Picker", "color-picker") + "key Enter\n", 0, 0x30,
       0x80, 0xC0},
      {"wait 10\nwindow \"Color Picker\"\nclick 203 12\nclick 290 160\n", 0, 0, 128, 255},
      {"wait 10\ntype 3080C0\nkey Escape\n", Canvara::kUserCanceled, 10, 20, 30},
  };
  for (const Case& test : cases) {
    // The desktop plays the script while ChooseColor runs, so it has to exist before the call.
    ScriptedDesktop desktop(test.script);
    Canvara::ColorServicesRecord record{};
    record.size = sizeof record;
    record.components[0] = 10;
    record.components[1] = 20;
    record.components[2] = 30;
    EXPECT_EQ(ChooseColor(&record), test.result);
    EXPECT_EQ(record.components[0], test.red) << test.script;
    EXPECT_EQ(record.components[1], test.green);
    EXPECT_EQ(record.components[2], test.blue);
  }
}

}  // namespace
