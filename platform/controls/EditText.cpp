/*
 * Keeps an edited text together with its selection and a history of changes, and finds the borders
 * of characters and words in it. Replace makes each edit and records what went and what came; Undo
 * and Redo move done_ through that history and apply a record backwards or forwards. Select, Undo,
 * Redo and Reset end a row of keys, so the next key starts a record of its own. Borders of
 * characters come from ICU, with a short cut for plain units, and words are runs of characters of
 * one kind.
 */
#include "platform/controls/EditText.h"

#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

#include <algorithm>
#include <cstdint>

namespace Platform {
namespace {

// The rules of Unicode for what users take for one character, over a text that must stay meanwhile.
UBreakIterator* CharactersOf(const std::u16string& text) {
  UErrorCode error = U_ZERO_ERROR;
  // Opened once and shared by all texts, so the text is set anew on each call. If opening fails,
  // callers get null and go by single units.
  static UBreakIterator* const iterator = ubrk_open(UBRK_CHARACTER, "", nullptr, 0, &error);
  if (iterator) {
    ubrk_setText(iterator, text.data(), static_cast<std::int32_t>(text.size()), &error);
  }
  return iterator;
}

// Nearly all characters are single units that join with no neighbour.
bool AreApart(char16_t a, char16_t b) {
  constexpr char16_t kFirstMark = 0x300;
  // Combining marks and surrogates lie from 0x300 upwards. Below it only \r joins its neighbour,
  // in \r\n.
  return a < kFirstMark && b < kFirstMark && a != u'\r';
}

enum class Kind { kSpace, kWord, kSign, kBreak };

Kind KindAt(const std::u16string& text, std::size_t place) {
  UChar32 character = 0;
  // Reads a whole pair even from its second half; the place must be inside the text.
  U16_GET(text.data(), 0, place, text.size(), character);
  // Asked before white space, because Unicode counts both of these as white space too.
  if (character == u'\r' || character == u'\n') return Kind::kBreak;
  if (u_isUWhiteSpace(character)) return Kind::kSpace;
  const bool isMark = U_GET_GC_MASK(character) & U_GC_M_MASK;
  if (u_isalnum(character) || isMark || character == u'_') return Kind::kWord;
  // A number is one word.
  const bool isSeparator = (character == u'.' || character == u',') && place > 0 &&
                           place + 1 < text.size() && u_isdigit(text[place - 1]) &&
                           u_isdigit(text[place + 1]);
  // Thus "3.14" is one word, but the dot in "3." is a sign.
  return isSeparator ? Kind::kWord : Kind::kSign;
}

}  // namespace

void EditText::Reset(std::u16string text) {
  text_ = std::move(text);
  anchor_ = caret_ = 0;
  changes_.clear();
  done_ = 0;
  isInARow_ = false;
}

std::u16string_view EditText::Selected() const {
  const auto [start, end] = Selection();
  return std::u16string_view(text_).substr(start, end - start);
}

void EditText::Select(Place anchor, Place caret) {
  anchor_ = Whole(anchor);
  caret_ = Whole(caret);
  isInARow_ = false;
}

// ---- Changes ------------------------------------------------------------------------------------

void EditText::Replace(Span span, std::u16string_view text, Cause cause) {
  const auto [start, end] = span;
  // Recorded before the selection moves, since Undo brings the old one back.
  Change change{start, text_.substr(start, end - start), std::u16string(text), anchor_, caret_};
  anchor_ = caret_ = start + text.size();
  // Typing over a selection with the same text only moves the caret, and what was undone can still
  // be redone.
  if (change.removed == change.inserted) return;
  text_.replace(start, end - start, text);
  // A new change drops those undone, so that back() is the last one in the text, as Continues
  // expects.
  changes_.resize(done_);
  if (cause == Cause::kKey && isInARow_ && Continues(change)) {
    Change& last = changes_.back();
    last.inserted += change.inserted;
    // Backspace puts what it takes in front, Delete puts it behind. From the end of "abc" two
    // Backspaces take c at 2 and b at 1, which makes one change at 1 with "bc" removed.
    last.removed.insert(change.at < last.at ? 0 : last.removed.size(), change.removed);
    last.at = std::min(last.at, change.at);
  } else {
    changes_.push_back(std::move(change));
  }
  done_ = changes_.size();
  isInARow_ = cause == Cause::kKey;
}

// Typing goes on until a new word begins, erasing as long as it lasts.
bool EditText::Continues(const Change& change) const {
  if (done_ == 0) return false;
  const Change& last = changes_.back();
  if (change.inserted.empty() && last.inserted.empty()) {
    // The first holds for Delete, which stays where it is, the second for Backspace, which ends
    // where the last change began.
    return change.at == last.at || change.at + change.removed.size() == last.at;
  }
  // Typing over a selection, or after erasing, starts a change of its own.
  if (!change.removed.empty() || last.inserted.empty()) return false;
  // "one two" is undone in two steps, first "two" and then "one ": a space joins the word before
  // it.
  const bool startsWord = KindAt(change.inserted, 0) != Kind::kSpace &&
                          KindAt(last.inserted, last.inserted.size() - 1) == Kind::kSpace;
  return change.at == last.at + last.inserted.size() && !startsWord;
}

void EditText::Undo() {
  if (!CanUndo()) return;
  const Change& change = changes_[--done_];
  text_.replace(change.at, change.inserted.size(), change.removed);
  anchor_ = change.anchor;
  caret_ = change.caret;
  isInARow_ = false;
}

void EditText::Redo() {
  if (!CanRedo()) return;
  const Change& change = changes_[done_++];
  text_.replace(change.at, change.removed.size(), change.inserted);
  anchor_ = caret_ = change.at + change.inserted.size();
  isInARow_ = false;
}

// ---- Characters and words -----------------------------------------------------------------------

EditText::Place EditText::Whole(Place place) const {
  if (place == 0 || place >= text_.size()) return std::min(place, text_.size());
  auto at = static_cast<std::int32_t>(place);
  // Leaves the middle of a surrogate pair first, so that no pair is split even without an
  // iterator. The iterator then steps back over marks: between e and its combining accent, 1
  // becomes 0.
  U16_SET_CP_START(text_.data(), 0, at);
  UBreakIterator* characters = CharactersOf(text_);
  if (!characters || ubrk_isBoundary(characters, at)) return static_cast<Place>(at);
  return static_cast<Place>(ubrk_preceding(characters, at));
}

EditText::Place EditText::Next(Place from) const {
  // Also keeps the look at the unit after this one inside the text.
  if (from + 1 >= text_.size()) return text_.size();
  if (AreApart(text_[from], text_[from + 1])) return from + 1;
  UBreakIterator* characters = CharactersOf(text_);
  if (!characters) return from + 1;
  return static_cast<Place>(ubrk_following(characters, static_cast<std::int32_t>(from)));
}

EditText::Place EditText::Previous(Place from) const {
  if (from <= 1) return 0;
  if (AreApart(text_[from - 2], text_[from - 1])) return from - 1;
  UBreakIterator* characters = CharactersOf(text_);
  if (!characters) return from - 1;
  return static_cast<Place>(ubrk_preceding(characters, static_cast<std::int32_t>(from)));
}

EditText::Place EditText::NextWord(Place from) const {
  if (from >= text_.size()) return text_.size();
  const Kind kind = KindAt(text_, from);
  Place place = Next(from);
  // Passes the rest of this run, then the spaces after it: from 0 in "one  two" to 5. A break is
  // passed alone, so every line is a stop.
  while (kind != Kind::kBreak && place < text_.size() && KindAt(text_, place) == kind) {
    place = Next(place);
  }
  while (place < text_.size() && KindAt(text_, place) == Kind::kSpace) place = Next(place);
  return place;
}

EditText::Place EditText::PreviousWord(Place from) const {
  Place place = Previous(from);
  while (place > 0 && KindAt(text_, place) == Kind::kSpace) place = Previous(place);
  // The place is at the end only when the text is empty; there is no kind to ask for then.
  const Kind kind = place < text_.size() ? KindAt(text_, place) : Kind::kBreak;
  while (kind != Kind::kBreak && place > 0 && KindAt(text_, Previous(place)) == kind) {
    place = Previous(place);
  }
  return place;
}

EditText::Span EditText::WordAt(Place place) const {
  if (text_.empty()) return {0, 0};
  // At its end a word is still meant.
  if (place == text_.size() || (place > 0 && KindAt(text_, place) != Kind::kWord &&
                                KindAt(text_, Previous(place)) == Kind::kWord)) {
    // In "one two" place 3 is before the space but still means "one", 0 to 3.
    place = Previous(place);
  }
  const Kind kind = KindAt(text_, place);
  // Nothing is selected at a break, so a word never reaches into the next line.
  if (kind == Kind::kBreak) return {place, place};
  Place start = place;
  while (start > 0 && KindAt(text_, Previous(start)) == kind) start = Previous(start);
  Place end = Next(place);
  while (end < text_.size() && KindAt(text_, end) == kind) end = Next(end);
  return {start, end};
}

}  // namespace Platform
