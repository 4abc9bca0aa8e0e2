// What a view is asked to draw: where, and which part.
#pragma once

#include "framework/draw/CRegion.h"

namespace Vantor {

class CGraphicsPort;

class CDrawRequest {
 public:
  CDrawRequest(CGraphicsPort* port, const CRegion& region) : port_(port), region_(region) {}
  CDrawRequest(const CDrawRequest&) = default;
  // The same port, another region.
  CDrawRequest(const CDrawRequest& other, const CRegion& region)
      : port_(other.port_), region_(region) {}

  CGraphicsPort* GetPort() const { return port_; }  // null for a view outside every window
  const CRegion& GetRegion() const { return region_; }
  CRect GetBounds() const { return region_.GetBounds(); }

 private:
  CGraphicsPort* port_;
  CRegion region_;
};

}  // namespace Vantor
