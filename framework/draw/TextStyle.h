// The codes of text drawing. Layout descriptions use the same numbers.
#pragma once

#include <cstdint>

namespace Vantor {

// A set of these. Of the colour flags the first that is set wins; without any the text has the
// font's colour.
using TextStyle = std::uint32_t;
enum ETextStyle : TextStyle {
  kTextDisabled = 0x02,       // the system's colour of disabled text
  kTextWrap = 0x04,           // GetTextSize: in lines no wider than allowed
  kTextFillColor = 0x08,      // the port's brush
  kTextPenColor = 0x10,       // the port's pen
  kTextMnemonics = 0x20,      // "&" is not drawn and underlines the next character
  kTextHideMnemonics = 0x40,  // with kTextMnemonics: no underline
};

enum EAlign : std::int32_t {
  kAlign_Default = 0,
  kAlign_Left = 1,
  kAlign_Top = 1,
  kAlign_Center = 2,
  kAlign_Right = 3,
  kAlign_Bottom = 3,
  kAlign_Full = 4
};

// Where the given y lies in a line of text.
enum EAnchor : std::int32_t {
  kAnchor_LineTop = 0,  // above the external leading
  kAnchor_Top = 1,
  kAnchor_Middle = 2,
  kAnchor_Baseline = 3,  // as every code that is not listed
  kAnchor_Bottom = 4,
  kAnchor_LineBottom = 5
};

// What a text that is too long loses to an ellipsis.
enum ETrim : std::int32_t { kTrim_None = 0, kTrim_Start = 1, kTrim_Middle = 2, kTrim_End = 3 };

struct CFontInfo {
  std::int32_t ascent = 0;
  std::int32_t descent = 0;
  std::int32_t externalLeading = 0;
  std::int32_t maximumWidth = 0;  // of a character
  std::int32_t averageWidth = 0;

  std::int32_t GetLineHeight() const { return ascent + descent + externalLeading; }
};

}  // namespace Vantor
