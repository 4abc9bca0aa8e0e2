// How large the desktop that the screen belongs to wants everything to be.
#pragma once

namespace Platform {

// How many pixels wide and high each of a program's is to be, in whole numbers. 1 where it says
// nothing.
int ScaleOfX11Screen();

}  // namespace Platform
