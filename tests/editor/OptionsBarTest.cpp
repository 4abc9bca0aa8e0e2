// The options bar under a user's hands.
#include <gtest/gtest.h>

#include "EditorSession.h"
#include "editor/EditorIDs.h"
#include "engine/selection/CloneBrushModeManager.h"
#include "framework/panes/CSliderControl.h"

namespace Project {
namespace {

using namespace Vantor;
using Calvora::ToolID;

class OptionsBarTest : public testing::Test {
 protected:
  OptionsBarTest() {
    GetData().NotifyToolDoubleClick(ToolID::kCreatePlane);
    GetPlanes().SelectAll();
    GetData().GetUndoer().Clear();
  }

  Calvora::DocumentData& GetData() { return host.document.GetData(); }
  Calvora::SurfacesModeManager& GetPlanes() { return *GetData().GetSurfacesModeManager(); }

  // A place in the control that shows, on the desktop.
  CPoint At(CObjID id, CPoint offset) {
    const std::function<CView*(CView&)> find = [&](CView& view) -> CView* {
      if (!view.IsShown() || view.GetID() == id) return view.IsShown() ? &view : nullptr;
      for (std::uint32_t i = 0; i < view.CountSubviews(); ++i) {
        if (CView* found = find(*view.GetSubview(i))) return found;
      }
      return nullptr;
    };
    return find(session.GetDialog())->LocalToScreen(offset);
  }
  void Drag(const std::vector<CPoint>& way) {
    session.DragAhead(way);
    session.Settle();
    session.Wait(1000);
  }
  void TypeInto(CObjID id, const std::string& digits) {
    Drag({At(id, {10, 8})});
    session.Hold(VK_CONTROL);
    session.Key('A');
    session.Let(VK_CONTROL);
    for (const char digit : digits) session.Key(static_cast<WORD>(digit));
  }
  // Takes all steps back.
  int CountSteps() {
    int count = 0;
    for (; GetData().GetUndoer().CanUndo(); ++count) GetData().GetUndoer().Undo();
    return count;
  }

  static constinit inline const CNamedObjID kGridSize{"calvora/optionsbar/shared/gridsize"};
  static constinit inline const CNamedObjID kGridLabel{"calvora/optionsbar/shared/gridsize/label"};

  TestHost host;
  EditorSession session{host};
};

// However long a change takes, and however it ends, it is one step.
TEST_F(OptionsBarTest, MakesOneStepOfARowOfChanges) {
  const double before = 100 / 3.0;
  const CPoint canvas = session.GetCanvas().LocalToScreen(CPoint{5, 5});
  const CPoint label = At(kGridLabel, {20, 5});
  const struct {
    const char* what;
    std::function<void()> change;
    double size;  // 0: another one than before
    int steps;
  } cases[] = {
      {"typed", [&] { TypeInto(kGridSize, "250"), session.Key(VK_RETURN); }, 250, 1},
      {"left for the canvas", [&] { TypeInto(kGridSize, "250"), Drag({canvas}); }, 250, 1},
      {"only looked at", [&] { TypeInto(kGridSize, ""), session.Key(VK_RETURN); }, before, 0},
      {"another tool",
       [&] {
         TypeInto(kGridSize, "40");
         GetData().SetTool(ToolID::kMeasure);
         GetData().SetTool(ToolID::kEditPlane);
       },
       40, 1},
      {"scrubbed",
       [&] {
         Drag({label, label + CPoint{20, 0}, label + CPoint{40, 0}});
       },
       0, 1},
      {"scrubbed back",
       [&] {
         Drag({label, label + CPoint{40, 0}, label});
       },
       before, 0},
  };
  for (const auto& [what, change, size, steps] : cases) {
    GetPlanes().ChangeGridSize(before, true, true);
    GetData().GetUndoer().Clear();
    change();
    const double changed = GetPlanes().GetGridSize();
    EXPECT_TRUE(size == 0 ? changed != before : changed == size) << what << ' ' << changed;
    EXPECT_EQ(CountSteps(), steps) << what;
    EXPECT_EQ(GetPlanes().GetGridSize(), before) << what;
    GetPlanes().SelectAll();
  }
}

// A window is less than a metre wide.
TEST_F(OptionsBarTest, TellsAndTakesLengthsBelowOne) {
  static constinit const CNamedObjID kLength{"calvora/optionsbar/measure/length"};
  Calvora::MeasurementManager& measurements = *GetData().GetMeasurementManager();
  GetData().SetTool(ToolID::kMeasure);
  session.Drag({300, 300}, {500, 300});
  measurements.SetMeasurementLength(0.85, true, true);
  auto* field = dynamic_cast<CSliderControl*>(session.GetDialog().FindSubview(kLength, true));
  ASSERT_TRUE(field);
  EXPECT_NEAR(field->GetValue(), 0.85, 1e-6);

  TypeInto(kLength, "0");
  session.Key(VK_OEM_PERIOD);
  session.Key('9');
  session.Key(VK_RETURN);
  EXPECT_NEAR(measurements.GetMeasurementLength(), 0.9, 1e-6);
}

}  // namespace
}  // namespace Project
