// Identifiers: 32-bit numbers made from slash-path names such as "vantor/command/undo".
//
// One table numbers the names of all three kinds, and a name keeps its number for as long as the
// library is loaded. The first kind that a name is registered as decides the number. Numbers mean
// nothing outside the running library; 0 is the null identifier.
#pragma once

#include <cstdint>

#include "framework/foundation/CNameTable.h"

namespace Vantor {

enum class IdentifierKind { kObject, kCommand, kMenu };

// The names and the next free number of each kind. The framework uses one, GetIdentifierTable.
class CIdentifierTable {
 public:
  // The name's number plus `offset`. A new name takes `count` consecutive numbers; no name gives 0.
  std::uint32_t Register(IdentifierKind kind, const char* name, std::uint32_t count = 1,
                         std::uint32_t offset = 0);
  bool Lookup(const char* name, std::uint32_t& value) const;

 private:
  CNameTable<std::uint32_t> names_;
  std::uint32_t next_[3] = {65536, 32768, 16000};
};

CIdentifierTable& GetIdentifierTable();

// A number of one kind. CObjID, CCommandID and CMenuID convert into each other only by GetValue.
template <IdentifierKind kind>
class CIdentifier {
 public:
  constexpr CIdentifier() = default;
  constexpr explicit CIdentifier(std::uint32_t value) : value_(value) {}
  explicit CIdentifier(const char* name, std::uint32_t count = 1, std::uint32_t offset = 0)
      : value_(GetIdentifierTable().Register(kind, name, count, offset)) {}

  constexpr std::uint32_t GetValue() const { return value_; }
  constexpr bool IsNull() const { return value_ == 0; }

  // Whether this is the number of the name; registers nothing.
  bool IsNamed(const char* name) const {
    if (!name || !*name) return IsNull();
    std::uint32_t value = 0;
    return GetIdentifierTable().Lookup(name, value) && value == value_;
  }

  friend constexpr bool operator==(CIdentifier a, CIdentifier b) { return a.value_ == b.value_; }
  friend constexpr auto operator<=>(CIdentifier a, CIdentifier b) { return a.value_ <=> b.value_; }

 private:
  std::uint32_t value_ = 0;
};

using CObjID = CIdentifier<IdentifierKind::kObject>;
using CCommandID = CIdentifier<IdentifierKind::kCommand>;
using CMenuID = CIdentifier<IdentifierKind::kMenu>;

// A constant for a known name. It needs no static initialisation: the name is registered on first
// use, so other static objects may use it at any time.
template <IdentifierKind kind>
class CNamedIdentifier {
 public:
  explicit constexpr CNamedIdentifier(const char* name, std::uint32_t count = 1)
      : name_(name), count_(count) {}

  CIdentifier<kind> Get() const {
    if (id_.IsNull()) id_ = CIdentifier<kind>(name_, count_);
    return id_;
  }
  operator CIdentifier<kind>() const { return Get(); }  // NOLINT: stands for the identifier
  std::uint32_t GetValue() const { return Get().GetValue(); }
  const char* GetName() const { return name_; }

  friend bool operator==(const CNamedIdentifier& a, CIdentifier<kind> b) { return a.Get() == b; }

 private:
  const char* name_;
  std::uint32_t count_;
  mutable CIdentifier<kind> id_;
};

using CNamedObjID = CNamedIdentifier<IdentifierKind::kObject>;
using CNamedCommandID = CNamedIdentifier<IdentifierKind::kCommand>;
using CNamedMenuID = CNamedIdentifier<IdentifierKind::kMenu>;

}  // namespace Vantor
