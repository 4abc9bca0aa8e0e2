// The general container: a pane with a frame around its interior. Layouts use it for every row and
// column. Children may also lie in the bands that the frame keeps free on each side.
//
// A side is as wide as its frame size, or as the frame's own lines if they need more: its effective
// size.
#pragma once

#include "framework/draw/CFrameGraphic.h"
#include "framework/panes/CPane.h"

namespace Vantor {

enum EFrameInterior : std::uint32_t {
  kInterior_FrameInterior = 0,
  kInterior_FrameInsertTop = 1,
  kInterior_FrameInsertLeft = 2,
  kInterior_FrameInsertBottom = 3,
  kInterior_FrameInsertRight = 4,
};

class CFramePane : public CPane {
 public:
  CFramePane(CView* parent, CViewParams& params);
  CFramePane(CView* parent, CViewParams& params, const CRect& frame, const CRect& frameSizes,
             std::uint32_t options, std::uint32_t binding, CObjID id, std::uint32_t frameStyle);

  // How wide the frame is on each side: left, top, right, bottom.
  virtual CRect GetFrameSizes() const { return frameSizes_; }
  virtual void SetFrameSizes(const CRect& sizes);
  virtual CRect GetEffectiveFrameSizes() const;

  // For frames that aren't built yet.
  static CRect GetEffectiveFrameSizes(std::uint32_t frameStyle, const CRect& frameSizes);

  // Where the frame's lines lie in a rectangle: between `outer` and `inner`.
  struct FrameRects {
    CRect outer;
    CRect inner;
    CRect interior;
  };
  static FrameRects ComputeFrameRects(std::uint32_t frameStyle, const CRect& frameSizes,
                                      const CRect& rect);

  CRect GetInterior(std::uint32_t interior) const override;
  void Draw(const CDrawRequest& request) override;

 protected:
  virtual void DrawInterior(const CDrawRequest& request) { DrawBackdrop(request); }  // no frame

 private:
  std::uint32_t frameStyle_;
  CRect frameSizes_;
};

template <>
class CPaneBuilder<CFramePane> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;  // the frame gives the margins
  CView* Build(CView* parent, CViewParams& params) override;

  static void DefaultMargins(CViewParams& params, const CRect& margins);  // those not given
};

}  // namespace Vantor
