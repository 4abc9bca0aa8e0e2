/*
 * Fills a key-to-text table from the module's dictionary resources when it is constructed, and
 * takes further entries through Set. AddDictionary decodes the bytes into UTF-16 units, Line
 * splits these into key and value, and Store expands the value's carets and puts it in the table.
 * Entries from dictionaries replace earlier ones with the same key.
 */
#include "framework/foundation/CStringTable.h"

#include <string>

#include "framework/foundation/CBlock.h"
#include "framework/foundation/Module.h"

namespace Vantor {
namespace {

constexpr char kDictionaryType[] = "YStr";

// One line of a dictionary as it is read.
struct Line {
  // Quotation marks and dollar signs are dropped only before the key's first character, so
  // "$$$/A=B=C" gives the key "/A", the form Localize looks up. Just the first equals sign
  // divides; the value here is "B=C".
  void Add(char16_t unit) {
    if (inValue) {
      value += unit;
    } else if (unit == '=') {
      inValue = true;
    } else if (!key.empty() || (unit != '"' && unit != '$')) {
      key += static_cast<char>(unit);
    }
  }

  std::string key;
  std::u16string value;
  bool inValue = false;
};

void Store(CStringTable& table, Line& line) {
  if (line.value.ends_with(u'"')) line.value.pop_back();
  // Empty lines end here, among them the one between a carriage return and its line feed.
  if (!line.key.empty()) table.Set(line.key, CString(line.value).ExpandCarets(), true);
  line = Line();
}

}  // namespace

CStringTable::CStringTable() {
  const HMODULE module = GetResourceModule();
  const std::uint32_t count = CountResources(module, kDictionaryType);
  CMemoryBlock dictionary;
  for (std::uint32_t i = 0; i < count; ++i) {
    if (!LoadResourceByIndex(module, dictionary, kDictionaryType, i, true)) continue;
    AddDictionary({dictionary.GetData(), dictionary.GetSize()});
  }
}

bool CStringTable::Set(const char* key, const CString& value, bool replace) {
  return Set(std::string_view(key, CStrLength(key)), value, replace);
}

bool CStringTable::Set(std::string_view key, const CString& value, bool replace) {
  return texts_.Insert(key, value, replace);
}

void CStringTable::AddDictionary(std::span<const std::uint8_t> bytes) {
  if (bytes.size() < 4) return;
  const bool littleEndian = bytes[0] == 0xFF && bytes[1] == 0xFE;
  const bool marked = littleEndian || (bytes[0] == 0xFE && bytes[1] == 0xFF);

  Line line;
  for (std::size_t i = marked ? 2 : 0; i + 1 < bytes.size(); i += 2) {
    // The flag serves as an index of 0 or 1. After the mark FF FE, the bytes 41 00 give low 41 and
    // high 00, the letter A.
    const std::uint8_t high = bytes[i + littleEndian];
    const std::uint8_t low = bytes[i + !littleEndian];
    const auto unit = static_cast<char16_t>(high << 8 | low);
    if (unit == '\r' || unit == '\n') {
      Store(*this, line);
    } else {
      line.Add(unit);
    }
  }
  // The last line may lack a line end.
  Store(*this, line);
}

}  // namespace Vantor
