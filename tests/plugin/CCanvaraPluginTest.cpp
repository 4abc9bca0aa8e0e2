/*
 * Calls a plug-in object's methods directly, against a host built from a record, callback tables
 * and suites, and checks what it reports, borrows, draws and hides. Some tests fill in a blank
 * record by hand, with captureless lambdas as callbacks and static variables as their state;
 * others use the record of a hosted session. Suites are registered outside the fixture, so a test
 * offers them before it makes the plug-in and takes them back afterwards. The last test loads the
 * built library itself.
 */
#include <dlfcn.h>

#include <cstring>

#include "framework/draw/CDisplayPixmap.h"
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CMemoryPixmap.h"
#include "framework/draw/CVirtualPixmap.h"
#include "framework/foundation/CService.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/window/CWindow.h"
#include "host/FilterLibrary.h"
#include "plugin/CCanvaraError.h"
#include "plugin/CCanvaraFilter.h"
#include "plugin/CCanvaraPlugin.h"
#include "tests/plugin/HostedFilter.h"

namespace Vantor {
namespace {

using Canvara::CodeOf;

class CCanvaraPluginTest : public Project::HostedFilter {
 protected:
  ~CCanvaraPluginTest() override { CService::DestroyAll(); }

  // A plug-in with a record that the test fills in.
  class Plugin : public CCanvaraPlugin {
   public:
    explicit Plugin(Canvara::FilterRecord& record, std::uint32_t options = 0)
        : CCanvaraPlugin(options), record_(record) {}
    using CCanvaraPlugin::OnClose;
    using CCanvaraPlugin::OnOpen;
    // Hands out the test's own record, not a copy, so a field that is changed after the plug-in
    // was made counts at the next call. ReadsPropertiesAndTheDescriptor relies on this.
    Canvara::FilterRecord* GetFilterRecord() const override { return &record_; }

   private:
    Canvara::FilterRecord& record_;
  };

