/*
 * Finds, parses and searches the property list that a plug-in library carries as a resource. Load
 * passes the bytes to Parse, whose Reader takes them strictly from the front and throws as soon as
 * more is asked for than remains. What it takes is copied into strings, so a list doesn't depend
 * on the library staying loaded. The getters look properties up by key, and Allows and Describe
 * interpret what they hold.
 */
#include "host/PropertyList.h"

#include <algorithm>
#include <cstring>
#include <sstream>
#include <stdexcept>

#include "platform/Modules.h"

namespace {

constexpr char kResourceType[] = "PPLR";

struct ModeName {
  Canvara::ImageMode mode;
  const char* name;
};
constexpr ModeName kModes[] = {
    {Canvara::kGrayScale, "GrayScaleMode"}, {Canvara::kIndexedColor, "IndexedMode"},
    {Canvara::kRGBColor, "RGBMode"},        {Canvara::kGray16, "Gray16Mode"},
    {Canvara::kRGB48, "RGB48Mode"},
};

// Reads values from the front.
class Reader {
 public:
  explicit Reader(std::span<const std::uint8_t> bytes) : rest_(bytes) {}

  std::string Take(std::size_t count) {
    if (count > rest_.size()) throw std::runtime_error("the plug-in's property list is damaged");
    std::string taken(rest_.begin(), rest_.begin() + static_cast<std::ptrdiff_t>(count));
    rest_ = rest_.subspan(count);
    return taken;
  }
  template <typename Value>
  Value Take() {
    Value value;
    std::memcpy(&value, Take(sizeof value).data(), sizeof value);
    return value;
  }
  // Four characters, the last one first.
  std::string TakeCode() {
    std::string code = Take(4);
    std::ranges::reverse(code);
    return code;
  }

 private:
  std::span<const std::uint8_t> rest_;
};

bool IsText(const std::string& data) {
  return std::ranges::all_of(data, [](char c) { return c >= ' ' && c <= '~'; });
}

// The first form that fits wins: more than 4 characters before a zero, a length byte that matches
// the rest, a four-character code stored backwards, and else 32-bit numbers in hex, where up to 3
// bytes at the end are left out.
std::string ToDisplay(const std::string& data) {
  const std::string text = data.substr(0, data.find('\0'));
  if (text.size() > 4 && text.size() < data.size() && IsText(text)) return '"' + text + '"';
  if (!data.empty() && std::uint8_t(data[0]) == data.size() - 1 && IsText(data.substr(1))) {
    return '"' + data.substr(1) + '"';
  }
  if (data.size() == 4 && IsText(data)) return {data.rbegin(), data.rend()};
  std::ostringstream bytes;
  for (std::size_t i = 0; i + 4 <= data.size(); i += 4) {
    std::int32_t value;
    std::memcpy(&value, data.data() + i, sizeof value);
    bytes << (i ? " " : "") << "0x" << std::hex << value;
  }
  return bytes.str();
}

}  // namespace

PropertyList PropertyList::Load(HMODULE module) {
  HRSRC resource = nullptr;
  const auto take = [](HMODULE owner, LPCSTR type, LPSTR name, LONG_PTR found) -> BOOL {
    *reinterpret_cast<HRSRC*>(found) = FindResourceA(owner, name, type);
    return FALSE;
  };
  // `take` ends the enumeration at the first resource of the type, whatever its name is.
  EnumResourceNamesA(module, kResourceType, take, reinterpret_cast<LONG_PTR>(&resource));
  if (!resource) throw std::runtime_error("the plug-in has no property list");
  const auto* bytes =
      static_cast<const std::uint8_t*>(LockResource(LoadResource(module, resource)));
  return Parse({bytes, SizeofResource(module, resource)});
}

PropertyList PropertyList::Parse(std::span<const std::uint8_t> bytes) {
  Reader reader(bytes);
  if (reader.Take<std::uint16_t>() != 1 || reader.Take<std::int32_t>() != 0) {
    throw std::runtime_error("the plug-in's property list has an unknown version");
  }
  PropertyList list;
  for (auto left = reader.Take<std::int32_t>(); left > 0; --left) {
    // Braces evaluate from left to right, so the first code is the vendor and the second the key.
    // The bytes "lbne" give "enbl".
    Property property{reader.TakeCode(), reader.TakeCode(), {}};
    reader.Take<std::int32_t>();  // an identifier, always 0
    const auto length = reader.Take<std::uint32_t>();
    property.data = reader.Take(length);
    // Data is padded to a multiple of 4 bytes: 5 bytes are followed by 3 more, 8 by none.
    reader.Take((4 - length % 4) % 4);
    list.properties_.push_back(std::move(property));
  }
  return list;
}

std::string PropertyList::GetData(const std::string& key) const {
  // The first property with the key counts, whoever its vendor is.
  const auto found = std::ranges::find(properties_, key, &Property::key);
  return found == properties_.end() ? std::string() : found->data;
}

std::string PropertyList::GetCountedText(const std::string& key) const {
  const std::string data = GetData(key);
  // substr stops at the end of the data if the length byte claims more.
  return data.empty() ? data : data.substr(1, static_cast<std::uint8_t>(data[0]));
}

// Building the result from c_str() cuts it at the first zero.
std::string PropertyList::GetText(const std::string& key) const { return GetData(key).c_str(); }

// The condition has the form "in (CNVRA_ImageMode, mode, mode...)".
bool PropertyList::Allows(Canvara::ImageMode mode) const {
  std::string condition = GetText("enbl");
  if (condition.empty()) return true;
  std::ranges::replace_if(
      condition, [](char c) { return std::strchr("(),", c); }, ' ');
  std::istringstream words(condition);
  std::string word;
  // Skips "in" and "CNVRA_ImageMode", so that the loop sees just the names of modes. A mode that
  // kModes lacks is refused, whereas a list without a condition allows it.
  words >> word >> word;
  const auto* known = std::ranges::find(kModes, mode, &ModeName::mode);
  while (known != std::end(kModes) && words >> word) {
    if (word == known->name) return true;
  }
  return false;
}

std::string PropertyList::Describe() const {
  std::string text;
  for (const Property& property : properties_) {
    text += property.vendor + " " + property.key + "  " + ToDisplay(property.data) + "\n";
  }
  return text;
}
