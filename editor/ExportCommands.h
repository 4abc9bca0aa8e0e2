// The commands that export the planes. Each asks for a file; nothing happens when the user cancels.
// Failures are exceptions.
#pragma once

#include "engine/document/Document.h"

namespace Project {

void Export3DS(Calvora::Document& document);
void ExportQDE(Calvora::Document& document);
void ExportDXF(Calvora::Document& document);

}  // namespace Project
