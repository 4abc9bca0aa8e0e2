/*
 * Draws parts of controls in the desktop's visual style, through functions that are looked up at
 * run time so that the program also starts where the library is absent. The lookup runs once, on
 * first use, and its result is shared by the themes. A theme gets its handle on construction, and
 * colours and backgrounds are then asked of that handle. Each call first tests its function
 * pointer, and the handle where it needs one, and otherwise gives false, black or no drawing.
 */
#include "framework/draw/CTheme.h"

#include "framework/draw/CScreenPort.h"
#include "framework/foundation/Module.h"
#include "framework/foundation/Rects.h"
#include "platform/Modules.h"

namespace Vantor {
namespace {

using ThemeHandle = void*;

// The system's library of visual styles, which older systems don't have. A function that is missing
// is null.
class ThemeLibrary {
 public:
  static const ThemeLibrary& Get() {
    static const ThemeLibrary library;
    return library;
  }
  ThemeLibrary(const ThemeLibrary&) = delete;
  ThemeLibrary& operator=(const ThemeLibrary&) = delete;

  BOOL (*isAppThemed)() = nullptr;
  ThemeHandle (*openThemeData)(HWND, LPCWSTR) = nullptr;
  HRESULT (*closeThemeData)(ThemeHandle) = nullptr;
  HRESULT (*drawThemeBackground)(ThemeHandle, HDC, int, int, const RECT*, const RECT*) = nullptr;
  HRESULT (*getThemeColor)(ThemeHandle, int, int, int, COLORREF*) = nullptr;

 private:
  ThemeLibrary() : module_(IsWindowsXPOrLater() ? LoadLibraryW(u"UxTheme.dll") : nullptr) {
    if (!module_) return;
    Find(isAppThemed, "IsAppThemed");
    Find(openThemeData, "OpenThemeData");
    Find(closeThemeData, "CloseThemeData");
    Find(drawThemeBackground, "DrawThemeBackground");
    Find(getThemeColor, "GetThemeColor");
  }
  ~ThemeLibrary() {
    if (module_) FreeLibrary(module_);
  }

  // The pointer type is deduced from the member passed in, so the cast follows its declaration.
  // GetProcAddress gives null for a name the library lacks, and callers test for that.
  template <typename Function>
  void Find(Function& function, const char* name) {
    function = reinterpret_cast<Function>(GetProcAddress(module_, name));
  }

  HMODULE module_;
};

HWND WindowOf(const CSystemPort& port) {
  const auto* window = dynamic_cast<const CWindowPort*>(&port);
  return window ? window->GetWindowHandle() : nullptr;
}

}  // namespace

bool CTheme::IsAppThemed() {
  const ThemeLibrary& library = ThemeLibrary::Get();
  return library.isAppThemed && library.isAppThemed();
}

CTheme::CTheme(const CSystemPort& port, LPCWSTR classList) {
  // The other constructor does the opening; its temporary hands over the handle. Without a window
  // theme_ stays empty.
  if (const HWND window = WindowOf(port)) *this = CTheme(window, classList);
}

CTheme::CTheme(HWND window, LPCWSTR classList) {
  const ThemeLibrary& library = ThemeLibrary::Get();
  const ThemeHandle theme =
      library.openThemeData ? library.openThemeData(window, classList) : nullptr;
  // Must come before the reset: a shared_ptr given a null pointer and a deleter still runs the
  // deleter.
  if (!theme) return;
  theme_.reset(theme, [close = library.closeThemeData](ThemeHandle opened) {
    if (close) close(opened);
  });
}

CColor CTheme::GetColor(std::int32_t part, std::int32_t state, std::int32_t property) const {
  const ThemeLibrary& library = ThemeLibrary::Get();
  COLORREF color = 0;
  // An HRESULT below zero is a failure, and then whatever is in `color` is ignored.
  const bool isKnown = theme_ && library.getThemeColor &&
                       library.getThemeColor(theme_.get(), part, state, property, &color) >= 0;
  return ColorFromCOLORREF(isKnown ? color : 0);
}

void CTheme::DrawBackground(HDC context, std::int32_t part, std::int32_t state, const CRect& rect,
                            const CRect* clip) const {
  const ThemeLibrary& library = ThemeLibrary::Get();
  if (!theme_ || !library.drawThemeBackground) return;
  const RECT area = ToRECT(rect);
  const RECT clipArea = clip ? ToRECT(*clip) : RECT{};
  library.drawThemeBackground(theme_.get(), context, part, state, &area,
                              clip ? &clipArea : nullptr);
}

}  // namespace Vantor
