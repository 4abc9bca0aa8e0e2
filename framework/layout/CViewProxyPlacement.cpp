// Where the views of a layout come to lie.
#include <algorithm>
#include <cmath>

#include "framework/layout/CViewProxy.h"

namespace Vantor {
namespace {

// Measures the tree of proxies and then places it. ComputeSize works from the leaves up and makes
// each container at least as large as its children need; a size from the layout is the lower
// bound. Place works from the root down and may still enlarge or stretch a child before it
// descends into it. The content sums and label widths of the first pass feed the second, so the
// order of the two is fixed. Places are relative to the container, and PlaceAlong serves rows and
// columns alike through an Axis.
bool IsAlignment(std::int64_t value) {
  return value >= kAlignValue_None && value <= kAlignValue_End;
}

}  // namespace

// The direction in which a container arranges its children.
struct CViewProxy::Axis {
  // Members of CViewProxy, so that one routine can handle both directions. An expression like
  // child.*axis.size means child.*(axis.size).
  std::int64_t CViewProxy::*place;
  std::int64_t CViewProxy::*size;
  // The sum of the children's sizes, without spacing and margins.
  std::int64_t CViewProxy::*content;
  std::int64_t CViewProxy::*nearOutset;
  std::int64_t CViewProxy::*farOutset;
  std::int64_t CViewProxy::*nearMargin;
  std::int64_t CViewProxy::*farMargin;
  std::int64_t CViewProxy::*alignment;
  std::int64_t unaligned;  // what a child without alignment is treated as

