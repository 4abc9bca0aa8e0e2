/*
 * Turns the framework's cursor numbers into system handles and shows them. A number found in the
 * table is loaded from the system, any other from the library's resources under the same number.
 * The busy cursor owns no handle: it counts its phase and shows the shared wait cursor.
 */
#include "framework/draw/CCursor.h"

#include "framework/foundation/CException.h"
#include "framework/foundation/Module.h"
#include "platform/Drawing.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

// Null for a cursor that is a resource of the library.
LPCWSTR SystemNameOf(std::int32_t id) {
  const struct {
    std::int32_t id;
    LPCWSTR name;
  } cursors[] = {{kCursor_Arrow, IDC_ARROW},
                 {kCursor_IBeam, IDC_IBEAM},
                 {kCursor_Cross, IDC_CROSS},
                 {kCursor_Wait, IDC_WAIT},
                 {kCursor_AppStarting, IDC_APPSTARTING},
                 {kCursor_No, IDC_NO},
                 {kCursor_UpArrow, IDC_UPARROW},
                 {kCursor_SizeAll, IDC_SIZEALL},
                 {kCursor_SizeNS, IDC_SIZENS},
                 {kCursor_SizeWE, IDC_SIZEWE},
                 {kCursor_SizeNWSE, IDC_SIZENWSE},
                 {kCursor_SizeNESW, IDC_SIZENESW}};
  for (const auto& cursor : cursors) {
    if (cursor.id == id) return cursor.name;
  }
  return nullptr;
}

HCURSOR Load(std::int32_t id) {
  if (const LPCWSTR name = SystemNameOf(id)) return LoadCursorW(nullptr, name);
  // The numbers double as resource identifiers, which have 16 bits; those of ECursorID fit.
  return LoadCursorW(GetResourceModule(), MAKEINTRESOURCEW(static_cast<WORD>(id)));
}

}  // namespace

CSystemCursor::CSystemCursor(std::int32_t id) : id_(id), handle_(Load(id)) {
  // When this throws, the destructor does not run, so it never sees a null handle.
  CSystemError::ThrowIfNull(handle_);
}

CSystemCursor::~CSystemCursor() { DestroyCursor(handle_); }

void CSystemCursor::Set() { SetCursor(handle_); }

void CWaitCursor::Set() {
  // The phase runs from 0 to 7. It starts at 7 so that the first Set makes it 0; after Restart,
  // which shows phase 0 itself, the next Set gives 1.
  phase_ = (phase_ + 1) % 8;
  CSystemCursor::GetWait().Set();
}

void CWaitCursor::Restart() {
  phase_ = 0;
  CSystemCursor::GetWait().Set();
}

CWaitCursor& CWaitCursor::Get() {
  static CWaitCursor cursor;
  return cursor;
}

}  // namespace Vantor
