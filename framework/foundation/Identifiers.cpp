#include "framework/foundation/Identifiers.h"

namespace Vantor {

std::uint32_t CIdentifierTable::Register(IdentifierKind kind, const char* name, std::uint32_t count,
                                         std::uint32_t offset) {
  if (!name || !*name) return 0;
  if (const std::uint32_t* known = names_.Find(name)) return *known + offset;
  std::uint32_t& next = next_[static_cast<int>(kind)];
  const std::uint32_t value = next;
  names_.Insert(name, value, false);
  next += count;
  return value + offset;
}

bool CIdentifierTable::Lookup(const char* name, std::uint32_t& value) const {
  const std::uint32_t* known = names_.Find({name, CStrLength(name)});
  if (known) value = *known;
  return known;
}

CIdentifierTable& GetIdentifierTable() {
  static CIdentifierTable table;
  return table;
}

}  // namespace Vantor
