// The menu of zoom factors. Its commands go to the dialog.
#pragma once

#include <cstdint>
#include <optional>

#include "framework/menus/CMenu.h"

namespace Project {

class PZoomMenu final : public Vantor::CMenu {
 public:
  PZoomMenu();

  enum Choice : std::uint32_t { kFitInView = 16, kFitOnScreen = 17 };

  // What a command of the menu stands for, counted from kZoomCommands; none for any other command.
  static std::optional<std::uint32_t> GetChoice(Vantor::CCommandID command);

  // Of the choices below kFitInView.
  static double GetFactor(std::uint32_t choice);
};

}  // namespace Project
