// A library with the foundation in it, as the host loads one.
#include <cstring>

#include "framework/foundation/CException.h"
#include "framework/foundation/CReporter.h"
#include "framework/foundation/CService.h"
#include "framework/foundation/CTileTable.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/foundation/StartFramework.h"

using namespace Vantor;

// One filter run, as far as the foundation takes part. Answers whether all went well.
extern "C" [[gnu::visibility("default")]] bool RunFoundation() {
  StartFramework();
  CString text = "$$$/Vantor/Reporter/Default=The operation could not be completed.";
  bool isRight = text.Localize().BeginsWith("The operation", true) && *text.ToWideCString() == u'T';
  CServiceT<CReporter>::Get(true);
  {
    CTileTable tiles(8);
    tiles.SetCount(1);
    std::uint8_t* data = tiles.LockTile(0, true);
    std::memset(data, 1, 65536);
    tiles.UnlockTile(0, data, true, false);
    try {
      throw CSystemError(CSystemError::kFileNotFound);
    } catch (const CException& error) {
      isRight = isRight && error.GetMessageText().HasText();
    }
  }
  isRight = isRight && kAlertYes == CObjID("Vantor/Alert/Ok");
  CService::DestroyAll();
  return isRight;
}
