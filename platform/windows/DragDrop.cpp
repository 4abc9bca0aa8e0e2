/*
 * Keeps at most one drop target and a file-accepting flag on each window. Registering takes a
 * reference that revoking gives back; the two queries at the end read the state and treat an
 * unknown handle as having neither.
 */
#include "platform/DragDrop.h"

#include <utility>

#include "platform/windows/WindowTree.h"

using namespace Platform;

HRESULT RegisterDragDrop(HWND handle, IDropTarget* target) {
  Window* window = FindWindowOf(handle);
  if (!window) return DRAGDROP_E_INVALIDHWND;
  if (!target) return E_INVALIDARG;
  if (window->dropTarget) return DRAGDROP_E_ALREADYREGISTERED;
  target->AddRef();
  window->dropTarget = target;
  return S_OK;
}

HRESULT RevokeDragDrop(HWND handle) {
  Window* window = FindWindowOf(handle);
  if (!window) return DRAGDROP_E_INVALIDHWND;
  // The slot is emptied before Release, so code that runs inside Release already finds the window
  // without a target.
  IDropTarget* target = std::exchange(window->dropTarget, nullptr);
  if (!target) return DRAGDROP_E_NOTREGISTERED;
  target->Release();
  return S_OK;
}

void DragAcceptFiles(HWND handle, BOOL accept) {
  if (Window* window = FindWindowOf(handle)) window->acceptsFiles = accept;
}

HRESULT CoCreateInstance(REFCLSID, IUnknown*, DWORD, REFIID, void** object) {
  if (!object) return E_POINTER;
  *object = nullptr;
  // No class is ever found, and the caller's pointer has been nulled by then.
  return REGDB_E_CLASSNOTREG;
}

IDropTarget* Platform::DropTargetOf(HWND handle) {
  const Window* window = FindWindowOf(handle);
  return window ? window->dropTarget : nullptr;
}

bool Platform::AcceptsFiles(HWND handle) {
  const Window* window = FindWindowOf(handle);
  return window && window->acceptsFiles;
}
