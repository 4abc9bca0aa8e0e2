// The base of every view inside a window: a view with a parent, and perhaps a border around it.
//
// The border lies outside the bounds. A pane with kView_TargetRing gets one while it holds the
// keyboard. Beside the regions of CView, in local coordinates:
//
//   GetBorderRegion   the border: the outer region less the region
//   GetClipRegion     what the parent and the siblings in front leave to be seen at all
//
// The operations with "VisibleOuter" concern the pane with its border as far as it can be seen.
//
// A pane belongs to its parent and goes with it. A subclass whose destruction needs its own
// overrides calls its own Dispose in its destructor; a second call does nothing.
#pragma once

#include <cstdint>
#include <memory>

#include "framework/draw/CBorder.h"
#include "framework/layout/CViewBuilder.h"
#include "framework/window/CView.h"

namespace Vantor {

class CPane : public CView, private CBorderOwner {
 public:
  // As a layout describes it, with `forcedOptions` added; or with its tips only.
  CPane(CView* parent, CViewParams& params, std::uint32_t forcedOptions = 0);
  CPane(CView* parent, CViewParams& params, const CRect& frame, std::uint32_t options,
        std::uint32_t binding, CObjID id);
  CPane(CView* parent, CViewParams& params, const CRect& frame, std::uint32_t options,
        std::uint32_t binding, std::int32_t imageWidth, std::int32_t imageHeight, CObjID id);
  // The frame is in the parent's coordinates; without an image size the image is as large.
  CPane(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding, CObjID id);
  CPane(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
        std::int32_t imageWidth, std::int32_t imageHeight, CObjID id);
  ~CPane() override;

  // ---- The parent ----

  CView* GetParentView() const override { return parent_; }
  void SetParent(CView* parent) override;  // null: into no window at all
  void ParentGone(CView* parent) override;
  std::uint32_t GetIndexInParent() const;  // 0 without a parent
  CPoint GetContextOffset() const override;
  CRect GetParentInterior() const override;

  // ---- Border ----

  CBorder* GetBorder() const { return border_.get(); }
  void SetBorder(std::unique_ptr<CBorder> border, bool redrawNow);  // null removes it

  // ---- Regions ----

  CRegion GetRegion() const override;
  CRegion GetOuterRegion() const override;
  CRect GetOuterBounds() const override;
  CRegion GetContentRegion() const override { return ClipToParent(GetRegion()); }
  void ClipToContent(CRegion& region) const override;
  CRegion GetBorderRegion() const;
  CRegion GetClipRegion() const;
  CRegion GetVisibleOuterRegion() const { return ClipToParent(GetOuterRegion()); }
  CRegion GetVisibleBorderRegion() const { return ClipToParent(GetBorderRegion()); }

  // ---- Keyboard ----

  std::uint32_t GetMnemonic() const override { return mnemonic_; }
  bool HasMnemonic() const { return mnemonic_ != 0; }
  void SetMnemonic(std::uint32_t letter);  // 0: none
  bool HandleMnemonic(const CKeyboardMessage& message) override;
  CView* FindNextTabStop(CView* from, bool forward) override;

  // What a label that the user drags does to the field it names.
  virtual bool CanScrub() const { return false; }
  virtual void Scrub(const CMouseButtonEvent&, std::int32_t /*amount*/, std::uint32_t /*phase*/) {}

  // ---- Damage, and drawing at once ----

  void InvalidateAll() override { InvalidateVisibleOuter(); }
  void InvalidateInClip(const CRegion& region);
  void InvalidateClip() { InvalidateRegion(GetClipRegion()); }
  void InvalidateInVisibleOuter(const CRegion& region);
  void InvalidateVisibleOuter() { InvalidateRegion(GetVisibleOuterRegion()); }
  void InvalidateInVisibleBorder(const CRegion& region);
  void InvalidateVisibleBorder() { InvalidateRegion(GetVisibleBorderRegion()); }

