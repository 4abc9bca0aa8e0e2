// A border around a pane. It lies outside the pane's rectangle, which its operations are given.
#pragma once

#include "framework/draw/CDrawRequest.h"
#include "framework/draw/CRegion.h"

namespace Vantor {

class CSystemPort;

// What a border needs of the pane that carries it.
class CBorderOwner {
 public:
  virtual CSystemPort* GetBorderPort() const = 0;
  virtual void DrawParentBackground(const CDrawRequest& request) = 0;  // for transparent borders

 protected:
  ~CBorderOwner() = default;
};

class CBorder {
 public:
  CBorder() = default;
  CBorder(const CBorder&) = delete;
  CBorder& operator=(const CBorder&) = delete;
  virtual ~CBorder() = default;

  CBorderOwner* GetOwner() const { return owner_; }
  void SetOwner(CBorderOwner* owner) { owner_ = owner; }

  virtual CRegion GetOuterRegion(const CRect& inner) const = 0;
  virtual CRegion GetInnerRegion(const CRect& inner) const = 0;
  virtual CRegion GetFrameRegion(const CRect& inner) const = 0;  // the border alone
  virtual void Draw(const CDrawRequest& request, const CRect& inner) = 0;

 private:
  CBorderOwner* owner_ = nullptr;
};

}  // namespace Vantor
