// The slider: a thumb on a groove, in three styles, with a colour scale in the groove and a tick
// mark if wanted.
#pragma once

#include <memory>

#include "framework/controls/CCustomSlider.h"
#include "framework/foundation/CColor.h"

namespace Vantor {

class CMemoryPixmap;

enum ESliderStyle : std::uint32_t { kSlider_Standard = 0, kSlider_Block = 1, kSlider_Lumbrel = 2 };
enum ESliderTicks : std::uint32_t { kTicks_None = 0, kTicks_OneLoc = 1 };
enum ESliderFill : std::uint32_t {
  kSliderFill_None = 0,
  kSliderFill_Custom = 1,  // by the fill hook
  kSliderFill_SolidRGB = 2,
  kSliderFill_SolidCMY = 3,
  kSliderFill_SolidHSV = 4,
  kSliderFill_GradientRGB = 5,
  kSliderFill_GradientCMY = 6,
  kSliderFill_GradientHSV = 7
};

class CTarvexSlider : public CCustomSlider {
 public:
  CTarvexSlider(CView* parent, CViewParams& params);
  CTarvexSlider(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
                CObjID id, std::uint32_t style, std::uint32_t controlSize,
                std::uint32_t orientation, std::uint32_t ticks, const CNumber& tickLocation,
                const CNumber& value, const CNumber& minimum, const CNumber& maximum);
  ~CTarvexSlider() override;

  // The colour at a place of the groove, from 0 at its start to 1 at its end.
  using FillHook = std::function<CColor(double place, const CTarvexSlider& slider)>;

  // The components of the two colours are those that the kind names.
  void SetFill(std::uint32_t kind, CColor color1, CColor color2, bool redrawNow);
  void SetFillHook(FillHook hook, bool redrawNow);
  void ClearFill(bool redrawNow);
  void InvalidateFill(bool redrawNow);  // the hook gives other colours now
  void SetTicks(std::uint32_t ticks, const CNumber& location, bool redrawNow);
  CColor GetFillColor(double place) const;

  // Sizes in pixels. A slider of n positions is n - 1 and the end allowance long.
  static std::int32_t GetThumbDepth(std::uint32_t style, std::uint32_t controlSize);
  static std::int32_t GetEndAllowance(std::uint32_t style, std::uint32_t controlSize);
  static std::int32_t GetLayoutLength(const CViewParams& params, std::uint32_t style,
                                      std::uint32_t controlSize);
  CPoint GetNaturalSize() const override { return GetSizeFor(0, 101); }
  CPoint GetPreferredSize() const override { return GetSizeFor(51, 201); }

  Range GetTrackRange() const override;
  CRect GetTrackRect() const override;
  CRect GetThumbRect(std::int32_t position) const override;
  bool HitTrack(const CPoint& p) const override;
  virtual CRect GetTickRect(std::int32_t position) const;
  virtual CRect GetFillRect() const;                         // of the colour scale
  virtual CRect GetSwatchRect(std::int32_t position) const;  // in the thumb; empty: it has none

  void Draw(const CDrawRequest& request) override;  // one over the other

 protected:
  void DrawThumb(const CDrawRequest& request, const CRect& thumb, std::int32_t position) override;
  void DrawTrack(const CDrawRequest& request, const CRect& track) override;
  virtual void DrawFill(const CRect& fill);
  virtual void DrawTick(const CDrawRequest& request, const CRect& tick);

 private:
  struct Metrics;
  static const Metrics& GetMetrics(std::uint32_t style, std::uint32_t controlSize);
  const Metrics& GetMetrics() const { return GetMetrics(style_, GetControlSize()); }

  CPoint GetSizeFor(double leastPositions, double mostPositions) const;
  // From one point of the track to another, across by the distances from the thumb's edge.
  CRect MakeRect(std::int32_t start, std::int32_t end, std::int32_t from, std::int32_t to) const;
  CRect GetEndsRect(std::int32_t startInset, std::int32_t endInset, std::int32_t from,
                    std::int32_t to) const;

  std::uint32_t style_;
  std::uint32_t ticks_;
  CNumber tickLocation_;
  std::uint32_t fill_ = kSliderFill_None;
  CColor color1_;
  CColor color2_;
  FillHook fillHook_;
  std::unique_ptr<CMemoryPixmap> strip_;  // the scale's colours along the groove; null: to be made
};

template <>
class CPaneBuilder<CTarvexSlider> : public CPaneBuilder<CCustomSlider> {
 public:
  using CPaneBuilder<CCustomSlider>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
