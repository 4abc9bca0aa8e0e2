// The root of a view tree: a view that owns the port which the whole tree draws on, and keeps
// account of what of it still has to be drawn. Every window is one.
//
// Regions here are in context coordinates, those of the port with its origin at (0, 0).
#pragma once

#include "framework/draw/CRegion.h"
#include "framework/draw/CScreenPort.h"
#include "framework/window/CView.h"

namespace Vantor {

class CContext : public CView, public CWindowPort {
 public:
  CContext(CMessenger* supervisor, const CRect& frame, std::uint32_t options, CObjID id);
  ~CContext() override;

  // Both bases have these. The plain names are the view's.
  using CView::GetBounds;
  using CView::GetFont;
  using CView::LocalToScreen;
  using CView::ScreenToLocal;

  void FocusPortOnContent();

  // What still has to be drawn: always nothing while the context is hidden.
  virtual CRegion GetPendingRegion() const;
  virtual void ValidatePendingRegion(const CRegion& region);
  virtual void InvalidatePendingRegion(const CRegion& region);
  void RedrawPendingIn(const CRegion& region);  // at once, and only what is pending there

  virtual void CaptureMouse();
  virtual void ReleaseMouse();

  // Views with a mnemonic tell the window that shows them.
  virtual void AddMnemonicView(CView*) {}
  virtual void RemoveMnemonicView(CView*) {}

  CRegion GetContentRegion() const override;  // what the shape of the window leaves
  CRect GetParentInterior() const override { return CWindowPort::GetBounds(); }
  void RedrawContent() override;  // what is pending

 protected:
  void Reset() override;

 private:
  CRegion pending_;
};

}  // namespace Vantor
