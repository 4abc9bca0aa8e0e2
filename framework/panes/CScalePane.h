// A scrolling pane that shows a document at a scale. The document is measured in base units; its
// content in the pane is the base rectangle times a factor, made of the scale and of the document's
// and the screen's resolution. A change keeps a point of the document in its place, by default the
// one in the middle of the pane.
//
// Axes on which the pane doesn't scroll have no scale: there the base rectangle is the content.
#pragma once

#include <optional>

#include "framework/panes/CScrollPane.h"

namespace Vantor {

struct CScalePair {
  double x = 1;
  double y = 1;

  bool operator==(const CScalePair&) const = default;
};

class CScalePane : public CScrollPane {
 public:
  CScalePane(CView* parent, CViewParams& params);

  // What is left open stays as it is, and so does a number that is not above 0.
  struct Change {
    std::optional<CRect> base{};
    std::optional<CScalePair> scale{};
    std::optional<CScalePair> baseResolution{};
    std::optional<CScalePair> localResolution{};
    std::optional<CPoint> anchor{};  // in base units; comes to lie at these fractions of the bounds
    double fractionX = 0.5;
    double fractionY = 0.5;
    Rounding round = KeepFraction;
  };
  virtual void SetScale(const Change& change);
  virtual void SetFixedScale(const CScalePair& scale);

  // Fitting leaves the cushion free on all sides. In fit mode the scale follows the bounds.
  virtual bool IsFitInView() const;
  virtual void StartFitInView();
  virtual void ScaleToFit(bool noEnlarge);  // once

  const CScalePair& GetScale() const { return scale_; }
  const CScalePair& GetBaseResolution() const { return baseResolution_; }

  void ImageToBase(CPoint& point, Rounding round) const;
  // The base rectangle that covers what shows in a rectangle of the pane, which becomes as large.
  virtual CRect ImageRectToBase(CRect& image) const;
  virtual void InvalidateBase(const CRect& base, bool now);

  void ResizeWithParent(const CRect& delta) override;
  void ContentChanged(const CRect& oldContent) override;

 protected:
  virtual void ScaleChanged() {}  // after every SetScale, even of nothing

  std::int32_t GetFitCushion() const { return fitCushion_; }
  void StopFitInView() { fitInView_ = false; }

  // The scale at which the document takes so many pixels; 1 when there is none.
  double FitScaleX(std::int32_t available) const;
  double FitScaleY(std::int32_t available) const;
  double FitScaleSmaller(std::int32_t available) const;
  double FitScaleLarger(std::int32_t available) const;

 private:
  std::optional<double> FindFit(const CRect& base, const CScalePair& baseResolution,
                                const CScalePair& localResolution) const;
  CRect ScaleBase() const;

  CRect base_;
  CScalePair scale_;
  CScalePair baseResolution_;
  CScalePair localResolution_;
  std::int32_t fitCushion_;
  bool fitInView_ = false;
};

template <>
class CPaneBuilder<CScalePane> : public CPaneBuilder<CScrollPane> {
 public:
  using CPaneBuilder<CScrollPane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
