// The window class "COMBOBOX". The list that drops down is a window of its own that only draws: the
// field has the keyboard and the mouse while it is open.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/Controls.h"
#include "platform/controls/Control.h"

namespace Platform {

class ComboBox : public Control {
 public:
  explicit ComboBox(HWND window) : Control(window) {}

  static void RegisterParts();

 private:
  // From the list's window, so that the field lives as long as it is needed.
  enum ListMessage : UINT { kPaintList = WM_APP - 2, kScrollList };
  static constexpr int kBorder = 3;  // around the field
  static constexpr LPCWSTR kListClass = u"ComboLBox";

  struct Item {
    std::u16string text;
    ULONG_PTR data = 0;
  };

  LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
  std::optional<LRESULT> HandleContents(UINT message, WPARAM wParam, LPARAM lParam);
  void HandleEdit(WORD notice);
  void HandleMouse(UINT message, WPARAM keys, LPARAM place);
  bool IsEditable() const { return (Style() & CBS_DROPDOWNLIST) == CBS_DROPDOWN; }
  bool IsOwnerDrawn() const { return Style() & (CBS_OWNERDRAWFIXED | CBS_OWNERDRAWVARIABLE); }
  int Count() const { return static_cast<int>(items_.size()); }

  // The items and the one that is chosen
  LRESULT Insert(int index, LPCWSTR text);
  LRESULT Remove(int index);
  void Clear();
  LRESULT SetCurrent(int index);
  void ShowInField(int index);  // where it can be edited
  std::u16string_view TextOf(int index) const;
  LRESULT SetItemHeight(int which, int height);

  // Keys
  bool HandleKey(int key, bool alt);
  void HandleCharacter(char16_t character);
  void GoTo(int index);  // by a key

  // The list
  bool IsOpen() const { return list_ != nullptr; }
  void Open();
  void Close(bool chosen);
  void DropWindow();
  RECT PlaceOfList();
  int MeasureRow() const;
  int RowsInSight() const;
  int ItemAt(POINT point) const;  // of the field's client area; -1: none
  void Highlight(int index);
  void ScrollTo(int first);
  void ScrollByBar(WORD code, int position);
  bool IsOnBar(POINT point) const;
  void PassToBar(UINT message, WPARAM keys, POINT point) const;
  static LRESULT CALLBACK ListProcedure(HWND, UINT message, WPARAM, LPARAM);

  // The look
  RECT FieldRect() const;
  void Paint(HDC context, const RECT& client) override;
  void PaintList();
  void PaintItem(HDC context, int index, const RECT& rect, UINT state) const;
  LRESULT AskParent(UINT message, void* record) const;

  std::vector<Item> items_;
  int current_ = -1;    // while the list is open: the one that is highlighted
  int before_ = -1;     // the one to go back to
  int itemHeight_ = 0;  // 0: the font's
  int mostRows_ = 32;
  int listWidth_ = 0;
  bool opensByDown_ = false;

  HWND edit_ = nullptr;  // the text that can be edited
  HWND list_ = nullptr;
  HWND bar_ = nullptr;  // in the list
  int rowHeight_ = 1;
  int first_ = 0;
  bool usedByMouse_ = false;  // the release of the press that opened the list chooses nothing
  bool isClosing_ = false;
  bool isSettingText_ = false;
};

}  // namespace Platform
