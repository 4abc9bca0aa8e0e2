// Panes for layouts: groups of radio buttons, grids, images.
#include "framework/panes/CCheckButton.h"
#include "framework/panes/CGridPane.h"
#include "framework/panes/CGroupPane.h"
#include "framework/panes/CStaticImage.h"
#include "framework/panes/CValMsg.h"
#include "framework/window/CDialog.h"
#include "tests/framework/window/ProcessFixture.h"

namespace Vantor {
namespace {

// Builds real dialogs from layout text and checks how group, grid and image panes choose and place
// what is in them. A nested Dialog opens itself, lets the waiting messages through and writes each
// change of a group's choice to the fixture's log as "old>new". The tests press buttons, send keys
// to the focused window or set values directly, then compare that log, the current target or the
// frames.
class CGroupPaneTest : public ProcessFixture {
 protected:
  class Dialog : public CDialog {
   public:
    Dialog(CGroupPaneTest& test, const char* layout)
        : CDialog(&test.process, kWin_CanMove | kWin_CanTarget,
                  {kWinState_Normal, {20, 30, 220, 230}}, CObjID()),
          test_(test) {
      // The views must be there before Open, and the window must be active before keys are sent,
      // since Type sends them to whatever GetFocus returns.
      CViewParams().BuildWindow(layout, *this);
      Open();
      SetActiveWindow(GetHandle());
      test.HandleAll();
    }
    ~Dialog() override { Dispose(); }
    // Takes only messages whose value is an ID, which is how a group tells its choice. Others are
    // left unhandled, so pressing the check box c writes nothing to the log.
    bool HandleValue(const CValueMessage& message) override {
      const auto* change = dynamic_cast<const CValMsg<CObjID>*>(&message);
      if (!change) return false;
      test_.Log(GetName(change->GetOldValue()) + ">" + GetName(change->GetValue()));
      return true;
    }
    template <typename Pane>
    Pane& Find(const char* id) {
      return dynamic_cast<Pane&>(*FindSubview(CObjID(id), true));
    }
    void Save(const char* name) { SavePicture(name, Platform::ClientPicture(GetHandle())); }
    void Type(int key) {
      SendMessageW(GetFocus(), WM_KEYDOWN, static_cast<WPARAM>(key), 1);
      SendMessageW(GetFocus(), WM_KEYUP, static_cast<WPARAM>(key), 1);
    }

   private:
    CGroupPaneTest& test_;
  };

