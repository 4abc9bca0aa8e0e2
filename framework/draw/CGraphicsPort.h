// The root of everything that can be drawn on.
#pragma once

namespace Vantor {

class CGraphicsPort {
 public:
  virtual ~CGraphicsPort() = default;
};

}  // namespace Vantor
