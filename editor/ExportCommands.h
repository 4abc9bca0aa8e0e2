// The commands that export the planes. Each asks for a file; nothing happens when the user cancels.
// Failures are exceptions.
#pragma once

#include "engine/document/Document.h"

namespace Project {

void Export3DS(Calvora::Document& document);
void ExportQDE(Calvora::Document& document);
void ExportDXF(Calvora::Document& document);

// Tells the user how many planes an export that holds `exported` of them leaves out. False when
// it would be empty.
bool TellLeftOutPlanes(const Calvora::Document& document, std::size_t exported);

}  // namespace Project
