/*
 * Draws into windows on a desktop in memory and reads the composed pixels back. A test makes its
 * windows, lets Settle deliver their messages, with a handler painting where one is set, and then
 * compares single pixels or regions. Window coordinates therefore have to be shifted by the
 * window's corner to get those of the desktop. The last part plays random sessions and compares
 * the picture that grew step by step with one painted from nothing.
 */
#include <random>

#include "platform/windows/Painting.h"
#include "tests/platform/PlayedUser.h"

namespace {

// Coordinates are those of the context, and clipping is left to it, so callers may pass rectangles
// far larger than the window. The brush belongs to this call and is deleted at its end.
void Fill(HDC context, const RECT& rect, COLORREF color) {
  const HBRUSH brush = CreateSolidBrush(color);
  FillRect(context, &rect, brush);
  DeleteObject(brush);
}

class Painting : public DesktopTest {
 protected:
  // Windows show a gradient that depends on nothing but the place inside them.
  static std::optional<LRESULT> PaintGradient(HWND window, UINT message, WPARAM, LPARAM) {
    // An empty result hands the message on to DefWindowProcW.
    if (message != WM_PAINT) return std::nullopt;
    PAINTSTRUCT paint;
    // BeginPaint also marks the window as drawn. Answering WM_PAINT without it would bring the
    // message back again and again, and Settle would not end.
    const HDC context = BeginPaint(window, &paint);
    const auto tint = static_cast<int>(GetWindowLongPtrW(window, GWLP_USERDATA));
    RECT client;
    GetClientRect(window, &client);
    for (int y = 0; y < client.bottom; y += 8) {
      // The colour follows from y and the tint, never from the part being painted, so a partial
      // repaint joins the old pixels without a seam. Green is 255 at y = 0, 59 at y = 392 and 255
      // again at y = 400. Red is the tint itself, which other tests look for.
      Fill(context, {0, y, client.right, y + 8}, RGB(tint, 255 - y / 2 % 200, 120 + tint / 2));
    }
    const std::u16string text = u"Painted";
    TextOutW(context, 6, 6, text.c_str(), static_cast<int>(text.size()));
    EndPaint(window, &paint);
    return 0;
  }

  static void Save(const std::string& name) { SavePicture(name, Platform::ComposeDesktop()); }

