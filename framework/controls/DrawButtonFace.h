// What panes with a button's face share.
#pragma once

#include <memory>

#include "framework/draw/CButtonGraphic.h"
#include "framework/panes/CPane.h"

namespace Vantor {

// The face that the layout chooses.
std::unique_ptr<CButtonGraphic> CreateButtonFace(const CViewParams& params);

// Where the layout leaves the size open, it is the given interior inside the face's edges.
void CompleteFaceSize(CViewParams& params);

// Draws the face over the pane, and what lies behind it where that shows. False when there is no
// room for a face: nothing goes on it then.
bool DrawButtonFace(CPane& pane, CButtonGraphic& face, const CDrawRequest& request);

}  // namespace Vantor
