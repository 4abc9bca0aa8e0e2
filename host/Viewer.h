// A window that shows a photograph as it is.
#pragma once

#include "host/Photograph.h"

// Returns when the user has closed the window, with Escape or its close box.
void ShowPhotograph(const Photograph& photograph, const std::string& title);