  static std::string GetName(CObjID id) {
    for (const char* name : {"a", "b", "c", "d"}) {
      if (id.IsNamed(name)) return name;
    }
    // Stands for a null ID too, so "->a" reads as a change from no choice to a.
    return "-";
  }
};

constexpr const char* kGroup = R"(
  CDialog(margin: 10) {
    CGroupPane(view_id: 'group', frame_style: kFramePrimaryGroup, spacing: 4) {
      CRadioButton(view_id: 'a', button_label: 'Sun');
      CRadioButton(view_id: 'b', button_label: 'Rain', button_value: kOn);
      CCheckButton(view_id: 'c', button_label: 'Wind');
      CRadioButton(view_id: 'd', button_label: 'Snow', view_disabled: true);
    }
  })";

TEST_F(CGroupPaneTest, KeepsOneRadioButtonOn) {
  Dialog dialog(*this, kGroup);
  dialog.Save("group_pane");
  auto& group = dialog.Find<CGroupPane>("group");
  EXPECT_EQ(GetName(group.GetValue()), "b");
  dialog.Find<CRadioButton>("a").Press();
  dialog.Find<CRadioButton>("a").Press();
  dialog.Find<CCheckButton>("c").Press();
  EXPECT_EQ(TakeLog(), "b>a");
  EXPECT_FALSE(dialog.Find<CRadioButton>("b").IsChecked());
  EXPECT_TRUE(dialog.Find<CCheckButton>("c").IsChecked());

  // Setting the value from code may choose even the disabled button, and an unknown ID leaves none
  // chosen. Neither sends a message, as the empty log shows.
  group.SetValue(CObjID("d"));
  EXPECT_EQ(GetName(group.GetValue()), "d");
  group.SetValue(CObjID("unknown"));
  EXPECT_TRUE(group.GetValue().IsNull());
  EXPECT_EQ(TakeLog(), "");
}

TEST_F(CGroupPaneTest, GoesRoundWithTheArrowKeys) {
  Dialog dialog(*this, kGroup);
  dialog.Find<CRadioButton>("a").SwitchTarget(true);
  std::string path;
  // From a, Down goes to b and Right to c; the next Down skips the disabled d and comes round to
  // a; Up goes back to c and Left to b. Giving a the keyboard has already logged b>a, and the
  // check box c takes the keyboard without changing the choice, so five keys add only three
  // entries.
  for (const int key : {VK_DOWN, VK_RIGHT, VK_DOWN, VK_UP, VK_LEFT}) {
    dialog.Type(key);
    path += GetName(CMessenger::GetTarget()->GetID());
  }
  EXPECT_EQ(path, "bcacb");
  EXPECT_EQ(TakeLog(), "b>a, a>b, b>a, a>b");  // the choice goes along
}

// The Tab key comes to a group once, also when none of its buttons is on.
TEST_F(CGroupPaneTest, IsOneTabStop) {
  Dialog dialog(*this, R"(
    CDialog(margin: 10) {
      CPushButton(view_id: 'c', button_label: 'Before');
      CGroupPane(view_id: 'group') {
        CRadioButton(view_id: 'a', button_label: 'Sun');
        CRadioButton(view_id: 'b', button_label: 'Rain');
      }
      CPushButton(view_id: 'd', button_label: 'Behind');
    })");
  std::string path;
  for (int i = 0; i < 4; ++i) {
    SendMessageW(GetFocus(), WM_CHAR, '\t', 1);
    path += GetName(CMessenger::GetTarget()->GetID());
  }
  // From the button c, Tab enters the group at a, leaves it for d without stopping at b, and comes
  // round by c to a. The first arrival turns a on; the second changes nothing and logs nothing.
  EXPECT_EQ(path, "adca");
  EXPECT_EQ(TakeLog(), "->a");
}

TEST_F(CGroupPaneTest, GridsAndImagesPlaceWhatIsInThem) {
  Dialog dialog(*this, R"(
    CDialog() {
      CGridPane(view_id: 'grid', horizontal: align_left, cell_count_x: 3, cell_count_y: 2, cell_size_x: 24, cell_size_y: 20,
                cell_spacing: 2) {
        CPane(view_id: 'a', frame_interior: 4);
        CPane(view_id: 'b', frame_interior: 7);
      }
      CGridPane(view_id: 'framed', cell_count: 2, cell_size: 10, frame_size: 2);
      CGridPane(cell_count: 0) { CPane(view_id: 'c', frame_interior: 5); }
      CStaticImage(view_id: 'image', icon: 'P_Info_Md.png', frame_size: 3,
                   frame_style: kFrameSolidDark);
    })");
  const auto getSize = [&dialog](const char* id) {
    const CRect frame = dialog.Find<CPane>(id).GetFrame();
    return CPoint{frame.GetWidth(), frame.GetHeight()};
  };
  // Three cells of 24 with two gaps of 2 make 76 across; two cells of 20 with one gap make 42
  // down.
  EXPECT_EQ(getSize("grid"), (CPoint{76, 42}));
  EXPECT_EQ(dialog.Find<CPane>("a").GetFrame(), (CRect{26, 22, 50, 42}));
  EXPECT_EQ(dialog.Find<CPane>("b").GetFrame(), (CRect{26, 44, 50, 64}));
  EXPECT_EQ(getSize("c"), CPoint());
  // Two cells of 10 without a gap, and a frame of 2 on either side.
  EXPECT_EQ(getSize("framed"), (CPoint{24, 24}));
  EXPECT_EQ(getSize("image"), (CPoint{38, 38}));
  const CIcon icon("P_Info_Md.png");
  EXPECT_EQ(dialog.Find<CStaticImage>("image").GetNaturalSize(),
            (CPoint{icon.GetWidth() + 6, icon.GetHeight() + 6}));
  dialog.Save("grid_pane");
}

}  // namespace
}  // namespace Vantor
