/*
 * Finds the words for an error that carries one of the host's result codes. ReadMessageText looks
 * the code up in a fixed table, and a code without an entry gets a general text. In each text an
 * English sentence follows a path-like key and an equals sign.
 */
#include "plugin/CCanvaraError.h"

namespace Vantor {
namespace {

struct ErrorText {
  Canvara::Result code;
  const char* text;
};

// Codes must differ: the search runs to the end of the table, so of two entries with one code the
// later would win.
constexpr ErrorText kTexts[] = {
    {-128, "$$$/Vantor/CanvaraError/userCanceledErr=The operation was canceled."},
    {-111,
     "$$$/Vantor/CanvaraError/memWZErr=An attempt was made to operate on a free memory block."},
    {-109, "$$$/Vantor/CanvaraError/nilHandleErr=An attempt was made to use a NULL handle."},
    {-108, "$$$/Vantor/CanvaraError/memFullErr=There is not enough memory."},
    {-50, "$$$/Vantor/CanvaraError/paramErr=There is an error in the parameter list."},
    {-46, "$$$/Vantor/CanvaraError/vLckdErr=The disk volume is locked."},
    {-45, "$$$/Vantor/CanvaraError/fLckdErr=The file is locked."},
    {-43, "$$$/Vantor/CanvaraError/fnfErr=The file or directory could not be found."},
    {-39, "$$$/Vantor/CanvaraError/eofErr=The end of the data was prematurely reached."},
    {-36, "$$$/Vantor/CanvaraError/ioErr=A file system error has occurred."},
    {-34, "$$$/Vantor/CanvaraError/dskFulErr=The disk is full."},
    {-23, "$$$/Vantor/CanvaraError/openErr=The requested read or write permission is not allowed."},
    {-20, "$$$/Vantor/CanvaraError/writErr=The data could not be written."},
    {-19, "$$$/Vantor/CanvaraError/readErr=The data could not be read."},
};

}  // namespace

void CCanvaraError::ReadMessageText(CString& message) const {
  // Set first and replaced on a match: -108 ends with the memFullErr text, while 1 matches nothing
  // and keeps this one.
  message = "$$$/Vantor/CanvaraError/Unknown=An unknown host error has occurred.";
  for (const ErrorText& entry : kTexts) {
    if (entry.code == code_) message = entry.text;
  }
}

}  // namespace Vantor
