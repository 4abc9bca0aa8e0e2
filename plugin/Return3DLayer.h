// Gives the planes to the host, which makes a 3D layer of them.
#pragma once

#include "engine/document/Document.h"
#include "plugin/HostDocumentChange.h"
#include "plugin/HostInterface.h"

namespace Project {

// The scene's files stay in the temporary folder, where the host reads them. Nothing happens
// without planes, and the user learns of those that have no place in the scene.
void Return3DLayer(Calvora::Document& document, const Canvara::FilterRecord& record,
                   Calvora::HostDocumentChange& change);

}  // namespace Project
