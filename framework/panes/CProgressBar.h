// How far something long has got, as a bar from 0 to 1. With a negative value nobody knows: stripes
// then move on for as long as progress is reported.
#pragma once

#include "framework/panes/CPane.h"

namespace Vantor {

class CProgressBar : public CPane {
 public:
  CProgressBar(CView* parent, CViewParams& params);
  CProgressBar(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
               CObjID id, bool autoHide);  // hidden when it is complete

  double GetProgress() const { return value_; }
  void SetProgress(double value, bool redrawNow) { UpdateProgress(value, redrawNow); }

  virtual void UpdateProgress(double value, bool redrawNow);
  virtual void ProgressChanged(double oldValue, double newValue, bool redrawNow);

  virtual CRegion GetBarRegion() const { return GetBounds(); }  // a rectangle
  virtual void DrawBar(const CDrawRequest& request);
  virtual void DrawOutside(const CDrawRequest& request) { DrawParentBackground(request); }
  void Draw(const CDrawRequest& request) override;

 protected:
  virtual const CBrush& GetRestBrush() const;  // for what is still to be done

 private:
  bool IsHiddenAt(double value) const { return autoHide_ && value >= 1; }

  double value_ = 0;
  bool autoHide_;
  std::uint32_t phase_ = 0;  // of the stripes
  double lastPhaseTime_;
};

template <>
class CPaneBuilder<CProgressBar> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
