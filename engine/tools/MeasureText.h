// Lengths and angles as the user reads them.
#pragma once

#include <string>

namespace Calvora {

class Surface;

// With at most that many decimals, and without zeros at the end.
std::u16string FormatMeasure(double value, int decimals = 2);

// The user's own, for FormatMeasure. A point until the program sets it.
void SetDecimalSeparator(char16_t separator);

// Shows the size of a plane in the help line, when it can be measured.
void ShowSurfaceSize(const Surface& surface);

}  // namespace Calvora
