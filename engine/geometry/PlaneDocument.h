// What the planes need to know of the document they are drawn in. The document implements it and
// outlives every network of planes that was given it.
#pragma once

#include "engine/geometry/Projective.h"

namespace Calvora {

class PlaneDocument {
 public:
  // The middle of the edited picture: where the camera's axis meets it, unless the vanishing
  // points tell better.
  virtual Point<double> GetViewCenter() const = 0;

  // Whether the principal point is computed from three known vanishing points. After a change the
  // document calls SurfaceRelations::InvalidateProjection on each of its networks.
  virtual bool GetCalcProjection() const = 0;

 protected:
  ~PlaneDocument() = default;
};

}  // namespace Calvora
