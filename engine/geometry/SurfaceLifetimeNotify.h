// Who wants to know when planes and their networks come and go. It outlives the networks and is
// called in the middle of the operation that it hears of.
#pragma once

namespace Calvora {

class Surface;
class SurfaceRelations;

class SurfaceLifetimeNotify {
 public:
  virtual ~SurfaceLifetimeNotify() = default;

  virtual void RelationsBorn(SurfaceRelations* relations) = 0;
  virtual void RelationsDied(SurfaceRelations* relations) = 0;  // the network is still whole
  virtual void SurfaceBorn(Surface* surface) = 0;
  virtual void SurfaceDied(Surface* surface) = 0;    // whole, but its children have left it
  virtual void SurfaceEnable(Surface* surface) = 0;  // the flag was set, changed or not
};

}  // namespace Calvora
