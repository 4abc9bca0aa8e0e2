// A view of a layout before there is one: what its definition says of its size and place. The tree
// of them is measured from the leaves to the root, placed from the root to the leaves, and then
// turned into views.
//
// A container arranges its children in a column, in a row, or offscreen: on top of each other. An
// outset is room that a view needs beyond its frame; the margin around it takes it in, and what the
// margin can't take becomes an outset of the container.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/layout/CExpressionScope.h"

namespace Vantor {

class CGenerator;
class CView;

// The layout language's numbers; align_top and align_bottom are the same as left and right.
enum EAlignValue : std::int64_t {
  kAlignValue_None = 0,
  kAlignValue_Fill = 1,
  kAlignValue_Center = 2,
  kAlignValue_Proportional = 3,
  kAlignValue_Start = 4,
  kAlignValue_End = 5,
};
enum EPlacementValue : std::int64_t {
  kPlacementValue_Column = 0,
  kPlacementValue_Row = 1,
  kPlacementValue_Offscreen = 2,
};

class CViewProxy {
 public:
  using List = std::vector<std::unique_ptr<CViewProxy>>;

  // The parent gives the alignments that hold for children without their own.
  CViewProxy(std::string_view className, const CExpressionScope& parameters,
             const CViewProxy* parent, CGenerator& generator);
  CViewProxy(const CViewProxy&) = delete;
  CViewProxy& operator=(const CViewProxy&) = delete;

  void SetChildren(List children) { children_ = std::move(children); }

  CView* Build(CGenerator& generator);  // of the root: returns its view, or null

 private:
  struct Axis;
  static const Axis kHorizontal;
  static const Axis kVertical;

  void InheritLayoutParameters(const CExpressionScope& parameters, const CViewProxy* parent);
  void ReadLayoutParameters(const CExpressionScope& parameters);

  void ComputeSize();
  void ComputeColumnSize();
  void ComputeRowSize();
  void ComputeOffscreenSize();
  void AbsorbOutset(std::int64_t CViewProxy::*outset, std::int64_t CViewProxy::*margin,
                    const CViewProxy& child);

  void Place();
  void PlaceColumn();
  void PlaceRow();
  void PlaceOffscreen();
  void PlaceAlong(const Axis& axis);
  void PlaceAcrossColumn(CViewProxy& child) const;

  std::int64_t GetTotalSpacing() const {
    return (static_cast<std::int64_t>(children_.size()) - 1) * spacing_;
  }
  bool BeginsWithLabel() const;

  CView* CreateViews(CGenerator& generator, CView* parent);
  void ExportGeometry();

  std::string className_;
  CExpressionScope node_;
  List children_;

  // In pixels. With 64 bits no sum of them overflows: what the layout gives is limited.
  std::int64_t left_ = 0;
  std::int64_t top_ = 0;
  std::int64_t width_ = 0;
  std::int64_t height_ = 0;
  std::int64_t inset_ = 0;     // indents it in a column
  std::int64_t topInset_ = 0;  // of the line that the children of a row have in common
  std::int64_t leftOutset_ = 0;
  std::int64_t topOutset_ = 0;
  std::int64_t rightOutset_ = 0;
  std::int64_t bottomOutset_ = 0;
  std::int64_t marginLeft_ = 0;
  std::int64_t marginTop_ = 0;
  std::int64_t marginRight_ = 0;
  std::int64_t marginBottom_ = 0;
  std::int64_t leftOffset_ = 0;
  std::int64_t topOffset_ = 0;
  std::int64_t outset_ = 0;
  std::int64_t spacing_ = 0;
  std::int64_t labelWidth_ = 0;  // of the label that a row begins with
  std::int64_t contentWidth_ = 0;
  std::int64_t contentHeight_ = 0;

  std::int64_t horizontal_ = kAlignValue_None;
  std::int64_t vertical_ = kAlignValue_None;
  std::int64_t childHorizontal_ = kAlignValue_None;
  std::int64_t childVertical_ = kAlignValue_None;
  std::int64_t placement_ = kPlacementValue_Column;
  bool reverse_ = false;
  bool hasLabel_ = false;
};

}  // namespace Vantor
