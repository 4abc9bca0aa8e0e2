// A port's origin and clip come back at the end of the scope.
#pragma once

#include "framework/draw/CSystemPort.h"

namespace Vantor {

class CPortScope {
 public:
  explicit CPortScope(CSystemPort& port) : port_(port) { port_.GetOriginAndClip(origin_, clip_); }
  CPortScope(const CPortScope&) = delete;
  CPortScope& operator=(const CPortScope&) = delete;
  ~CPortScope() { port_.SetOriginAndClip(origin_, clip_); }

  const CPoint& GetOrigin() const { return origin_; }

 private:
  CSystemPort& port_;
  CPoint origin_;
  CRegion clip_;
};

}  // namespace Vantor
