// The classes that native windows of the framework are made of. Each is registered on first use.
//
//   CServiceT<CWindowClass>::Get(true)->GetName()
#pragma once

#include <string>

#include "framework/foundation/CService.h"
#include "platform/Windows.h"

namespace Vantor {

class CWinClass {
 public:
  // The process names the kinds of classes.
  CWinClass(std::uint32_t kind, UINT style, WNDPROC procedure);
  CWinClass(const CWinClass&) = delete;
  CWinClass& operator=(const CWinClass&) = delete;
  ~CWinClass();

  LPCWSTR GetName() const { return name_.c_str(); }

 private:
  std::u16string name_;
};

class CWindowClass : public CWinClass {
 public:
  CWindowClass();
};

class CMDIDocClass : public CWinClass {
 public:
  CMDIDocClass();
};

class CLayeredWindowClass : public CWinClass {
 public:
  CLayeredWindowClass();
};

}  // namespace Vantor
