// The text of a field that a user edits: its selection, its characters and words, and what can be
// undone. Places are counted in units of UTF-16 and always lie between whole characters, accents
// and all.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Platform {

class EditText {
 public:
  using Place = std::size_t;
  using Span = std::pair<Place, Place>;

  const std::u16string& Get() const { return text_; }
  void Reset(std::u16string text);  // with the caret at its start, and nothing to undo

  Place Anchor() const { return anchor_; }
  Place Caret() const { return caret_; }
  Span Selection() const { return std::minmax(anchor_, caret_); }
  bool HasSelection() const { return anchor_ != caret_; }
  std::u16string_view Selected() const;
  void Select(Place anchor, Place caret);  // from where it stays to where it moves

  // Puts a text in the place of another. Single keys in a row are undone together, word by word.
  enum class Cause { kKey, kOther };
  void Replace(Span span, std::u16string_view text, Cause cause);

  bool CanUndo() const { return done_ > 0; }
  bool CanRedo() const { return done_ < changes_.size(); }
  void Undo();
  void Redo();

  Place Next(Place from) const;
  Place Previous(Place from) const;
  Place NextWord(Place from) const;      // where the next one starts
  Place PreviousWord(Place from) const;  // where this one or the one before starts
  Span WordAt(Place place) const;        // or the gap between two

 private:
  struct Change {
    Place at;
    std::u16string removed;
    std::u16string inserted;
    Place anchor;  // before it
    Place caret;
  };

  Place Whole(Place place) const;
  bool Continues(const Change& change) const;

  std::u16string text_;
  Place anchor_ = 0;
  Place caret_ = 0;
  std::vector<Change> changes_;
  std::size_t done_ = 0;   // changes_[0, done_) are in the text
  bool isInARow_ = false;  // the last thing that happened was a key's change
};

}  // namespace Platform
