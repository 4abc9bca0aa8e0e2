/*
 * Builds a standard font from its number in three steps. A fallback is chosen from the stock fonts
 * or the UI font, Localize lets the texts of the current language replace its name and size, and
 * the current process, if there is one, may adjust the result last.
 */
#include "framework/draw/StandardFonts.h"

#include <iterator>
#include <string>

#include "framework/foundation/CProcessAccess.h"
#include "framework/foundation/Language.h"
#include "platform/Drawing.h"

namespace Vantor {
namespace {

struct Family {
  const char* name;  // in the keys of its texts
  std::int32_t size;
  bool alwaysHasOwnFace;
};
constexpr Family kFamilies[] = {{"UI", 11, false},
                                {"UILarge", 12, false},
                                {"UIMedium", 11, false},
                                {"UISmall", 10, false},
                                {"UIMicro", 9, true}};
constexpr std::uint32_t kFirstFamilyFont = 2;
constexpr std::uint32_t kStyleCount = 4;  // in the order of the style bits
// Keeps the table in step with the public count: 2 + 5 * 4 = 22.
static_assert(kFirstFamilyFont + std::size(kFamilies) * kStyleCount == kStandardFontCount);

CFont CopyStockFont(int stock) { return CFont(static_cast<HFONT>(GetStockObject(stock))); }

CFont MakeFamilyFallback(const Family& family, std::uint32_t style) {
  const CProcessAccess* process = CProcessAccess::GetCurrent();
  // Without a current process, only a family that always has its own face gets the UI font; the
  // others take the stock font, and their size in the table is not used.
  if (family.alwaysHasOwnFace || (process && process->UseUIFontFace())) {
    return CFont(GetUIFontName(), AdjustUIFontSize(family.size), style);
  }
  CFont font = CopyStockFont(DEFAULT_GUI_FONT);
  if (style) font.SetStyle(style);
  return font;
}

CFont Localize(const std::string& family, std::uint32_t style, const CFont& fallback) {
  const std::string key = "$$$/private/Vantor/Font/Win/" + family;
  return MakeLocalizedFont((key + "/Name=<default>").c_str(), (key + "/Size=<default>").c_str(),
                           style, fallback);
}

CFont MakeUnadjusted(std::uint32_t index) {
  if (index == 0) return Localize("System", 0, CopyStockFont(SYSTEM_FONT));
  if (index == 1) return Localize("Application", 0, CopyStockFont(DEFAULT_GUI_FONT));
  // `index` must be below kStandardFontCount, or this reads past the table. Index 9 gives 7 / 4 =
  // 1, UILarge, and 7 % 4 = 3, bold italic.
  const Family& family = kFamilies[(index - kFirstFamilyFont) / kStyleCount];
  const std::uint32_t style = (index - kFirstFamilyFont) % kStyleCount;
  return Localize(family.name, style, MakeFamilyFallback(family, style));
}

}  // namespace

CFont MakeStandardFont(std::uint32_t index) {
  // An unknown number yields the system font, but the process below is still told the number as it
  // was given.
  CFont font = MakeUnadjusted(index < kStandardFontCount ? index : 0);
  if (CProcessAccess* process = CProcessAccess::GetCurrent()) {
    process->AdjustStandardFont(index, font);
  }
  return font;
}

}  // namespace Vantor
