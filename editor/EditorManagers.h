// The managers that the editor's documents have:
//
//   Calvora::Document document(&Project::MakeEditorManagers);
#pragma once

#include "engine/document/Document.h"

namespace Project {

void MakeEditorManagers(Calvora::Document& document);

}  // namespace Project
