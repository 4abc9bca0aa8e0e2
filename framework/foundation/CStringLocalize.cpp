// The operations of CString that turn localisable texts into those to show.
#include <iterator>
#include <optional>

#include "framework/foundation/CProcessAccess.h"
#include "framework/foundation/CString.h"
#include "framework/foundation/CStringTable.h"
#include "framework/foundation/NumberText.h"

namespace Vantor {
namespace {

constexpr std::string_view kMark = "$$$";

struct CaretEscape {
  char name;
  const char16_t* text;
};

// Names are case-sensitive: ^N gives a carriage return and line feed, ^n only the line feed. No
// digit is listed, which lets placeholders such as ^0 survive expansion for ReplaceParam.
constexpr CaretEscape kCaretEscapes[] = {
    {'!', u"\u00AC"}, {'"', u"\""},     {'#', u"\u2318"},  {'A', u"'"},       {'B', u"\u2022"},
    {'C', u"\u00A9"}, {'D', u"\u00B0"}, {'E', u"\u00EA"},  {'F', u"/"},       {'I', u"\u2206"},
    {'L', u"\\"},     {'N', u"\r\n"},   {'O', u"Control"}, {'P', u"Alt"},     {'Q', u"?"},
    {'R', u"\u00AE"}, {'S', u"\u2211"}, {'T', u"\u2122"},  {'U', u"\""},      {'V', u"|"},
    {'[', u"\u201C"}, {']', u"\u201D"}, {'^', u"^"},       {'`', u"`"},       {'b', u"\b"},
    {'e', u"\u00E9"}, {'l', u"\\"},     {'n', u"\n"},      {'o', u"control"}, {'p', u"alt"},
    {'r', u"\r"},     {'t', u"\t"},     {'{', u"\u2018"},  {'}', u"\u2019"},
};

const char16_t* FindEscape(char16_t name) {
  for (const CaretEscape& escape : kCaretEscapes) {
    if (escape.name == name) return escape.text;
  }
  return nullptr;
}

}  // namespace

// Turns "$$$/A/B=Text" into the text to show, in place. The key is "/A/B": a dictionary entry
// wins, then the host's answer, then the text after the equals sign. Strings without the mark stay
// as they are.
CString& CString::Localize() {
  const std::string_view text = GetUTF8();
  if (!text.starts_with(kMark)) return *this;
  const std::size_t equals = text.find('=', kMark.size());
  const std::string_view key = text.substr(kMark.size(), equals - kMark.size());
  // A mark with no key after it, as in "$$$=Text", leaves an empty string.
  if (key.empty()) return Clear();

  CStringTable* table = CServiceT<CStringTable>::Get(true);
  if (const CString* known = table->Find(key)) return *this = *known;

  const CString source = *this;  // keeps the key's bytes
  CProcessAccess* process = CProcessAccess::GetCurrent();
  if (!process || !process->LookupHostString(*this)) {
    const CStringPos start = source.Begin();
    CStringPos end = start;
    *this = end.FindNext('=')
                ? source.Mid({source, end.GetByteOffset() + 1, end.GetCharIndex() + 1})
                : CString();
    // Only the built-in text is expanded here; the host's answer is kept as it came.
    ExpandCarets();
  }
  // Asking the host may have ended the table's service.
  CServiceT<CStringTable>::Get(true)->Set(key, *this, false);
  return *this;
}

CString& CString::ExpandCarets() {
  if (GetUTF8().find('^') == std::string_view::npos) return *this;
  const std::u16string source = ToWide();
  std::u16string result;
  for (std::size_t i = 0; i < source.size(); ++i) {
    result += source[i];
    // A caret at the very end has no name to read and stays in the result.
    if (source[i] != '^' || i + 1 == source.size()) continue;
    const char16_t name = source[++i];
    if (const char16_t* text = FindEscape(name)) {
      // The caret was already appended and must make way for the text.
      result.pop_back();
      result += text;
    } else {
      // An unknown name keeps its caret, so "^0" passes through whole.
      result += name;
    }
  }
  return AssignWide(result);
}

CString& CString::ReplaceParam(std::uint32_t index, const CString& value) {
  CString replacement = value;
  // The value may itself be a localisable text. Working on a copy leaves the caller's string
  // alone.
  replacement.Localize();
  const CString placeholder = "^" + FormatUnsigned(index);
  CStringPos pos = Begin();
  // One call replaces at most one placeholder; without a match the string is unchanged.
  if (pos.FindString(placeholder)) Replace(pos, placeholder.GetLength(), replacement);
  return *this;
}

}  // namespace Vantor
