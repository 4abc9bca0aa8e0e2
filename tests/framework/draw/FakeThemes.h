// The system's library of visual styles, with a style that paints each part in plain red.
#pragma once

#include <string>

#include "platform/Types.h"

namespace FakeThemes {

// Switches the style on for as long as it lives.
class Active {
 public:
  Active();
  ~Active();
  Active(const Active&) = delete;
  Active& operator=(const Active&) = delete;
};

int OpenCount();            // themes that are open now
std::string LastDrawing();  // its class, part and state, such as "TOOLBAR 1 2"

}  // namespace FakeThemes
