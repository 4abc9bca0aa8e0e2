/*
 * Keeps the last error of each thread and translates errors in two steps: Linux's errno values
 * into Win32 codes, and those codes into English sentences. Each step looks its value up in a
 * constant table, and a value without a row gets a fixed answer: a general device error in the
 * first step, a failure in the second. FormatMessageA adds only a conversion to narrow text, so
 * the checks and the sentences are those of FormatMessageW.
 */
#include "platform/system/Failure.h"

#include <algorithm>
#include <cerrno>
#include <iterator>

namespace {

// One for each thread, so that a failure in one cannot replace the code that another is about to
// read.
thread_local DWORD lastError = ERROR_SUCCESS;

struct ErrorPair {
  int linuxError;
  DWORD code;
};
// Several Linux errors may share a code, such as EACCES, EPERM and EISDIR, so there is no way back
// from a code to its errno. A Linux error needs one row only, as the search stops at the first.
constexpr ErrorPair kLinuxErrors[] = {
    {ENOENT, ERROR_FILE_NOT_FOUND},      {ENOTDIR, ERROR_PATH_NOT_FOUND},
    {ELOOP, ERROR_PATH_NOT_FOUND},       {EACCES, ERROR_ACCESS_DENIED},
    {EPERM, ERROR_ACCESS_DENIED},        {EISDIR, ERROR_ACCESS_DENIED},
    {EROFS, ERROR_WRITE_PROTECT},        {EEXIST, ERROR_FILE_EXISTS},
    {ENOTEMPTY, ERROR_DIR_NOT_EMPTY},    {ENOSPC, ERROR_DISK_FULL},
    {EDQUOT, ERROR_DISK_FULL},           {EFBIG, ERROR_FILE_TOO_LARGE},
    {EMFILE, ERROR_TOO_MANY_OPEN_FILES}, {ENFILE, ERROR_TOO_MANY_OPEN_FILES},
    {ENOMEM, ERROR_NOT_ENOUGH_MEMORY},   {EBUSY, ERROR_BUSY},
    {ETXTBSY, ERROR_SHARING_VIOLATION},  {ENAMETOOLONG, ERROR_FILENAME_EXCED_RANGE},
    {EINVAL, ERROR_INVALID_PARAMETER},
};

struct ErrorText {
  DWORD code;
  LPCWSTR text;
};
// Holds a sentence for every code that ErrorOf can return; a new code in the table above needs a
// row here too. The sentences end without a line break and must stay below 256 characters, the
// room that FormatMessageA has for them.
constexpr ErrorText kErrorTexts[] = {
    {ERROR_SUCCESS, u"The operation succeeded."},
    {ERROR_FILE_NOT_FOUND, u"There is no file of this name."},
    {ERROR_PATH_NOT_FOUND, u"There is no folder of this name."},
    {ERROR_TOO_MANY_OPEN_FILES, u"Too many files are open."},
    {ERROR_ACCESS_DENIED, u"Access was denied."},
    {ERROR_INVALID_HANDLE, u"The handle is not valid."},
    {ERROR_NOT_ENOUGH_MEMORY, u"There is not enough memory."},
    {ERROR_OUTOFMEMORY, u"There is not enough memory to complete this operation."},
    {ERROR_INVALID_DRIVE, u"There is no such drive."},
    {ERROR_WRITE_PROTECT, u"The disk is write-protected."},
    {ERROR_SHARING_VIOLATION, u"The file is in use by another program."},
    {ERROR_HANDLE_EOF, u"The end of the file was reached."},
    {ERROR_BAD_NETPATH, u"The network path was not found."},
    {ERROR_FILE_EXISTS, u"The file exists already."},
    {ERROR_INVALID_PARAMETER, u"A parameter is not correct."},
    {ERROR_DISK_FULL, u"The disk is full."},
    {ERROR_CALL_NOT_IMPLEMENTED, u"This system does not offer the function."},
    {ERROR_INSUFFICIENT_BUFFER, u"The buffer for the answer is too small."},
    {ERROR_INVALID_NAME, u"The name of the file, folder or disk is not valid."},
    {ERROR_MOD_NOT_FOUND, u"The library was not found."},
    {ERROR_PROC_NOT_FOUND, u"The library does not hold the function."},
    {ERROR_NEGATIVE_SEEK, u"A place before the start of the file was asked for."},
    {ERROR_DIR_NOT_EMPTY, u"The folder is not empty."},
    {ERROR_BUSY, u"The file, folder or disk is in use."},
    {ERROR_ALREADY_EXISTS, u"A file or folder of this name exists already."},
    {ERROR_BAD_EXE_FORMAT, u"The file is not a library that can be loaded."},
    {ERROR_FILENAME_EXCED_RANGE, u"The name is too long."},
    {ERROR_FILE_TOO_LARGE, u"The file would become too large for its disk."},
    {ERROR_MORE_DATA, u"There is more data than the buffer holds."},
    {ERROR_DIRECTORY, u"The name of the folder is not valid."},
    {ERROR_MR_MID_NOT_FOUND, u"There is no text for this message."},
    {ERROR_INVALID_FLAGS, u"The flags are not valid."},
    {ERROR_NO_UNICODE_TRANSLATION, u"The text holds characters that cannot be converted."},
    {ERROR_DLL_INIT_FAILED, u"The library could not be started."},
    {ERROR_IO_DEVICE, u"The device reported an error."},
    {ERROR_INVALID_WINDOW_HANDLE, u"There is no such window."},
    {ERROR_INVALID_MENU_HANDLE, u"There is no such menu."},
    {ERROR_INVALID_CURSOR_HANDLE, u"There is no such cursor."},
    {ERROR_CANNOT_FIND_WND_CLASS, u"There is no window class of this name."},
    {ERROR_CLASS_ALREADY_EXISTS, u"A window class of this name exists already."},
    {ERROR_CLASS_DOES_NOT_EXIST, u"The window class does not exist."},
    {ERROR_CLASS_HAS_WINDOWS, u"Windows of this class are still open."},
    {ERROR_RESOURCE_DATA_NOT_FOUND, u"The file holds no resources."},
    {ERROR_RESOURCE_TYPE_NOT_FOUND, u"The file holds no resource of this type."},
    {ERROR_RESOURCE_NAME_NOT_FOUND, u"The file holds no resource of this name."},
    {ERROR_RESOURCE_ENUM_USER_STOP, u"The search for resources was stopped."},
};

}  // namespace

