/*
 * Prefers the text that the user shares and falls back on the program's own copy, which
 * SetClipboardText writes in either case.
 */
#include "platform/Clipboard.h"

#include "platform/User.h"

namespace Platform {
namespace {

std::u16string& OwnText() {
  static std::u16string text;
  return text;
}

}  // namespace

std::u16string ClipboardText() {
  if (User* user = GetUser()) {
    if (const auto shared = user->SharedClipboard()) return *shared;
  }
  return OwnText();
}

void SetClipboardText(const std::u16string& text) {
  OwnText() = text;
  if (User* user = GetUser()) user->ShareClipboard(text);
}

}  // namespace Platform

BOOL IsClipboardFormatAvailable(UINT format) {
  // An empty text counts as none.
  return (format == CF_TEXT || format == CF_UNICODETEXT) && !Platform::ClipboardText().empty();
}
