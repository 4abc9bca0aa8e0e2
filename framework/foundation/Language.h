// The language of the user interface, and what fonts need to know about it.
#pragma once

#include <cstdint>

#include "framework/foundation/CString.h"

namespace Vantor {

// The process's answer, or the framework's own when there is no process. "en_US", "zh_CN" and so
// on.
CString GetUILanguage();

// What the texts say they are written in, else the user's system language. Asked once.
CString GetFrameworkLanguage();

// The framework's language for a language of the system; empty for one that is not known.
CString GetLanguageFor(std::uint16_t systemLanguage);

CString GetUIFontName();
std::int32_t AdjustUIFontSize(std::int32_t size);  // raised where glyphs need it

}  // namespace Vantor
