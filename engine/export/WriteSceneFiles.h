// Exports a document's planes into a folder. Failures are exceptions; the folder is then as it was.
#pragma once

#include <string>
#include <vector>

#include "engine/document/Document.h"
#include "engine/export/ExportFolder.h"

namespace Calvora {

// The scene in two formats, and a texture for each plane. All are named after the file, whose
// extension doesn't count.
void WriteSceneFiles(Document& document, const std::u16string& fileName, ExportFolder& folder);

// What that writes.
std::vector<std::u16string> GetSceneFileNames(const Document& document,
                                              const std::u16string& fileName);

// How many of the planes it holds: those whose place in space is known.
std::size_t CountScenePlanes(const Document& document);

// The planes, and what was measured on them, as a drawing.
void WriteDXF(const Document& document, const std::u16string& fileName, ExportFolder& folder);
std::u16string GetDXFFileName(const std::u16string& fileName);
std::size_t CountDXFPlanes(const Document& document);

}  // namespace Calvora