// Reading does not reset the code. It stays until the thread sets another, so it tells something
// only after a call that has reported failure.
DWORD GetLastError() { return lastError; }
void SetLastError(DWORD code) { lastError = code; }

// Errors without a row, and 0 as well, become ERROR_IO_DEVICE, so the result always names a
// failure. Pass errno right after the call that failed, since later calls may change it.
DWORD Platform::ErrorOf(int linuxError) {
  const auto* found = std::ranges::find(kLinuxErrors, linuxError, &ErrorPair::linuxError);
  return found == std::end(kLinuxErrors) ? ERROR_IO_DEVICE : found->code;
}

DWORD FormatMessageW(DWORD flags, const void* source, DWORD code, DWORD, LPWSTR buffer, DWORD size,
                     void* arguments) {
  // Compares the flags as a whole: FORMAT_MESSAGE_FROM_SYSTEM together with any other flag is
  // refused, as are a source and arguments. The unnamed parameter, the language, has no effect.
  if (flags != FORMAT_MESSAGE_FROM_SYSTEM || source || arguments || !buffer) {
    return Platform::Fail<DWORD>(ERROR_INVALID_PARAMETER);
  }
  const auto* found = std::ranges::find(kErrorTexts, code, &ErrorText::code);
  if (found == std::end(kErrorTexts)) return Platform::Fail<DWORD>(ERROR_MR_MID_NOT_FOUND);
  const std::u16string_view text = found->text;
  // The size must have room for the final zero as well. "Access was denied." has 18 characters, so
  // 18 is refused, while 19 is enough and the result is 18.
  if (text.size() >= size) return Platform::Fail<DWORD>(ERROR_INSUFFICIENT_BUFFER);
  *std::ranges::copy(text, buffer).out = 0;
  return static_cast<DWORD>(text.size());
}

DWORD FormatMessageA(DWORD flags, const void* source, DWORD code, DWORD language, LPSTR buffer,
                     DWORD size, void* arguments) {
  char16_t wide[256];
  const DWORD length = FormatMessageW(flags, source, code, language, wide, 256, arguments);
  // A length of 0 means that the wide call failed and has already set the last error.
  if (!length || !buffer) return length;
  // Converts the final zero along with the text, so that the buffer comes out terminated and no
  // second write is needed.
  const int written = WideCharToMultiByte(CP_ACP, 0, wide, static_cast<int>(length + 1), buffer,
                                          static_cast<int>(size), nullptr, nullptr);
  // `written` counts bytes with the zero, which the result leaves out: 19 bytes give 18. A failed
  // conversion gives 0, and taking 1 from that would wrap round to a huge length.
  return written ? static_cast<DWORD>(written - 1) : 0;
}
