// The engine's document against the host's: the picture and the saved planes, both ways. The planes
// are a resource of the host's document, so that the next run finds them there.
#pragma once

#include "editor/EditorHost.h"
#include "plugin/HostDocumentChange.h"
#include "plugin/HostInterface.h"

namespace Calvora {

inline constexpr Canvara::Code kPlanesResource = Canvara::CodeOf("CaLv");

// What the document of the running filter's host holds.
Project::HostContent ReadHostContent();

// The same, put into the engine's document. The saved planes stay as they are when the host has
// none, or more than one set. Changes nothing when it throws.
void LoadHostDocument(Document& document);

// Stores both, as a part of a change that the caller commits.
void StoreToHost(Document& document, HostDocumentChange& change);

}  // namespace Calvora
