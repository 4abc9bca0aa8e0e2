#include "editor/StoredPlanes.h"

#include <sstream>

#include "framework/panes/CMessageAlert.h"

namespace Project {

using namespace Vantor;
using Calvora::Document;

void ReadStoredPlanes(Document& document, CExecutable* owner) {
  const Document::ReadResult result = document.ReadPlanes(*document.OpenReadStream());
  if (result != Document::kConverted && result != Document::kUnsupported) return;
  CMessageAlert alert(
      owner, EAlertButtons::kOk, EAlertIcon::kWarning,
      result == Document::kConverted
          ? "$$$/Quadrane/FileConversionWarning/text=The saved planes have been updated to the "
            "current version. Converted planes cannot be opened with previous versions once they "
            "are saved."
          : "$$$/Quadrane/FileConversionUnsupported/text=The planes in this document were made "
            "with an unsupported beta version. They could not be converted.",
      {}, "$$$/Quadrane/FileConversionWarning/title=Conversion Warning", kAlertOk);
  CObjID answer;
  alert.Run(answer);
}

}  // namespace Project
