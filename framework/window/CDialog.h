// A modal dialog. Run() shows it until somebody asks it to close.
#pragma once

#include "framework/window/CWindow.h"

namespace Vantor {

class CDialog : public CWindow {
 public:
  CDialog(CExecutable* parent, std::uint32_t options, const CWindowState& state, CObjID id)
      : CWindow(parent, kWin_Dialog, options, state, id) {}
  ~CDialog() override { Dispose(); }

  bool HandleMenu(const CMenuMessage& message) override;  // the system menu is always there
};

}  // namespace Vantor