  std::int64_t GetAlignment(const CViewProxy& child) const {
    const std::int64_t own = child.*alignment;
    return own == kAlignValue_None ? unaligned : own;
  }
  // Whether the child takes its share of what the children leave free.
  bool Spreads(const CViewProxy& child) const {
    // Asks for the effective alignment, so a child without one takes a share in a column but not
    // in a row.
    const std::int64_t own = GetAlignment(child);
    return own == kAlignValue_Fill || own == kAlignValue_Center || own == kAlignValue_Proportional;
  }
};

// The initializers go by position and must follow the order of the fields in Axis.
const CViewProxy::Axis CViewProxy::kHorizontal = {
    &CViewProxy::left_,        &CViewProxy::width_,       &CViewProxy::contentWidth_,
    &CViewProxy::leftOutset_,  &CViewProxy::rightOutset_, &CViewProxy::marginLeft_,
    &CViewProxy::marginRight_, &CViewProxy::horizontal_,  kAlignValue_Start};
// Unaligned children of a column count as centered: if 30 pixels are free for three of them, each
// gets 10, half above it and half below.
const CViewProxy::Axis CViewProxy::kVertical = {
    &CViewProxy::top_,          &CViewProxy::height_,       &CViewProxy::contentHeight_,
    &CViewProxy::topOutset_,    &CViewProxy::bottomOutset_, &CViewProxy::marginTop_,
    &CViewProxy::marginBottom_, &CViewProxy::vertical_,     kAlignValue_Center};

// Sizes

void CViewProxy::ComputeSize() {
  // The children come first, as the container's size is made from theirs.
  for (const auto& child : children_) child->ComputeSize();
  if (children_.empty()) return;
  // Done before the sizes, which treat the first and last child specially, and it holds for
  // placing and creating the views too.
  if (reverse_) std::ranges::reverse(children_);
  switch (placement_) {
    case kPlacementValue_Column:
      return ComputeColumnSize();
    case kPlacementValue_Row:
      return ComputeRowSize();
    case kPlacementValue_Offscreen:
      return ComputeOffscreenSize();
    default:
      return;
  }
}

void CViewProxy::AbsorbOutset(std::int64_t CViewProxy::*outset, std::int64_t CViewProxy::*margin,
                              const CViewProxy& child) {
  // An outset of 10 against a margin of 6 leaves 4 for the container. If the margin is enough, the
  // difference isn't positive and the container's own outset stays. Both pointers must name the
  // same side.
  this->*outset = std::max(this->*outset, child.*outset - this->*margin);
}

void CViewProxy::ComputeColumnSize() {
  // Only the first child lies at the top edge and only the last at the bottom, whereas each child
  // can reach the left and right.
  AbsorbOutset(&CViewProxy::topOutset_, &CViewProxy::marginTop_, *children_.front());
  AbsorbOutset(&CViewProxy::bottomOutset_, &CViewProxy::marginBottom_, *children_.back());
  // Labels line up, so the widest label and the widest rest are added even if they come from
  // different children: labels of 50 and 80 in widths of 150 and 120 need 80 + 100 = 180.
  std::int64_t widestLabel = 0;
  std::int64_t widestRest = 0;  // behind a label
  std::int64_t widest = 0;
  contentHeight_ = 0;
  for (const auto& child : children_) {
    AbsorbOutset(&CViewProxy::leftOutset_, &CViewProxy::marginLeft_, *child);
    AbsorbOutset(&CViewProxy::rightOutset_, &CViewProxy::marginRight_, *child);
    const bool joins = child->horizontal_ == kAlignValue_None ||
                       child->horizontal_ == kAlignValue_Fill ||
                       child->horizontal_ == kAlignValue_Start;
    if (joins && child->hasLabel_) {
      hasLabel_ = true;
      widestLabel = std::max(widestLabel, child->labelWidth_);
      widestRest = std::max(widestRest, child->width_ - child->labelWidth_);
    } else {
      // A child that is centered, proportional or at the far side is placed without its inset, so
      // the inset needs no room.
      widest = std::max(widest, child->width_ + (joins ? child->inset_ : 0));
    }
    contentHeight_ += child->height_;
  }
  // Counted from the container's edge, margin included, so that a column further out can line it
  // up with its own labels. PlaceColumn takes the margin off again.
  if (hasLabel_) labelWidth_ = std::max(widestLabel + marginLeft_, labelWidth_);
  height_ = std::max(contentHeight_ + GetTotalSpacing() + marginTop_ + marginBottom_, height_);
  width_ =
      std::max(std::max(widestLabel + widestRest, widest) + marginLeft_ + marginRight_, width_);
}

// The children of a row lie on a common line, which is as far from each one's top as it says.
void CViewProxy::ComputeRowSize() {
  const CViewProxy& first = *children_.front();
  const CViewProxy& last = *children_.back();
  const auto absorb = [](std::int64_t own, std::int64_t rest) {
    return std::max(std::max<std::int64_t>(rest, 0) - own, own);
  };
  leftOutset_ = absorb(leftOutset_, first.leftOutset_ - marginLeft_);
  rightOutset_ = absorb(rightOutset_, last.rightOutset_ - marginRight_);
  if (BeginsWithLabel()) {
    hasLabel_ = true;
    // Includes the margin and outset before the label; PlaceRow subtracts the same two.
    labelWidth_ = first.labelWidth_ + marginLeft_ + leftOutset_;
  }
  std::int64_t belowLine = 0;
  contentWidth_ = 0;
  for (const auto& child : children_) {
    // Heights above and below the line are measured apart. Children of height 20 with top inset 15
    // and height 30 with top inset 10 need 15 + 20 = 35, more than either alone.
    topInset_ = std::max(topInset_, child->topInset_);
    belowLine = std::max(belowLine, child->height_ - child->topInset_);
    AbsorbOutset(&CViewProxy::topOutset_, &CViewProxy::marginTop_, *child);
    AbsorbOutset(&CViewProxy::bottomOutset_, &CViewProxy::marginBottom_, *child);
    contentWidth_ += child->width_;
  }
  height_ = std::max(marginTop_ + marginBottom_ + topInset_ + belowLine, height_);
  width_ = std::max(contentWidth_ + GetTotalSpacing() + marginLeft_ + marginRight_, width_);
}

bool CViewProxy::BeginsWithLabel() const {
  // Needs at least one child; both callers run only for containers that have some.
  const CViewProxy& first = *children_.front();
  return first.hasLabel_ && first.horizontal_ != kAlignValue_Center;
}

void CViewProxy::ComputeOffscreenSize() {
  std::int64_t widest = 0;
  std::int64_t highest = 0;
  for (const auto& child : children_) {
    // The children overlap, so each one can reach all four edges, and the largest size in each
    // direction decides.
    AbsorbOutset(&CViewProxy::leftOutset_, &CViewProxy::marginLeft_, *child);
    AbsorbOutset(&CViewProxy::topOutset_, &CViewProxy::marginTop_, *child);
    AbsorbOutset(&CViewProxy::rightOutset_, &CViewProxy::marginRight_, *child);
    AbsorbOutset(&CViewProxy::bottomOutset_, &CViewProxy::marginBottom_, *child);
    widest = std::max(widest, child->width_);
    highest = std::max(highest, child->height_);
  }
  height_ = std::max(highest + marginTop_ + marginBottom_, height_);
  width_ = std::max(widest + marginLeft_ + marginRight_, width_);
}

// Places

void CViewProxy::Place() {
  if (children_.empty()) return;
  if (placement_ == kPlacementValue_Row) {
    PlaceRow();
  } else if (placement_ == kPlacementValue_Offscreen) {
    PlaceOffscreen();
  } else {
    PlaceColumn();
  }
  for (const auto& child : children_) {
    // Offsets are added after the arrangement, so they move the child alone and neither its
    // siblings nor the container's size.
    child->left_ += child->leftOffset_;
    child->top_ += child->topOffset_;
    child->Place();
  }
}

// One after the other. Those at the end that are aligned to the far side lie there; what is free is
// shared among those that fill their place or keep to its middle.
void CViewProxy::PlaceAlong(const Axis& axis) {
  const std::int64_t size = this->*axis.size;
  const std::int64_t margins = this->*axis.nearMargin + this->*axis.farMargin;
  const std::int64_t start = this->*axis.nearOutset + this->*axis.nearMargin;
  const auto sharers =
      std::ranges::count_if(children_, [&axis](const auto& child) { return axis.Spreads(*child); });
  const std::int64_t available = size - GetTotalSpacing() - margins;
  const std::int64_t free = available - this->*axis.content;
  // The division drops a remainder: 10 free pixels for three children give 3 each, and one stays
  // unused. If nothing is free, no child shrinks.
  const std::int64_t extra = sharers > 0 && free > 0 ? free / sharers : 0;
  const std::int64_t inner = size - this->*axis.nearOutset - this->*axis.farOutset - margins;

  std::size_t count = children_.size();  // of those that are not at the far side
  // From the end backwards, up to the first child with another known alignment. In a size of 100
  // with a far margin of 10 and spacing 5, a last child of 20 lies at 70 and one of 30 before it
  // at 35.
  for (std::int64_t farEnd = this->*axis.farMargin; count > 0; --count) {
    CViewProxy& child = *children_[count - 1];
    const std::int64_t alignment = child.*axis.alignment;
    if (alignment == kAlignValue_End) {
      child.*axis.place = size - child.*axis.size - farEnd;
    } else if (IsAlignment(alignment)) {
      break;
    }
    farEnd += child.*axis.size + spacing_;
  }

  std::int64_t next = start;
  for (std::size_t i = 0; i < count; ++i) {
    CViewProxy& child = *children_[i];
    std::int64_t& place = child.*axis.place;
    std::int64_t share = 0;
    switch (axis.GetAlignment(child)) {
      case kAlignValue_Start:
      // An end-aligned child that gets here has a differently aligned one behind it and simply
      // follows the one before.
      case kAlignValue_End:
        place = next;
        break;
      case kAlignValue_Fill:
        // The size itself grows, so share stays 0; otherwise next would count the extra twice.
        child.*axis.size += extra;
        place = next;
        break;
      case kAlignValue_Center:
        share = extra;
        place = next + extra / 2;
        break;
      case kAlignValue_Proportional: {
        // As far into its share as it lies in the container.
        share = extra;
        // Take a size of 100 without margins, outsets or spacing and three children of 20, only
        // the middle one proportional. Then extra is 40, next is 20 and range is 100 - 20 - 40 =
        // 40, so it moves by 20 / 40 * 40 = 20 to 40, the middle of the container. As the first
        // child it would stay at 0, as the last it would reach 80.
        const std::int64_t range = inner - child.*axis.size - extra;
        place = next;
        // Avoids a division by zero when the child and its share fill all the room.
        if (range != 0) {
          place += std::llround(static_cast<double>(next - start) / static_cast<double>(range) *
                                static_cast<double>(extra));
        }
        break;
      }
      default:
        break;
    }
    next += child.*axis.size + spacing_ + share;
  }
}

void CViewProxy::PlaceRow() {
  // The label gets the width that the column around this row gives all its labels.
  if (labelWidth_ > 0 && BeginsWithLabel()) {
    CViewProxy& first = *children_.front();
    // Back to the label alone: a labelWidth_ of 90 with a margin of 10 and no outset gives 80. A
    // first label of 50 then grows by 30.
    const std::int64_t label = labelWidth_ - leftOutset_ - marginLeft_;
    const std::int64_t growth = label - first.labelWidth_;
    // The content grows along with the child, or PlaceAlong would give the same pixels away again
    // as free space.
    contentWidth_ += growth;
    first.width_ += growth;
    first.labelWidth_ = label;
  }
  for (const auto& child : children_) {
    // Puts the child's line on that of the row: with a top margin of 4, a row inset of 15 and a
    // child inset of 10, the child starts at 9.
    const std::int64_t top = marginTop_ - child->topInset_ + topOutset_ + topInset_;
    const std::int64_t bottom = height_ - marginBottom_ + topOutset_;
    switch (child->vertical_) {
      case kAlignValue_None:
      case kAlignValue_Center:
        // Centered between its top on the line and the bottom, not in the whole height: from 9 to
        // 40, a child of 21 lies at 14.
        child->top_ = top + (bottom - child->height_ - top) / 2;
        break;
      case kAlignValue_Fill:
        child->top_ = top;
        child->height_ = bottom - top;
        break;
      case kAlignValue_Start:
        child->top_ = top;
        break;
      case kAlignValue_End:
        child->top_ = bottom - child->height_;
        break;
      default:
        break;
    }
  }
  // Comes last, because it needs the widened first child and the corrected content width.
  PlaceAlong(kHorizontal);
}

void CViewProxy::PlaceColumn() {
  PlaceAlong(kVertical);
  for (const auto& child : children_) {
    if (hasLabel_) {
      const std::int64_t label = labelWidth_ - marginLeft_;
      if (child->horizontal_ == kAlignValue_Fill) {
        // Only the label is set, since PlaceAcrossColumn gives the child its width. PlaceRow uses
        // the number only if the row begins with a label.
        child->labelWidth_ = label;
      } else if (child->hasLabel_ && (child->horizontal_ == kAlignValue_None ||
                                      child->horizontal_ == kAlignValue_Start)) {
        // The child grows with its label, so what lies behind the label keeps its width: with a
        // label going from 50 to 80, 150 becomes 180.
        child->width_ += label - child->labelWidth_;
        child->labelWidth_ = label;
      }
    }
    // After the labels, since a widened child must have its final width by then.
    PlaceAcrossColumn(*child);
  }
}

void CViewProxy::PlaceAcrossColumn(CViewProxy& child) const {
  switch (child.horizontal_) {
    case kAlignValue_None:
    case kAlignValue_Start:
      child.left_ = child.inset_ + marginLeft_ + leftOutset_;
      break;
    case kAlignValue_Fill:
      child.width_ = width_ - marginRight_ - marginLeft_;
      child.left_ = leftOutset_ + marginLeft_;
      break;
    case kAlignValue_Center:
    case kAlignValue_Proportional:
      // The margins don't matter here: in a width of 200, a child of 80 lies at 60 plus the left
      // outset.
      child.left_ = leftOutset_ + (width_ - child.width_) / 2;
      break;
    case kAlignValue_End:  // keeps the margin and outset of the left side
      child.left_ = width_ - child.width_ - marginLeft_ - leftOutset_;
      break;
    default:
      break;
  }
}

void CViewProxy::PlaceOffscreen() {
  for (const auto& child : children_) {
    PlaceAcrossColumn(*child);
    child->top_ = topOutset_ + marginTop_;
    // Each child is stretched to the full height between the margins, whatever its vertical
    // alignment or own height.
    child->height_ = height_ - marginBottom_ - marginTop_;
  }
}

}  // namespace Vantor
