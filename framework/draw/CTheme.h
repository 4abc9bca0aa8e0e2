// The desktop's visual style for one class of controls, such as "BUTTON" or "TOOLBAR".
//
// Nothing here fails: without visual styles a theme is closed, draws nothing and has no colours,
// and the caller draws a look of its own.
#pragma once

#include <cstdint>
#include <memory>

#include "framework/foundation/CColor.h"
#include "framework/foundation/Geometry.h"
#include "platform/Types.h"

namespace Vantor {

class CSystemPort;

class CTheme {
 public:
  // Whether the application is drawn in a visual style.
  static bool IsAppThemed();

  // Copies share the open theme.
  CTheme(HWND window, LPCWSTR classList);
  CTheme(const CSystemPort& port, LPCWSTR classList);  // closed for a port that is no window's

  bool IsOpen() const { return theme_ != nullptr; }
  CColor GetColor(std::int32_t part, std::int32_t state, std::int32_t property) const;
  void DrawBackground(HDC context, std::int32_t part, std::int32_t state, const CRect& rect,
                      const CRect* clip = nullptr) const;

 private:
  std::shared_ptr<void> theme_;
};

inline bool IsThemed() { return CTheme::IsAppThemed(); }
inline bool IsUnthemed() { return !IsThemed(); }

}  // namespace Vantor
