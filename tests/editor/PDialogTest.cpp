/*
 * Drives the dialog with simulated keys, clicks, waits and commands, then checks what comes of it:
 * close requests, stored text, planes, zoom and button labels. The fixture's tests share one host,
 * a session over it and the session's dialog. The later tests build a host of their own, because
 * they have to set a window state or saved text first.
 */
#include <gtest/gtest.h>

#include "EditorSession.h"
#include "editor/EditorIDs.h"
#include "editor/StoredPlanes.h"
#include "engine/image/Progress.h"
#include "framework/panes/CPushButton.h"

namespace Project {
namespace {

using namespace Vantor;
using Calvora::ToolID;

class DialogTest : public testing::Test {
 protected:
  // Adds one plane a call; the reset test counts 1 after the first and 2 after the second.
  void CoverWithPlane() { GetData().NotifyToolDoubleClick(ToolID::kCreatePlane); }
  Calvora::DocumentData& GetData() { return host.document.GetData(); }
  std::size_t CountPlanes() { return GetData().GetSurfacesModeManager()->GetSurfaces().size(); }
  void Send(CObjID command) { dialog.DispatchCommand(CCommandMessage(command)); }

  // Keep this order: the session is built from the host, and the dialog comes out of the session.
  TestHost host;
  EditorSession session{host};
  PDialog& dialog = session.GetDialog();
};

TEST_F(DialogTest, EnterStoresOnlyAnEdit) {
  session.Key(VK_RETURN);
  EXPECT_FALSE(dialog.IsCloseRequested());
  CoverWithPlane();
  // A failed store must leave the dialog open with one notice, so that the next Enter can try
  // again.
  host.storeFails = true;
  session.Key(VK_RETURN);
  EXPECT_FALSE(dialog.IsCloseRequested());
  EXPECT_EQ(session.notices.size(), 1U);
  host.storeFails = false;
  session.Key(VK_RETURN);
  EXPECT_TRUE(dialog.IsCloseRequested());
  EXPECT_FALSE(host.stored.empty());
}

TEST_F(DialogTest, EscapeStoresNothing) {
  CoverWithPlane();
  session.Key(VK_ESCAPE);
  EXPECT_TRUE(dialog.IsCloseRequested());
  EXPECT_TRUE(host.stored.empty());
}

// A held Escape is one.
TEST_F(DialogTest, EscapeFirstDropsTheCornersOfAPlane) {
  CoverWithPlane();
  // This has to refer to the live list, as it is checked again after every round of clicks and
  // Escapes.
  const auto& corners = GetData().GetSurfacesModeManager()->GetCreationNodes();
  // Three corners are one short of a plane, so both an early and a late stage are dropped.
  for (const int count : {1, 3}) {
    session.Key('C');
    for (int i = 0; i < count; ++i) session.Click({200 + 100 * i, 200 + 100 * i});
    EXPECT_FALSE(corners.empty());
    // Three holds without a release count as one press: the first drops the corners, and the
    // repeats must not go on to close the dialog.
    for (int i = 0; i < 3; ++i) session.Hold(VK_ESCAPE);
    session.Let(VK_ESCAPE);
    EXPECT_TRUE(corners.empty());
    EXPECT_FALSE(dialog.IsCloseRequested());
    EXPECT_EQ(CountPlanes(), 1U);
  }
  EXPECT_EQ(session.CountLeftovers(), 0U);
  session.Key(VK_ESCAPE);
  EXPECT_TRUE(dialog.IsCloseRequested());
}

TEST_F(DialogTest, ResetGoesBackToTheHostsDocument) {
  CoverWithPlane();
  host.StoreDocument();
  CoverWithPlane();
  // When reading fails, both planes and the undo history have to survive the attempt.
  host.readFails = true;
  EXPECT_THROW(dialog.StartOver(), std::runtime_error);
  EXPECT_EQ(CountPlanes(), 2U);
  EXPECT_TRUE(GetData().GetUndoer().CanUndo());

  host.readFails = false;
  dialog.StartOver();
  EXPECT_EQ(CountPlanes(), 1U);
  EXPECT_FALSE(GetData().GetUndoer().HasChanges());
  EXPECT_EQ(session.GetCanvas().GetZoom(), 1);
  session.Settle();
  EXPECT_EQ(session.CountLeftovers(), 0U);

  // With nothing stored, starting over leads to no planes and the tool that creates them.
  host.stored.clear();
  dialog.StartOver();
  EXPECT_EQ(CountPlanes(), 0U);
  EXPECT_EQ(GetData().GetTool(), ToolID::kCreatePlane);
}

TEST_F(DialogTest, ObeysTheZoomMenu) {
  const double factors[] = {0.0625, 0.125, 0.25, 1.0 / 3, 0.5, 2.0 / 3, 1,  2,
                            3,      4,     6,    8,       10,  12,      16, 1};
  // The commands are numbered in a row: 16 factors at offsets 0 to 15, fit in view at 16 and fit
  // on screen at 17.
  std::uint32_t command = kZoomCommands.GetValue();
  for (const double factor : factors) {
    Send(CObjID(command++));
    EXPECT_EQ(session.GetCanvas().GetZoom(), factor);
  }
  // The last factor has left the zoom at 1, so without this step the next check would pass even if
  // the command did nothing.
  session.GetCanvas().SetZoom(5);
  Send(CObjID(command++));  // fit in view
  EXPECT_EQ(session.GetCanvas().GetZoom(), 1);
  Send(CObjID(command));  // fit on screen
  const CRect area = dialog.GetNearestWorkArea();
  EXPECT_EQ(dialog.GetFrameRect(), (CRect{2, 2, area.right - 2, area.bottom - 2}));

  // A person finds 200 % below 100 % and a line.
  dialog.GetZoomMenu().UpdateStatus(false, false);
  EXPECT_EQ(dialog.GetZoomMenu().GetItemCount(), 21U);
  EXPECT_EQ(dialog.GetZoomMenu().GetItem(9)->GetText(), CString("200%"));
}

TEST_F(DialogTest, CancelButtonFollowsTheKeys) {
  auto* button = dynamic_cast<CPushButton*>(dialog.FindSubview(kCancelButton, true));
  ASSERT_NE(button, nullptr);
  const auto labelWith = [&](WORD key) {
    session.Hold(key);
    session.Wait(100);
    session.Settle();
    // The label is read while the key is still down, because releasing it may change the text
    // again.
    const CString text = button->GetText();
    session.Let(key);
    return text;
  };
  EXPECT_EQ(labelWith(VK_MENU), CString("Reset"));
  EXPECT_EQ(labelWith(VK_CONTROL), CString("Default"));
  EXPECT_EQ(labelWith(VK_SHIFT), CString("Cancel"));

  const CRect& face = button->GetBounds();
  const CPoint middle =
      button->LocalToScreen(CPoint{(face.left + face.right) / 2, (face.top + face.bottom) / 2});

  // Nobody can interrupt what takes long, and a click that tried to is forgotten.
  {
    Calvora::Progress progress;
    // The button is still active after 900 and inactive after 1100, so the limit lies between the
    // two updates.
    session.Wait(900);
    const int before = session.pictures;
    progress.SetValue(0.3);
    EXPECT_GT(session.pictures, before);
    EXPECT_TRUE(button->IsActive());
    session.Wait(200);
    progress.SetValue(0.4);
    EXPECT_FALSE(button->IsActive());
    session.TakePicture("dialog-busy");
    session.DragAhead({middle});
  }
  EXPECT_TRUE(button->IsActive());
  session.Settle();
  EXPECT_FALSE(dialog.IsCloseRequested());
  // The same click now closes the dialog, which proves that the earlier one hit the button and was
  // dropped.
  session.Wait(1000);
  session.DragAhead({middle});
  session.Settle();
  EXPECT_TRUE(dialog.IsCloseRequested());
}

TEST(Dialog, OpensLargeEnoughToWorkIn) {
  TestHost host;
  EditorDesktop desktop(host);
  PDialog& dialog = desktop.GetDialog();
  // A remembered frame of only 100 by 2 must not keep the canvas from opening with at least 512
  // each way.
  dialog.SetWindowState({kWinState_Normal, {20, 40, 120, 42}});
  dialog.Open();
  EXPECT_GE(desktop.GetCanvas().GetBounds().GetWidth(), 512);
  EXPECT_GE(desktop.GetCanvas().GetBounds().GetHeight(), 512);
}

// Who can't see the planes that the picture has is told why. Those of a newer version stay there.
TEST(StoredPlanes, SaysWhenTheyWereConverted) {
  // What writing yields when there are no planes.
  const std::string none = "203\n0\n201\n0\n";
  const struct {
    std::string text, stored;
    bool isTold;
  } cases[] = {{"202\n", none, true},
               {"204\n1 fold\n", "204\n1 fold\n", true},
               {none, none, false},
               {"", none, false}};
  for (const auto& [text, stored, isTold] : cases) {
    TestHost host;
    EditorSession session(host);
    Calvora::DocumentData& data = host.document.GetData();
    data.SetSavedPlanes(text);
    // This queued Enter answers an alert if one opens. If none does, it stays in the queue, which
    // is how the test tells the two apart.
    session.actions.push_back(
        {.kind = EditorSession::Kind::kKeyDown, .virtualKey = VK_RETURN, .text = u"\r"});
    ReadStoredPlanes(host.document, &session.GetDialog());
    EXPECT_EQ(session.actions.empty(), isTold) << text;  // only an alert asks for the key
    session.Let(VK_RETURN);
    WriteStoredPlanes(host.document, &session.GetDialog());
    EXPECT_EQ(data.GetSavedPlanes(), stored);

    // Once a plane is made here, writing replaces even the text that was kept untouched before.
    data.NotifyToolDoubleClick(ToolID::kCreatePlane);
    WriteStoredPlanes(host.document, &session.GetDialog());
    EXPECT_TRUE(data.GetSavedPlanes().starts_with("203\n1\n")) << text;
  }
}

}  // namespace
}  // namespace Project
