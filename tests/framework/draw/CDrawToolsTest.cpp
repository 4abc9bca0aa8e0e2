// Pens, brushes and fonts as shared records, and the cache that keeps the standard ones.
#include <gtest/gtest.h>

#include "framework/draw/CDisplayPixmap.h"
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CPen.h"
#include "framework/draw/StandardFonts.h"
#include "framework/foundation/CProcessAccess.h"
#include "platform/Drawing.h"
#include "tests/framework/draw/DrawnImage.h"

using namespace Vantor;

namespace {

// Several tests replace or fill the cached tools, so each leaves none behind for the next.
class CDrawToolsTest : public testing::Test {
 protected:
  ~CDrawToolsTest() override { CService::DestroyAll(); }
};

TEST_F(CDrawToolsTest, ChangesOfACopyStayItsOwn) {
  CPen pen(CColor(255, 0, 0));
  EXPECT_TRUE(pen.IsThin());
  // Copies start out on the same record. The setters below have to part the copy from it first, or
  // the red pen would turn green as well.
  CPen copy = pen;
  copy.SetSize(2, -1);
  copy.SetColor(CColor(0, 255, 0));
  EXPECT_FALSE(copy.IsThin());
  EXPECT_EQ(copy.GetHeight(), 2);
  EXPECT_EQ(pen.GetColor(), CColor(255, 0, 0));
  EXPECT_TRUE(pen.IsThin());

  CFont font("Tahoma", 14, kFontBold);
  CFont large = font;
  // Resizing must give the copy a handle of its own while the other attributes stay; the weight is
  // read back from GDI to show that bold survived.
  large.SetSize(20);
  EXPECT_EQ(font.GetSize(), 14);
  EXPECT_EQ(large.GetSize(), 20);
  LOGFONTW description{};
  GetObjectW(large.GetHandle(), sizeof description, &description);
  EXPECT_EQ(description.lfWeight, FW_BOLD);

  // A LOGFONTW has room for 32 characters including the closing zero, so a longer name is cut
  // after 31 instead of running over the end.
  const CFont named("A face whose name has forty characters..", 9, kFontItalic);
  GetObjectW(named.GetHandle(), sizeof description, &description);
  EXPECT_EQ(std::u16string(description.lfFaceName), u"A face whose name has forty cha");
}

TEST_F(CDrawToolsTest, PatternsShowBothColoursAndMixWithWhatIsBelow) {
  DrawnImage image(8, 2, 0xFF0000);
  // The bytes AA and 55 are the bits 10101010 and 01010101, so the colours swap with each pixel
  // and again with each row.
  CBrush checkered(CPattern{0xAA55AA55, 0xAA55AA55});
  checkered.SetColor(CColor(0, 0, 255));
  image.FillRect({0, 0, 8, 2}, checkered);
  // Shape marks the pixels that have exactly the given colour. The two pictures complement each
  // other, so each pixel is either blue or white.
  EXPECT_EQ(image.Shape(0x0000FF), "#.#.#.#.\n.#.#.#.#\n");
  EXPECT_EQ(image.Shape(0xFFFFFF), ".#.#.#.#\n#.#.#.#.\n");
  image.FillRect({0, 0, 8, 1}, CBrush(CColor(0xFF00FF), 6));  // exclusive or
  // Blue 0000FF with FF00FF gives FF0000, and the white pixel beside it, FFFFFF with FF00FF, gives
  // 00FF00. A brush that simply painted would leave FF00FF in both.
  EXPECT_EQ(image.At(0, 0), 0xFF0000u);
  EXPECT_EQ(image.At(1, 0), 0x00FF00u);

  // The picture is 2 by 1 and repeats in both directions: column 6 shows its first pixel, column 7
  // its second, and row 1 looks like row 0.
  CBitmap picture(CreateBitmap(2, 1, 1, 32, std::array{0x123456u, 0x654321u}.data()));
  image.FillRect({0, 0, 8, 2}, CBrush(picture));
  EXPECT_EQ(image.At(6, 1), 0x123456u);
  EXPECT_EQ(image.At(7, 1), 0x654321u);
}

TEST_F(CDrawToolsTest, RolesShareTheirDefault) {
  CDrawTools& tools = *CDrawTools::Get();
  const CBrush* button = tools.GetButtonBrush();
  // The second call hands out the same object, so callers may compare and keep the pointer while
  // the tools live.
  EXPECT_EQ(button, tools.GetButtonBrush());
  // Button and tab brushes are separate roles that use the record of the face colour brush unless
  // a program gives them another.
  EXPECT_TRUE(button->IsSameRecord(*tools.GetFaceColorBrush()));
  EXPECT_TRUE(button->IsSameRecord(*tools.GetTabBrush()));
  EXPECT_FALSE(tools.GetSelectionBrushAlt()->IsSameRecord(*tools.GetSelectionBrush()));
  // The value holds alpha in its top byte, as the grey brush below shows. Black is plain 0, so its
  // alpha is 0 too, unlike the face colour's FF.
  EXPECT_EQ(tools.GetBlackColor()->GetValue(), 0u);
  EXPECT_EQ(tools.GetFaceColor()->GetAlpha(), 0xFF);
  EXPECT_EQ(tools.GetGreyBrush()->GetColor().GetValue(), 0xFFB3B3B3u);
  EXPECT_EQ(tools.GetDownArrowRegion()->GetBounds().GetWidth(), 5);
  // A picture that cannot be found is empty with width 0; asking for it does not throw.
  EXPECT_EQ(tools.GetPopoutRightIcon()->GetWidth(), 0);
  EXPECT_EQ(CPicture("NoSuchPicture.png").GetWidth(), 0);
}

TEST_F(CDrawToolsTest, IsMadeAnew) {
  // With no tools made yet there is nothing to replace, and Recreate must not create any:
  // Get(false) only looks and still finds none.
  CServiceT<CDrawTools>::Recreate();
  EXPECT_EQ(CServiceT<CDrawTools>::Get(false), nullptr);
  // Taken as a copy, because a pointer into the old tools could dangle once they are replaced. The
  // copy also keeps the old record in existence, so the comparison below is between two live
  // records.
  const CBrush old = *CDrawTools::Get()->GetFaceColorBrush();
  CServiceT<CDrawTools>::Recreate();
  EXPECT_FALSE(old.IsSameRecord(*CDrawTools::Get()->GetFaceColorBrush()));
}

TEST_F(CDrawToolsTest, GivesAProgramItsOwnLook) {
  struct Dark : CDrawTools {
    // Only the face colour is overridden. The tab brush checked below has to follow by itself,
    // because it borrows its default from this one.
    std::unique_ptr<CBrush> CreateFaceColorBrush() override {
      return std::make_unique<CBrush>(CColor(0x303030));
    }
  };
  CServiceT<CDrawTools>::Use<Dark>();
  // The second run shows that the chosen class outlives DestroyAll: new tools are again made as
  // Dark.
  for (int run = 0; run < 2; ++run) {
    EXPECT_EQ(CDrawTools::Get()->GetTabBrush()->GetColor(), CColor(0x303030));
    CService::DestroyAll();
  }
  // DestroyAll does not undo the choice, so it is set back by hand. Otherwise later tests in the
  // same process would get the dark look.
  CServiceT<CDrawTools>::Use<CDrawTools>();
  EXPECT_NE(CDrawTools::Get()->GetTabBrush()->GetColor(), CColor(0x303030));
}

TEST_F(CDrawToolsTest, ScratchImagesOnlyGrow) {
  CDrawTools& tools = *CDrawTools::Get();
  // Returns the size of the pixmap behind the scratch image, which may be larger than the
  // rectangle asked for. Clip and origin still follow the rectangle exactly, so the surplus cannot
  // be painted on.
  const auto sizeFor = [&](const CRect& rect) {
    CImage* image = tools.GetScratchImage(rect);
    EXPECT_EQ(image->GetOrigin(), rect.GetTopLeft());
    EXPECT_EQ(image->GetBounds().GetTopLeft(), rect.GetTopLeft());
    EXPECT_EQ(image->GetClip().GetBounds(), rect.IsEmpty() ? CRect() : rect);
    return image->GetPixmap()->GetSize();
  };
  // Even an empty rectangle gets a pixmap, of 128 by 128, but with an empty clip.
  EXPECT_EQ(sizeFor({5, 5, 5, 5}), (CPoint{128, 128}));
  // Width 300 becomes 304, while a height of 20 still fits into 128.
  EXPECT_EQ(sizeFor({10, 20, 310, 40}), (CPoint{304, 128}));
  // Each direction grows for itself: the height goes from 128 to 204 and the width stays at 304,
  // although only 100 is needed.
  EXPECT_EQ(sizeFor({0, 0, 100, 200}), (CPoint{304, 204}));
  // Only the size counts, not the place: 50 by 1 at a negative position changes nothing.
  EXPECT_EQ(sizeFor({-50, 3, 0, 4}), (CPoint{304, 204}));
  EXPECT_EQ(tools.GetScratchMask({0, 0, 1, 1})->GetPixmap()->GetDepth(), 8);
}

// A size that no memory can hold: the image that was there goes on working.
TEST_F(CDrawToolsTest, ScratchImageSurvivesAFailedGrowth) {
  CDrawTools& tools = *CDrawTools::Get();
  // There has to be an image already, so that the failed request has something to spoil.
  tools.GetScratchImage({0, 0, 10, 10});
  EXPECT_ANY_THROW(tools.GetScratchImage({0, 0, 2'000'000'000, 2'000'000'000}));
  CImage& image = *tools.GetScratchImage({0, 0, 10, 10});
  image.FillRect({0, 0, 10, 10}, CBrush(CColor(0x123456)));
  ASSERT_NE(image.GetPixmap()->GetBaseAddress(), nullptr);
  // GetPixel returns a COLORREF, which has red in the lowest byte, so 123456 reads as 563412.
  EXPECT_EQ(GetPixel(image.GetDC(), 9, 9), 0x563412u);
}

// ---- Standard fonts ----

class Process : public CProcessAccess {
 public:
  // Makes itself the current process for as long as it lives; fonts made in that time see its
  // language and texts.
  explicit Process(const char* language) : language_(language) { SetCurrent(this); }
  ~Process() override { SetCurrent(nullptr); }

