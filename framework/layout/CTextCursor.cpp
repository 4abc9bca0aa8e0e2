#include "framework/layout/CTextCursor.h"

#include <algorithm>
#include <stdexcept>
#include <string>

namespace Vantor {
namespace {

constexpr std::string_view kSpace = " \t\n\v\f\r";

constexpr bool IsDigit(char c) { return c >= '0' && c <= '9'; }
constexpr bool IsNameStart(char c) {
  return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '_';
}
constexpr bool IsNamePart(char c) { return IsNameStart(c) || IsDigit(c); }

}  // namespace

std::size_t CTextCursor::SkipSpace() {
  place_ = std::min(text_.find_first_not_of(kSpace, place_), text_.size());
  return place_;
}

bool CTextCursor::MoveTo(std::size_t place) {
  place_ = place;
  furthest_ = std::max(furthest_, place);
  return true;
}

bool CTextCursor::Take(std::string_view sign) {
  const std::size_t start = SkipSpace();
  return text_.substr(start).starts_with(sign) && MoveTo(start + sign.size());
}

bool CTextCursor::TakeFunction(std::string_view name) {
  const std::size_t start = SkipSpace();
  if (!text_.substr(start).starts_with(name)) return false;
  const std::size_t next = text_.find_first_not_of(kSpace, start + name.size());
  return next != text_.npos && text_[next] == '(' && MoveTo(next + 1);
}

bool CTextCursor::TakeIdentifier(std::string_view& name) {
  const std::size_t start = SkipSpace();
  if (start == text_.size() || !IsNameStart(text_[start])) return false;
  const auto rest = text_.substr(start);
  name = rest.substr(
      0, static_cast<std::size_t>(std::ranges::find_if_not(rest, IsNamePart) - rest.begin()));
  return MoveTo(start + name.size());
}

bool CTextCursor::TakeNumber(std::int32_t& number) {
  const std::size_t start = SkipSpace();
  std::size_t end = start;
  std::uint32_t value = 0;
  for (; end < text_.size() && IsDigit(text_[end]); ++end) {
    value = value * 10 + static_cast<std::uint32_t>(text_[end] - '0');
  }
  if (end == start) return false;
  number = static_cast<std::int32_t>(value);
  return MoveTo(end);
}

bool CTextCursor::TakeString(std::string_view& text) {
  const std::size_t start = SkipSpace();
  if (start == text_.size() || text_[start] != '\'') return false;
  const std::size_t end = text_.find('\'', start + 1);
  if (end == text_.npos) return false;
  text = text_.substr(start + 1, end - start - 1);
  return MoveTo(end + 1);
}

bool CTextCursor::IsBefore(std::string_view signs) {
  return !IsAtEnd() && signs.find(text_[place_]) != signs.npos;
}

void CTextCursor::Fail(const char* message) const {
  const auto line = std::ranges::count(text_.substr(0, furthest_), '\n') + 1;
  throw std::logic_error(std::string(message) + ", line " + std::to_string(line));
}

}  // namespace Vantor
