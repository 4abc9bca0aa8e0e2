// The grip in the lower right corner of a window that the user can resize. It sends
// kMessageSizeBoxBegin before the drag and kMessageSizeBoxEnd after it.
//
// As a filler it only covers the corner between two scroll bars.
#pragma once

#include "framework/panes/CPane.h"

namespace Vantor {

class CSizeBox : public CPane {
 public:
  CSizeBox(CView* parent, CViewParams& params);
  CSizeBox(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
           CObjID id, bool live, bool filler);
  explicit CSizeBox(CWindow& window);  // in its corner, for CProcess::MakeSizeBox

  virtual void SetLive(bool live) { live_ = live; }
  virtual void SetFiller(bool filler) { filler_ = filler; }
  virtual bool IsGripActive() const;

  CPoint GetNaturalSize() const override;
  void Draw(const CDrawRequest& request) override;
  void AdjustCursor(const CEventInfo& event) override;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;

 private:
  bool HasGrip() const { return !filler_ && IsGripActive(); }

  bool live_;  // kept for whoever asks
  bool filler_;
};

template <>
class CPaneBuilder<CSizeBox> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
