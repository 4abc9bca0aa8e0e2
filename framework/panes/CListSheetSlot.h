// The rows of a list sheet: a tree of records that the sheet shows as an indented outline.
//
//   class Layer : public CListSheetSlot {
//     CPoint MeasureRow() override ...
//     void DrawContent(CListSheet& sheet, const CRect& row, std::int32_t level) override ...
//   };
//
// A node owns the rows below it. They are loaded when they are first needed, and shown while it is
// expanded. The root itself is not seen.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "framework/draw/CRegion.h"
#include "framework/foundation/Geometry.h"

namespace Vantor {

class CCommandMessage;
class CKeyboardMessage;
class CListSheet;
class CListSheetNode;
class CListSheetRoot;
class CMenu;
class CMenuMessage;
class CValueMessage;
struct CEventInfo;
struct CMouseButtonEvent;

class CListSheetSlot {
 public:
  CListSheetSlot() = default;
  CListSheetSlot(const CListSheetSlot&) = delete;
  CListSheetSlot& operator=(const CListSheetSlot&) = delete;
  virtual ~CListSheetSlot() = default;

  // ---- The tree ----

  virtual CListSheetNode* AsNode() { return nullptr; }
  virtual CListSheetRoot* AsRoot() { return nullptr; }
  CListSheetNode* GetParent() const { return parent_; }  // null for the root, or outside every tree
  virtual CListSheet* GetSheet() const;
  // The sibling before, or, `deep`, the row just above as it is shown. The first one's is the
  // parent when asked for.
  CListSheetSlot* Previous(bool deep, bool toParent);
  // The sibling after, or, `deep`, the first child. The last one's is that of the parent when it
  // may climb.
  CListSheetSlot* Next(bool deep, bool climb);

  CListSheetSlot* FindLastShown();  // of this row and those that are shown below it

  bool IsSelected() const { return selected_; }
  virtual void SetSelected(bool selected) { selected_ = selected; }
  virtual bool IsVisible() const;  // all above it are expanded
  void Reveal();

  // ---- Size and place ----

  void InvalidateSize();
  CPoint GetSize();                                    // of the row alone
  virtual CPoint GetTotalSize() { return GetSize(); }  // with what is shown below it
  virtual bool GetTop(std::int32_t& y);                // false: it isn't shown
  bool GetRowRect(const CListSheet& sheet, CRect& rect);
  bool GetTotalRect(const CListSheet& sheet, CRect& rect);
  void RedrawIfVisible(bool now);

  // ---- What rows are made of ----

  virtual CPoint MeasureRow() = 0;
  // The level is 0 for the topmost rows, for the indentation.
  virtual void DrawContent(CListSheet& sheet, const CRect& row, std::int32_t level);

  // Points are from the top left of the row. The sheet does what is not overridden.
  virtual bool GetHotPart(CPoint, std::int32_t& /*part*/) { return true; }
  virtual CMenu* GetMenu(CListSheet& sheet, CPoint p, bool& selects);
  virtual CPoint PlaceMenu(CListSheet& sheet, CPoint press);  // both in the sheet's coordinates
  virtual void AdjustCursor(CListSheet& sheet, const CEventInfo& event, CPoint p);
  virtual void AdjustContextCursor(CListSheet& sheet, const CEventInfo& event, CPoint p);
  virtual void Click(CListSheet& sheet, const CMouseButtonEvent& event, CPoint p);
  virtual void ContextClick(CListSheet& sheet, const CMouseButtonEvent& event, CPoint p);
  virtual bool MultiClick(CListSheet& sheet, const CMouseButtonEvent& event, std::uint32_t count,
                          CPoint p);
  virtual bool HandleMenu(const CMenuMessage&) { return false; }
  virtual bool HandleCommand(const CCommandMessage&) { return false; }
  virtual bool HandleValue(const CValueMessage&) { return false; }
  virtual bool HandleKey(const CKeyboardMessage&) { return false; }

  // ---- For the sheet ----

  // Draws what lies between two heights, and takes it out of the region.
  virtual void DrawRow(CListSheet& sheet, CRegion& region, std::int32_t top, std::int32_t bottom,
                       std::int32_t y, std::int32_t level);
  // The row at a height; `top` is that of this one, and becomes that of the row found.
  virtual CListSheetSlot* FindRow(std::int32_t y, std::int32_t& top);

 private:
  friend class CListSheetNode;

  CListSheetNode* parent_ = nullptr;
  CPoint size_;
  bool measured_ = false;
  bool selected_ = false;
};

class CListSheetNode : public CListSheetSlot {
 public:
  using Children = std::vector<std::unique_ptr<CListSheetSlot>>;

