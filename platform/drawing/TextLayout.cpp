// DrawTextW: lines broken, marked with mnemonics and placed in a rectangle.
#include <string>

#include "platform/drawing/TextDrawing.h"

using namespace Platform;

namespace {

// Larger than any index, so the range tests on a mnemonic need no case of their own for it.
constexpr std::size_t kNoMnemonic = std::u16string::npos;

// A line as it is shown, without marks. `mnemonic` counts from the start of this line, not of the
// whole text, and `width` must be measured again whenever `text` changes.
struct Line {
  std::u16string text;
  std::size_t mnemonic = kNoMnemonic;  // the character to underline
  int width = 0;
};

// Does all its work in the constructor and draws nothing. The marks go first, so that breaks,
// widths and the mnemonic's place all refer to the text as shown. Even an empty text gives one
// line, which is why `lines_.back()` may be used.
class Layout {
 public:
  Layout(HDC context, std::u16string_view text, int width, UINT format)
      : font_(SelectedFont(context)), format_(format), wrapWidth_(width) {
    const std::u16string shown = TakeMnemonic(text);
    if (format & DT_SINGLELINE) {
      AddLine(shown, 0, shown.size());
    } else {
      BreakAtReturns(shown);
    }
    // Only the last line gets dots. When the caller asks for the size, the text stays whole, so
    // that the answer has room for all of it.
    if (format & DT_END_ELLIPSIS && !(format & DT_CALCRECT)) Shorten(lines_.back());
  }

  const std::vector<Line>& Lines() const { return lines_; }
  int Height() const { return static_cast<int>(lines_.size()) * font_.Height(); }
  int Width() const {
    int widest = 0;
    for (const Line& line : lines_) widest = std::max(widest, line.width);
    return widest;
  }

 private:
  // Removes the marks, "&", of which two stand for one that is shown. The last mark wins.
  std::u16string TakeMnemonic(std::u16string_view text) {
    if (format_ & DT_NOPREFIX) return std::u16string(text);
    std::u16string shown;
    for (std::size_t i = 0; i < text.size(); ++i) {
      // "&File && E&xit" becomes "File & Exit" with the mnemonic at 8, the "x": the first mark set
      // it to 0, the pair only left one "&", and the last mark replaced the 0.
      if (text[i] == u'&' && i + 1 < text.size()) {
        ++i;
        if (text[i] != u'&') mnemonic_ = shown.size();
      } else if (text[i] == u'&') {
        // A mark at the very end has no character to belong to and is dropped.
        break;
      }
      shown += text[i];
    }
    // The marks are still taken out; only the underline is left off.
    if (format_ & DT_HIDEPREFIX) mnemonic_ = kNoMnemonic;
    return shown;
  }

  void AddLine(const std::u16string& text, std::size_t begin, std::size_t end) {
    Line line{text.substr(begin, end - begin), kNoMnemonic, 0};
    line.width = TextWidth(font_, line.text);
    // Just the line that holds the character gets the mnemonic, counted from its own start.
    if (mnemonic_ >= begin && mnemonic_ < end) line.mnemonic = mnemonic_ - begin;
    lines_.push_back(std::move(line));
  }

  void BreakAtReturns(const std::u16string& text) {
    std::size_t begin = 0;
    while (true) {
      const std::size_t end = std::min(text.find_first_of(u"\r\n", begin), text.size());
      if (format_ & DT_WORDBREAK) {
        BreakAtWords(text, begin, end);
      } else {
        AddLine(text, begin, end);
      }
      if (end == text.size()) return;
      // A return with a line feed is one break, either alone is one too. A break at the very end
      // leaves an empty last line: "a\n" gives "a" and "".
      begin = end + (text.compare(end, 2, u"\r\n") == 0 ? 2 : 1);
    }
  }

