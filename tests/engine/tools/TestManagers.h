// Plain stand-ins for the managers of the folders above.
#pragma once

#include "engine/document/Document.h"

namespace Calvora {

// Lets code that needs the marquee and brush services run without a real selection or brush:
// questions about surfaces get false, copies of a selection are null, and a few calls leave a
// count or a color behind for a test to read.
class MarqueeModeManager final : public MarqueeService {
 public:
  void Connect() override {}
  bool GetMultiSurface() const override { return false; }
  void SetMultiSurface(bool) override {}
  bool GetClipToSurface() const override { return false; }
  void SetClipToSurface(bool) override {}
  SelectionCopy CopySelection() const override { return nullptr; }
  SelectionCopy CopySavedSelection() const override { return nullptr; }
  void PutSelection(const SurfaceSelection&, bool) override {}
  void ClearSelection() override {}
  void RestoreSavedSelection(SelectionCopy) override {}
  void SuspendMatte() override {}
  void ResumeMatte() override {}
  // Picks the counter by the flag: Deselect(true) raises recordedDrops and leaves drops alone.
  void Deselect(bool record) override { ++(record ? recordedDrops : drops); }
  void FinishOpenGesture() override {}
  // Has to run the change, or the caller's new units would be lost.
  void ChangeUnits(const std::function<void()>& change) override { change(); }
  void NotifyModifyArea(const IntRect&, const IntRect&, bool) override {}
  void AddListener(Listener<ModifyAreaMessage const&>* listener) override {
    areas.AddListener(listener);
  }

  // NotifyModifyArea sends nothing here; listeners hear what is broadcast through this member
  // directly.
  Broadcaster<ModifyAreaMessage const&> areas;
  int drops = 0;  // without an undo step
  int recordedDrops = 0;
};

class PaintBrushModeManager final : public PaintBrushService {
 public:
  void Connect() override {}
  bool GetMultiSurface() const override { return false; }
  void SetMultiSurface(bool) override {}
  bool GetClipToSurface() const override { return false; }
  void SetClipToSurface(bool) override {}
  void CommitBrush(bool, bool) override {}
  void SetColor(const Color& value) override { color = value; }

  // Four different values, so mixed-up channels show in a comparison.
  Color color{1, 2, 3, 4};
};

}  // namespace Calvora
