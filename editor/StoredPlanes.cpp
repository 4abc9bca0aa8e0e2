#include "editor/StoredPlanes.h"

#include <sstream>

#include "framework/panes/CMessageAlert.h"

namespace Project {

using namespace Vantor;
using Calvora::Document;

namespace {

void Warn(CExecutable* owner, const char* message, const char* title) {
  CMessageAlert alert(owner, EAlertButtons::kOk, EAlertIcon::kWarning, message, {}, title,
                      kAlertOk);
  CObjID answer;
  alert.Run(answer);
}

}  // namespace

void ReadStoredPlanes(Document& document, CExecutable* owner) {
  const Document::ReadResult result = document.ReadPlanes(*document.OpenReadStream());
  if (result != Document::kConverted && result != Document::kUnsupported) return;
  Warn(owner,
       result == Document::kConverted
           ? "$$$/Quadrane/FileConversionWarning/text=The saved planes have been updated to the "
             "current version. Converted planes cannot be opened with previous versions once they "
             "are saved."
           : "$$$/Quadrane/FileConversionUnsupported/text=The planes in this document were made "
             "with an unsupported beta version. They could not be converted.",
       "$$$/Quadrane/FileConversionWarning/title=Conversion Warning");
}

void WriteStoredPlanes(Document& document, CExecutable* owner) {
  const auto stream = document.OpenWriteStream();
  const bool complete = document.WritePlanes(*stream);
  document.GetData().SetSavedPlanes(stream->str());
  if (complete) return;
  Warn(owner,
       "$$$/Quadrane/TooManyPlanes/text=There are more planes than can be saved with the document. "
       "Only the first 1000 will be there when you open it again.",
       "$$$/Quadrane/TooManyPlanes/title=Too Many Planes");
}

}  // namespace Project
