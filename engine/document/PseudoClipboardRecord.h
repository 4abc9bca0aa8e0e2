// The record in which a copied area outlives an edit. A text like that of the saved planes, with
// raw pixels at its end:
//
//   stamp                    of the content of the host that the area goes with
//   whether an area follows
//     principal point, grid size
//     P                      how many planes follow, as in the saved planes
//     number of the area's plane
//     whether it has a parent, and the parent's number
//     the area: x, y, width, height
//     depth                  one byte, 8 or 16, without a line feed
//     the picture's width and height; x, y, width, height of the part that follows
//     pixels                 alpha, red, green, blue
//
// Content that the editor has made from the host's own picture is not written: the host has it.
//
// Anyone may have made the record that is read.
#pragma once

#include <iosfwd>

#include "engine/document/Document.h"

namespace Calvora {

void WritePseudoClipboardRecord(const Document& document, std::ostream& stream);

// The stream stands behind the first two values. False, with the document as it was, when there is
// no area that can be used.
bool ReadPseudoClipboardRecord(Document& document, std::istream& stream);

void WriteImageBlock(std::ostream& stream, const SourceImage& image);

// Null when there is no picture, or not all of it.
std::unique_ptr<SourceImage> ReadImageBlock(std::istream& stream);

}  // namespace Calvora
