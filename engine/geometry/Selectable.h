// Whatever the user can select: planes and measurements. The managers that own such objects read
// and set the flag.
#pragma once

namespace Calvora {

class Selectable {
 public:
  virtual ~Selectable() = default;

  bool IsSelected() const { return selected_; }
  void SetSelected(bool selected) { selected_ = selected; }

 protected:
  Selectable() = default;
  Selectable(const Selectable&) = default;
  Selectable& operator=(const Selectable&) = default;

 private:
  bool selected_ = false;
};

}  // namespace Calvora
