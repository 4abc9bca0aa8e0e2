// Something is dragged over the views of a window.
#include "framework/foundation/CException.h"
#include "framework/panes/CPane.h"
#include "framework/window/CDesktop.h"
#include "framework/window/CDrop.h"
#include "framework/window/CWindow.h"
#include "platform/DragDrop.h"
#include "tests/framework/window/ProcessFixture.h"

namespace Vantor {
namespace {

// Plays the system's part in a drag: it calls the native drop target of a real window and reads
// from a log what the views under the mouse were told. The fixture builds the window, lays two
// Takers side by side in it and fetches the IDropTarget that belongs to its handle. Enter, Over
// and DropAt then pass screen positions to that target and hand back the effect it chose. The
// target goes with one native window, so it has to be fetched again once the window has closed and
// reopened.
class DragTest : public ProcessFixture {
 protected:
  // Accepts whatever is dragged over it, since it names itself as the drop target, and logs each
  // call under its name. The two hooks let a test upset things from inside a call.
  class Taker : public CPane {
   public:
    Taker(DragTest& test, std::string name, CView* parent, const CRect& frame)
        : CPane(parent, frame, 0, 0, CObjID()), test_(test), name_(std::move(name)) {}
    CView* FindDropTarget(CDrop&) override { return this; }
    void DragEnter(CDrop&) override { test_.Log(name_ + " enter"); }
    void DragOver(CDrop&) override { test_.Log(name_ + " over"); }
    bool ReleasesDrag(CDrop&) override { return !keepsDrag; }
    void DragLeave(CDrop&) override {
      test_.Log(name_ + " leave");
      // Calls a copy, because deleting the view would otherwise destroy the function while it
      // runs.
      if (const auto act = onLeave) act();  // the view may be gone afterwards
    }
    void Drop(CDrop&) override {
      test_.Log(name_ + " drop");
      if (onDrop) onDrop();
    }
    // While set, the view refuses to give up the drag and goes on getting DragOver with the mouse
    // outside it.
    bool keepsDrag = false;
    std::function<void()> onDrop;
    std::function<void()> onLeave;

   private:
    DragTest& test_;
    std::string name_;
  };

  // Counts from zero and doesn't delete itself, being a member of the fixture. A count of 0 at the
  // end thus means that the target has released whatever it took.
  class Data final : public IDataObject {
   public:
    HRESULT QueryInterface(REFIID, void**) override { return E_NOINTERFACE; }
    ULONG AddRef() override { return ++references; }
    ULONG Release() override { return --references; }
    ULONG references = 0;
  };

  DragTest() {
    window.BuildNativeWindow();
    left = new Taker(*this, "left", &window, {0, 0, 100, 100});
    right = new Taker(*this, "right", &window, {100, 0, 200, 100});
    window.Open();
    target = Platform::DropTargetOf(window.GetHandle());
  }

  // The window starts at 100, 100 on the screen, so x = 150 is 50 in the window and meets left,
  // 250 meets right, and 350 meets neither.
  DWORD Enter(LONG x) {
    DWORD effect = DROPEFFECT_COPY | DROPEFFECT_MOVE;
    EXPECT_EQ(target->DragEnter(&data, 0, {x, 150}, &effect), S_OK);
    return effect;
  }
  DWORD Over(LONG x, DWORD keys = 0) {
    DWORD effect = DROPEFFECT_COPY | DROPEFFECT_MOVE;
    EXPECT_EQ(target->DragOver(keys, {x, 150}, &effect), S_OK);
    return effect;
  }
  // Offers a copy alone, unlike Enter and Over, so a drop that is taken can't come back as a move.
  DWORD DropAt(LONG x) {
    DWORD effect = DROPEFFECT_COPY;
    EXPECT_EQ(target->Drop(&data, 0, {x, 150}, &effect), S_OK);
    return effect;
  }

  CWindow window{&process, kWin_Document, 0, {kWinState_Normal, {100, 100, 400, 300}}, CObjID()};
  Taker* left;
  Taker* right;
  Data data;
  IDropTarget* target;
};

TEST_F(DragTest, GoesFromViewToView) {
  const CDesktop& desktop = *CServiceT<CDesktop>::Get(true);
  // No view lies there, so nothing is logged, yet the desktop already knows the window as that of
  // the drag.
  EXPECT_EQ(Enter(350), DROPEFFECT_NONE);
  EXPECT_EQ(desktop.GetDragWindow(), &window);
  // With both effects offered a move is the choice; the Control key in the next call turns it into
  // a copy.
  EXPECT_EQ(Over(150), DROPEFFECT_MOVE);
  EXPECT_EQ(Over(160, MK_CONTROL), DROPEFFECT_COPY);
  EXPECT_EQ(Over(250), DROPEFFECT_MOVE);
  right->keepsDrag = true;
  EXPECT_EQ(Over(350), DROPEFFECT_MOVE);
  right->keepsDrag = false;
  EXPECT_EQ(Over(350), DROPEFFECT_NONE);
  EXPECT_EQ(TakeLog(),
            "left enter, left over, left over, left leave, right enter, right over, right over, "
            "right leave");

  Over(150);
  target->DragLeave();
  EXPECT_EQ(TakeLog(), "left enter, left over, left leave");
  EXPECT_EQ(desktop.GetDragWindow(), nullptr);
  EXPECT_EQ(data.references, 0u);

  Enter(150);
  EXPECT_EQ(DropAt(150), DROPEFFECT_COPY);
  EXPECT_EQ(TakeLog(), "left enter, left over, left drop");
  EXPECT_EQ(CView::GetDropView(), nullptr);
  EXPECT_EQ(data.references, 0u);

  // Starts as something other than null, so that the check below proves that a refused
  // QueryInterface clears it.
  void* object = target;
  EXPECT_EQ(target->QueryInterface(IID_IDataObject, &object), E_NOINTERFACE);
  EXPECT_EQ(object, nullptr);
}

TEST_F(DragTest, SurvivesItsWindow) {
  // The exception must not get out to the caller of the COM method: the call still returns S_OK,
  // with no effect, and the message turns up as an alert.
  left->onDrop = [] { throw CError("Broken"); };
  Enter(150);
  EXPECT_EQ(DropAt(150), DROPEFFECT_NONE);
  EXPECT_EQ(TakeLog(), "left enter, left over, left drop, alert: Broken");

  left->onDrop = [this] { window.Close(); };
  Enter(150);
  DropAt(150);
  EXPECT_EQ(data.references, 0u);
  EXPECT_EQ(CServiceT<CDesktop>::Get(true)->GetDragWindow(), nullptr);

  window.Open();
  target = Platform::DropTargetOf(window.GetHandle());
  EXPECT_EQ(Enter(150), DROPEFFECT_NONE);  // the views have gone
  left = new Taker(*this, "left", &window, {0, 0, 100, 100});
  left->onLeave = [this] { window.Close(); };
  // Brings the drag onto the new view first, as otherwise DragLeave would have nobody to tell and
  // the window would stay open.
  Over(150);
  target->DragLeave();
  EXPECT_FALSE(window.IsOpen());
  EXPECT_EQ(data.references, 0u);
}

}  // namespace
}  // namespace Vantor
