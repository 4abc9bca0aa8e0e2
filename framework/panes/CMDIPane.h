// The pane in an MDI frame with the native window that the documents lie in. That window keeps its
// own ways with the mouse, and gets the keys that the framework has no use for.
#pragma once

#include "framework/panes/CSystemControl.h"
#include "framework/window/SmallWindows.h"

namespace Vantor {

class CMDIPane : public CSystemControl, public CMDIClientView {
 public:
  CMDIPane(CView* parent, CViewParams& params);
  ~CMDIPane() override { Dispose(); }

  HWND GetMDIClientWindow() const override { return GetNativeControl(); }

  void Deactivate() override { CPane::Deactivate(); }

 protected:
  // The documents stay usable while their frame is inactive.
  bool IsNativeActive() const override { return true; }
  LRESULT HandleMessage(const NativeMessage& message) override;
  LRESULT HandleKeyMessage(const NativeMessage& message) override {
    return HandleSysKeyMessage(message);
  }
  LRESULT HandleSetFocus(const NativeMessage& message) override;
};

template <>
class CPaneBuilder<CMDIPane> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
