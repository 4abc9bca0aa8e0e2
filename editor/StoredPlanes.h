// The planes that the host's document brings along.
#pragma once

#include "engine/document/Document.h"
#include "framework/window/CExecutable.h"

namespace Project {

// Replaces the document's planes by those of its saved text, and tells the user, in an alert that
// belongs to `owner`, when another version or an unfinished one wrote them.
void ReadStoredPlanes(Calvora::Document& document, Vantor::CExecutable* owner);

// Writes the planes into the document's saved text, and tells the user when there were too many.
// Planes of a newer version stay there until there are others.
void WriteStoredPlanes(Calvora::Document& document, Vantor::CExecutable* owner);

}  // namespace Project
