/*
 * Keeps the tree of rows and works out their sizes and places on demand. A changed size travels up
 * through SubtreeChanged, dropping the cached measures on its way, until a collapsed node stops it
 * or the root invalidates the sheet's layout. Places are found the other way round: GetTop asks
 * the parents up to the root, then adds the offsets in tops_. Drawing and hit testing go down from
 * the root and use the same offsets to skip rows. Mouse, menu and cursor calls a row doesn't
 * override go to the sheet.
 */
#include "framework/panes/CListSheetSlot.h"

#include <algorithm>

#include "framework/panes/CListSheet.h"

namespace Vantor {

// The tree

CListSheet* CListSheetSlot::GetSheet() const { return parent_ ? parent_->GetSheet() : nullptr; }

CListSheetSlot* CListSheetSlot::Previous(bool deep, bool toParent) {
  const std::uint32_t index = parent_ ? parent_->IndexOfChild(this) : 0;
  // Index 0 means the first child, but also a row without a parent, for which the result is null
  // either way.
  if (index == 0) return toParent ? parent_ : nullptr;
  CListSheetSlot* row = parent_->GetChild(index - 1);
  // With an expanded A holding A1 and A2, followed by B, the row above B is A2, not A.
  return deep ? row->FindLastShown() : row;
}

CListSheetSlot* CListSheetSlot::Next(bool deep, bool climb) {
  CListSheetNode* node = deep ? AsNode() : nullptr;
  if (node && node->IsExpanded() && node->HasChildren()) return node->GetChild(0);
  if (!parent_) return nullptr;
  const std::uint32_t next = parent_->IndexOfChild(this) + 1;
  if (next < parent_->CountChildren()) return parent_->GetChild(next);
  // The parent is asked with `deep` off; otherwise it would answer with its own first child again.
  // In a tree of A with A1 and A2, then B, A2 leads to A and from there to B.
  return climb ? parent_->Next(false, true) : nullptr;
}

CListSheetSlot* CListSheetSlot::FindLastShown() {
  CListSheetSlot* row = this;
  for (CListSheetNode* node = AsNode(); node && node->IsExpanded() && node->HasChildren();
       node = row->AsNode()) {
    row = node->GetChild(node->CountChildren() - 1);
  }
  return row;
}

bool CListSheetSlot::IsVisible() const {
  // The recursion ends at the root, which answers true; whether the root is expanded is checked by
  // its children. A row scrolled out of view still counts as visible.
  return parent_ && parent_->IsExpanded() && parent_->IsVisible();
}

void CListSheetSlot::Reveal() {
  if (!parent_) return;
  // The nearest node opens first, then those above it. A node may refuse in WillExpand, and the
  // row then stays hidden.
  parent_->SetExpanded(true);
  parent_->Reveal();
}

// Size and place

void CListSheetSlot::InvalidateSize() {
  measured_ = false;
  // This just marks the layout as out of date. Rows move when RelayoutRows is called.
  if (parent_) parent_->SubtreeChanged();
}

CPoint CListSheetSlot::GetSize() {
  if (!measured_) size_ = MeasureRow();
  measured_ = true;
  return size_;
}

// Goes up parent by parent to the root, so the result is in the sheet's coordinates. One collapsed
// node on the way makes it false.
bool CListSheetSlot::GetTop(std::int32_t& y) { return parent_ && parent_->GetChildTop(this, y); }

bool CListSheetSlot::GetRowRect(const CListSheet& sheet, CRect& rect) {
  std::int32_t top;
  if (!GetTop(top)) return false;
  rect = sheet.GetBand(top, GetSize().y);
  return true;
}

bool CListSheetSlot::GetTotalRect(const CListSheet& sheet, CRect& rect) {
  if (!GetRowRect(sheet, rect)) return false;
  // A row 20 high with two shown children of 20 each gives a rectangle 60 high.
  rect.bottom = rect.top + GetTotalSize().y;
  return true;
}

void CListSheetSlot::RedrawIfVisible(bool now) {
  CListSheet* sheet = IsVisible() ? GetSheet() : nullptr;
  if (sheet) sheet->RedrawRow(this, now);
}

// What the sheet does for them

void CListSheetSlot::DrawContent(CListSheet& sheet, const CRect& row, std::int32_t level) {
  // By default a row is just background. An override must paint the whole rectangle, because
  // DrawRow takes it out of the region to be erased.
  sheet.EraseRowRect(*this, row, level);
}

CMenu* CListSheetSlot::GetMenu(CListSheet& sheet, CPoint p, bool& selects) {
  return sheet.GetRowMenu(*this, p, selects);
}

CPoint CListSheetSlot::PlaceMenu(CListSheet& sheet, CPoint press) {
  return sheet.PlaceRowMenu(*this, press);
}

void CListSheetSlot::AdjustCursor(CListSheet& sheet, const CEventInfo& event, CPoint p) {
  sheet.AdjustRowCursor(*this, event, p);
}

void CListSheetSlot::AdjustContextCursor(CListSheet& sheet, const CEventInfo& event, CPoint p) {
  sheet.AdjustRowContextCursor(*this, event, p);
}

void CListSheetSlot::Click(CListSheet& sheet, const CMouseButtonEvent& event, CPoint p) {
  sheet.ClickRow(*this, event, p);
}

void CListSheetSlot::ContextClick(CListSheet& sheet, const CMouseButtonEvent& event, CPoint p) {
  sheet.ContextClickRow(*this, event, p);
}

bool CListSheetSlot::MultiClick(CListSheet& sheet, const CMouseButtonEvent& event,
                                std::uint32_t count, CPoint p) {
  return sheet.MultiClickRow(*this, event, count, p);
}

void CListSheetSlot::DrawRow(CListSheet& sheet, CRegion& region, std::int32_t top,
                             std::int32_t bottom, std::int32_t y, std::int32_t level) {
  const std::int32_t height = GetSize().y;
  // Both ends are half open: with a band from 100 to 200, a row from 80 to 100 is skipped, and so
  // is one that starts at 200.
  if (height < 1 || y >= bottom || y + height <= top) return;
  const CRect row = sheet.GetBand(y, height);
  DrawContent(sheet, row, level);
  region.Subtract(row, region);
}

CListSheetSlot* CListSheetSlot::FindRow(std::int32_t y, std::int32_t& top) {
  // For a row at 40 with height 20, 59 is a hit and 60 belongs to the next.
  return y >= top && y < top + GetSize().y ? this : nullptr;
}

// Nodes

void CListSheetNode::SetExpanded(bool expand) {
  if (expand == expanded_) return;
  // Loaded before WillExpand is asked, which by default decides by whether there are children.
  if (expand) EnsureChildren();
  if (!(expand ? WillExpand() : WillCollapse())) return;
  expanded_ = expand;
  try {
    // Goes to the parent directly, because SubtreeChanged tells it nothing once the node is
    // collapsed. The flag is already set, so what is measured from here on has the new state.
    NotifySubtreeChanged();
    expand ? DidExpand() : DidCollapse();
  } catch (...) {
    // If a hook throws, the node goes back to its former state. The parent's measures are already
    // dropped and will just be taken again.
    expanded_ = !expand;
    throw;
  }
}

void CListSheetNode::SetSelected(bool selected) {
  CListSheetSlot::SetSelected(selected);
  if (!SelectsChildren()) return;
  // Children of a collapsed node are marked too, so they are loaded even though they aren't shown.
  EnsureChildren();
  for (const auto& child : children_) child->SetSelected(selected);
}

// The rows below

bool CListSheetNode::EnsureChildren() {
  if (loaded_) return false;
  // Set before loading, so that a LoadChildren that counts the children doesn't start another
  // load. A failure resets it, and the next call tries again.
  loaded_ = true;
  try {
    // Removes the rows kept until now by ReloadChildren, or left by a load that failed halfway.
    DeleteChildren();
    LoadChildren(children_);
  } catch (...) {
    loaded_ = false;
    throw;
  }
  // Rows get their parent after loading, so during LoadChildren they can't reach the sheet through
  // it. None of them may be null.
  for (const auto& child : children_) Adopt(*child);
  SubtreeChanged();
  RedrawIfVisible(false);
  return true;
}

bool CListSheetNode::EnsureSubtree(bool onlyShown) {
  if (onlyShown && !expanded_) return false;
  bool loaded = EnsureChildren();
  for (const auto& child : children_) {
    CListSheetNode* node = child->AsNode();
    // No early end: the remaining children are visited even after one has loaded something.
    if (node && node->EnsureSubtree(onlyShown)) loaded = true;
  }
  return loaded;
}

void CListSheetNode::ResetChildren() {
  loaded_ = false;
  // Unlike ReloadChildren, this deletes the rows at once and leaves loading to the next call that
  // needs them.
  DeleteChildren();
  SubtreeChanged();
}

bool CListSheetNode::ReloadChildren() {
  loaded_ = false;
  return EnsureChildren();
}

void CListSheetNode::DeleteChildren() {
  CListSheet* sheet = GetSheet();
  while (!children_.empty()) {
    // The sheet is told while the row still exists. Rows below it are reported by the same method
    // from its destructor.
    if (sheet) sheet->RowRemoved(children_.back().get());
    children_.pop_back();
  }
}

std::uint32_t CListSheetNode::CountChildren() {
  // GetChild doesn't load, so callers count first.
  EnsureChildren();
  return static_cast<std::uint32_t>(children_.size());
}

std::uint32_t CListSheetNode::IndexOfChild(const CListSheetSlot* child) const {
  const auto found = std::ranges::find(children_, child, &std::unique_ptr<CListSheetSlot>::get);
  return found == children_.end() ? 0 : static_cast<std::uint32_t>(found - children_.begin());
}

void CListSheetNode::Relayout(bool relayout, bool redraw) {
  SubtreeChanged();
  CListSheet* sheet = relayout ? GetSheet() : nullptr;
  // Without `relayout` the caller can make several changes and then call RelayoutRows once.
  if (sheet) sheet->RelayoutRows(redraw);
}

void CListSheetNode::InsertChild(std::unique_ptr<CListSheetSlot> child, std::uint32_t index,
                                 bool relayout, bool redraw) {
  if (!child) return;
  // UINT32_MAX from AppendChild becomes the count, which is the end. Loading must come before the
  // insertion, since EnsureChildren deletes what is in the list.
  index = std::min(index, CountChildren());  // which may load them
  Adopt(*child);
  children_.insert(children_.begin() + index, std::move(child));
  Relayout(relayout, redraw);
}

void CListSheetNode::MoveChild(CListSheetSlot* child, std::uint32_t index, bool relayout,
                               bool redraw) {
  if (index >= CountChildren() || child->GetParent() != this) return;
  const auto from = children_.begin() + IndexOfChild(child);
  const auto to = children_.begin() + index;
  // The index is the final position. In A B C D, moving A to 2 gives B C A D, and moving D to 1
  // gives A D B C. The child must not be null.
  from < to ? std::rotate(from, from + 1, to + 1) : std::rotate(to, from, from + 1);
  Relayout(relayout, redraw);
}

void CListSheetNode::RemoveChild(CListSheetSlot* child, bool relayout, bool redraw) {
  // The parent is checked because IndexOfChild gives 0 for a stranger, which would remove the
  // first row.
  if (child && child->GetParent() == this) RemoveChildAt(IndexOfChild(child), relayout, redraw);
}

void CListSheetNode::RemoveChildAt(std::uint32_t index, bool relayout, bool redraw) {
  if (index >= CountChildren()) return;
  if (CListSheet* sheet = GetSheet()) sheet->RowRemoved(children_[index].get());
  children_.erase(children_.begin() + index);
  Relayout(relayout, redraw);
}

void CListSheetNode::DeleteAllChildren(bool relayout, bool redraw) {
  // Loading first sets loaded_, so the list stays empty instead of being filled at the next use.
  EnsureChildren();
  DeleteChildren();
  Relayout(relayout, redraw);
}

// Size and place

void CListSheetNode::SubtreeChanged() {
  childrenMeasured_ = false;
  // A collapsed node takes up just its own row, so nothing above it has changed.
  if (expanded_) NotifySubtreeChanged();
}

void CListSheetNode::NotifySubtreeChanged() {
  if (GetParent()) GetParent()->SubtreeChanged();
}

void CListSheetNode::MeasureChildren() {
  EnsureChildren();
  if (childrenMeasured_) return;
  // One entry more than there are children: heights of 20, 30 and 20 give 0, 20, 50, 70. Without
  // children the 0 remains, so back() is valid.
  tops_.assign(1, 0);
  subtreeWidth_ = 0;
  for (const auto& child : children_) {
    const CPoint size = child->GetTotalSize();
    tops_.push_back(tops_.back() + size.y);
    subtreeWidth_ = std::max(subtreeWidth_, size.x);
  }
  // Set last, since measuring a child may load rows below it, which clears the flag.
  childrenMeasured_ = true;
}

CPoint CListSheetNode::GetSubtreeSize() {
  MeasureChildren();
  return {subtreeWidth_, tops_.back()};
}

CPoint CListSheetNode::GetTotalSize() {
  const CPoint own = GetSize();
  if (!expanded_) return own;
  const CPoint below = GetSubtreeSize();
  // A row of 100 by 20 over a subtree of 140 by 70 gives 140 by 90.
  return {std::max(own.x, below.x), own.y + below.y};
}

bool CListSheetNode::GetChildrenTop(std::int32_t& y) {
  if (!GetTop(y)) return false;
  y += GetSize().y;
  return true;
}

bool CListSheetNode::GetChildrenRect(const CListSheet& sheet, CRect& rect) {
  std::int32_t top;
  if (!expanded_ || !GetChildrenTop(top)) return false;
  rect = sheet.GetBand(top, GetSubtreeSize().y);
  return true;
}

bool CListSheetNode::GetChildTop(const CListSheetSlot* child, std::int32_t& y) {
  if (!expanded_ || !GetChildrenTop(y)) return false;
  MeasureChildren();
  // With the node's row at 100 and 20 high, a child with offset 50 is at 170.
  y += tops_[IndexOfChild(child)];
  return true;
}

void CListSheetNode::DrawRow(CListSheet& sheet, CRegion& region, std::int32_t top,
                             std::int32_t bottom, std::int32_t y, std::int32_t level) {
  CListSheetSlot::DrawRow(sheet, region, top, bottom, y, level);
  // The children are drawn even when the node's own row lies above the band.
  if (expanded_) DrawChildren(sheet, region, top, bottom, y + GetSize().y, level + 1);
}

void CListSheetNode::DrawChildren(CListSheet& sheet, CRegion& region, std::int32_t top,
                                  std::int32_t bottom, std::int32_t y, std::int32_t level) {
  MeasureChildren();
  // Finds the first child that ends below the top of the band. With offsets 0, 20, 50, 70, y at
  // 100 and the band from 130, 30 is looked up, 50 is found, and child 1 comes first. Starting at
  // the second entry keeps the index from going below 0.
  const auto first = std::upper_bound(tops_.begin() + 1, tops_.end(), top - y);
  for (auto i = first - tops_.begin() - 1; i < std::ssize(children_) && y + tops_[i] < bottom;
       ++i) {
    children_[i]->DrawRow(sheet, region, top, bottom, y + tops_[i], level);
  }
}

CListSheetSlot* CListSheetNode::FindRow(std::int32_t y, std::int32_t& top) {
  if (CListSheetSlot* row = CListSheetSlot::FindRow(y, top)) return row;
  if (!expanded_) return nullptr;
  top += GetSize().y;
  return FindInChildren(y, top);
}

CListSheetSlot* CListSheetNode::FindInChildren(std::int32_t y, std::int32_t& top) {
  MeasureChildren();
  if (y < top || y >= top + tops_.back()) return nullptr;
  // With offsets 0, 20, 50, 70, a `top` of 100 and y at 155, 55 lies before 70, so child 2 is
  // asked with its top at 150. Children without height share an offset with the next one and are
  // passed over. The check above keeps the index within the list.
  const auto next = std::upper_bound(tops_.begin(), tops_.end(), y - top);
  const auto index = next - tops_.begin() - 1;
  top += tops_[index];
  return children_[index]->FindRow(y, top);
}

// The root

bool CListSheetRoot::GetTop(std::int32_t& y) {
  // Here the climb of GetTop through the parents ends.
  y = sheet_->GetContent().top;
  return true;
}

// A sheet can thus supply its topmost rows without a root class of its own.
void CListSheetRoot::LoadChildren(Children& children) { sheet_->LoadRootRows(children); }
void CListSheetRoot::NotifySubtreeChanged() { sheet_->InvalidateLayout(); }

}  // namespace Vantor