  ~CListSheetNode() override { DeleteChildren(); }

  CListSheetNode* AsNode() override { return this; }

  bool IsExpanded() const { return expanded_; }
  void SetExpanded(bool expand);  // a node without children stays as it is
  virtual bool SelectsChildren() const { return false; }
  void SetSelected(bool selected) override;

  // ---- The rows below ----
  // Each operation loads them first. With `relayout` the sheet puts its rows in order again.

  bool AreChildrenLoaded() const { return loaded_; }
  bool EnsureChildren();                                      // true: they have been loaded now
  bool EnsureAllChildren() { return EnsureSubtree(false); }   // and theirs
  bool EnsureShownChildren() { return EnsureSubtree(true); }  // of nodes that are expanded
  void ResetChildren();                                       // they will be loaded anew
  bool ReloadChildren();
  bool HasChildren() { return CountChildren() > 0; }
  std::uint32_t CountChildren();
  CListSheetSlot* GetChild(std::uint32_t index) const { return children_[index].get(); }
  std::uint32_t IndexOfChild(const CListSheetSlot* child) const;  // 0 also when it isn't there

  void InsertChild(std::unique_ptr<CListSheetSlot> child, std::uint32_t index, bool relayout,
                   bool redraw);
  void AppendChild(std::unique_ptr<CListSheetSlot> child, bool relayout, bool redraw) {
    InsertChild(std::move(child), UINT32_MAX, relayout, redraw);
  }
  void PrependChild(std::unique_ptr<CListSheetSlot> child, bool relayout, bool redraw) {
    InsertChild(std::move(child), 0, relayout, redraw);
  }
  void MoveChild(CListSheetSlot* child, std::uint32_t index, bool relayout, bool redraw);
  void RemoveChild(CListSheetSlot* child, bool relayout, bool redraw);
  void RemoveChildAt(std::uint32_t index, bool relayout, bool redraw);
  void DeleteAllChildren(bool relayout, bool redraw);

  // ---- Size and place ----

  void SubtreeChanged();  // a row below has another size
  CPoint GetSubtreeSize();
  CPoint GetTotalSize() override;
  bool GetChildTop(const CListSheetSlot* child, std::int32_t& y);
  bool GetChildrenRect(const CListSheet& sheet, CRect& rect);  // false: they aren't shown

  void DrawRow(CListSheet& sheet, CRegion& region, std::int32_t top, std::int32_t bottom,
               std::int32_t y, std::int32_t level) override;
  void DrawChildren(CListSheet& sheet, CRegion& region, std::int32_t top, std::int32_t bottom,
                    std::int32_t y, std::int32_t level);
  CListSheetSlot* FindRow(std::int32_t y, std::int32_t& top) override;
  CListSheetSlot* FindInChildren(std::int32_t y, std::int32_t& top);

 protected:
  void DeleteChildren();  // and tells the sheet of each

  virtual void LoadChildren(Children&) {}
  virtual bool WillExpand() { return HasChildren(); }
  virtual void DidExpand() {}
  virtual bool WillCollapse() { return true; }
  virtual void DidCollapse() {}
  virtual bool GetChildrenTop(std::int32_t& y);
  virtual void NotifySubtreeChanged();

 private:
  void Adopt(CListSheetSlot& child) { child.parent_ = this; }
  bool EnsureSubtree(bool onlyShown);
  void Relayout(bool relayout, bool redraw);
  void MeasureChildren();

  Children children_;
  std::vector<std::int32_t> tops_;  // of the children below the node's row, and the end of the last
  std::int32_t subtreeWidth_ = 0;
  bool childrenMeasured_ = false;
  bool loaded_ = false;
  bool expanded_ = false;
};

class CListSheetRoot : public CListSheetNode {
 public:
  explicit CListSheetRoot(CListSheet* sheet) : sheet_(sheet) {}
  ~CListSheetRoot() override { DeleteChildren(); }  // while it still knows its sheet

  CListSheetRoot* AsRoot() override { return this; }
  CListSheet* GetSheet() const override { return sheet_; }
  bool IsVisible() const override { return true; }
  bool GetTop(std::int32_t& y) override;
  CPoint MeasureRow() override { return {}; }

 protected:
  void LoadChildren(Children& children) override;
  bool GetChildrenTop(std::int32_t& y) override { return GetTop(y); }
  void NotifySubtreeChanged() override;

 private:
  CListSheet* sheet_;
};

}  // namespace Vantor
