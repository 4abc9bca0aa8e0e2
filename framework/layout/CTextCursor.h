// A place in a layout text, which reads one token at a time. White space before a token is skipped;
// what is not the token that was asked for is left.
#pragma once

#include <cstdint>
#include <string_view>

namespace Vantor {

class CTextCursor {
 public:
  explicit CTextCursor(std::string_view text) : text_(text) {}

  bool Take(std::string_view sign);
  bool TakeFunction(std::string_view name);  // with its opening parenthesis
  bool TakeIdentifier(std::string_view& name);
  bool TakeNumber(std::int32_t& number);    // modulo 2^32
  bool TakeString(std::string_view& text);  // in single quotes, without escapes

  bool IsBefore(std::string_view signs);  // at one of these characters
  bool IsAtEnd() { return SkipSpace() == text_.size(); }

  std::size_t GetPlace() const { return place_; }
  bool ReturnTo(std::size_t place) {  // always false: what was tried there has failed
    place_ = place;
    return false;
  }

  // Raises a std::logic_error that names the line of the last token that was ever read.
  [[noreturn]] void Fail(const char* message) const;

  // One level of whatever may contain itself. Damaged texts may nest without end.
  class Nesting {
   public:
    explicit Nesting(CTextCursor& cursor) : cursor_(cursor) { ++cursor_.depth_; }
    Nesting(const Nesting&) = delete;
    Nesting& operator=(const Nesting&) = delete;
    ~Nesting() { --cursor_.depth_; }

    bool IsTooDeep() const { return cursor_.depth_ > 300; }

   private:
    CTextCursor& cursor_;
  };

 private:
  std::size_t SkipSpace();
  bool MoveTo(std::size_t place);

  std::string_view text_;
  std::size_t place_ = 0;
  std::size_t furthest_ = 0;
  int depth_ = 0;
};

}  // namespace Vantor
