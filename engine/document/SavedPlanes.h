// The text in which a document's planes outlive an edit. Plain values, one a line, without keys:
//
//   203                      the version
//   G                        how many networks follow; only those in use
//     grid size              as a whole number
//     P                      how many planes follow, each after the one it was torn off from
//       number, parent's number or 0, angle, remembered vanishing point, its location
//       sides 1, 5, 7, 3:    start, end, whether parallel, vanishing point, side
//   201                      an extension follows
//     grid size              of each network
//     M                      how many measurements follow
//       number of the plane, two ends
//     measure length, whether it is linked to the grid size; of each network
//
// Planes are numbered from 1 in the order in which they are written. A plane's children come in the
// reverse of their order, and are put back into that order when they are read.
//
// Anyone may have made the text that is read. Reading ends at the first value that is not one;
// what had been read until then stays.
#pragma once

#include <iosfwd>

#include "engine/document/Document.h"

namespace Calvora {

// False when there are more planes than SurfaceRecordReader::kMostPlanes. The text has the first
// ones then.
bool WriteSavedPlanes(const Document& document, std::ostream& stream);

// Whether a version after this one has written the text, which can't be read then.
bool AreNewerPlanes(std::istream& stream);
Document::ReadResult ReadSavedPlanes(Document& document, std::istream& stream);

}  // namespace Calvora
