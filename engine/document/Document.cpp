/*
 * Builds the document around its DocumentData and leaves the reading and writing of its records to
 * free functions. The text streams use the classic locale, so that numbers are written and read
 * alike whatever locale the program has set.
 */
#include "engine/document/Document.h"

#include <sstream>

#include "engine/document/PseudoClipboardRecord.h"
#include "engine/document/SavedPlanes.h"

namespace Calvora {

// Connecting waits until makeManagers has returned, so that the managers it set are in place by
// then.
Document::Document(const std::function<void(Document&)>& makeManagers) : data_(*this) {
  if (makeManagers) makeManagers(*this);
  data_.ConnectManagers();
}

// The stream isn't tied to the document: what is written gets there only when the caller passes
// its text to SetSavedPlanes.
std::unique_ptr<std::ostringstream> Document::OpenWriteStream() {
  data_.SetSavedPlanes({});
  auto stream = std::make_unique<std::ostringstream>();
  stream->imbue(std::locale::classic());
  return stream;
}

std::unique_ptr<std::istringstream> Document::OpenReadStream() const {
  auto stream = std::make_unique<std::istringstream>(data_.GetSavedPlanes());
  stream->imbue(std::locale::classic());
  return stream;
}

bool Document::WritePlanes(std::ostream& stream) const { return WriteSavedPlanes(*this, stream); }

Document::ReadResult Document::ReadPlanes(std::istream& stream) {
  return ReadSavedPlanes(*this, stream);
}

void Document::WritePseudoClipboard(std::ostream& stream) const {
  WritePseudoClipboardRecord(*this, stream);
}

bool Document::ReadPseudoClipboard(std::istream& stream) {
  return ReadPseudoClipboardRecord(*this, stream);
}

}  // namespace Calvora
