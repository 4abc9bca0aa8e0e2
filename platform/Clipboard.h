// The clipboard, which holds plain text. On screen it is the system's.
#pragma once

#include <string>

#include "platform/Types.h"

inline constexpr UINT CF_TEXT = 1;
inline constexpr UINT CF_UNICODETEXT = 13;

BOOL IsClipboardFormatAvailable(UINT format);

namespace Platform {

std::u16string ClipboardText();  // empty when there is none
void SetClipboardText(const std::u16string& text);

}  // namespace Platform
