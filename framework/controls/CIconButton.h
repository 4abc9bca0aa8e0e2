// Buttons with an icon in the middle of their face: one to click, and one that opens a menu.
#pragma once

#include "framework/controls/CButton.h"
#include "framework/controls/PopUpMenu.h"
#include "framework/draw/CIcon.h"

namespace Vantor {

class CIconButton : public CButton {
 public:
  CIconButton(CView* parent, CViewParams& params);
  CIconButton(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
              CObjID id, const CIcon& icon, const CPoint& iconOffset, std::int32_t style,
              EButtonKind kind = kPushButton, EButtonValue value = kOff);

  void SetIcon(const CIcon& icon, bool redrawNow);
  void SetIconOffset(const CPoint& offset, bool redrawNow);  // from the middle of the face

  CPoint GetNaturalSize() const override;

 protected:
  void DrawOnFace(const CRect& content) override { DrawIcon(content, false); }
  void DrawIcon(const CRect& rect, bool lit);  // lit: as if the mouse were over it
  CPicture GetPicture(const CIcon& icon, bool lit) const;

 private:
  CIcon icon_;
  CPoint iconOffset_;
};

class CIconButtonDropDown : public CIconButton {
 public:
  CIconButtonDropDown(CView* parent, CViewParams& params);

  void SetMenu(CMenu* menu);  // whose owner takes it back before it goes; null: nothing opens
  void SetPlacement(const CMenuPlacement& placement) { placement_ = placement; }

  CPoint GetNaturalSize() const override;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;

 protected:
  void DrawOnFace(const CRect& content) override;

 private:
  CMenu* menu_ = nullptr;
  CMenuPlacement placement_;
};

template <>
class CPaneBuilder<CIconButton> : public CPaneBuilder<CButton> {
 public:
  using CPaneBuilder<CButton>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

template <>
class CPaneBuilder<CIconButtonDropDown> : public CPaneBuilder<CIconButton> {
 public:
  using CPaneBuilder<CIconButton>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