  // Lines take words for as long as they fit; a word that never does stands alone. The space at
  // which a line breaks is not shown.
  void BreakAtWords(const std::u16string& text, std::size_t begin, std::size_t end) {
    std::size_t lineEnd = begin;  // what is sure to fit
    std::size_t position = begin;
    while (position < end) {
      const std::size_t wordEnd = std::min(text.find(u' ', position), end);
      // Measures the line from its start, not word by word, so that the spaces count and rounding
      // happens once.
      const int width = TextWidth(font_, std::u16string_view(text).substr(begin, wordEnd - begin));
      // With room for five equal letters, "ab cd ef" takes "ab cd", finds the whole too wide, adds
      // the first five characters and tries "ef" again on a new line. The second condition lets
      // the first word of a line pass at any width; without it the loop would add empty lines
      // forever.
      if (width > wrapWidth_ && lineEnd > begin) {
        AddLine(text, begin, lineEnd);
        begin = position;
        lineEnd = begin;
        continue;
      }
      lineEnd = wordEnd;
      position = std::min(wordEnd + 1, end);
    }
    // Goes up to `end`, not `lineEnd`, so spaces at the end of a paragraph stay, and an empty
    // paragraph still gets its line.
    AddLine(text, begin, end);
  }

  // Drops units from the end until the rest fits together with the dots. Where not even the dots
  // fit, they are all that remains.
  void Shorten(Line& line) {
    if (line.width <= wrapWidth_) return;
    const int ellipsis = TextWidth(font_, u"...");
    while (!line.text.empty() && TextWidth(font_, line.text) + ellipsis > wrapWidth_) {
      line.text.pop_back();
    }
    // Must be tested before the dots are added, or the underline of a removed character would land
    // on a dot.
    if (line.mnemonic >= line.text.size()) line.mnemonic = kNoMnemonic;
    line.text += u"...";
    line.width = TextWidth(font_, line.text);
  }

  Font& font_;
  UINT format_;
  int wrapWidth_;
  std::size_t mnemonic_ = kNoMnemonic;
  std::vector<Line> lines_;
};

void DrawLayout(HDC context, const Layout& layout, const RECT& rect, int top, UINT format) {
  Font& font = SelectedFont(context);
  // Text that fits keeps the pixels that its letters reach beyond their own width.
  const bool fits =
      layout.Width() <= rect.right - rect.left && layout.Height() <= rect.bottom - rect.top;
  const RECT within = fits || format & DT_NOCLIP ? kEverywhere : rect;
  int baseline = top + font.Ascent();
  for (const Line& line : layout.Lines()) {
    int left = rect.left;
    if (format & DT_CENTER) {
      // A line wider than the rectangle sticks out evenly: 120 in a width of 100 starts 10 to the
      // left of it.
      left = rect.left + (rect.right - rect.left - line.width) / 2;
    } else if (format & DT_RIGHT) {
      left = rect.right - line.width;
    }
    DrawRun(context, line.text, {left, baseline}, within);
    if (line.mnemonic != kNoMnemonic) {
      const std::u16string_view text = line.text;
      // Finds the character by measuring the text before it, from the same left edge that DrawRun
      // was given.
      const int begin = left + TextWidth(font, text.substr(0, line.mnemonic));
      const int width = TextWidth(font, text.substr(line.mnemonic, 1));
      DrawTextRule(context, begin, begin + width, baseline + 1, within);
    }
    baseline += font.Height();
  }
}

}  // namespace

int DrawTextW(HDC context, LPCWSTR text, int length, RECT* rect, UINT format) {
  // A length of -1 means that the text ends with a zero; anything below is refused.
  if (!context || !text || !rect || length < -1) return 0;
  const std::u16string_view view =
      length < 0 ? std::u16string_view(text)
                 : std::u16string_view(text, static_cast<std::size_t>(length));
  const Layout layout(context, view, Sum(rect->right, -std::int64_t{rect->left}), format);
  const int height = layout.Height();
  // Only measures: the upper left corner stays, the other one moves to enclose the lines, and
  // nothing is drawn.
  if (format & DT_CALCRECT) {
    rect->right = Sum(rect->left, layout.Width());
    rect->bottom = Sum(rect->top, height);
    return height;
  }
  const RECT pixels = Canvas(context).ToPixels(*rect);
  int top = pixels.top;
  // Vertical placement counts for single lines only; other text starts at the top.
  if (format & DT_SINGLELINE && format & DT_VCENTER) {
    top += (pixels.bottom - pixels.top - height) / 2;
  } else if (format & DT_SINGLELINE && format & DT_BOTTOM) {
    top = pixels.bottom - height;
  }
  DrawLayout(context, layout, pixels, top, format);
  return top - pixels.top + height;
}
