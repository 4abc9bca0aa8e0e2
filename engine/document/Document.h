// The document being edited. Every part of the engine is handed it and keeps a reference.
#pragma once

#include <cstdint>
#include <functional>
#include <iosfwd>
#include <memory>

#include "engine/document/DocumentData.h"
#include "engine/geometry/PlaneDocument.h"

namespace Calvora {

class Document final : public PlaneDocument {
 public:
  // The managers live in the folders above. makeManagers gives the document those that the program
  // has, by DocumentData::SetManager; whatever concerns a missing one is left out.
  explicit Document(const std::function<void(Document&)>& makeManagers = {});
  Document(const Document&) = delete;
  Document& operator=(const Document&) = delete;

  DocumentData& GetData() { return data_; }
  const DocumentData& GetData() const { return data_; }

  Point<double> GetViewCenter() const override { return data_.GetViewCenter(); }
  bool GetCalcProjection() const override { return data_.GetCalcProjection(); }

  // --- The saved planes: see SavedPlanes.h for the text ---

  enum ReadResult : std::int32_t {
    kRead = 0,         // or there was nothing to read
    kConverted = 1,    // from an older version
    kUnsupported = 2,  // an unfinished version: the document has no planes now
    kNewer = 3,        // a version after this one: likewise
  };

  // Over the text that the document keeps: writing starts with an empty one.
  std::unique_ptr<std::ostringstream> OpenWriteStream();
  std::unique_ptr<std::istringstream> OpenReadStream() const;

  // Writes the planes, their networks and what was measured on them. False when there are too many
  // planes: then the text has the first ones.
  bool WritePlanes(std::ostream& stream) const;

  // Replaces the planes by those of a text, all of them selected. Reading ends where the text is
  // damaged; planes that can't be are passed over. Nothing done before can be undone afterwards.
  ReadResult ReadPlanes(std::istream& stream);

  // --- The area copied last: see PseudoClipboardRecord.h for the text ---

  void WritePseudoClipboard(std::ostream& stream) const;

  // Reads what follows the stamp and the flag. False, with nothing changed, when it is damaged.
  bool ReadPseudoClipboard(std::istream& stream);

 private:
  DocumentData data_;
};

}  // namespace Calvora
