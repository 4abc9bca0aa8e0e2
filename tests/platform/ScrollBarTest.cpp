#include "tests/platform/ControlWindow.h"

namespace {

// 0 to 99 in pages of 20, from (10, 10) down to (26, 142): a track of 100 pixels, a thumb of 20.
class ScrollBar : public ControlWindow {
 protected:
  ScrollBar() {
    bar_ = MakeControl(u"SCROLLBAR", SBS_VERT, {10, 10, 26, 142});
    const SCROLLINFO info{sizeof(SCROLLINFO), SIF_ALL, 0, 99, 20, 0, 0};
    SetScrollInfo(bar_, SB_CTL, &info, TRUE);
    log.clear();
  }

  // "2@0 8@0": codes and positions.
  std::string Told() {
    std::string text;
    for (const Entry& entry : std::exchange(log, {})) {
      if (entry.message != WM_VSCROLL) continue;
      EXPECT_EQ(reinterpret_cast<HWND>(entry.lParam), bar_);
      text +=
          std::to_string(LOWORD(entry.wParam)) + "@" + std::to_string(HIWORD(entry.wParam)) + " ";
    }
    return text;
  }
  int Position() const {
    SCROLLINFO info{sizeof info, SIF_POS, 0, 0, 0, 0, 0};
    GetScrollInfo(bar_, SB_CTL, &info);
    return info.nPos;
  }

  HWND bar_;
};

TEST_F(ScrollBar, TellsWhatIsPressed) {
  SetFocus(parent_);
  user.Click(15, 15);
  user.Click(15, 135);
  user.Click(15, 100);
  Settle();
  EXPECT_EQ(Told(), "0@0 8@0 1@0 8@0 3@0 8@0 ");
  EXPECT_EQ(GetFocus(), parent_);

  // Held, it repeats as long as the mouse is on it.
  user.Press(15, 135);
  Rest(520);
  const std::string held = Told();
  EXPECT_GE(held.size(), 12u);
  EXPECT_EQ(held.find_first_not_of("1@0 "), std::string::npos);
  user.Move(80, 135);
  Settle();
  Told();
  Rest(300);
  EXPECT_EQ(Told(), "");
  user.Release(80, 135);
  Settle();
  EXPECT_EQ(Told(), "8@0 ");
}

TEST_F(ScrollBar, IsDragged) {
  user.Press(15, 30);
  user.Move(15, 40);
  Settle();
  EXPECT_EQ(Told(), "5@10 ");
  user.Move(60, 300);
  Settle();
  EXPECT_EQ(Told(), "5@80 ");
  user.Release(60, 300);
  Settle();
  EXPECT_EQ(Told(), "4@80 8@0 ");
  EXPECT_EQ(Position(), 0);  // its parent has not moved it

  // A drag that is cancelled ends as well, and only once.
  user.Press(15, 30);
  user.Move(15, 45);
  Settle();
  EnableWindow(bar_, FALSE);
  user.Release(15, 45);
  Settle();
  EXPECT_EQ(Told(), "5@15 4@15 8@0 ");
}

TEST_F(ScrollBar, KeepsItsPositionInRange) {
  EXPECT_EQ(SetScrollPos(bar_, SB_CTL, 95, TRUE), 0);
  EXPECT_EQ(Position(), 80);
  const SCROLLINFO small{sizeof small, SIF_RANGE | SIF_PAGE | SIF_DISABLENOSCROLL, 0, 9, 20, 0, 0};
  EXPECT_EQ(SetScrollInfo(bar_, SB_CTL, &small, TRUE), 0);
  user.Click(15, 15);
  Settle();
  EXPECT_EQ(Told(), "");  // nothing to scroll
}

}  // namespace