  CMessenger* GetMessenger() override { return nullptr; }
  void PostProcessEvent(std::unique_ptr<CProcessEvent>) override {}
  void ForgetMessengerEvents(CMessenger*) override {}
  CString GetUILanguage() override { return language_; }
  bool UseUIFontFace() const override { return true; }
  bool LookupHostString(CString& text) override {
    // Compares only the beginning, so whatever follows the key in the text does not matter.
    // Returning false leaves the text as it was.
    if (!text.BeginsWith(key, true)) return false;
    text = value;
    return true;
  }

  const char* key = "nothing";
  const char* value = "";

 private:
  CString language_;
};

std::u16string FaceOf(const CFont& font) {
  // Gives the name the font was asked for, not the face GDI picks in the end, so the fonts need
  // not be installed.
  LOGFONTW description{};
  GetObjectW(font.GetHandle(), sizeof description, &description);
  return description.lfFaceName;
}

TEST_F(CDrawToolsTest, StandardFontsFollowTheLanguage) {
  const struct {
    const char* language;
    const char16_t* face;
    std::int32_t sizes[5];  // UI, large, medium, small, micro
  } cases[] = {{"en_US", u"Tahoma", {11, 12, 11, 10, 9}},
               {"ja_JP", u"Tahoma", {11, 12, 11, 11, 11}},
               {"zh_TW", u"Tahoma", {12, 12, 12, 12, 12}},
               {"zh_CN", u"NSimSun-18030", {12, 12, 12, 12, 12}}};
  for (const auto& [language, face, sizes] : cases) {
    const Process process(language);
    for (std::uint32_t family = 0; family < 5; ++family) {
      // Each family has four codes, one per style, starting at 2. The plain ones are therefore 2,
      // 6, 10, 14 and 18.
      const CFont font = MakeStandardFont(2 + family * 4);
      EXPECT_EQ(font.GetSize(), sizes[family]) << language << family;
      EXPECT_EQ(FaceOf(font), face);
    }
  }
  CDrawTools& tools = *CDrawTools::Get();
  // Code 14 is 2 + 3 * 4, the plain font of the fourth family. Code 21 is the last style of the
  // fifth, and anything beyond it falls back to the system font.
  EXPECT_EQ(GetFontByCode(14), tools.GetUISmallFont());
  EXPECT_EQ(GetFontByCode(21), tools.GetUIMicroBoldItalicFont());
  EXPECT_EQ(GetFontByCode(22), tools.GetSystemFont());
  EXPECT_EQ(GetFontByCode(0xFFFFFFFF), tools.GetSystemFont());
}

TEST_F(CDrawToolsTest, TextsCanNameOtherFonts) {
  Process process("en_US");
  const auto make = [&](const char* key, const char* value) {
    CService::DestroyAll();  // texts are looked up once
    process.key = key;
    process.value = value;
    return MakeStandardFont(3);  // UI, bold
  };
  CFont font = make("$$$/private/Vantor/Font/Win/UI/Size", "14");
  EXPECT_EQ(font.GetSize(), 14);
  EXPECT_EQ(FaceOf(font), u"Tahoma");
  // The size is 11 again, since the fake now answers for the name alone and no longer for the
  // size.
  font = make("$$$/private/Vantor/Font/Win/UI/Name", "Arial");
  EXPECT_EQ(font.GetSize(), 11);
  EXPECT_EQ(FaceOf(font), u"Arial");
  // Zero, a negative number and a word all end at size 1, not at the usual 11.
  for (const char* size : {"0", "-3", "big"}) {
    EXPECT_EQ(make("$$$/private/Vantor/Font/Win/UI/Size", size).GetSize(), 1) << size;
  }
}

}  // namespace
