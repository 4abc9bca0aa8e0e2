// The box that tells what the plug-in is. Any press closes it, and so do Enter and Escape.
#pragma once

#include "framework/draw/CBitmap.h"
#include "framework/window/CDialog.h"

namespace Project {

class PAboutBox final : public Vantor::CDialog {
 public:
  explicit PAboutBox(Vantor::CExecutable* parent);  // CSystemError without its picture
  ~PAboutBox() override { Dispose(); }

  void Draw(const Vantor::CDrawRequest& request) override;
  void DispatchMouseDown(const Vantor::CMouseButtonEvent& event) override;
  bool HandleKey(const Vantor::CKeyboardMessage& message) override;

 protected:
  void CreateContent() override;

 private:
  Vantor::CBitmap picture_;
};

}  // namespace Project