  // All views that lie there.
  void RedrawAll() override { RedrawVisibleOuterNow(); }
  void RedrawClipNow() { RedrawRegion(GetClipRegion()); }
  void RedrawVisibleOuterNow() { RedrawRegion(GetVisibleOuterRegion()); }
  void RedrawVisibleBorderNow() { RedrawRegion(GetVisibleBorderRegion()); }

  // This pane and what is in it. Without `now` it is only invalidated.
  void RefreshAll(bool now) override { DrawNow(now); }
  void DrawRegionNow(const CRegion& region, bool now);
  void DrawNow(bool now) { DrawRegionNow(GetOuterRegion(), now); }
  void DrawBorderRegionNow(const CRegion& region, bool now);
  void DrawBorderNow(bool now) { DrawBorderRegionNow(GetBorderRegion(), now); }

  // ---- Drawing ----

  // A plain pane is transparent: it shows what its parent draws there.
  void Draw(const CDrawRequest& request) override { DrawBackdrop(request); }
  void DrawBackdrop(const CDrawRequest& request);
  void DrawParentBackground(const CDrawRequest& request) override;
  void DrawWindowBackground(const CDrawRequest& request);

  void DrawAll(const CDrawRequest& request) override;  // as the parent asks for it
  void DrawOuter(const CDrawRequest& request) override;
  void DrawBorderArea(const CDrawRequest& request);
  void DrawBorder(const CDrawRequest& request) override;
  virtual void DrawNoBorder(const CDrawRequest& request) { DrawBackdrop(request); }

  const CBrush* GetBackgroundBrush(CPoint& patternOrigin) const override;
  const CFont* GetFont() const override;
  const CFont* GetBoldFont() const override;
  const CFont* GetFont2() const override;
  const CFont* GetFont3() const override;

  void ShiftOriginToParent();  // the port takes the parent's coordinates from now on
  void ClipToVisibleOuter();
  void ClipToVisibleBorder();

  // ---- The mouse ----

  CView* FindViewAt(const CPoint& p) override;
  void MouseMovedInOuter(const CEventInfo& event) override;
  void MouseDownInOuter(const CMouseButtonEvent& event) override;
  void MouseUpInOuter(const CMouseButtonEvent& event) override;
  virtual void MouseMovedInBorder(const CEventInfo& event);
  virtual void MouseDownInBorder(const CMouseButtonEvent&) {}
  virtual void MouseUpInBorder(const CMouseButtonEvent&) {}

  // What the pane does not handle goes on to its parent.
  bool HandleWheel(const CEventInfo& event, std::int32_t axis, std::int32_t lines) override;
  bool HandleScrollDelta(const CEventInfo& event, const CPoint& delta) override;
  CView* FindDropTarget(CDrop& drop) override;

  // ---- State ----

  void Activate() override;
  void Deactivate() override;

 protected:
  virtual void Dispose();

  void OnDutyBegin() override;
  void OnDutyEnd() override;

  // Another view's own look at this place; the offset leads from here into that view.
  void DrawBehind(CView& view, const CPoint& offset, const CDrawRequest& request);

 private:
  CRegion ClipToParent(CRegion region) const;  // what of the region is in the clip region
  void ShowTargetRing(bool show);
  void RegisterMnemonic(bool on);
  CEventInfo InParent(const CEventInfo& event) const;
  using ButtonEntry = void (CPane::*)(const CMouseButtonEvent&);
  void ButtonInOuter(const CMouseButtonEvent& event, ButtonEntry inside, ButtonEntry onBorder);
  CSystemPort* GetBorderPort() const override { return GetPort(); }

  CView* parent_ = nullptr;
  std::unique_ptr<CBorder> border_;
  std::uint32_t mnemonic_ = 0;
};

template <>
class CPaneBuilder<CPane> : public CPaneBuilderBase {
 public:
  using CPaneBuilderBase::CPaneBuilderBase;
  void ResolveSize(CWindow* context, CViewParams& params) override;  // adds the cushions
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
