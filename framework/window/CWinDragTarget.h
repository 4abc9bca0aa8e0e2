// Brings what is dragged over a window to the views in it.
#pragma once

#include "framework/foundation/Geometry.h"
#include "platform/DragDrop.h"

namespace Vantor {

class CDrop;
class CView;
class CWindow;

class CWinDragTarget final : public IDropTarget {
 public:
  explicit CWinDragTarget(CWindow* window);  // registers it; one reference is the caller's
  CWinDragTarget(const CWinDragTarget&) = delete;
  CWinDragTarget& operator=(const CWinDragTarget&) = delete;

  // The window goes: ends a drag over it and gives the caller's reference back.
  void Detach();

  HRESULT QueryInterface(REFIID id, void** object) override;
  ULONG AddRef() override { return ++references_; }
  ULONG Release() override;

  HRESULT DragEnter(IDataObject* data, DWORD keys, POINTL screenPoint, DWORD* effect) override;
  HRESULT DragOver(DWORD keys, POINTL screenPoint, DWORD* effect) override;
  HRESULT DragLeave() override;
  HRESULT Drop(IDataObject* data, DWORD keys, POINTL screenPoint, DWORD* effect) override;

 private:
  ~CWinDragTarget();

  struct Position {
    DWORD keys = 0;
    CPoint point;  // on the screen
    DWORD allowed = 0;
  };

  void Begin(IDataObject* data);
  void End();
  template <typename Action>
  void Guard(DWORD* effect, Action act);
  DWORD MoveTo(bool entering);
  CView* FindTarget(CDrop& drop) const;
  bool IsInWindow(CView* view) const;

  CWindow* window_;  // null once it has gone
  ULONG references_ = 1;
  IDataObject* data_ = nullptr;  // held from DragEnter to the end of the drag
  Position last_;
  IDropTargetHelper* pictures_ = nullptr;  // draws the dragged picture; may be missing
};

}  // namespace Vantor
