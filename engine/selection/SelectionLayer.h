// Shows the marquee, and the handles of a floating selection while it is transformed.
#pragma once

#include "engine/document/Document.h"
#include "engine/selection/SelectionMessages.h"
#include "engine/tools/LayeredView.h"

namespace Calvora {

// The pointers in a message are good only during the call, so the handlers use them at once and
// store nothing. Document and view are held by reference and must outlive the layer.
class SelectionLayer final : public Layer,
                             public Listener<NewMarqueeSelectionMessage const&>,
                             public Listener<ClearMarqueeSelectionMessage const&>,
                             public Listener<ChangeMarqueeSelectionMessage const&> {
 public:
  // Registers with the marquee manager, which the document's data must already have.
  SelectionLayer(Document& document, LayeredView& view);

  void Draw(const XYRect& imageRect, PlatformDrawer& drawer) override;

  void HandleMessage(NewMarqueeSelectionMessage const& message) override;
  void HandleMessage(ClearMarqueeSelectionMessage const& message) override;
  void HandleMessage(ChangeMarqueeSelectionMessage const& message) override;

 private:
  // The area is in image coordinates; deferred is handed on to the view.
  void Refresh(const XYRect& area, bool deferred) const;
  void RefreshBoth(const SurfaceSelection& selection) const;

  Document& document_;
  LayeredView& view_;
};

}  // namespace Calvora
