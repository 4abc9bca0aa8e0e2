// A scrolling view has moved its content.
#pragma once

#include "framework/foundation/CMessage.h"

namespace Vantor {

class CScrollMessage : public CMessage {
 public:
  struct Scroll {
    CPoint position;
    CPoint delta;  // just scrolled
    CPoint range;  // the largest position
    CPoint page;   // the visible size
  };

  // The identifier is the view's own.
  CScrollMessage(CMessenger* source, CObjID id, const Scroll& scroll)
      : CMessage(source, id), scroll_(scroll) {}

  std::unique_ptr<CMessage> Clone() const override {
    return std::make_unique<CScrollMessage>(*this);
  }
  const Scroll& GetScroll() const { return scroll_; }

 private:
  Scroll scroll_;
};

}  // namespace Vantor
