// What the foundation asks of the process. The process implements it and makes itself current for
// as long as it lives; everything works without one.
#pragma once

#include <cstdint>
#include <memory>

namespace Vantor {

class CFont;
class CMessenger;
class CProcessEvent;
class CString;

class CProcessAccess {
 public:
  virtual ~CProcessAccess() = default;

  static CProcessAccess* GetCurrent();
  static void SetCurrent(CProcessAccess* process);

  // The top of every chain of messengers.
  virtual CMessenger* GetMessenger() = 0;
  static CMessenger* GetCurrentMessenger();  // null without a process

  virtual void PostProcessEvent(std::unique_ptr<CProcessEvent> event) = 0;

  // Drops every waiting event that has become pointless without the messenger, which is being
  // destroyed.
  virtual void ForgetMessengerEvents(CMessenger* messenger) = 0;

  // Replaces a localisable text with the host's own, when the host has one.
  virtual bool LookupHostString(CString& text) = 0;

  virtual CString GetUILanguage() = 0;

  // A message box comes up, and has gone.
  virtual void BeginModal() {}
  virtual void EndModal() {}

  // Whether the interface is drawn in the framework's own font rather than the system's, and a last
  // chance to change each of the standard fonts.
  virtual bool UseUIFontFace() const { return false; }
  virtual void AdjustStandardFont(std::uint32_t, CFont&) {}
};

}  // namespace Vantor
