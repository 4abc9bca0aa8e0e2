// The filter's object: the plug-in bound to the record that the host passes with each call.
//
// The dispatcher makes it, keeps it between the host's calls and calls one handler for each. The
// handlers answer what the host gets and let no failure out: they report it. A plug-in overrides
// the hooks, which may throw.
#pragma once

#include <cstdint>

#include "plugin/CCanvaraPlugin.h"

namespace Vantor {

class CCanvaraFilter : public CCanvaraPlugin {
 public:
  explicit CCanvaraFilter(std::uint32_t pluginOptions = 0, std::uint32_t filterOptions = 0);
  ~CCanvaraFilter() override;

  // The one that exists; null when there is none.
  static CCanvaraFilter* GetCurrentFilter();

  // 0 for success, 1 for a failure or cancellation that the user knows of, or a host's error code,
  // which the host shows.
  Canvara::Result HandleAbout(void* block, std::intptr_t* data);
  Canvara::Result HandleParameters(void* block, std::intptr_t* data);
  Canvara::Result HandlePrepare(void* block, std::intptr_t* data);
  Canvara::Result HandleStart(void* block, std::intptr_t* data);
  Canvara::Result HandleContinue(void* block, std::intptr_t* data);
  Canvara::Result HandleFinish(void* block, std::intptr_t* data);

  // ---- The host's last call ----

  Canvara::FilterRecord* GetFilterRecord() const override { return record_; }
  std::intptr_t* GetHostData() const { return data_; }    // the host keeps it from call to call
  std::int16_t GetSelector() const { return selector_; }  // -1 before the first

  // The part of the document that the filter shall change; empty without a record.
  CRect GetFilterRect() const;
  bool UsesBigCoordinates() const;
  void SetBigCoordinates(bool use);

  std::int32_t GetColorSpace() const;  // 0 without a record
  struct HostColor {
    std::uint8_t red, green, blue, reserved;
  };
  HostColor GetHostColor() const;

  std::uint32_t GetBufferSpace() const { return record_->bufferSpace; }
  std::uint32_t GetSpareSpace() const { return record_->maximumSpace - record_->bufferSpace; }

  // The user has invoked the filter, rather than repeated it.
  bool ShouldShowDialog() const override;

  LPCWSTR GetWindowClassName(std::uint32_t kind) const override;
  std::uint32_t GetWindowSignature(std::uint32_t kind) const override;

 protected:
  // What happens in each call. False: it ends with result 1 and no message.
  virtual bool DoParameters() { return true; }
  virtual bool DoPrepare() { return true; }
  virtual bool DoStart() { return false; }
  virtual bool DoContinue() { return true; }
  virtual void DoFinish() {}

  // Shares the host's memory out. Throws when there is too little.
  virtual void NegotiateBuffers();

 private:
  enum : std::uint32_t { kAskedForParameters = 1 };

  void BeginCall(std::int16_t selector, std::intptr_t* data);
  void BeginFilterCall(std::int16_t selector, void* record, std::intptr_t* data);
  void ForgetParameters() { filterOptions_ &= ~kAskedForParameters; }

  std::uint32_t filterOptions_;
  Canvara::FilterRecord* record_ = nullptr;
  std::intptr_t* data_ = nullptr;
  std::int16_t selector_ = -1;
};

}  // namespace Vantor
