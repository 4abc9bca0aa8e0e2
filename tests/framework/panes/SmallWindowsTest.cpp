/*
 * Tests how small windows share activity, the keyboard and closing with the windows around them:
 * palettes and toolbars with their owner, documents with the MDI frame they lie in, and the
 * windows of one document with each other. Each test opens native windows, drives them by
 * messages, commands or direct calls, and checks state, geometry or the log. The steps of a test
 * build on the state that earlier ones leave, so their order matters.
 */
#include "framework/panes/CEditString.h"
#include "framework/panes/CMDIPane.h"
#include "framework/window/CDesktop.h"
#include "tests/framework/panes/TestControls.h"
#include "tests/framework/window/ProcessFixture.h"

namespace Vantor {
namespace {

class SmallWindowsTest : public ProcessFixture {
 protected:
  // The function holds the fixture by pointer, so a control must not outlive its test: TestField
  // still writes to its journal in its destructor.
  Journal GetJournal() {
    return [this](const std::string& entry) { Log(entry); };
  }
};

// Letters that the main window has no use for reach the buttons of its palettes. Enter in a toolbar
// gives the keyboard back.
TEST_F(SmallWindowsTest, FloatOverTheirOwner) {
  const std::uint32_t targets = kWin_CanTarget | kWin_CanBullseye;
  CWindow main(&process, kWin_Document, targets, {kWinState_Normal, {10, 40, 300, 200}}, CObjID());
  CFloater palette(&main, targets, {kWinState_Normal, {320, 40, 480, 200}}, CObjID());
  CToolbar toolbar(&main, targets, {kWinState_Normal, {10, 240, 300, 280}}, CObjID());
  main.Open();
  palette.BuildNativeWindow();
  new TestButton(&palette, {10, 10, 80, 30}, "Pick", GetJournal(), [] {});
  palette.Open();
  toolbar.BuildNativeWindow();
  auto* field = new TestField(&toolbar, {10, 10, 80, 30}, "field", GetJournal());
  toolbar.Open();
  SetActiveWindow(main.GetHandle());
  main.Select();
  HandleAll();

  // With accelerators hidden the letter presses nothing; the same message works once they are
  // shown. It fits because TestButton takes the first letter of its name, here P, as its mnemonic.
  SendMessageW(main.GetHandle(), WM_CHAR, 'p', 1);
  EXPECT_EQ(TakeLog(), "");
  main.SetShowAccelerators(true);
  SendMessageW(main.GetHandle(), WM_CHAR, 'p', 1);
  EXPECT_EQ(TakeLog(), "[Pick]");
  const CKeyboardMessage letter(WM_CHAR, 'p', 1, false);
  EXPECT_TRUE(main.OfferKeyToFloating(letter));
  EXPECT_EQ(TakeLog(), "[Pick]");
  EXPECT_FALSE(toolbar.OfferKeyToFloating(letter));  // the palette isn't its own
  field->SwitchTarget(true);
  // TestField keeps printable characters and leaves Enter to CPane::HandleKey, which is how the
  // key gets past the field and the target returns to main.
  SendMessageW(toolbar.GetHandle(), WM_CHAR, '\r', 1);
  EXPECT_FALSE(toolbar.IsOnDuty());
  EXPECT_TRUE(main.IsTarget());
}

TEST_F(SmallWindowsTest, DocumentsLieInTheirFrame) {
  const std::uint32_t features = kWin_CanSize | kWin_CanTarget | kWin_CanBullseye;
  CMDIFrame frame(&process, features, {kWinState_Normal, {100, 100, 600, 500}}, CObjID(), kMDIPane);
  frame.BuildNativeWindow();
  CViewParams().BuildWindow("CMDIFrame() { CMDIPane(view_id: 'Vantor/MDIFrame/MDIPane'); }", frame);
  frame.SetClientRect({100, 100, 600, 500});
  auto* pane = dynamic_cast<CMDIPane*>(frame.GetMDIPane());
  ASSERT_TRUE(pane);
  pane->SetFrame({20, 30, 480, 380});
  frame.Open();

  const CWindowState place(kWinState_Normal, {10, 40, 210, 140});
  CDocumentWindow first(&frame, features, place, CObjID());
  // second reaches the frame through a document and first hangs directly under it, while outside
  // has the process as its parent and so is no MDI document despite equal features and place.
  CDocument document(&frame);
  CDocumentWindow second(&document, features, {kWinState_Normal, {50, 80, 250, 180}}, CObjID());
  CDocumentWindow outside(&process, features, place, CObjID());
  first.Open();
  second.Open();
  EXPECT_TRUE(second.IsActive() && !first.IsActive());
  EXPECT_TRUE(first.IsMDIDocument());
  EXPECT_FALSE(outside.IsMDIDocument());
  EXPECT_EQ(GetParent(first.GetHandle()), frame.GetMDIClient());
  EXPECT_EQ(first.GetOwnerWindow(), &frame);
  EXPECT_EQ(first.GetPlacedClientRect(), (CRect{10, 40, 210, 140}));
  // Three offsets add up: frame client, pane and document give 100 + 20 + 10 = 130 across and 100
  // + 30 + 40 = 170 down; the size stays 200 by 100.
  EXPECT_EQ(first.GetScreenBounds(), (CRect{130, 170, 330, 270}));
  first.BringToFront();
  EXPECT_TRUE(first.IsActive() && !second.IsActive());
  second.BringToFront();
  EXPECT_TRUE(second.IsActive() && !first.IsActive());

  // Neither its own caption nor the size of its frame takes anything from a document.
  const CFont& font = *CDrawTools::Get()->GetUIFont();
  auto* field = new CEditString(&second, {10, 10, 110, 30}, 0, 0, CObjID(), {}, 0, font, 0, 0);
  field->SwitchTargetByUser(true);
  const CRect bounds = second.GetScreenBounds();
  // Eight pixels above the client area lies the caption. A click there must leave both the target
  // and the native focus with the field.
  clerk.Click(bounds.left + 60, bounds.top - 8);
  HandleAll();
  EXPECT_TRUE(field->IsTarget());
  EXPECT_EQ(GetFocus(), field->GetNativeControl());
  ShowWindow(second.GetHandle(), SW_MAXIMIZE);
  // The maximized document follows its pane: 430 - 20 = 410 wide and 330 - 30 = 300 high. The old
  // size comes back before the restore, as the check on first below counts on a width of 460.
  pane->SetFrame({20, 30, 430, 330});
  EXPECT_EQ(second.GetPlacedFrame(), (CRect{0, 0, 410, 300}));
  pane->SetFrame({20, 30, 480, 380});
  ShowWindow(second.GetHandle(), SW_RESTORE);

  // At 400 the client area, 200 wide, would reach to 600. Fitting it pulls the frame back to the
  // pane's right edge, 480 - 20 = 460.
  first.MoveClientTo({400, 100});
  first.FitOnScreen(false);
  EXPECT_EQ(first.GetPlacedFrame().right, 460);

  first.DispatchCommand(CCommandMessage(kCommandClose));
  EXPECT_TRUE(first.IsCloseRequested());
  EXPECT_FALSE(frame.IsCloseRequested());
  // first has to be active when it closes, or the check that activity passes to second would prove
  // nothing. The handle is fetched beforehand for IsWindow.
  first.BringToFront();
  const HWND handle = first.GetHandle();
  first.Close();
  EXPECT_FALSE(IsWindow(handle));
  EXPECT_TRUE(second.IsActive());
  second.Close();

  // The frame's cross ends the program.
  process.Open();
  frame.DispatchCommand(CCommandMessage(&frame, kWindowCloseBox));
  EXPECT_TRUE(process.IsCloseRequested());
  EXPECT_FALSE(frame.IsCloseRequested());
  // Takes the request back, so that the process can go on with the windows below.
  process.SetCloseRequest(false);

  // The documents stay usable in a frame that is not active, also when they are moved there.
  CWindow idle(&process, kWin_Document, features, place, CObjID());
  idle.Open();
  frame.BringToFront();
  ASSERT_FALSE(idle.IsActive());
  frame.RemoveSubview(pane);
  idle.AddSubview(pane);
  EXPECT_EQ(GetParent(pane->GetMDIClientWindow()), idle.GetHandle());
  EXPECT_TRUE(IsWindowEnabled(pane->GetMDIClientWindow()));
}

TEST_F(SmallWindowsTest, ADocumentClosesWithAnyOfItsWindows) {
  CDocument document(&process);
  const auto place = [](int x) { return CWindowState(kWinState_Normal, {x, 40, x + 200, 140}); };
  CDocumentWindow window(&document, kWin_CanTarget | kWin_CanBullseye, place(10), CObjID());
  CDocumentWindow second(&document, kWin_CanTarget | kWin_CanBullseye, place(300), CObjID());
  // The first way closes the window that is not the target, the second goes through the current
  // target, which is second. Both must take the whole document along.
  const std::function<void()> ways[] = {
      [&] { SendMessageW(window.GetHandle(), WM_CLOSE, 0, 0); },
      [&] { CMessenger::GetTarget()->DispatchCommand(CCommandMessage(kCommandClose)); }};
  for (const auto& ask : ways) {
    // Each round ends with the document and both windows closed, so all of them are opened anew.
    process.Open();
    document.Open();
    window.Open();
    second.Open();
    second.Select();
    EXPECT_TRUE(second.IsTarget());
    ask();
    bool requested = false;
    EXPECT_TRUE(process.ProcessCloseRequest(requested));  // the program goes on
    EXPECT_TRUE(document.IsClosed() && window.IsClosed() && second.IsClosed());
  }
}

}  // namespace
}  // namespace Vantor
