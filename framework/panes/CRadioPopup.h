// A pop-up menu that stays in sight and shows its choice: the system's drop-down list. One of its
// items is current; they are numbered from 1, and 0 is none.
//
//   popup->AddItem("$$$/Options/Heal/Off=Off", false, false);
//   popup->SetValue(1, false);  // tells nobody
//
// A choice by the user comes from the event loop as a CValMsg<std::uint32_t>. Disabled items and
// separators can't be chosen.
#pragma once

#include <memory>
#include <vector>

#include "framework/draw/CIcon.h"
#include "framework/panes/CRadioPort.h"
#include "framework/panes/CSystemControl.h"

namespace Vantor {

class CRadioPopup;

// The layout language's names.
enum ERadioOption : std::uint32_t {
  kRadio_NoOptions = 0,
  kRadio_CustomItems = 1,  // by their own Draw, where a subclass has one
  kRadio_ReportAll = 2,    // also a choice that changes nothing
};

class CRadioPopupItem {
 public:
  enum Flag : std::uint32_t { kDisabled = 1, kSeparator = 2 };

  explicit CRadioPopupItem(CRadioPopup* owner, const CString& text = {}, std::uint32_t flags = 0);
  CRadioPopupItem(const CRadioPopupItem&) = delete;
  CRadioPopupItem& operator=(const CRadioPopupItem&) = delete;
  virtual ~CRadioPopupItem() = default;

  const CString& GetText() const { return text_; }
  bool IsEnabled() const { return !(flags_ & kDisabled); }
  bool IsSeparator() const { return flags_ & kSeparator; }
  bool IsSelectable() const { return !flags_; }
  std::uint64_t GetData() const { return data_; }

  virtual void SetText(const CString& text, bool redraw);  // localised
  virtual void SetEnabled(bool enabled, bool redraw);
  virtual void SetIcon(const CIcon& icon, bool redraw);
  virtual void SetIconSpace(std::uint32_t pixels, bool redraw);  // from the icon's left to the text
  virtual void SetIndent(std::uint32_t pixels, bool redraw);     // in the open list
  virtual void SetData(std::uint64_t data) { data_ = data; }     // the client's own

  // Icon and text, as all items look that have no look of their own.
  void DrawPlain(CRadioPort& port, const CRect& rect, const DRAWITEMSTRUCT& request) const;
  virtual void Draw(CRadioPort& port, const CRect& rect, const DRAWITEMSTRUCT& request) {
    DrawPlain(port, rect, request);
  }

 private:
  void Changed(bool redraw);

  CRadioPopup* owner_;
  std::uint32_t flags_;
  CString text_;
  CIcon icon_;
  std::uint32_t indent_ = 0;
  std::uint32_t iconSpace_ = 0;
  std::uint64_t data_ = 0;
};

class CRadioPopup : public CSystemControl {
 public:
  CRadioPopup(CView* parent, CViewParams& params);
  ~CRadioPopup() override { Dispose(); }

  virtual std::uint32_t GetValue() const { return value_; }
  virtual CRadioPopupItem* GetCurrentItem() const { return GetItem(value_); }
  virtual void SetValue(std::uint32_t number, bool redrawNow);

  virtual std::uint32_t GetItemCount() const { return static_cast<std::uint32_t>(items_.size()); }
  virtual CRadioPopupItem* GetItemAt(std::uint32_t index) const;  // from 0; null beyond the last
  virtual CRadioPopupItem* GetItem(std::uint32_t number) const;
  virtual std::uint32_t IndexOfItem(
      const CRadioPopupItem* item) const;  // 0 also when it isn't there
  virtual std::uint32_t NumberOfItem(const CRadioPopupItem* item) const;
  virtual bool IsItemEnabled(std::uint32_t number) const;
  virtual bool IsItemSeparator(std::uint32_t number) const;
  virtual bool IsItemSelectable(std::uint32_t number) const;
  virtual CString GetItemText(std::uint32_t number) const;
  virtual std::uint64_t GetItemData(std::uint32_t number) const;
  virtual void SetItemText(std::uint32_t number, const CString& text, bool redraw);
  virtual void SetItemEnabled(std::uint32_t number, bool enabled, bool redraw);
  virtual void SetItemData(std::uint32_t number, std::uint64_t data);

  // `sync` shows the current item again, which keeps its place among the others: for the last of
  // several changes. Numbers that are too large stand for the end.
  void AddItem(const CString& text, bool sync, bool redraw);
  virtual void AppendItem(std::unique_ptr<CRadioPopupItem> item, bool sync, bool redraw);
  virtual void PrependItem(std::unique_ptr<CRadioPopupItem> item, bool sync, bool redraw);
  virtual void InsertItem(std::unique_ptr<CRadioPopupItem> item, std::uint32_t number, bool sync,
                          bool redraw);
  virtual void RemoveItem(std::uint32_t number, bool sync, bool redraw);
  virtual void RemoveAllItems(bool sync, bool redraw);
  virtual void SyncSelection(bool redraw);
  virtual void ItemChanged(std::uint32_t number, bool redraw);

  virtual void SetDropdownWidth(std::int32_t width);
  bool IsOpen() const;

  CPoint GetNaturalSize() const override;
  void ResizeWithParent(const CRect& delta) override;
  bool HandleDrawItem(const DRAWITEMSTRUCT& request) override { return DrawItem(request); }

 protected:
  // Of another kind of native list; see CSystemControl::CreateNative.
  CRadioPopup(CView* parent, CViewParams& params, std::uint32_t radioOptions, DWORD style,
              std::uint32_t signature);

  virtual bool DrawItem(const DRAWITEMSTRUCT& request);
  virtual void SendSelectionMessage(std::uint32_t start, std::uint32_t former,
                                    std::uint32_t present, bool tracking, bool post);
  void StoreValue(std::uint32_t number) { value_ = number; }  // and shows nothing

  void Dispose() override;
  bool HandleNotification(std::uint16_t notification) override;
  LRESULT HandleKeyMessage(const NativeMessage& message) override;
  bool NeedsKeys() const override { return IsOpen(); }

 private:
  LRESULT Send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const;
  void InsertNativeItem(std::uint32_t index);
  void FitNativeHeight();

  std::uint32_t GetHighlighted() const;  // in the native list
  void SetHighlighted(std::uint32_t number);
  void ShowItem(std::uint32_t number);  // there, without making it current
  std::uint32_t FindSelectableFrom(std::uint32_t number, std::uint32_t former) const;
  void Highlighted();
  void Chosen();
  void ChoiceCancelled();
  void Closed();
  void Choose(std::uint32_t number);

  std::vector<std::unique_ptr<CRadioPopupItem>> items_;
  std::uint32_t options_;
  std::uint32_t value_ = 0;
  bool keyWentToList_ = false;  // the key that is down was pressed in the open list

  // While the list is open.
  std::uint32_t openingValue_ = 0;
  std::uint32_t lastSelectable_ = 0;  // that was highlighted
  bool cancelled_ = false;
};

template <>
class CPaneBuilder<CRadioPopup> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
