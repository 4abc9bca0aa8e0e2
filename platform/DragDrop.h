// Dropping things on windows: the objects that take part, and the registration of windows.
#pragma once

#include "platform/Types.h"

struct GUID {
  DWORD Data1;
  WORD Data2;
  WORD Data3;
  BYTE Data4[8];

  friend constexpr bool operator==(const GUID&, const GUID&) = default;
};
using IID = GUID;
using CLSID = GUID;
using REFIID = const IID&;
using REFCLSID = const CLSID&;

inline constexpr HRESULT S_OK = 0;
inline constexpr HRESULT S_FALSE = 1;
inline constexpr HRESULT E_NOTIMPL = static_cast<HRESULT>(0x80004001);
inline constexpr HRESULT E_NOINTERFACE = static_cast<HRESULT>(0x80004002);
inline constexpr HRESULT E_POINTER = static_cast<HRESULT>(0x80004003);
inline constexpr HRESULT E_FAIL = static_cast<HRESULT>(0x80004005);
inline constexpr HRESULT E_INVALIDARG = static_cast<HRESULT>(0x80070057);
inline constexpr HRESULT REGDB_E_CLASSNOTREG = static_cast<HRESULT>(0x80040154);
inline constexpr HRESULT DRAGDROP_E_NOTREGISTERED = static_cast<HRESULT>(0x80040100);
inline constexpr HRESULT DRAGDROP_E_ALREADYREGISTERED = static_cast<HRESULT>(0x80040101);
inline constexpr HRESULT DRAGDROP_E_INVALIDHWND = static_cast<HRESULT>(0x80040102);

inline constexpr IID IID_IUnknown{0, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
inline constexpr IID IID_IDataObject{0x10E, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
inline constexpr IID IID_IDropTarget{0x122, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
inline constexpr IID IID_IDropTargetHelper{
    0x4657278B, 0x411B, 0x11D2, {0x83, 0x9A, 0x00, 0xC0, 0x4F, 0xD9, 0x18, 0xD0}};
inline constexpr CLSID CLSID_DragDropHelper{
    0x4657278A, 0x411B, 0x11D2, {0x83, 0x9A, 0x00, 0xC0, 0x4F, 0xD9, 0x18, 0xD0}};

// Lives by its reference count; interfaces are never deleted through these bases.
class IUnknown {
 public:
  virtual HRESULT QueryInterface(REFIID id, void** object) = 0;
  virtual ULONG AddRef() = 0;
  virtual ULONG Release() = 0;

 protected:
  ~IUnknown() = default;
};

inline constexpr DWORD DROPEFFECT_NONE = 0;
inline constexpr DWORD DROPEFFECT_COPY = 1;
inline constexpr DWORD DROPEFFECT_MOVE = 2;
inline constexpr DWORD DROPEFFECT_LINK = 4;

inline constexpr DWORD MK_ALT = 0x20;  // beside the MK_ bits of mouse messages

struct POINTL {
  LONG x;
  LONG y;
};

// What is dragged. Here windows only hold it and pass it on.
class IDataObject : public IUnknown {
 protected:
  ~IDataObject() = default;
};

// `effect` holds the allowed effects at the call and the chosen one after it.
class IDropTarget : public IUnknown {
 public:
  virtual HRESULT DragEnter(IDataObject* data, DWORD keys, POINTL screenPoint, DWORD* effect) = 0;
  virtual HRESULT DragOver(DWORD keys, POINTL screenPoint, DWORD* effect) = 0;
  virtual HRESULT DragLeave() = 0;
  virtual HRESULT Drop(IDataObject* data, DWORD keys, POINTL screenPoint, DWORD* effect) = 0;

 protected:
  ~IDropTarget() = default;
};

// Draws the dragged picture over windows.
class IDropTargetHelper : public IUnknown {
 public:
  virtual HRESULT DragEnter(HWND window, IDataObject* data, POINT* point, DWORD effect) = 0;
  virtual HRESULT DragLeave() = 0;
  virtual HRESULT DragOver(POINT* point, DWORD effect) = 0;
  virtual HRESULT Drop(IDataObject* data, POINT* point, DWORD effect) = 0;
  virtual HRESULT Show(BOOL show) = 0;

 protected:
  ~IDropTargetHelper() = default;
};

// The registration holds a reference until it is revoked or the window goes.
HRESULT RegisterDragDrop(HWND window, IDropTarget* target);
HRESULT RevokeDragDrop(HWND window);
void DragAcceptFiles(HWND window, BOOL accept);

inline constexpr DWORD CLSCTX_INPROC_SERVER = 1;

// No classes are registered here: sets the object to null and answers REGDB_E_CLASSNOTREG.
HRESULT CoCreateInstance(REFCLSID objectClass, IUnknown* outer, DWORD context, REFIID id,
                         void** object);

namespace Platform {

// Who would take a drop on the window; null for nobody. A drag calls its four operations.
IDropTarget* DropTargetOf(HWND window);
bool AcceptsFiles(HWND window);

}  // namespace Platform
