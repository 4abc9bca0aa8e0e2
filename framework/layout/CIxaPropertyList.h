// Variables of a layout on their way from one scope to another: an ordered list of named values.
//
// A use that a property or list does not allow raises std::invalid_argument and changes nothing.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Vantor {

enum class EIxaPropertyKind : std::uint32_t { kNone = 0, kNumber = 1, kOtherNumber = 2, kText = 3 };

class CIxaProperty {
 public:
  explicit CIxaProperty(std::string_view name, std::optional<EIxaPropertyKind> kind = {},
                        std::string_view description = {})
      : name_(name), kind_(kind), description_(description) {}

  std::int32_t GetIndex() const { return index_; }  // in its list; -1 outside of any
  void SetIndex(std::int32_t index) { index_ = index; }
  const std::optional<std::string>& GetName() const { return name_; }
  void SetName(std::string_view name) { name_ = name; }
  void ClearName() { name_.reset(); }
  std::optional<EIxaPropertyKind> GetKind() const { return kind_; }
  void SetKind(EIxaPropertyKind kind) { kind_ = kind; }
  void ClearKind() { kind_.reset(); }
  const std::string& GetDescription() const { return description_; }
  void SetDescription(std::string_view description) { description_ = description; }
  void ClearDescription() { description_.clear(); }

 private:
  std::int32_t index_ = -1;
  std::optional<std::string> name_;
  std::optional<EIxaPropertyKind> kind_;
  std::string description_;
};

class CIxaVariableProperty : public CIxaProperty {
 public:
  using CIxaProperty::CIxaProperty;

  const std::optional<std::int32_t>& GetNumber() const;
  const std::optional<std::string>& GetText() const;
  void SetNumber(std::int32_t number);
  void SetText(std::string_view text);  // also for a property of no kind at all
  void ClearValue();

  // For whoever makes the list; the framework has no use for them.
  std::optional<std::uint8_t> GetFirstFlag() const { return firstFlag_; }
  void SetFirstFlag(std::uint8_t flag) { firstFlag_ = flag; }
  void ClearFirstFlag() { firstFlag_.reset(); }
  std::optional<std::uint8_t> GetSecondFlag() const { return secondFlag_; }
  void SetSecondFlag(std::uint8_t flag) { secondFlag_ = flag; }
  void ClearSecondFlag() { secondFlag_.reset(); }

 private:
  bool HoldsNumber() const {
    return GetKind() == EIxaPropertyKind::kNumber || GetKind() == EIxaPropertyKind::kOtherNumber;
  }

  std::optional<std::int32_t> number_;
  std::optional<std::string> text_;
  std::optional<std::uint8_t> firstFlag_;
  std::optional<std::uint8_t> secondFlag_;
};

// A property's index is its place in the list, which grows at the end only.
template <typename Property>
class CIxaPropertyList {
 public:
  std::int32_t Count() const { return static_cast<std::int32_t>(properties_.size()); }
  void Clear() { properties_.clear(); }

  void Append(Property property) {
    property.SetIndex(Count());
    properties_.push_back(std::move(property));
  }
  void AppendArray(std::span<const Property> added) {
    const std::vector<Property> copies(added.begin(), added.end());  // they may be our own
    for (const Property& property : copies) Append(property);
  }
  CIxaPropertyList Concat(const CIxaPropertyList& other) const {
    CIxaPropertyList both = *this;
    both.AppendArray(other.properties_);
    return both;
  }

  const Property& At(std::int32_t position) const {
    if (position < 0 || position > Count()) throw std::invalid_argument("no such property");
    if (position == Count()) throw std::out_of_range("invalid vector<T> subscript");
    return properties_[static_cast<std::size_t>(position)];
  }
  // The walk through the list: from null to null.
  const Property* Next(const Property* property) const {
    return property ? After(*property) : First();
  }
  const Property* First() const { return properties_.empty() ? nullptr : properties_.data(); }
  const Property* After(const Property& property) const {
    const std::int32_t next = property.GetIndex() + 1;
    return next == Count() ? nullptr : &At(next);
  }
  const Property* Find(std::optional<std::string_view> name) const {  // the first one, or null
    for (const Property& property : properties_) {
      if (property.GetName() == name) return &property;
    }
    return nullptr;
  }

 private:
  std::vector<Property> properties_;
};

class CIxaVariablePropertyList : public CIxaPropertyList<CIxaVariableProperty> {
 public:
  using Flag = std::optional<std::uint8_t>;
  void AddNumber(std::string_view name, std::int32_t number) {
    AddNumberWithFlags(name, number, {}, {});
  }
  void AddNumberWithFlag(std::string_view name, std::int32_t number, Flag first) {
    AddNumberWithFlags(name, number, first, {});
  }
  void AddNumberWithFlags(std::string_view name, std::int32_t number, Flag first, Flag second);
  void AddText(std::string_view name, std::string_view text) {
    AddTextWithFlags(name, text, {}, {});
  }
  void AddTextWithFlag(std::string_view name, std::string_view text, Flag first) {
    AddTextWithFlags(name, text, first, {});
  }
  void AddTextWithFlags(std::string_view name, std::string_view text, Flag first, Flag second);

 private:
  void AppendFlagged(CIxaVariableProperty property, Flag first, Flag second);
};

}  // namespace Vantor