  // The raster keeps red in the high byte and a COLORREF keeps it in the low one: 0x112233 becomes
  // 0x332211. The place is in desktop coordinates and must lie on the desktop.
  static COLORREF Pixel(int x, int y) {
    const std::uint32_t pixel = Platform::ComposeDesktop().Row(y)[x];
    return RGB(static_cast<int>(pixel >> 16), static_cast<int>(pixel >> 8),
               static_cast<int>(pixel));
  }
};

TEST_F(Painting, ClipsParentsAndSiblings) {
  const HWND top = Make(WS_POPUP | WS_VISIBLE, {100, 100, 300, 300});
  const HWND child = Make(WS_CHILD | WS_VISIBLE, {20, 20, 120, 120}, top);
  const HWND below = Make(WS_CHILD | WS_VISIBLE, {100, 20, 250, 60}, top);
  Settle();
  const HDC context = GetDC(top);
  // This window covers x from 200 to 350 on the desktop, but its parent ends at 300 and its
  // sibling hides it up to 220. Blue can therefore only appear between 220 and 300. The red that
  // follows must not cover it, although the parent has no WS_CLIPCHILDREN.
  Fill(GetDC(below), {0, 0, 500, 500}, RGB(0, 0, 255));
  Fill(context, {0, 0, 500, 500}, RGB(255, 0, 0));
  Fill(GetDC(child), {-50, -50, 50, 50}, RGB(0, 255, 0));
  EXPECT_EQ(Pixel(105, 105), RGB(255, 0, 0));
  EXPECT_EQ(Pixel(121, 121), RGB(0, 255, 0));
  EXPECT_EQ(Pixel(210, 125), GetSysColor(COLOR_BTNFACE));  // the first child lies in front
  EXPECT_EQ(Pixel(225, 125), RGB(0, 0, 255));
  EXPECT_EQ(Pixel(301, 125), GetSysColor(COLOR_BACKGROUND));

  // The context follows its window.
  MoveWindow(top, 500, 100, 200, 200, TRUE);
  // The child covers 20 to 120 of the client area and would keep the next fill from showing. The
  // context was fetched before the move, yet (30, 30) now has to land on (530, 130).
  ShowWindow(child, SW_HIDE);
  Fill(context, {30, 30, 40, 40}, RGB(1, 2, 3));
  EXPECT_EQ(Pixel(535, 135), RGB(1, 2, 3));
}

// What lies behind a window is seen and clicked where its shape leaves it out.
TEST_F(Painting, KeepsToShapes) {
  handler = PaintGradient;
  const HWND top = Make(WS_POPUP | WS_VISIBLE, {100, 100, 300, 300});
  const HWND child = Make(WS_CHILD | WS_VISIBLE, {20, 20, 120, 120}, top);
  SetWindowLongPtrW(child, GWLP_USERDATA, 200);
  // For each point, tells which window would be clicked and whether the red byte is 200, the
  // child's tint. Both answers must change together.
  const auto describe = [&] {
    Settle();
    std::string text;
    for (const POINT point : {POINT{130, 200}, POINT{180, 200}}) {
      text += WindowFromPoint(point) == child ? "child" : "top";
      text += (Pixel(point.x, point.y) & 0xFF) == 200 ? "+ " : "- ";
    }
    return text;
  };
  const HRGN shape = CreateRectRgn(0, 0, 0, 0);
  EXPECT_EQ(GetWindowRgn(child, shape), ERROR);
  EXPECT_EQ(describe(), "child+ child+ ");
  // The system owns the region from here on, so it isn't deleted. In the child's coordinates the
  // two points are x = 10 and x = 60, and only the second lies between 50 and 100.
  SetWindowRgn(child, CreateRectRgn(50, 0, 100, 100), TRUE);
  EXPECT_EQ(describe(), "top- child+ ");
  EXPECT_EQ(GetWindowRgn(child, shape), SIMPLEREGION);
  EXPECT_EQ(Platform::RegionOf(shape).Bounds().left, 50);
  SetWindowRgn(child, nullptr, TRUE);
  EXPECT_EQ(describe(), "child+ child+ ");
  // The shape ends at x = 160 on the desktop and cuts the child off as well, so at x = 180 there
  // is neither a window to click nor one to see.
  SetWindowRgn(top, CreateRectRgn(0, 0, 60, 200), TRUE);
  Settle();
  EXPECT_EQ(WindowFromPoint({180, 200}), nullptr);
  EXPECT_EQ(Pixel(180, 200), GetSysColor(COLOR_BACKGROUND));
  DeleteObject(shape);
}

TEST_F(Painting, CollectsWhatNeedsDrawing) {
  const HWND top = Make(WS_POPUP | WS_VISIBLE, {100, 100, 300, 300});
  // Painting what creation left undrawn empties the update region, so that the rectangles below
  // are all it holds.
  Settle();
  const HRGN region = CreateRectRgn(0, 0, 0, 0);
  EXPECT_EQ(GetUpdateRgn(top, region, FALSE), NULLREGION);
  const RECT corner{0, 0, 20, 20};
  const RECT side{50, 0, 900, 20};
  InvalidateRect(top, &corner, TRUE);
  InvalidateRect(top, &side, FALSE);
  // Two separate rectangles make it complex. The second is cut at the client's width, 200 instead
  // of 900, and is all that remains once the corner is validated.
  EXPECT_EQ(GetUpdateRgn(top, region, FALSE), COMPLEXREGION);
  EXPECT_EQ(Platform::RegionOf(region).Bounds().right, 200);
  ValidateRect(top, &corner);
  EXPECT_EQ(GetUpdateRgn(top, region, FALSE), SIMPLEREGION);

  handler = [](HWND window, UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
    if (message != WM_PAINT) return std::nullopt;
    PAINTSTRUCT paint;
    const HDC context = BeginPaint(window, &paint);
    EXPECT_EQ(paint.rcPaint.left, 50);
    Fill(context, {0, 0, 500, 500}, RGB(255, 0, 0));
    EndPaint(window, &paint);
    return 0;
  };
  // Delivers the waiting WM_PAINT at once. The handler fills everything, but only the invalid part
  // from x = 50 on takes the colour: client x = 51 turns red and 40 stays as it was.
  UpdateWindow(nullptr);
  EXPECT_EQ(Pixel(151, 101), RGB(255, 0, 0));
  EXPECT_EQ(Pixel(140, 101), GetSysColor(COLOR_BTNFACE));
  handler = nullptr;

  // Scrolling tells what it has laid bare.
  const RECT area{0, 0, 200, 20};
  RECT bare;
  // Red reached from 50 to 200 and now starts at 40, so client x = 41 is red. Nothing moves into
  // the last ten columns, hence bare starts at 190.
  ScrollDC(GetDC(top), -10, 0, &area, &area, region, &bare);
  EXPECT_EQ(Pixel(141, 101), RGB(255, 0, 0));
  EXPECT_EQ(bare.left, 190);
  DeleteObject(region);

  ShowWindow(top, SW_HIDE);
  InvalidateRect(top, nullptr, TRUE);
  EXPECT_FALSE(GetUpdateRect(top, nullptr, FALSE));
}

TEST_F(Painting, ShowsOnlyWhatHasChanged) {
  const HWND top = Make(WS_POPUP | WS_VISIBLE, {100, 100, 300, 300});
  Make(WS_POPUP | WS_VISIBLE, {100, 100, 300, 200});
  Settle();
  user.shows = 0;
  Settle();
  EXPECT_EQ(user.shows, 0);
  // Show adds each change to the region, so it has to be emptied before a single change can be
  // measured.
  user.shown = {};
  Fill(GetDC(top), {0, 90, 50, 110}, RGB(255, 0, 0));  // half of it behind the other window
  Settle();
  EXPECT_EQ(user.shows, 1);
  // The fill spans 190 to 210 on the desktop. The window in front ends at 200, so only the lower
  // ten rows count as changed.
  const RECT changed = user.shown.Bounds();
  EXPECT_EQ(changed.top, 200);
  EXPECT_EQ(changed.bottom, 210);
  EXPECT_EQ(changed.right, 150);
}

TEST_F(Painting, LooksLikeWindows) {
  handler = PaintGradient;
  const HWND back = Make(WS_OVERLAPPEDWINDOW | WS_VISIBLE, {60, 50, 700, 500}, nullptr,
                         u"An open window with boxes");
  SetWindowLongPtrW(back, GWLP_USERDATA, 90);
  const HWND child = Make(WS_CHILD | WS_VISIBLE | WS_BORDER, {40, 60, 240, 160}, back);
  SetWindowLongPtrW(child, GWLP_USERDATA, 200);
  Make(WS_CHILD | WS_VISIBLE, {260, 60, 460, 160}, back, u"", WS_EX_CLIENTEDGE);
  // Without WS_CHILD the parent is just the owner, and the place is in desktop coordinates.
  const HWND palette = Make(WS_CAPTION | WS_SYSMENU | WS_VISIBLE, {600, 90, 800, 380}, back,
                            u"Palette", WS_EX_TOOLWINDOW);
  SetWindowLongPtrW(palette, GWLP_USERDATA, 30);
  Make(WS_CAPTION | WS_SYSMENU | WS_VISIBLE, {330, 250, 800, 560}, back,
       u"A dialog whose title is much longer than its title bar could ever show to anybody",
       WS_EX_DLGMODALFRAME);
  const HWND icon = Make(WS_OVERLAPPEDWINDOW | WS_VISIBLE, {0, 0, 300, 200}, nullptr, u"Small");
  ShowWindow(icon, SW_MINIMIZE);
  Settle();
  // Saved before the checks, so the picture is there to look at when one of them fails.
  Save("platform-windows");
  // Several of the background places are the first pixels outside an edge: x = 59 beside a window
  // that starts at 60, or x = 800 and y = 560, since right and bottom edges don't belong to a
  // window.
  const struct {
    int x, y;
    int color;
  } places[] = {{500, 66, COLOR_INACTIVECAPTION}, {700, 101, COLOR_INACTIVECAPTION},
                {775, 265, COLOR_ACTIVECAPTION},  // behind the title's end
                {80, 774, COLOR_INACTIVECAPTION}, {59, 300, COLOR_BACKGROUND},
                {700, 70, COLOR_BACKGROUND},      {800, 400, COLOR_BACKGROUND},
                {500, 560, COLOR_BACKGROUND},     {160, 790, COLOR_BACKGROUND}};
  for (const auto& [x, y, color] : places) EXPECT_EQ(Pixel(x, y), GetSysColor(color)) << x;
}

// After any session the desktop looks as if everything had just been painted afresh.
class Sessions : public Painting, public testing::WithParamInterface<unsigned> {};

INSTANTIATE_TEST_SUITE_P(Painting, Sessions, testing::Values(1, 7, 14));

TEST_P(Sessions, LeaveTheDesktopRight) {
  handler = PaintGradient;
  std::mt19937 random(GetParam());
  // Gives 0 to below - 1, and below must be positive. The standard fixes the numbers mt19937
  // yields for a seed, so a failing session can be repeated.
  const auto pick = [&random](int below) {
    return static_cast<int>(random() % static_cast<unsigned>(below));
  };
  // The size returns further down, in the damaged rectangle and in the saved picture, whose rows
  // have 400 * 4 = 1600 bytes.
  Platform::SetMonitorSize(400, 300);
  std::vector<HWND> windows;
  for (int step = 0; step < 700; ++step) {
    // Destroying a window takes its children and owned windows along, so other handles in the list
    // may have died too.
    std::erase_if(windows, [](HWND window) { return !IsWindow(window); });
    const int x = pick(350) - 30;
    const int y = pick(250) - 30;
    const int width = pick(200);
    const int height = pick(150);
    const HWND window =
        windows.empty() ? nullptr
                        : windows[static_cast<std::size_t>(pick(static_cast<int>(windows.size())))];
    // Below four windows one is always made, so the other branches have a window to work on. With
    // 25 of them, choices 0 and 1 fall through to MoveWindow.
    const int choice = windows.size() < 4 ? 0 : pick(13);
    if (choice < 2 && windows.size() < 25) {
      const bool isChild = window && pick(3);
      constexpr DWORD kStyles[] = {WS_POPUP, WS_OVERLAPPEDWINDOW, WS_POPUP | WS_BORDER};
      const DWORD style = isChild ? WS_CHILD | (pick(2) ? WS_BORDER : 0) : kStyles[pick(3)];
      const HWND made =
          Make(style | (pick(4) ? WS_VISIBLE : 0), {x, y, x + width, y + height},
               isChild || pick(2) ? window : nullptr, u"Title", pick(8) ? 0 : WS_EX_TOPMOST);
      ASSERT_NE(made, nullptr);
      SetWindowLongPtrW(made, GWLP_USERDATA, pick(200));
      // The tint is set after creation and doesn't cause a repaint by itself. Without this the
      // window could keep its old colours and differ from the full repaint.
      InvalidateRect(made, nullptr, TRUE);
      windows.push_back(made);
    } else if (choice == 2) {
      DestroyWindow(window);
    } else if (choice < 6) {
      MoveWindow(window, x, y, width, height, TRUE);
    } else if (choice < 8) {
      ShowWindow(window, pick(10));
    } else if (choice == 8) {
      SetWindowPos(window, pick(2) ? HWND_TOP : HWND_BOTTOM, 0, 0, 0, 0,
                   SWP_NOMOVE | SWP_NOSIZE | (pick(2) ? SWP_NOACTIVATE : 0));
    } else if (choice == 9) {
      SetFocus(window);
    } else if (choice == 10) {
      SetWindowRgn(window, pick(4) ? CreateRectRgn(x, y, x + width, y + height) : nullptr, TRUE);
    } else {
      user.Click(x + 30, y + 30);
    }
    // Settling in only about one step of three lets changes pile up and meet each other.
    if (pick(3) == 0) Settle();
    if (step % 25) continue;
    Settle();
    // A copy of the picture that piecemeal drawing has produced. Everything is then repainted and
    // composed anew, so a pixel that differs is one that some earlier step failed to bring up to
    // date.
    const std::vector<std::uint32_t> kept = Platform::ComposeDesktop().pixels;
    RedrawWindow(nullptr, nullptr, nullptr,
                 RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN | RDW_UPDATENOW);
    Platform::DamageDesktop(RECT{0, 0, 400, 300});
    if (Platform::ComposeDesktop().pixels != kept) {
      Save("platform-repainted");
      SavePicture("platform-kept", 400, 300, kept.data(), 1600);
      FAIL() << "after step " << step;
    }
  }
  Save("platform-session");
}

TEST_F(Painting, MeasuresOnAScreenThatIsAlwaysTheSame) {
  const HDC screen = GetDC(nullptr);
  // A colour set on the screen's context must not outlast its release: the next one starts with
  // black text again.
  SetTextColor(screen, RGB(1, 2, 3));
  ReleaseDC(nullptr, screen);
  EXPECT_EQ(GetTextColor(GetDC(nullptr)), RGB(0, 0, 0));
  ReleaseDC(nullptr, screen);
}

}  // namespace
