#include "editor/EditorCursors.h"

#include <array>
#include <cstddef>

#include "framework/draw/CCursor.h"
#include "framework/window/CTimer.h"

namespace Project {

using namespace Vantor;

namespace {

template <std::int32_t kID>
CCursor& Get() {
  return CSystemCursor::Get<kID>();
}

// In the order of CursorID, from kArrow on. Numbers below 25000 are the editor's own cursors.
constexpr std::array<CCursor& (*)(), 36> kCursors{
    Get<kCursor_Arrow>,
    Get<kCursor_Move>,
    Get<2003>,  // a grey arrow
    Get<kCursor_CopyArrow>,
    Get<2000>,  // an arrow with a grid
    Get<2005>,  // the same, black
    Get<2008>,  // an arrow with a node
    Get<2007>,  // a cross-hair with a square
    Get<2004>,  // an arrow with a dashed rectangle
    Get<2006>,  // a black arrow
    Get<kCursor_Cross>,
    Get<2002>,  // two arrows
    Get<kCursor_Cross>,
    Get<kCursor_OpenHand>,
    Get<kCursor_ZoomIn>,
    Get<kCursor_ZoomOut>,
    Get<kCursor_ZoomLimit>,
    Get<kCursor_SizeWE>,
    Get<kCursor_SizeNS>,
    Get<kCursor_SizeNWSE>,
    Get<kCursor_SizeNESW>,
    Get<kCursor_Target>,
    Get<kCursor_Eyedropper>,
    Get<kCursor_No>,
    Get<25059>,  // the eight arrows that turn
    Get<25063>,
    Get<25058>,
    Get<25062>,
    Get<25057>,
    Get<25060>,
    Get<25056>,
    Get<25061>,
    Get<2009>,  // the four with a ruler
    Get<2010>,
    Get<2011>,
    Get<2012>,
};

class VantorWaitCursor final : public Calvora::PlatformCursors::WaitCursor, private CTimer {
 public:
  VantorWaitCursor() : CTimer(0.5, nullptr) {
    CWaitCursor::Get().Set();
    Start();
  }
  ~VantorWaitCursor() override {
    CWaitCursor::Get().Restart();
    CSystemCursor::GetArrow().Set();
  }

 private:
  void Fire(double, double) override { CWaitCursor::Get().Set(); }
};

}  // namespace

void EditorCursors::ShowCursor(Calvora::CursorID id) {
  const auto index = static_cast<std::int64_t>(id) - static_cast<int>(Calvora::CursorID::kArrow);
  if (index >= 0 && index < std::ssize(kCursors)) kCursors[static_cast<std::size_t>(index)]().Set();
}

std::unique_ptr<Calvora::PlatformCursors::WaitCursor> EditorCursors::MakeWaitCursor() {
  return std::make_unique<VantorWaitCursor>();
}

}  // namespace Project