  Canvara::FilterRecord record{};
};

TEST_F(CCanvaraPluginTest, KnowsItsHost) {
  // The callbacks are plain function pointers, so their lambdas can't capture and the state they
  // read has to be static.
  static std::intptr_t version;
  static bool consumerEdition;
  static const Canvara::PropertyProcs properties{
      2, 1,
      [](Canvara::Code, Canvara::Code key, std::int32_t, std::intptr_t* simple, Canvara::Handle*) {
        *simple = version;
        // A version of 0 stands for a host without this property: the call fails and the plug-in
        // has to judge by other signs.
        return Canvara::Result(key == CodeOf("vers") && version ? 0 : -1);
      },
      nullptr};
  static const Canvara::HelpSuite help{{}, [] { return std::int32_t{consumerEdition}; }};
  Canvara::BigDocument big{};
  struct Case {
    Canvara::Code signature;
    bool consumerEdition;
    std::intptr_t version;
    bool bigDocument;
    bool isMain;
    std::uint32_t packed;
  };
  // The property's 0x000B0102 is packed to 0x0B12: 0x0B stays the high byte, and 01 and 02 shrink
  // to one hex digit each. Without the property the main host counts as 0x800 if its record has a
  // big document and as 0x700 if not. The consumer edition gives 0x300 in spite of the big
  // document, and a foreign host gives 0x100 even though it has the property.
  const Case cases[] = {
      {Canvara::kHostSignature, false, 0x000B0102, true, true, 0x0B12},
      {Canvara::kHostSignature, false, 0, true, true, 0x800},
      {Canvara::kHostSignature, false, 0, false, true, 0x700},
      {Canvara::kHostSignature, true, 0, true, false, 0x300},
      {CodeOf("else"), false, 0x000B0102, true, false, 0x100},
  };
  for (const Case& test : cases) {
    record = {};
    record.hostSignature = test.signature;
    record.basicSuite = &Suites::kBasicSuite;
    record.propertyProcs = &properties;
    record.bigDocument = test.bigDocument ? &big : nullptr;
    version = test.version;
    consumerEdition = test.consumerEdition;
    Suites::Offer(&help);
    {
      Plugin plugin(record);
      EXPECT_EQ(plugin.IsMainHost(), test.isMain);
      EXPECT_EQ(plugin.IsConsumerEditionHost(), test.consumerEdition);
      EXPECT_EQ(plugin.GetHostVersion(), test.packed);
    }
    // Taken back only after the plug-in is gone, and so that tests that run later don't find it.
    Suites::Offer(Canvara::HelpSuite::kName, Canvara::HelpSuite::kVersion, nullptr);
  }
  const Canvara::Code siblings[] = {CodeOf("4QSA"), CodeOf("4QSB"), CodeOf("4QSC")};
  for (const Canvara::Code signature : siblings) {
    record = {};
    record.hostSignature = signature;
    Plugin plugin(record);
    EXPECT_EQ(plugin.IsSiblingHostA(), signature == siblings[0]);
    EXPECT_EQ(plugin.IsSiblingHostB(), signature == siblings[1]);
    EXPECT_EQ(plugin.IsSiblingHostC(), signature == siblings[2]);
  }
}

TEST_F(CCanvaraPluginTest, BorrowsMemoryAndKeepsResources) {
  Document document(MakeNoise(4, 4, 8, false));
  FilterSession session(Entry, document, nullptr);
  Plugin plugin(session.GetRecord());
  EXPECT_TRUE(plugin.HasBufferProcs() && plugin.HasResourceProcs() && plugin.HasChannelPorts());
  EXPECT_GT(plugin.BufferSpace(), 0);
  EXPECT_EQ(plugin.RecoverSpace(1000), 0);
  const Canvara::Buffer buffer = plugin.AllocateBuffer(1000);
  std::memset(plugin.LockBuffer(buffer, false), 7, 1000);
  plugin.UnlockBuffer(buffer);
  plugin.FreeBuffer(buffer);
  EXPECT_THROW(plugin.AllocateBuffer(-1), CCanvaraError);

  const Canvara::Handle handle = plugin.NewHandle(3);
  std::memcpy(plugin.LockHandle(handle, false), "abc", 3);
  EXPECT_THROW(plugin.SetHandleSize(handle, 2), CCanvaraError);  // it is locked
  plugin.UnlockHandle(handle);
  constexpr Canvara::Code kNote = CodeOf("note");
  // The host keeps bytes of its own: the handle is disposed of after the second call, yet the
  // second resource still reads "ab".
  plugin.AddResource(kNote, handle);
  plugin.SetHandleSize(handle, 2);
  plugin.AddResource(kNote, handle);
  plugin.DisposeRegularHandle(handle);
  EXPECT_EQ(plugin.CountResources(kNote), 2);
  // Indices start at 1 and close up: with the first resource gone, "ab" moves from 2 to 1.
  plugin.DeleteResource(kNote, 1);
  EXPECT_EQ(plugin.CountResources(kNote), 1);
  EXPECT_EQ(Memory::GetBytes(plugin.GetResource(kNote, 1)), "ab");
}

TEST_F(CCanvaraPluginTest, ReadsPropertiesAndTheDescriptor) {
  static Canvara::Handle kept;
  static std::intptr_t number;
  // The getter hands out a new handle with a copy of the bytes, which the caller has to dispose
  // of; the setter takes over the handle it is given, which the test disposes of at the end.
  // Neither looks at the key, so one number and one handle serve all properties.
  static const Canvara::PropertyProcs properties{
      2, 1,
      [](Canvara::Code, Canvara::Code, std::int32_t, std::intptr_t* simple,
         Canvara::Handle* complex) {
        *simple = number;
        *complex = Memory::MakeHandle(Memory::GetBytes(kept));
        return Canvara::Result(0);
      },
      [](Canvara::Code, Canvara::Code, std::int32_t, std::intptr_t simple,
         Canvara::Handle complex) {
        number = simple;
        // A simple property comes without a handle and must not wipe out the caption that was set
        // before.
        if (complex) kept = complex;
        return Canvara::Result(0);
      }};
  record.handleProcs = &Memory::kHandleProcs;
  record.propertyProcs = &properties;
  Plugin plugin(record);
  plugin.SetComplexProperty(Canvara::kHostSignature, CodeOf("capt"), 0,
                            Memory::MakeHandle("caption"));
  EXPECT_FALSE(plugin.IsPlipSet());
  plugin.SetSimpleProperty(Canvara::kHostSignature, CodeOf("plip"), 0, 5);
  EXPECT_TRUE(plugin.HasPropertyProcs() && plugin.IsPlipSet());
  const Canvara::Handle read =
      plugin.GetComplexProperty(Canvara::kHostSignature, CodeOf("capt"), 0);
  EXPECT_EQ(Memory::GetBytes(read), "caption");
  plugin.DisposeHandle(read);

  EXPECT_TRUE(plugin.ShouldShowDialog());
  EXPECT_FALSE(plugin.IsSilentPlay() || plugin.CanReadDescriptor() || plugin.CanWriteDescriptor());
  const Canvara::DescriptorProcs few{14};
  const Canvara::DescriptorProcs all{18};
  Canvara::DescriptorParameters descriptor{0, 2, 0, kept, &few, &few};
  record.descriptorParameters = &descriptor;
  EXPECT_TRUE(plugin.IsSilentPlay() && plugin.CanWriteDescriptor());
  EXPECT_FALSE(plugin.ShouldShowDialog() || plugin.CanReadDescriptor());
  descriptor.readProcs = &all;
  EXPECT_TRUE(plugin.CanReadDescriptor());
  plugin.DisposeHandle(kept);
}

TEST_F(CCanvaraPluginTest, AsksTheHostForTexts) {
  static int released;
  static const Canvara::StringSuite strings{
      nullptr,
      {},
      [](Canvara::HostString) { return Canvara::Result(++released ? 0 : 0); },
      {},
      [](Canvara::HostString, std::uint32_t* units) { return Canvara::Result((*units = 5) - 5); },
      [](Canvara::HostString, std::uint32_t units, char16_t* text) {
        // The 5 units include the final zero: "Ebene" is copied whole, then its last letter is
        // overwritten, which leaves "Eben".
        std::memcpy(text, u"Ebene", units * 2);
        text[units - 1] = 0;
        return Canvara::Result(0);
      }};
  static const Canvara::StringDictionarySuite dictionary{
      {}, [](void*, const char* text, Canvara::HostString*) {
        return Canvara::Result(std::strcmp(text, "$$$/Layer=Layer") == 0 ? 0 : -1);
      }};
  // The text comes with its length in front, so text[0] is 15 for "$$$/Layer=Layer" and text[4] is
  // the fourth character. The result counts the final zero: 2 means one character, here 0x0F, and
  // 1 means an empty text.
  static const Canvara::VeloxpaneSuite veloxpane{
      {}, [](const std::uint8_t* text, std::int32_t, char16_t* buffer) {
        buffer[0] = text[0];
        return text[4] == 'E' ? 1 : 2;
      }};
  record.basicSuite = &Suites::kBasicSuite;
  Suites::Offer(&veloxpane);
  {
    Plugin plugin(record);
    CString text = "$$$/Layer=Layer";
    EXPECT_TRUE(plugin.LookupHostString(text));
    EXPECT_EQ(text, CString(u"\x0F"));
    text = "$$$E";
    EXPECT_TRUE(plugin.LookupHostString(text));
    EXPECT_TRUE(text.IsEmpty());
  }
  Suites::Offer(&strings);
  Suites::Offer(&dictionary);
  {
    // The first suite is still on offer and would turn both texts into 0x0F. So the string suites
    // take precedence, and a key that they don't know isn't passed on to it but falls back on the
    // words after the equals sign.
    Plugin plugin(record);
    EXPECT_EQ(CString("$$$/Layer=Layer").Localize(), CString("Eben"));
    EXPECT_EQ(CString("$$$/Other=Other").Localize(), CString("Other"));
    // The string that was found is released once; the failed lookup leaves nothing to release.
    EXPECT_EQ(released, 1);
  }
  for (const char* name : {Canvara::StringSuite::kName, Canvara::StringDictionarySuite::kName}) {
    Suites::Offer(name, 1, nullptr);
  }
  Suites::Offer(Canvara::VeloxpaneSuite::kName, Canvara::VeloxpaneSuite::kVersion, nullptr);
}

TEST_F(CCanvaraPluginTest, DrawsThroughTheHost) {
  Document document(MakeNoise(4, 4, 8, false));
  FilterSession session(Entry, document, nullptr);
  Plugin plugin(session.GetRecord());

  CMemoryPixmap pixmap(8, 30, 20, 4, 4);
  for (int plane = 0; plane < 4; ++plane) {
    std::memset(pixmap.GetBaseAddress() + plane * pixmap.GetPlaneBytes(), 60 + plane * 20,
                static_cast<std::size_t>(pixmap.GetPlaneBytes()));
  }
  CImage image(EPalette::kNone, 32, 100, 100);
  const auto pixelAt = [&image](int x, int y) { return GetPixel(image.GetDC(), x, y); };
  plugin.DisplayPlanes(pixmap, {10, 5, 30, 20}, image, 40, 50, false, Canvara::kRGBColor);
  // The part is 20 wide and 15 high, so at (40, 50) it covers x from 40 to 59 and y from 50 to 64.
  // GetPixel puts red in the lowest byte, then green and blue.
  EXPECT_EQ(pixelAt(40, 50), 60u | 80u << 8 | 100u << 16);
  EXPECT_EQ(pixelAt(59, 64), pixelAt(40, 50));
  EXPECT_NE(pixelAt(60, 64), pixelAt(40, 50));
  EXPECT_NE(pixelAt(39, 50), pixelAt(40, 50));
  EXPECT_EQ(image.GetOrigin(), CPoint());

  // 120 of 255 over white.
  plugin.DisplayPlanes(pixmap, {0, 0, 8, 8}, image, 0, 0, true, Canvara::kRGBColor);
  // The fourth plane now serves as a mask: (60 * 120 + 255 * 135) / 255 is 163.
  EXPECT_EQ(pixelAt(0, 0) & 0xFF, (60u * 120 + 255 * 135) / 255);

  const CVirtualPixmap& pattern = plugin.GetTransparencyPattern(32);
  EXPECT_EQ(pattern.GetWidth(), 32);
  std::uint8_t* tile = pattern.LockTile(0, 0, 0, false);
  EXPECT_EQ(tile[0], 0xFF);
  EXPECT_EQ(tile[8 * 4], 0xCC);
  pattern.UnlockTile(0, 0, 0, tile, false, false);
  const CVirtualPixmap& gray = plugin.GetTransparencyPattern8(32);
  tile = gray.LockTile(0, 0, 0, false);
  EXPECT_EQ(tile[0], 0);  // white
  // The 8-bit pattern is stored inverted, so 0xCC becomes 0x33.
  EXPECT_EQ(tile[8], 0xFF - 0xCC);
  gray.UnlockTile(0, 0, 0, tile, false, false);
}

TEST_F(CCanvaraPluginTest, BringsTheHostToTheFront) {
  Canvara::PlatformData platform{};
  platform.window = Make(WS_OVERLAPPEDWINDOW | WS_VISIBLE, {10, 10, 200, 200});
  const HWND other = Make(WS_OVERLAPPEDWINDOW | WS_VISIBLE, {300, 10, 500, 200});
  record.platformData = &platform;
  Plugin plugin(record);
  // Minimized and with another window in front, the host needs both steps: to be restored and to
  // be activated.
  ShowWindow(platform.window, SW_MINIMIZE);
  SetForegroundWindow(other);
  plugin.BringToFront();
  EXPECT_FALSE(IsIconic(platform.window));
  EXPECT_EQ(GetForegroundWindow(), platform.window);
}

TEST_F(CCanvaraPluginTest, PutsTheHostsPalettesAway) {
  Register(u"QvFloatC", 0);
  Register(u"QvHostBarWClass", 0);
  const RECT place{10, 10, 100, 100};
  Canvara::PlatformData platform{};
  platform.window = Make(WS_OVERLAPPEDWINDOW | WS_VISIBLE, {0, 0, 400, 300});
  const auto makePalette = [&](DWORD style) {
    return Make(WS_POPUP | style, place, nullptr, u"", 0, u"QvFloatC");
  };
  const HWND shown[] = {makePalette(WS_VISIBLE), Make(WS_CHILD | WS_VISIBLE, place, platform.window,
                                                      u"", 0, u"QvHostBarWClass")};
  // Already hidden, it must stay so after OnClose. The plug-in can't just show every window of the
  // class; it has to know which ones it hid.
  const HWND hidden = makePalette(0);
  const HWND other = Make(WS_POPUP | WS_VISIBLE, place);
  const auto expect = [&](bool visible) {
    for (const HWND window : shown) EXPECT_EQ(IsWindowVisible(window) != FALSE, visible);
    EXPECT_FALSE(IsWindowVisible(hidden));
    EXPECT_TRUE(IsWindowVisible(other) && IsWindowVisible(platform.window));
  };
  record.platformData = &platform;
  record.basicSuite = &Suites::kBasicSuite;
  {
    Plugin plugin(record, CCanvaraPlugin::kHidesPalettes);
    plugin.OnOpen();
    expect(false);
    plugin.OnClose();
    expect(true);
  }

  // A host that does it itself is asked to.
  static std::vector<int> asked;
  // With this suite on offer the plug-in leaves the windows alone and calls the host with 1 on
  // opening and 0 on closing.
  static const Canvara::PaletteSuite palettes{[](std::int32_t hide) {
    asked.push_back(hide);
    return Canvara::Result(0);
  }};
  Suites::Offer(&palettes);
  {
    Plugin plugin(record, CCanvaraPlugin::kHidesPalettes);
    plugin.OnOpen();
    expect(true);
    plugin.OnClose();
  }
  EXPECT_EQ(asked, (std::vector<int>{1, 0}));
  Suites::Offer(Canvara::PaletteSuite::kName, Canvara::PaletteSuite::kVersion, nullptr);
}

TEST_F(CCanvaraPluginTest, PutsAGripIntoTheCornerOfItsWindows) {
  Plugin plugin(record);
  for (const std::uint32_t option : {kWin_HasSizeBox, kWin_NoFeatures}) {
    CWindow window(&plugin, kWin_Document, kWin_CanSize | option,
                   {kWinState_Normal, CRect{10, 10, 210, 110}}, CObjID());
    window.BuildNativeWindow();
    // The window starts 200 by 100 and grows only now, so the grip has to move along. At 16 by 16
    // it ends up from (284, 184) to (300, 200).
    window.SetClientSize(300, 200);
    const CView* grip = window.FindSubview(kWindowSizeBox, false);
    ASSERT_EQ(grip != nullptr, option == kWin_HasSizeBox);
    EXPECT_TRUE(!grip || grip->GetFrame() == (CRect{284, 184, 300, 200}));
  }
}

TEST_F(CCanvaraPluginTest, SendsOldPixelMapsToAHostThatRefusesNewOnes) {
  static std::vector<int> versions;
  record.displayPixels = [](const Canvara::PixelMap* map, const Canvara::Rect32*, std::int32_t,
                            std::int32_t, HDC) {
    versions.push_back(map->version);
    return Canvara::Result(map->version > 1 ? -1 : 0);
  };
  Plugin plugin(record);
  CImage image(EPalette::kNone, 32, 10, 10);
  Canvara::PixelMap map{};
  map.version = 2;
  plugin.DisplayPixels(map, {0, 0, 1, 1}, image, 0, 0);
  plugin.DisplayPixels(map, {0, 0, 1, 1}, image, 0, 0);
  // The first call goes out with 2, is refused and is repeated with 1; the second starts with 1 at
  // once.
  EXPECT_EQ(versions, (std::vector<int>{2, 1, 1}));
}

TEST_F(CCanvaraPluginTest, HasItsLimitsAndTexts) {
  constexpr std::uint64_t kMega = 1 << 20;
  // The budget is half of the memory, but at least 32 and at most 512 megabytes: 700 gives 350,
  // while half of 48 would be 24 and is raised to 32.
  EXPECT_EQ(CCanvaraPlugin::ComputeHeapBudget(12288 * kMega), 512 * kMega);
  EXPECT_EQ(CCanvaraPlugin::ComputeHeapBudget(48 * kMega), 32 * kMega);
  EXPECT_EQ(CCanvaraPlugin::ComputeHeapBudget(700 * kMega), 350 * kMega);

  EXPECT_EQ(CCanvaraError(-108).GetMessageText().Localize(),
            CString("There is not enough memory."));
  EXPECT_EQ(CCanvaraError(7).GetMessageText().Localize(),
            CString("An unknown host error has occurred."));
  Plugin plugin(record);
  // The blank record has no handle procedures: that is an error for a new handle, while a null
  // handle simply has size 0.
  EXPECT_THROW(plugin.NewHandle(1), CCanvaraError);
  EXPECT_EQ(plugin.GetHandleSize(nullptr), 0);
}

TEST(FilterLibraryTest, ComesWithItsPropertiesAndGoesAltogether) {
  {
    const FilterLibrary filter(FILTER_LIBRARY);
    EXPECT_EQ(filter.GetName(), "Quadrane");
    EXPECT_EQ(filter.GetProperties().GetData("kind"), "MFQ4");
    EXPECT_TRUE(filter.GetProperties().Allows(Canvara::kRGB48));
    EXPECT_FALSE(filter.GetProperties().Allows(Canvara::kGrayScale));
    // Preset to 7 so that the 0 must have been written. Finishing without a run has to get by
    // without a record or data.
    std::int16_t result = 7;
    filter.GetEntryPoint()(Canvara::kFinish, nullptr, nullptr, &result);
    EXPECT_EQ(result, 0);
  }
  // RTLD_NOLOAD loads nothing: it yields a handle only if the library is still in memory, so null
  // shows that no reference was left behind.
  EXPECT_EQ(dlopen(FILTER_LIBRARY, RTLD_NOW | RTLD_NOLOAD), nullptr);
}

}  // namespace
}  // namespace Vantor
