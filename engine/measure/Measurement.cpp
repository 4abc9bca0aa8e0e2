/*
 * Sets up a measurement with its plane and ends, already selected.
 */
#include "engine/measure/Measurement.h"

namespace Calvora {

Measurement::Measurement(Surface* plane, const Point<double>& end0, const Point<double>& end1)
    : plane_(plane), ends_{end0, end1} {
  SetSelected(true);
}

}  // namespace Calvora
