/*
 * Moves the planes between the document and its saved text, and puts up an alert when the outcome
 * needs one. Reading maps the result to a warning text, or to none. Writing goes through a string
 * stream, whose text is then handed to the document's data.
 */
#include "editor/StoredPlanes.h"

#include <sstream>

#include "engine/document/SavedPlanes.h"
#include "engine/tools/SurfacesModeManager.h"
#include "framework/panes/CMessageAlert.h"

namespace Project {

using namespace Vantor;
using Calvora::Document;

namespace {

void Warn(CExecutable* owner, const char* message, const char* title) {
  CMessageAlert alert(owner, EAlertButtons::kOk, EAlertIcon::kWarning, message, {}, title,
                      kAlertOk);
  alert.Run();
}

// Null means that the result needs no word to the user; the caller tests for it before it shows
// the alert.
const char* GetWarning(Document::ReadResult result) {
  switch (result) {
    case Document::kConverted:
      return "$$$/Quadrane/FileConversionWarning/text=The saved planes have been updated to the "
             "current version. Converted planes cannot be opened with previous versions once they "
             "are saved.";
    case Document::kUnsupported:
      return "$$$/Quadrane/FileConversionUnsupported/text=The planes in this document were made "
             "with an unsupported beta version. They could not be converted.";
    case Document::kNewer:
      return "$$$/Quadrane/FileConversionNewer/text=The planes in this document were made with a "
             "newer version. They cannot be shown, and stay in the document unless you create "
             "others.";
    default:
      return nullptr;
  }
}

}  // namespace

void ReadStoredPlanes(Document& document, CExecutable* owner) {
  // The stream is a temporary that lives until the end of this statement, so it is still there
  // throughout ReadPlanes.
  const char* warning = GetWarning(document.ReadPlanes(*document.OpenReadStream()));
  if (warning) Warn(owner, warning, "$$$/Quadrane/FileConversionWarning/title=Conversion Warning");
}

void WriteStoredPlanes(Document& document, CExecutable* owner) {
  // With no planes of its own, the document would write an empty set over planes that this version
  // can't show. Leaving before a write stream is opened keeps the saved text as it is. As soon as
  // there is one plane, the first test fails and the newer text is replaced.
  if (document.GetData().GetSurfacesModeManager()->IsEmpty() &&
      Calvora::AreNewerPlanes(*document.OpenReadStream())) {
    return;
  }
  const auto stream = document.OpenWriteStream();
  const bool complete = document.WritePlanes(*stream);
  // The text is stored before the outcome is looked at, so an incomplete write still keeps the
  // planes that did fit, and the alert comes after they are in place.
  document.GetData().SetSavedPlanes(stream->str());
  if (complete) return;
  Warn(owner,
       "$$$/Quadrane/TooManyPlanes/text=There are more planes than can be saved with the document. "
       "Only the first 1000 will be there when you open it again.",
       "$$$/Quadrane/TooManyPlanes/title=Too Many Planes");
}

}  // namespace Project
