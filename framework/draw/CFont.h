// A font with the colours of its text. See CPen.h for how such handles are shared.
#pragma once

#include <cstdint>
#include <memory>

#include "framework/foundation/CColor.h"
#include "framework/foundation/CString.h"
#include "platform/Types.h"

namespace Vantor {

class CSystemPort;
class TextMeasures;

enum EFontStyle : std::uint32_t {
  kFontPlain = 0,
  kFontBold = 0x1,
  kFontItalic = 0x2,
  kFontUnderline = 0x4,
  kFontStrikeOut = 0x8
};

class CFont {
 public:
  // Background mode 1 lays text on the background colour, any other leaves it transparent.
  explicit CFont(std::uint32_t backgroundMode = 0);  // the system's own font
  explicit CFont(HFONT copied, std::uint32_t backgroundMode = 0);
  // The name may be a localisable text. The size is that of the characters, in pixels. A font that
  // can't be made stays the system's own.
  CFont(const CString& name, std::int32_t size, std::uint32_t style,
        std::uint32_t backgroundMode = 0);

  std::int32_t GetSize() const;  // 0 when it cannot be told
  void SetSize(std::int32_t size);
  void SetStyle(std::uint32_t style);
  void SetColor(const CColor& color);
  CColor GetColor() const;

  HFONT GetHandle() const;
  HDC Select(const CSystemPort& port) const;

  // Widths of texts measured before in this font.
  TextMeasures& GetMeasures() const;

  bool IsSameRecord(const CFont& other) const { return record_ == other.record_; }

 private:
  struct Record;

  Record& Own();

  std::shared_ptr<Record> record_;
};

// A font of its own that is made like another.
HFONT DuplicateFont(HFONT font);

// The font that the texts of a language ask for, by keys such as "$$$/Font/Name=<default>". What a
// key leaves at "<default>" is the fallback's.
CFont MakeLocalizedFont(const CString& nameKey, const CString& sizeKey, std::uint32_t style,
                        const CFont& fallback);

}  // namespace Vantor
