// Text inside the platform: one character at a time between UTF-8, UTF-16 and code points, and what
// names need.
#pragma once

#include <string>
#include <string_view>

namespace Platform {

struct Character {
  char32_t codePoint;  // U+FFFD when the text is broken here
  int length;          // units that it takes in the text, never 0
  bool valid;
};

// The text is not empty. Of broken UTF-8, one character covers the longest start of a good one.
Character DecodeUtf8(std::string_view text);
Character DecodeUtf16(std::u16string_view text);

// The number of units written: at most 4 bytes, or 2 units.
int EncodeUtf8(char32_t codePoint, char* bytes);
int EncodeUtf16(char32_t codePoint, char16_t* units);

// Names of files, resources and classes are the same when only their case differs.
bool SameName(std::u16string_view a, std::u16string_view b);

std::u16string FromAnsi(std::string_view text);  // the ANSI code page

}  // namespace Platform
