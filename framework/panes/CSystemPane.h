// A pane around an empty native window, for native windows that come from elsewhere. Those keep the
// keyboard themselves: the pane only tells their owner when it is their turn, and leaves the
// commands for editing to them.
#pragma once

#include <functional>

#include "framework/panes/CSystemControl.h"

namespace Vantor {

class CSystemPane : public CSystemControl {
 public:
  CSystemPane(CView* parent, CViewParams& params);
  ~CSystemPane() override { Dispose(); }

  // The window of the pane has become active or inactive.
  virtual void SetActivateCallback(std::function<void(bool active)> callback);
  // Whether the Tab key stops here, when the layout doesn't say so.
  virtual void SetTabStopCallback(std::function<bool()> callback);
  // The pane has got the keyboard, by the Tab key from before it or from behind it. False: none of
  // the windows in it wants it.
  virtual void SetFocusCallback(std::function<bool(bool forward)> callback);
  virtual void SetTargetLostCallback(std::function<void()> callback);

  // Passes the keyboard on, as the Tab key would. The owner has already let go of it.
  bool TargetNext(bool backward);

  bool HasTabStop() const override;
  bool BecomeTarget(bool forward) override;
  HWND GetTargetFocusWindow() override { return nullptr; }  // the hosted windows keep the focus
  void Draw(const CDrawRequest& request) override;
  void Activate() override;
  void Deactivate() override;
  bool HandleCommand(const CCommandMessage& message) override;
  bool HandleMenu(const CMenuMessage& message) override;

 protected:
  void OnTargetLost() override;

 private:
  std::function<void(bool)> activated_;
  std::function<bool()> hasTabStop_;
  std::function<bool(bool)> focused_;
  std::function<void()> targetLost_;
  bool passesOn_ = false;  // the keyboard, itself
};

template <>
class CPaneBuilder<CSystemPane> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
