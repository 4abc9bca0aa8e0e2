// The pictures and cursors that the library carries: all there, and of the sizes that controls are
// laid out for.
#include <gtest/gtest.h>

#include <functional>
#include <string>

#include "framework/draw/CBitmap.h"
#include "framework/draw/CCursor.h"
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CMemoryPixmap.h"
#include "platform/Drawing.h"

using namespace Vantor;

namespace {

class LibraryPictures : public testing::Test {
 protected:
  // The test framework builds a fresh fixture for each test, so this runs after every one of them.
  ~LibraryPictures() override { CService::DestroyAll(); }
};

// One expected size for a group of names; for icons it holds in all states.
struct Size {
  const char* names;  // with spaces between them
  std::int32_t width;
  std::int32_t height;
};

// Every name, with its ".png".
void ForEachName(std::string names, const std::function<void(const char*)>& check) {
  // The added space ends the last name too, so each round cuts one name off the front: "A B" gives
  // "A.png" and then "B.png". Names must be one space apart, as a second space would yield a bare
  // ".png". The pointer passed to check is valid only during that call.
  for (names += ' '; !names.empty(); names.erase(0, names.find(' ') + 1)) {
    check((names.substr(0, names.find(' ')) + ".png").c_str());
  }
}

TEST_F(LibraryPictures, NothingIsMissing) {
  CDrawTools& tools = *CDrawTools::Get();
  int empty = 0;
  // The type of the entry picks the check at compile time. Entries that are neither icons nor
  // pictures are fetched by their getter and not looked at further.
  const auto look = [&]<typename Type>(const Type* entry, const char* name) {
    if constexpr (std::is_same_v<Type, CIcon> || std::is_same_v<Type, CPicture>) {
      if (entry->GetWidth() > 0) return;
      ++empty;
      // The prefix has 11 letters. Entries that begin with it may be empty; any other empty one
      // fails here by name.
      EXPECT_EQ(std::string(name).substr(0, 11), "PopoutRight");
    }
  };
// The table included next is a list of ENTRY lines, and this definition turns each into a call of
// its getter. Remaining arguments are ignored, and the macro is removed again so that other users
// can define their own.
#define ENTRY(Type, Name, ...) look(tools.Get##Name(), #Name);
#include "framework/draw/DrawToolsTable.h"
#undef ENTRY
  // Pins the exact number, so the test also fails when one of the empty entries gains a picture.
  EXPECT_EQ(empty, 2);
}

TEST_F(LibraryPictures, IconsFitTheirPlaces) {
  // Controls draw these into rectangles of fixed size. LookSheetTest.cpp uses the same numbers,
  // such as 7 by 11 for the small slider thumb.
  const Size icons[] = {
      {"TB_editPlane TB_createPlane TB_planeSelect TB_clonebrush TB_paintbrush TB_transform "
       "TB_eyedropper TB_measure TB_hand TB_zoom",
       22, 18},
      {"P_Info_Md", 16, 16},
      {"ZoomBack", 38, 18},
      {"ZEPFlyout", 18, 13},
      {"SliderUpButtonSm SliderDnButtonSm", 7, 11},
      {"SliderLfButtonSm SliderRtButtonSm", 11, 7},
      {"SliderUpButtonLg SliderDnButtonLg Slider2UpButton Slider2DnButton", 9, 16},
      {"SliderLfButtonLg SliderRtButtonLg Slider2LfButton Slider2RtButton", 16, 9},
      {"Slider3UpButton Slider3DnButton", 13, 12},
      {"Slider3LfButton Slider3RtButton", 12, 13},
      {"Dial", 36, 36},
      {"DialHub", 3, 3},
      {"TSB1H_Track TSB1H_ThumbMid", 1, 15},
      {"TSB1H_BtnLeft TSB1H_BtnRight", 14, 15},
      {"TSB1H_ThumbLeft TSB1H_ThumbRight", 3, 15},
      {"TSB1H_Grip", 7, 5},
      {"TSB1V_Track TSB1V_ThumbMid", 15, 1},
      {"TSB1V_BtnUp TSB1V_BtnDown", 15, 14},
      {"TSB1V_ThumbTop TSB1V_ThumbBottom", 15, 3},
      {"TSB1V_Grip", 5, 7},
      {"SBH_Background", 1, 9},
      {"SBH_BtnLeft SBH_BtnRight", 8, 9},
      {"SBH_ThumbLeft SBH_ThumbRight", 3, 7},
      {"SBH_ThumbMid", 1, 7},
      {"SBV_Background", 9, 1},
      {"SBV_BtnUp SBV_BtnDown", 9, 8},
      {"SBV_ThumbTop SBV_ThumbBottom", 7, 3},
      {"SBV_ThumbMid", 7, 1},
      {"Tb2BackLeft Tb2BackLeftFill", 17, 14},
      {"Tb2BackCenter Tb2BackCenterFill", 10, 14},
      {"Tb2BackRight Tb2BackRightFill", 28, 14},
      {"Tb2FrontLeftNoGrip Tb2FrontLeftFill", 17, 15},
      {"Tb2FrontCenter Tb2FrontCenterFill", 10, 15},
      {"Tb2FrontRight Tb2FrontRightFill", 28, 15},
      {"Tb2FlyoutShape Tb2FlyoutShapeFill", 37, 13},
      {"Tb2OptionFlyout", 13, 11},
      {"IconTabBox", 22, 22},
      {"IconTabFlyout", 14, 7}};
  for (const auto& [names, width, height] : icons) {
    ForEachName(names, [&](const char* name) {
      const CIcon icon(name);
      // Goes through all states, even those for which an icon carries no picture of its own:
      // GetImage must still return one of the same size.
      for (std::uint32_t state = 0; state < kIconStateCount; ++state) {
        const CPicture picture = icon.GetImage(static_cast<EIconState>(state));
        EXPECT_EQ(picture.GetWidth(), width) << name << state;
        EXPECT_EQ(picture.GetHeight(), height) << name << state;
      }
    });
  }
  // These are plain pictures without states. They are one pixel wide because they get stretched
  // along a bar.
  const Size pictures[] = {{"IconTabFillTop IconTabFillTopFront IconTabFillBottom", 1, 14}};
  for (const auto& [names, width, height] : pictures) {
    ForEachName(names, [&](const char* name) {
      EXPECT_EQ(CPicture(name).GetWidth(), width) << name;
      EXPECT_EQ(CPicture(name).GetHeight(), height) << name;
    });
  }
}

// States with a picture of their own, by the last letter of the resource type.
TEST_F(LibraryPictures, StatesAreCarried) {
  const struct {
    const char* names;
    const char* states;
  } cases[] = {
      {"Plus Eye PopupDnArrowMd TB_hand DiscloseChevronXPUp", "nr"},
      {"ZEPFlyout FlyoutX Tb2OptionFlyout TSB1H_ThumbMid TSB1V_ThumbTop", "npr"},
      {"SliderDnButtonLg Slider2LfButton Slider3UpButton TSB1H_BtnLeft TSB1V_BtnDown", "npri"},
      {"SBH_BtnLeft SBV_BtnUp IconTabBox", "np"},
      {"Dial TSB1H_Track TSB1V_Track IconTabFlyout", "ni"},
      {"DialHub DiscloseChevronUp Tb2FrontCenter SBV_ThumbMid TSB1H_Grip P_Info_Md", "n"}};
  for (const auto& [names, states] : cases) {
    ForEachName(names, [&](const char* name) {
      std::string found;
      // Letters are gathered in this order, so the expected strings above must follow it too:
      // "npr", not "nrp".
      for (const char state : std::string_view("npridx")) {
        // The resource type is "PIC" and the state's letter, such as "PICn" for the normal
        // picture.
        const char type[] = {'P', 'I', 'C', state, '\0'};
        if (CPicture().LoadResource(type, name)) found += state;
      }
      EXPECT_EQ(found, states) << name;
    });
  }
}

TEST_F(LibraryPictures, CursorsHaveTheirHotSpots) {
  const struct {
    std::int32_t id;
    CPoint spot;
  } cursors[] = {
      {2000, {0, 0}},    {2002, {0, 0}},    {2003, {1, 1}},    {2004, {0, 0}},    {2005, {1, 1}},
      {2006, {1, 1}},    {2007, {12, 8}},   {2008, {1, 1}},    {2009, {12, 11}},  {2010, {11, 10}},
      {2011, {11, 10}},  {2012, {11, 10}},  {25001, {0, 0}},   {25005, {16, 16}}, {25006, {16, 16}},
      {25008, {12, 12}}, {25009, {12, 12}}, {25010, {12, 12}}, {25021, {15, 15}}, {25022, {15, 15}},
      {25030, {0, 0}},   {25031, {0, 0}},   {25046, {0, 0}},   {25048, {5, 26}},  {25056, {15, 15}},
      {25057, {15, 15}}, {25058, {15, 15}}, {25059, {15, 15}}, {25060, {15, 15}}, {25061, {15, 15}},
      {25062, {15, 15}}, {25063, {15, 15}}, {25066, {16, 9}}};
  for (const auto& [id, spot] : cursors) {
    const CSystemCursor cursor(id);
    ICONINFO info{};
    // Stops the test on failure, because info would hold nothing to compare. On success the system
    // hands over new bitmaps that the caller must delete.
    ASSERT_TRUE(GetIconInfo(cursor.GetHandle(), &info)) << id;
    EXPECT_EQ((CPoint{static_cast<int>(info.xHotspot), static_cast<int>(info.yHotspot)}), spot)
        << id;
    // The system gives no colour bitmap for a black and white cursor, which leaves the mask as the
    // one bitmap to delete.
    EXPECT_EQ(info.hbmColor, nullptr) << id << " is black and white";
    DeleteObject(info.hbmMask);
  }
}

TEST_F(LibraryPictures, CursorsHaveNoGaps) {
  // First and last id of each block, both included. A lone id is a block that starts and ends with
  // itself, and ids between blocks, such as 25002, are not expected.
  const std::pair<std::int32_t, std::int32_t> blocks[] = {
      {2002, 2012}, {25001, 25001}, {25003, 25003}, {25005, 25011}, {25021, 25070}};
  for (const auto& [first, last] : blocks) {
    // A cursor that can't be loaded shows itself by an exception from the constructor.
    for (std::int32_t id = first; id <= last; ++id) EXPECT_NO_THROW(CSystemCursor{id}) << id;
  }
}

TEST_F(LibraryPictures, AboutPictureFillsItsBox) {
  const CBitmap about(16000);
  // The About sheet in LookSheetTest.cpp draws this bitmap into a rectangle of 400 by 350, so at
  // this size it isn't scaled.
  EXPECT_EQ(about.GetWidth(), 400);
  EXPECT_EQ(about.GetHeight(), 350);
}

}  // namespace
