/*
 * Breaks a text into lines and turns places in it into pixels and back. Update runs a Breaker over
 * the characters once; it starts a line at each break or, when wrapping, at the last word that no
 * longer fits, and aligns the lines at the end. The queries then read the finished lines, of which
 * there is at least one, even for an empty text. Update must run again after a change of the text,
 * because the lines hold places in it and a pointer to it is kept.
 */
#include "platform/controls/EditLayout.h"

#include <algorithm>

#include "platform/Controls.h"
#include "platform/drawing/TextDrawing.h"

namespace Platform {
namespace {

// Builds lines from characters.
class Breaker {
 public:
  Breaker(const EditText& text, Font& font, const EditStyle& style)
      : text_(text), font_(font), style_(style) {}

  std::vector<EditLayout::Line> Run() {
    const std::u16string& units = text_.Get();
    Begin(0);
    for (std::size_t at = 0; at < units.size();) {
      const std::size_t next = text_.Next(at);
      const bool isBreak = style_.hasLines && (units[at] == u'\r' || units[at] == u'\n');
      if (isBreak) {
        lines_.back().end = at;
        Begin(next);
      } else {
        Add(at, next);
      }
      at = next;
    }
    lines_.back().end = units.size();
    for (EditLayout::Line& line : lines_) Align(line);
    return std::move(lines_);
  }

 private:
  void Begin(std::size_t start) {
    lines_.emplace_back().start = start;
    // The edge at 0 lets an empty line have a width and a place for the caret. A finished line has
    // end - start + 1 edges.
    lines_.back().edges = {0};
    width_ = 0;
    wordStart_ = start;
  }

  // What stands for a character on the screen.
  std::u16string_view Shown(std::size_t at, std::size_t next) const {
    if (style_.isMasked) return u"\u2022";
    if (text_.Get()[at] == u'\t') return u"    ";
    return std::u16string_view(text_.Get()).substr(at, next - at);
  }

  void Add(std::size_t at, std::size_t next) {
    const std::u16string_view shown = Shown(at, next);
    const int advance = TextUnits(font_, shown);
    const bool isSpace = text_.Get()[at] == u' ' && !style_.isMasked;
    // Spaces may stand beyond the edge, so that no line begins with one that ended a word.
    const bool isFull = width_ + advance > style_.width * kPixelUnits;
    // A line takes at least one character, even one wider than the room.
    if (style_.wraps && isFull && !isSpace && at > lines_.back().start) {
      // The word begun last moves down whole: if the f of "ab cdef" is too much, the line ends at
      // 3 and c, d and e are added again below. A word that fills the line alone is split before
      // this character.
      const std::size_t start = wordStart_ > lines_.back().start ? wordStart_ : at;
      lines_.back().end = start;
      lines_.back().isWrapped = true;
      Cut(lines_.back(), start);
      Begin(start);
      for (std::size_t again = start; again < at;) {
        const std::size_t after = text_.Next(again);
        const std::u16string_view piece = Shown(again, after);
        Append(again, after, piece, TextUnits(font_, piece));
        again = after;
      }
    }
    Append(at, next, shown, advance);
    if (isSpace) wordStart_ = next;
  }

  void Append(std::size_t at, std::size_t next, std::u16string_view shown, int advance) {
    EditLayout::Line& line = lines_.back();
    // Inside a character nobody can stand.
    line.edges.insert(line.edges.end(), next - at - 1, line.edges.back());
    width_ += advance;
    // Only the sum is rounded, so errors don't pile up: three advances of 1.4 pixels give the
    // edges 1, 3 and 4.
    line.edges.push_back((width_ + kPixelUnits / 2) / kPixelUnits);
    line.shown += shown;
    lengths_.resize(next);
    // Units and what is shown differ in length, as a tab shows four spaces and a masked pair one
    // dot. Cut needs this to shorten both alike.
    lengths_[next - 1] = line.shown.size();
  }

  void Cut(EditLayout::Line& line, std::size_t end) const {
    line.edges.resize(end - line.start + 1);
    line.shown.resize(lengths_[end - 1]);
  }

  void Align(EditLayout::Line& line) const {
    const int room = std::max(style_.width - line.Width(), 0);
    if (style_.alignment == ES_CENTER) line.left = room / 2;
    if (style_.alignment == ES_RIGHT) line.left = std::max(room - 1, 0);  // the caret's pixel
  }

  const EditText& text_;
  Font& font_;
  const EditStyle& style_;
  std::vector<EditLayout::Line> lines_;
  std::vector<std::size_t> lengths_;  // of what is shown of a line up to the end of a character
  int width_ = 0;
  std::size_t wordStart_ = 0;
};

}  // namespace

void EditLayout::Update(const EditText& text, Font& font, const EditStyle& style) {
  text_ = &text;
  lines_ = Breaker(text, font, style).Run();
}

std::size_t EditLayout::LineOf(Place place) const {
  const auto after = std::ranges::upper_bound(lines_, place, {}, &Line::start);
  return static_cast<std::size_t>(after - lines_.begin()) - 1;
}

int EditLayout::Width() const {
  int widest = 0;
  for (const Line& line : lines_) widest = std::max(widest, line.left + line.Width());
  return widest;
}

EditLayout::Place EditLayout::PlaceAt(std::size_t index, int x) const {
  const Line& line = lines_[index];
  Place nearest = line.start;
  const Place end = EndOf(index);
  for (Place place = line.start; place < end;) {
    place = text_->Next(place);
    // Edges grow to the right, so the search ends once the next one is further away. Between 0 and
    // 10, x = 4 stays at 0 and x = 5 goes on to 10.
    if (line.X(place) - x > x - line.X(nearest)) break;
    nearest = place;
  }
  return nearest;
}

EditLayout::Place EditLayout::EndOf(std::size_t index) const {
  const Line& line = lines_[index];
  // The end of a wrapped line is the start of the next, where LineOf would put the caret; the last
  // place in this one is a character earlier.
  return line.isWrapped ? text_->Previous(line.end) : line.end;
}

}  // namespace Platform
