// Mouse cursors. The getters answer one object each, made when it is first asked for:
//
//   CSystemCursor::GetIBeam().Set();
#pragma once

#include <cstdint>

#include "platform/Types.h"

namespace Vantor {

class CCursor {
 public:
  virtual ~CCursor() = default;
  virtual void Set() = 0;    // shows it
  virtual void Restart() {}  // begins an animation again
};

// The framework's numbers. Some are the system's own cursors, all others resources of the library.
enum ECursorID : std::int32_t {
  kCursor_Arrow = 25000,
  kCursor_CopyArrow = 25001,
  kCursor_IBeam = 25002,
  kCursor_Cross = 25004,
  kCursor_OpenHand = 25005,
  kCursor_ClosedHand = 25006,
  kCursor_ZoomIn = 25008,
  kCursor_ZoomOut = 25009,
  kCursor_ZoomLimit = 25010,
  kCursor_Wait = 25012,
  kCursor_AppStarting = 25013,
  kCursor_No = 25014,
  kCursor_UpArrow = 25015,
  kCursor_SizeAll = 25016,
  kCursor_SizeNS = 25017,
  kCursor_SizeWE = 25018,
  kCursor_SizeNWSE = 25019,
  kCursor_SizeNESW = 25020,
  kCursor_Move = 25030,
  kCursor_Target = 25031,
  kCursor_MenuArrow = 25046,
  kCursor_Eyedropper = 25048,
  kCursor_FirstRotate = 25056,  // eight of them
};

class CSystemCursor : public CCursor {
 public:
  explicit CSystemCursor(std::int32_t id);  // CSystemError when there is no such cursor
  CSystemCursor(const CSystemCursor&) = delete;
  CSystemCursor& operator=(const CSystemCursor&) = delete;
  ~CSystemCursor() override;

  void Set() override;
  std::int32_t GetID() const { return id_; }
  HCURSOR GetHandle() const { return handle_; }

  // The shared cursor of a number.
  template <std::int32_t kID>
  static CSystemCursor& Get() {
    static CSystemCursor cursor(kID);
    return cursor;
  }
  static CSystemCursor& GetArrow() { return Get<kCursor_Arrow>(); }
  static CSystemCursor& GetIBeam() { return Get<kCursor_IBeam>(); }
  static CSystemCursor& GetCross() { return Get<kCursor_Cross>(); }
  static CSystemCursor& GetOpenHand() { return Get<kCursor_OpenHand>(); }
  static CSystemCursor& GetZoomIn() { return Get<kCursor_ZoomIn>(); }
  static CSystemCursor& GetZoomOut() { return Get<kCursor_ZoomOut>(); }
  static CSystemCursor& GetWait() { return Get<kCursor_Wait>(); }
  static CSystemCursor& GetSizeNWSE() { return Get<kCursor_SizeNWSE>(); }
  static CSystemCursor& GetMenuArrow() { return Get<kCursor_MenuArrow>(); }

 private:
  std::int32_t id_;
  HCURSOR handle_;
};

// The busy cursor. Its phase advances with every Set; the system draws its own animation.
class CWaitCursor : public CCursor {
 public:
  void Set() override;
  void Restart() override;
  std::uint32_t GetPhase() const { return phase_; }

  static CWaitCursor& Get();

 private:
  std::uint32_t phase_ = 7;
};

}  // namespace Vantor
