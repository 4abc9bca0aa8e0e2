// One stratum of the canvas: it draws itself, and may take part in what the mouse and keys do.
#pragma once

#include <memory>

#include "engine/tools/KeyEvent.h"
#include "engine/tools/PlatformDrawer.h"
#include "engine/tools/Tracker.h"

namespace Calvora {

class Layer {
 public:
  // Higher numbers lie lower: they are drawn first, and asked first.
  Layer(unsigned orderNumber, bool enabled) : orderNumber_(orderNumber), enabled_(enabled) {}
  Layer(const Layer&) = delete;
  Layer& operator=(const Layer&) = delete;
  virtual ~Layer() = default;

  virtual void Draw(const XYRect& /*imageRect*/, PlatformDrawer& /*drawer*/) {}

  // A double click. True when it is dealt with.
  virtual bool HandleMouse(int /*modifiers*/, const Point<double>& /*point*/) { return false; }

  // What a press here would start with the current tool; null when that is another layer's affair.
  virtual std::unique_ptr<Tracker> MakeTool(const Point<double>& /*point*/, bool /*flag*/) {
    return nullptr;
  }

  // True when nobody else needs the key.
  virtual bool HandleKey(const KeyEvent& /*event*/) { return false; }

  virtual void Idle() {}

  // The mouse has gone off the canvas: what shows only where it hovers goes with it.
  virtual void MouseLeave() {}

  // Only drawing looks at this.
  virtual void SetEnabled(bool enabled) { enabled_ = enabled; }
  bool IsEnabled() const { return enabled_; }

  unsigned GetOrderNumber() const { return orderNumber_; }

 private:
  unsigned orderNumber_;
  bool enabled_;
};

// Hands idle ticks to the tracker that is registered, and has them delivered only while there is
// one.
class IdleLayer : public Layer {
 public:
  IdleLayer(unsigned orderNumber, bool enabled, LayeredView& view)
      : Layer(orderNumber, enabled), view_(view) {}

  void Idle() override;

  void SetIdleTracker(bool on, IdleTracker* tracker);

 protected:
  LayeredView& GetView() const { return view_; }

 private:
  LayeredView& view_;
  IdleTracker* tracker_ = nullptr;
};

}  // namespace Calvora
