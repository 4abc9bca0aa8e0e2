// The hash table behind identifiers, localised texts and builders: values by name, compared byte by
// byte.
#pragma once

#include <array>
#include <cstdint>
#include <cstring>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

namespace Vantor {

// h = ((h << 8) | byte) mod `modulus` over all bytes, from 0. Taken four bytes at a time, which
// gives the same number.
constexpr std::uint32_t HashBytes(std::string_view bytes, std::uint32_t modulus) {
  std::uint64_t hash = 0;
  std::size_t i = 0;
  for (; i + 4 <= bytes.size(); i += 4) {
    for (std::size_t k = 0; k < 4; ++k) hash = hash << 8 | static_cast<std::uint8_t>(bytes[i + k]);
    hash %= modulus;
  }
  for (; i < bytes.size(); ++i) {
    hash = (hash << 8 | static_cast<std::uint8_t>(bytes[i])) % modulus;
  }
  return static_cast<std::uint32_t>(hash);
}

// The length in bytes; 0 for null.
inline std::uint32_t CStrLength(const char* text) {
  return text ? static_cast<std::uint32_t>(std::strlen(text)) : 0;
}

template <typename T>
class CNameTable {
 public:
  static constexpr std::uint32_t kBuckets = 1021;

  CNameTable() = default;
  CNameTable(const CNameTable&) = delete;
  CNameTable& operator=(const CNameTable&) = delete;

  // A bucket is emptied from its front, so that a long chain does not recurse.
  ~CNameTable() {
    for (auto& entry : buckets_) {
      while (entry) entry = std::move(entry->next);
    }
  }

  // The value of the name, or null.
  const T* Find(std::string_view name) const { return FindIn(HashBytes(name, kBuckets), name); }
  T* Find(std::string_view name) { return const_cast<T*>(std::as_const(*this).Find(name)); }

  // Adds the name. A name already there takes the value only when `replace` is set. Returns whether
  // the value is now in the table.
  bool Insert(std::string_view name, const T& value, bool replace) {
    const std::uint32_t bucket = HashBytes(name, kBuckets);
    if (const T* found = FindIn(bucket, name)) {
      if (replace) *const_cast<T*>(found) = value;
      return replace;
    }
    buckets_[bucket] = std::make_unique<Entry>(std::move(buckets_[bucket]), name, value);
    return true;
  }

 private:
  struct Entry {
    Entry(std::unique_ptr<Entry> following, std::string_view key, const T& content)
        : next(std::move(following)), name(key), value(content) {}
    std::unique_ptr<Entry> next;
    std::string name;
    T value;
  };

  const T* FindIn(std::uint32_t bucket, std::string_view name) const {
    for (const Entry* entry = buckets_[bucket].get(); entry; entry = entry->next.get()) {
      if (entry->name == name) return &entry->value;
    }
    return nullptr;
  }

  std::array<std::unique_ptr<Entry>, kBuckets> buckets_;
};

}  // namespace Vantor
