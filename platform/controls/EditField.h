// The window class "EDIT": a text field of one or several lines.
#pragma once

#include "platform/Controls.h"
#include "platform/controls/Control.h"
#include "platform/controls/EditLayout.h"

namespace Platform {

class EditField : public Control {
 public:
  explicit EditField(HWND window) : Control(window) {}

 protected:
  LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;

 private:
  using Place = EditText::Place;
  enum Timer : UINT_PTR { kBlinkTimer = 1, kDragTimer };
  enum class Drag { kNone, kCharacters, kWords };

  bool Has(DWORD style) const { return Style() & style; }
  bool IsReadOnly() const { return Has(ES_READONLY); }

  // The text
  void Create(const CREATESTRUCTW& creation);
  void SetText(LPCWSTR text);
  LRESULT GetText(std::size_t capacity, LPWSTR buffer) const;
  void Insert(std::u16string_view text, EditText::Cause cause);
  void Erase(Place from, Place to);
  void EraseBefore(bool word);
  void EraseAfter(bool word);
  void Copy() const;
  void Cut();
  void Paste();
  void Undo(bool again);
  void Changed();  // by the user; tells so, and is the last thing that a change does

  // The selection
  void GetSelection(DWORD* start, DWORD* end) const;
  void SetSelection(LONG_PTR start, LONG_PTR end);
  void SelectAll();
  void MoveTo(Place place, bool extends);

  // Keys
  void HandleKey(int key);
  void HandleCharacter(char16_t unit);
  void HandleLineKey(int key, bool shift);
  Place PlaceAfter(bool word) const;
  Place PlaceBefore(bool word) const;

  // The mouse
  void Press(POINT point, bool isDouble);
  void DragTo(POINT point);
  void EndDrag();
  Place PlaceAt(POINT point) const;

  // Place of the text
  RECT Room() const;  // of the text, in the client area
  void SetMargins(WPARAM which, LPARAM margins);
  void Arrange();
  void ScrollTo(int x, int line);
  void ScrollToCaret();
  void ScrollByBar(WORD code, int position);
  int RowsInSight() const;
  void PlaceBar();

  // The look
  void ShowCaret();  // and begins to blink anew
  void Blink();
  RECT CaretRect() const;
  Mood GetMood() const;
  void PaintFrame() const;
  void Paint(HDC context, const RECT& client) override;
  void PaintLine(HDC context, std::size_t index, int top, const RECT& room) const;

  EditText text_;
  EditLayout layout_;
  std::size_t limit_ = 0;  // units; 0: none
  char16_t pending_ = 0;   // the first half of a pair

  SIZE margins_{0, 0};  // left and right in it
  int rowHeight_ = 1;
  int scrollX_ = 0;
  int firstLine_ = 0;
  HWND bar_ = nullptr;

  bool isCaretShown_ = false;
  int wishedX_ = -1;  // where the caret would like to be when it moves up and down

  Drag drag_ = Drag::kNone;
  EditText::Span firstWord_;
  POINT mouse_{};
  DWORD lastDouble_ = 0;  // when the last double click was
};

}  // namespace Platform
