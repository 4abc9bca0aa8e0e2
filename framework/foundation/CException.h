// The exceptions of the framework. Each carries what the error reporter tells the user: the task
// that failed and why. Texts may be localisable keys; they are resolved only when they are shown.
//
// Thrown by value, caught by reference to const.
#pragma once

#include <cstdint>

#include "framework/foundation/CString.h"

namespace Vantor {

// A failure with nothing more to say.
class CException {
 public:
  virtual ~CException() = default;

  virtual bool IsSilent() const { return false; }   // not reported at all
  virtual bool WantsAlert() const { return true; }  // false: only a beep

  CString GetTask() const;
  virtual void ReadTask(CString& task) const;
  virtual void SetTask(const CString&) {}

  CString GetMessageText() const;
  virtual void ReadMessageText(CString& message) const { message.Clear(); }
  virtual void SetMessageText(const CString&) {}
};

// A failure with texts of its own.
class CError : public CException {
 public:
  CError() = default;
  explicit CError(const char* message, bool silent = false, bool alert = true)
      : message_(message), silent_(silent), alert_(alert) {}

  bool IsSilent() const override { return silent_; }
  bool WantsAlert() const override { return alert_; }
  void ReadTask(CString& task) const override { task = task_; }
  void SetTask(const CString& task) override { task_ = task; }
  void ReadMessageText(CString& message) const override { message = message_; }
  void SetMessageText(const CString& message) override { message_ = message; }

 private:
  CString task_;
  CString message_;
  bool silent_ = false;
  bool alert_ = true;
};

// A failed call of the system, with the system's own text as the message.
class CSystemError : public CException {
 public:
  static constexpr std::uint32_t kFileNotFound = 2;
  static constexpr std::uint32_t kPathNotFound = 3;
  static constexpr std::uint32_t kOutOfMemory = 14;
  static constexpr std::uint32_t kInvalidDrive = 15;
  static constexpr std::uint32_t kNotADirectory = 267;

  explicit CSystemError(std::uint32_t code) : code_(code) {}
  std::uint32_t GetCode() const { return code_; }
  void ReadMessageText(CString& message) const override;

  // Each returns normally or throws a CSystemError.
  static void ThrowIfError(std::uint32_t code);  // when the code is not 0
  static void ThrowLastError();                  // when the last error is not 0
  static void ThrowIfNull(const void* handle);   // last error, or out of memory when that is 0
  static void ThrowIfFalse(int result);          // last error, even when that is 0
  static void ThrowIfNoMemory(const void* memory);
  static void Check(int result, std::uint32_t code);  // the code, when the result is 0

 private:
  std::uint32_t code_;
};

}  // namespace Vantor
