// The mask that limits every edit of pixels: what was selected in the host, and of that, while
// there is a marquee, what lies in the marquee with its soft border. While a drag works on a proxy
// there is also a copy of the mask at the proxy's scale.
//
// 255 is fully selected. No mask at all means no limit.
#pragma once

#include <memory>

#include "engine/image/TiledImage.h"

namespace Calvora {

class SelectionMatte {
 public:
  using Matte = TiledImage<MattePixel>;

  explicit SelectionMatte(std::unique_ptr<Matte> hostMatte);  // null: nothing was selected
  SelectionMatte(const SelectionMatte&) = delete;
  SelectionMatte& operator=(const SelectionMatte&) = delete;
  virtual ~SelectionMatte() = default;

  // The one in force, reduced while there is a reduced copy. May be null.
  Matte* GetMatte() const;

  // The marquee alone; the host's selection is taken into account here.
  void SetMarqueeMatte(std::unique_ptr<Matte> matte);
  void ClearMarqueeMatte();

  // Makes the reduced copy; none for 1 or more, nor when memory doesn't suffice.
  void SetScale(double scale);
  void ClearReducedMatte();
  double GetScale() const { return scale_; }  // of the reduced copy; 1 without one

 private:
  std::unique_ptr<Matte> hostMatte_;
  std::unique_ptr<Matte> marqueeMatte_;  // multiplied by the host's
  std::unique_ptr<Matte> reducedMatte_;
  double scale_ = 1;
};

}  // namespace Calvora
