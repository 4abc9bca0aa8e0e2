// A button whose face is drawn by a button graphic.
#pragma once

#include <memory>

#include "framework/controls/CCustomButton.h"

namespace Vantor {

class CButton : public CCustomButton {
 public:
  // The frame is that of the face without what the look has around it.
  CButton(CView* parent, CViewParams& params);
  CButton(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
          CObjID id, EButtonKind kind, EButtonValue value, std::int32_t style);
  ~CButton() override { Dispose(); }

  CButtonGraphic& GetGraphic() const { return *graphic_; }
  std::int32_t GetStyle() const { return style_; }

  CPoint GetNaturalSize() const override;
  void Draw(const CDrawRequest& request) override;

 protected:
  virtual void DrawOnFace(const CRect& /*content*/) {}  // the rectangle inside the face's edges

 private:
  CButton(CView* parent, CViewParams& params, std::unique_ptr<CButtonGraphic> graphic);

  std::unique_ptr<CButtonGraphic> graphic_;
  std::int32_t style_;
};

template <>
class CPaneBuilder<CButton> : public CPaneBuilder<CCustomButton> {
 public:
  using CPaneBuilder<CCustomButton>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
