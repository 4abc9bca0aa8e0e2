// Pictures, icon sets, bitmaps and cursors from resources.
#include <gtest/gtest.h>

#include "framework/draw/CBitmap.h"
#include "framework/draw/CCursor.h"
#include "framework/draw/CIcon.h"
#include "framework/draw/CMemoryPixmap.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/CService.h"
#include "platform/Drawing.h"
#include "platform/Windows.h"
#include "tests/framework/draw/PictureResources.h"

using namespace Vantor;

namespace {

// Drops the services after each test, so nothing loaded from one test's resources is found by the
// next.
class CIconTest : public testing::Test {
 protected:
  ~CIconTest() override { CService::DestroyAll(); }
};

std::vector<unsigned char> Dot(std::uint8_t gray, std::uint8_t alpha) {
  return MakePNG(1, 1, PNG_FORMAT_RGBA, [=](int, int, std::uint8_t* channels) {
    channels[0] = channels[1] = channels[2] = gray;
    channels[3] = alpha;
  });
}

// Grey and alpha of a picture's only pixel.
std::pair<int, int> PixelOf(const CPicture& picture) {
  // The samples lie plane by plane, so alpha, the fourth channel, starts three planes after the
  // first.
  const std::uint8_t* samples = picture.GetPixmap()->GetBaseAddress();
  return {samples[0], samples[3 * picture.GetPixmap()->GetPlaneBytes()]};
}

TEST_F(CIconTest, MissingStatesAreMadeFromOthers) {
  // Offered only while this object lives. With nothing but a normal picture, the icon has to
  // derive every other state.
  const OfferedResource normal("PICn", "7", Dot(10, 255));
  CIcon icon;
  icon.LoadByID(7);
  using Pixel = std::pair<int, int>;
  EXPECT_EQ(PixelOf(icon.GetStateImage(true, true, false, false)), Pixel(10, 255));
  EXPECT_EQ(PixelOf(icon.GetStateImage(true, true, true, true)), Pixel(10, 255));
  // Inactive and disabled are the normal picture faded to two fifths: 255 * 0.4 = 102. The grey
  // value stays at 10.
  EXPECT_EQ(PixelOf(icon.GetStateImage(true, false, true, true)), Pixel(10, 102));
  EXPECT_EQ(PixelOf(icon.GetStateImage(false, false, false, false)), Pixel(10, 102));

  const OfferedResource rollover("PICr", "7", Dot(20, 255));
  const OfferedResource disabled("PICd", "7", Dot(30, 255));
  const CIcon old = icon;
  // The new pictures count only after loading again. The copy made before keeps its derived ones,
  // as the last check on it shows.
  icon.LoadByID(7);
  EXPECT_EQ(PixelOf(icon.GetStateImage(true, true, false, true)), Pixel(20, 255));
  // There is no pressed picture, and the normal one steps in even though a rollover picture
  // exists.
  EXPECT_EQ(PixelOf(icon.GetStateImage(true, true, true, true)), Pixel(10, 255));
  // A disabled picture of its own is shown unfaded, and it wins over the inactive state in the
  // next check.
  EXPECT_EQ(PixelOf(icon.GetStateImage(false, true, true, true)), Pixel(30, 255));
  EXPECT_EQ(PixelOf(icon.GetStateImage(false, false, true, true)), Pixel(30, 255));
  // A state outside the known ones gives the normal picture.
  EXPECT_EQ(PixelOf(icon.GetImage(static_cast<EIconState>(7))), Pixel(10, 255));
  EXPECT_EQ(PixelOf(old.GetDisabledImage()), Pixel(10, 102));

  // Loading an unknown name empties the icon instead of keeping the pictures it had.
  icon.LoadByName("nothing");
  EXPECT_EQ(icon.GetWidth(), 0);
  EXPECT_EQ(icon.GetDisabledImage().GetPixmap(), nullptr);
}

TEST_F(CIconTest, FadingSparesOtherHolders) {
  const OfferedResource resource("PNGf", "Dot.png", Dot(10, 200));
  // The name differs from the resource's in case only, and is still found.
  CPicture picture("dot.PNG");
  const CPicture copy = picture;
  // Halves alpha from 200 to 100. The copy shares the pixels until then, so fading has to work on
  // pixels of its own.
  picture.Fade(0.5);
  EXPECT_EQ(PixelOf(picture).second, 100);
  EXPECT_EQ(PixelOf(copy).second, 200);

  const OfferedResource damaged("PNGf", "Damaged.png", {1, 2, 3, 4, 5, 6, 7, 8, 9});
  EXPECT_THROW(picture.LoadPNG("Damaged.png"), CError);
  // The failed load has thrown, yet the picture does not keep its former content: it is empty
  // afterwards.
  EXPECT_EQ(picture.GetWidth(), 0);
}

TEST_F(CIconTest, BitmapsAreCopiedForReal) {
  const std::uint32_t pixels[] = {0x112233, 0x445566};
  const CBitmap bitmap(CreateBitmap(2, 1, 1, 32, pixels));
  CBitmap copy = bitmap;
  // Unlike pictures, bitmaps do not share: a copy has its own handle.
  EXPECT_NE(copy.GetHandle(), bitmap.GetHandle());
  EXPECT_EQ(copy.GetWidth(), 2);
  CBitmap& self = copy;
  // Assigning a bitmap to itself must not delete the handle before it has been copied.
  copy = self;
  EXPECT_EQ(copy.GetHeight(), 1);
  EXPECT_EQ(CopyBitmapHandle(nullptr), nullptr);
  // The type picks the constructor that takes a resource number. No such resource exists, so it
  // throws.
  EXPECT_THROW(CBitmap(std::uint16_t{4711}), CSystemError);
}

TEST_F(CIconTest, CursorsAreLoadedOnce) {
  CSystemCursor& arrow = CSystemCursor::GetArrow();
  EXPECT_EQ(&arrow, &CSystemCursor::GetArrow());
  EXPECT_EQ(arrow.GetHandle(), LoadCursorW(nullptr, IDC_ARROW));
  EXPECT_THROW(CSystemCursor::Get<4711>(), CSystemError);  // no such resource
  // Asked twice, because a failed first load must not leave behind a cursor that the second call
  // would hand out.
  EXPECT_THROW(CSystemCursor::Get<4711>(), CSystemError);

  CWaitCursor wait;
  for (int i = 0; i < 3; ++i) wait.Set();
  // Three calls leave the phase at 2, not at 3.
  EXPECT_EQ(wait.GetPhase(), 2u);
  // SetCursor returns the cursor that was shown before, which proves that the wait cursor had
  // really been set.
  EXPECT_EQ(SetCursor(nullptr), LoadCursorW(nullptr, IDC_WAIT));
  wait.Restart();
  EXPECT_EQ(wait.GetPhase(), 0u);
}

}  // namespace
