/*
 * Keeps a font and its text colours in a record that copies of a CFont share until one of them is
 * changed. The setters go through Own, which first gives this handle a record of its own if others
 * hold the same one, so the change doesn't reach them. A GDI font can't be altered once made: for
 * a new size or style the old one is described, the description edited, and Replace makes another
 * font from it. Select then puts the font and its colours into a port's context.
 */
#include "framework/draw/CFont.h"

#include <algorithm>
#include <cstdlib>
#include <string>

#include "framework/draw/CSystemPort.h"
#include "framework/draw/DrawPaint.h"
#include "framework/draw/TextMeasures.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/Module.h"
#include "platform/Drawing.h"

namespace Vantor {
namespace {

bool Describe(HFONT font, LOGFONTW& description) {
  return GetObjectW(font, sizeof description, &description) != 0;
}

// Sets all four attributes, so a bit that is absent takes its attribute away: kFontItalic alone
// turns a bold font into a normal, italic one.
void ApplyStyle(LOGFONTW& description, std::uint32_t style) {
  description.lfWeight = style & kFontBold ? FW_BOLD : FW_NORMAL;
  description.lfItalic = (style & kFontItalic) != 0;
  description.lfUnderline = (style & kFontUnderline) != 0;
  description.lfStrikeOut = (style & kFontStrikeOut) != 0;
}

}  // namespace

struct CFont::Record {
  CColor color{0, 0, 0};
  CColor background{255, 255, 255};
  std::uint32_t backgroundMode = 0;
  OwnedObject<HFONT> own;  // null: the system's font
  TextMeasures measures;

  explicit Record(std::uint32_t backgroundMode) : backgroundMode(backgroundMode) {}

  HFONT GetHandle() const {
    // The stock font belongs to the system, so it is never put into own.
    return own ? own.get() : static_cast<HFONT>(GetStockObject(SYSTEM_FONT));
  }

  // A font that can't be made leaves the old one.
  void Replace(const LOGFONTW& description) {
    const HFONT font = CreateFontIndirectW(&description);
    if (!font) return;
    own.reset(font);
    // The widths kept so far were measured in the old font.
    measures = {};
  }
};

CFont::CFont(std::uint32_t backgroundMode) : record_(std::make_shared<Record>(backgroundMode)) {}

CFont::CFont(HFONT copied, std::uint32_t backgroundMode) : CFont(backgroundMode) {
  if (copied) record_->own.reset(DuplicateFont(copied));
}

CFont::CFont(const CString& name, std::int32_t size, std::uint32_t style,
             std::uint32_t backgroundMode)
    : CFont(backgroundMode) {
  constexpr BYTE kTrueTypePrecision = 4;
  constexpr BYTE kDraftQuality = 1;
  LOGFONTW description{};
  // A negative height asks for the height of the characters, without the leading above them: size
  // 12 gives -12.
  description.lfHeight = -size;
  ApplyStyle(description, style);
  description.lfCharSet = GetDefaultCharSet();
  description.lfOutPrecision = kTrueTypePrecision;
  description.lfQuality = kDraftQuality;
  const std::u16string face = CString(name).Localize().ToWide();
  // At most 31 characters are copied, so the last of the 32 stays the zero that ends the name.
  face.copy(description.lfFaceName, LF_FACESIZE - 1);
  record_->Replace(description);
}

// Every write to the record has to come through here. A copy made here starts with empty measures
// and gathers them afresh.
CFont::Record& CFont::Own() {
  if (record_.use_count() > 1) {
    auto copy = std::make_shared<Record>(record_->backgroundMode);
    copy->color = record_->color;
    copy->background = record_->background;
    if (record_->own) copy->own.reset(DuplicateFont(record_->own.get()));
    record_ = std::move(copy);
  }
  return *record_;
}

std::int32_t CFont::GetSize() const {
  LOGFONTW description{};
  return Describe(GetHandle(), description) ? -description.lfHeight : 0;
}

void CFont::SetSize(std::int32_t size) {
  LOGFONTW description{};
  if (!Describe(GetHandle(), description)) return;
  description.lfHeight = -size;
  Own().Replace(description);
}

void CFont::SetStyle(std::uint32_t style) {
  LOGFONTW description{};
  if (!Describe(GetHandle(), description)) return;
  ApplyStyle(description, style);
  Own().Replace(description);
}

void CFont::SetColor(const CColor& color) { Own().color = color; }
CColor CFont::GetColor() const { return record_->color; }
HFONT CFont::GetHandle() const { return record_->GetHandle(); }
TextMeasures& CFont::GetMeasures() const { return record_->measures; }

HDC CFont::Select(const CSystemPort& port) const {
  const HDC context = port.GetDC();
  const bool isOpaque = record_->backgroundMode == 1;
  SelectObject(context, GetHandle());
  ::SetTextColor(context, PackRGB(record_->color));
  // Transparent text doesn't use the background colour.
  if (isOpaque) SetBkColor(context, PackRGB(record_->background));
  SetBkMode(context, isOpaque ? OPAQUE : TRANSPARENT);
  return context;
}

HFONT DuplicateFont(HFONT font) {
  LOGFONTW description{};
  CSystemError::ThrowIfFalse(Describe(font, description));
  const HFONT copy = CreateFontIndirectW(&description);
  CSystemError::ThrowIfNoMemory(copy);
  return copy;
}

CFont MakeLocalizedFont(const CString& nameKey, const CString& sizeKey, std::uint32_t style,
                        const CFont& fallback) {
  const CString unset("<default>");
  const CString name = CString(nameKey).Localize();
  const CString sizeText = CString(sizeKey).Localize();
  const bool hasSize = !(sizeText == unset);
  constexpr long kMaximumSize = 10'000;
  // Text that isn't a number reads as 0 and is raised to 1; "20000" is cut to 10000.
  const auto size = static_cast<std::int32_t>(
      hasSize ? std::clamp(std::strtol(std::string(sizeText.GetUTF8()).c_str(), nullptr, 10), 1L,
                           kMaximumSize)
              : fallback.GetSize());
  // Only a named font takes the style; without a name, the copy keeps the fallback's style and
  // colours.
  if (!(name == unset)) return CFont(name, size, style);
  CFont font = fallback;
  // SetSize detaches this copy first, so the fallback keeps its own size.
  if (hasSize) font.SetSize(size);
  return font;
}

}  // namespace Vantor
