// Visual styles: there, not there, and shared handles to them.
#include <gtest/gtest.h>

#include "framework/draw/CTheme.h"
#include "platform/Drawing.h"
#include "platform/Modules.h"
#include "tests/framework/draw/DrawnImage.h"
#include "tests/framework/draw/FakeThemes.h"

using namespace Vantor;

namespace {

// Read by IsActive and Open, so switching it off stops new themes but leaves open ones alone. Its
// address also serves as a window handle below.
bool isActive = false;
// Raised by Open and lowered by Close, so zero at the end of a test means that no handle is left
// over.
int openCount = 0;
std::string lastDrawing;

struct Theme {
  std::string name;
};

BOOL IsActive() { return isActive; }

void* Open(HWND, LPCWSTR classList) {
  if (!isActive) return nullptr;
  ++openCount;
  // Each UTF-16 unit is narrowed to one char below, which keeps plain ASCII class names intact.
  const std::u16string_view name(classList);
  return new Theme{{name.begin(), name.end()}};
}

HRESULT Close(void* theme) {
  --openCount;
  delete static_cast<Theme*>(theme);
  return 0;
}

HRESULT DrawBackground(void* theme, HDC context, int part, int state, const RECT* area,
                       const RECT* clip) {
  lastDrawing =
      static_cast<Theme*>(theme)->name + " " + std::to_string(part) + " " + std::to_string(state);
  const HBRUSH red = CreateSolidBrush(RGB(255, 0, 0));
  // A clip replaces the area instead of being intersected with it, so a clip has to lie inside the
  // area.
  FillRect(context, clip ? clip : area, red);
  DeleteObject(red);
  return 0;
}

HRESULT GetColor(void*, int part, int, int property, COLORREF* color) {
  // Any other property fails, which lets the tests reach the fallback colour. On success the blue
  // channel carries the part number, so part 6 comes back as 0, 0, 6.
  if (property != 3821) return -1;
  *color = RGB(0, 0, part);
  return 0;
}

template <typename Function>
FARPROC Address(Function* function) {
  return reinterpret_cast<FARPROC>(function);
}

const Platform::SystemFunction functions[] = {{"IsAppThemed", Address(IsActive)},
                                              {"OpenThemeData", Address(Open)},
                                              {"CloseThemeData", Address(Close)},
                                              {"DrawThemeBackground", Address(DrawBackground)},
                                              {"GetThemeColor", Address(GetColor)}};
// Has to follow the table it is built from, because objects in one file are initialised in order.
const Platform::SystemLibrary library(u"UxTheme.dll", functions);

}  // namespace

FakeThemes::Active::Active() { isActive = true; }
FakeThemes::Active::~Active() { isActive = false; }
int FakeThemes::OpenCount() { return openCount; }
std::string FakeThemes::LastDrawing() { return lastDrawing; }

namespace {

// Not null and not an image is enough here, since the fake Open ignores its window.
HWND AnyWindow() { return reinterpret_cast<HWND>(&isActive); }

TEST(CTheme, WithoutAStyleIsClosedAndBlack) {
  EXPECT_FALSE(CTheme::IsAppThemed());
  DrawnImage image(4, 4);
  const CTheme theme(AnyWindow(), u"BUTTON");
  EXPECT_FALSE(theme.IsOpen());
  // Opaque black stands in when there is no theme to ask, and drawing below leaves the picture
  // white.
  EXPECT_EQ(theme.GetColor(5, 1, 3821).GetValue(), 0xFF000000u);
  theme.DrawBackground(image.GetDC(), 1, 1, {0, 0, 4, 4});
  EXPECT_EQ(image.At(1, 1), 0xFFFFFFu);

  const FakeThemes::Active active;
  EXPECT_FALSE(CTheme(image, u"BUTTON").IsOpen()) << "an image is no window";
}

TEST(CTheme, CopiesCloseItOnce) {
  const FakeThemes::Active active;
  EXPECT_TRUE(CTheme::IsAppThemed());
  {
    CTheme last(nullptr, u"EDIT");
    {
      const CTheme theme(AnyWindow(), u"BUTTON");
      // The inner theme ends right after this. The count of 1 below shows that the copy shares the
      // handle and keeps it open.
      last = theme;
    }
    EXPECT_EQ(openCount, 1);
    ASSERT_TRUE(last.IsOpen());
    EXPECT_EQ(last.GetColor(6, 1, 3821), CColor(0, 0, 6));
    // The fake refuses property 1, so even an open theme falls back to opaque black.
    EXPECT_EQ(last.GetColor(6, 1, 1).GetValue(), 0xFF000000u);
    DrawnImage image(4, 1);
    const CRect clip{1, 0, 3, 1};
    last.DrawBackground(image.GetDC(), 4, 1, {0, 0, 4, 1}, &clip);
    EXPECT_EQ(image.Shape(0xFF0000), ".##.\n");
    EXPECT_EQ(lastDrawing, "BUTTON 4 1");
  }
  EXPECT_EQ(openCount, 0);
}

}  // namespace
