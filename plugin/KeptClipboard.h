// The copied area between two runs. The host keeps it for the filter, whatever the document; see
// PseudoClipboardRecord.h for what it keeps.
//
// The host may also offer a picture beside the document: what the user has copied there. It takes
// the place of an area that the editor has copied, unless that area was copied later. The stamp
// tells: it is the checksum of the picture that was offered then.
#pragma once

#include <optional>
#include <string>

#include "engine/document/Document.h"
#include "plugin/CCanvaraFilter.h"

namespace Calvora {

void LoadPseudoClipboard(Document& document, const Vantor::CCanvaraFilter& filter);

// The host's memory for the next record. It is there before anything is stored, so that nothing can
// fail any more once the document has been.
class KeptClipboard {
 public:
  // Throws when there is no room.
  KeptClipboard(const Document& document, const Vantor::CCanvaraFilter& filter);
  ~KeptClipboard();  // puts back the former size, unless there is a new record
  KeptClipboard(const KeptClipboard&) = delete;
  KeptClipboard& operator=(const KeptClipboard&) = delete;

  void Store() noexcept;

 private:
  const Canvara::HandleProcs& procs_;
  Canvara::Handle handle_;
  std::string record_;
  std::int32_t finalSize_;
  std::optional<Vantor::HandleLock> lock_;
};

}  // namespace Calvora
