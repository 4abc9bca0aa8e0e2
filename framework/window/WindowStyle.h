// What a kind of window means for the system, and which features it can have.
#pragma once

#include <cstdint>

#include "framework/window/WindowOptions.h"
#include "platform/Types.h"

namespace Vantor {

struct WindowStyle {
  DWORD style = 0;
  DWORD exStyle = 0;
  std::uint32_t features = 0;  // the options, as far as the kind leaves them open
};

WindowStyle ChooseWindowStyle(EWindowKind kind, std::uint32_t options);

}  // namespace Vantor
