/*
 * Makes the shared drawing tools and lends out reusable images. The tools come from one table of
 * ENTRY lines, which is included several times with a different meaning for ENTRY, so a new line
 * there takes part in both creation and the search for fonts. The images are made on first use,
 * owned here and handed out as plain pointers.
 */
#include "framework/draw/CDrawTools.h"

#include <algorithm>
#include <type_traits>

#include "framework/draw/CDisplayPixmap.h"
#include "framework/draw/CTheme.h"
#include "framework/draw/StandardFonts.h"
#include "platform/Drawing.h"

namespace Vantor {
namespace {

constexpr std::int32_t kInvertMode = 2;  // black paint inverts what lies below
constexpr CPattern kCheckerboard{0xAA55AA55, 0xAA55AA55};

CColor SystemColor(int index) { return ColorFromCOLORREF(GetSysColor(index)); }

CRegion MakeArrow(std::int32_t y, std::int32_t size, std::int32_t shape) {
  CRegion arrow;
  arrow.SetArrow({0, y}, size, shape);
  return arrow;
}

CRegion MakeCorner(std::int32_t size) {
  constexpr std::int32_t kLowerLeft = 2;
  CRegion corner;
  corner.SetTriangle({0, 0, size, size}, kLowerLeft);
  return corner;
}

// Images only grow, and have some room to spare, so that work of similar sizes reuses one bitmap.
CImage* Prepare(std::unique_ptr<CImage>& image, const CRect& rect, EPalette palette,
                std::uint32_t depth) {
  constexpr std::int32_t kMinimumSize = 128;
  constexpr std::int32_t kMargin = 4;
  // A rectangle of 200 by 50 asks for 204 by 128.
  const std::int32_t width = std::max(kMinimumSize, rect.GetWidth() + kMargin);
  const std::int32_t height = std::max(kMinimumSize, rect.GetHeight() + kMargin);
  if (!image) image = std::make_unique<CImage>(palette, depth, width, height);
  const CPoint size = image->GetPixmap()->GetSize();
  if (width > size.x || height > size.y) {
    // Each side keeps the larger of old and new. If 154 by 304 is needed after 204 by 128, the
    // image becomes 204 by 304 and does not shrink in width.
    image->ChangePixmap({rect.left, rect.top, rect.left + std::max(width, size.x),
                         rect.top + std::max(height, size.y)});
  } else {
    // The image takes on the rectangle's coordinates, so callers draw in it as they would at the
    // destination.
    image->SetOrigin(rect.GetTopLeft());
  }
  // The image is larger than what was asked for; the clip keeps drawing off the spare part. Pixels
  // from earlier use are not cleared here.
  image->SetClip(rect);
  return image.get();
}

}  // namespace

CDrawTools::CDrawTools() = default;
CDrawTools::~CDrawTools() = default;

// Each table line becomes a Create method that passes the line's remaining arguments to the tool's
// constructor.
#define ENTRY(Type, Name, ...) \
  std::unique_ptr<Type> CDrawTools::Create##Name() { return std::make_unique<Type>(__VA_ARGS__); }
#include "framework/draw/DrawToolsTable.h"
#undef ENTRY

const CFont* CDrawTools::GetFontByIndex(std::uint32_t index) {
  // An index out of range gives the first font. kStandardFontCount must not exceed the number of
  // CFont lines in the table, or an index could pass here and still find nothing, giving null.
  if (index >= kStandardFontCount) index = 0;
  std::uint32_t count = 0;
  const CFont* font = nullptr;
  const auto visit = [&]<typename Type>(const Type* (CDrawTools::*get)()) {
    // Tools of other types are dropped at compile time and not counted, so index 2 means the third
    // CFont line wherever it stands. Only the matching getter is called.
    if constexpr (std::is_same_v<Type, CFont>) {
      if (count++ == index) font = (this->*get)();
    }
  };
#define ENTRY(Type, Name, ...) visit(&CDrawTools::Get##Name);
#include "framework/draw/DrawToolsTable.h"
#undef ENTRY
  return font;
}

CImage* CDrawTools::GetScratchImage(const CRect& rect) {
  // Each of the four getters has an image of its own, so using one leaves the others alone. A
  // second call to the same getter returns the same image with a new origin and clip, so finish
  // with the first use before asking again.
  return Prepare(scratchImage_, rect, EPalette::kNone, 32);
}
CImage* CDrawTools::GetScratchMask(const CRect& rect) {
  return Prepare(scratchMask_, rect, EPalette::kGray, 8);
}
CImage* CDrawTools::GetViewBuffer(const CRect& rect) {
  return Prepare(viewBuffer_, rect, EPalette::kNone, 32);
}
CImage* CDrawTools::GetCopyBuffer(const CRect& rect) {
  return Prepare(copyBuffer_, rect, EPalette::kNone, 32);
}

}  // namespace Vantor
