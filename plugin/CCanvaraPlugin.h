// The framework's process inside the host, Canvara: everything that talks to the host and holds for
// any kind of plug-in.
//
// What the host passes is read through GetFilterRecord; without a record every procedure counts as
// missing. Suites are acquired when they are first needed and released with the object. The
// wrappers answer null, 0 or false for a procedure that the host lacks, and throw a CCanvaraError
// for a failure, unless they say otherwise.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "framework/window/CProcess.h"
#include "plugin/HostInterface.h"
#include "plugin/HostSuite.h"

namespace Vantor {

class CBasicPixmap;
class CImage;
class CSystemPort;
class CVirtualPixmap;

class CCanvaraPlugin : public CProcess {
 public:
  enum : std::uint32_t { kHidesPalettes = 0x1, kOption1 = 0x2, kInFilter = 0x8, kInAbout = 0x20 };

  explicit CCanvaraPlugin(std::uint32_t options);
  ~CCanvaraPlugin() override;

  static CCanvaraPlugin* GetCurrent();

  // ---- The host ----

  virtual Canvara::Code GetHostSignature();
  virtual std::uint32_t GetHostVersion();  // 0x0B12 is 11.1.2
  bool IsMainHost() { return GetHostSignature() == Canvara::kHostSignature; }
  bool IsConsumerEditionHost();  // or one of those that keep their preferences where it does
  bool IsSiblingHostA();
  bool IsSiblingHostB();
  bool IsSiblingHostC();

  HWND GetHostMainWindow();  // null when there is none

  // ---- What it passed ----

  virtual Canvara::FilterRecord* GetFilterRecord() const { return nullptr; }
  const Canvara::HandleProcs* GetHandleProcs() const;
  const Canvara::BasicSuite* GetBasicSuite() const;  // these three also while about is served
  Canvara::PlatformData* GetPlatformData() const;
  void* GetPluginReference() const;

  bool HasDisplayPixels() const;
  bool HasBufferProcs() const;
  bool HasHandleProcs() const;
  bool HasResourceProcs() const;
  bool HasPropertyProcs() const;
  bool HasChannelPorts();
  bool HasBigDocument() const;

  bool IsOption1Set() const { return options_ & kOption1; }
  void SetOption1(bool set);

  // ---- Its procedures ----

  Canvara::Handle NewHandle(std::int32_t size);
  void DisposeHandle(Canvara::Handle handle);
  void DisposeRegularHandle(Canvara::Handle handle);
  std::int32_t GetHandleSize(Canvara::Handle handle);
  void SetHandleSize(Canvara::Handle handle, std::int32_t size);
  char* LockHandle(Canvara::Handle handle, bool moveHigh);
  void UnlockHandle(Canvara::Handle handle);
  std::int32_t RecoverSpace(std::int32_t size);

  Canvara::Buffer AllocateBuffer(std::int32_t size);
  char* LockBuffer(Canvara::Buffer buffer, bool moveHigh);
  void UnlockBuffer(Canvara::Buffer buffer);
  void FreeBuffer(Canvara::Buffer buffer);
  std::int32_t BufferSpace();

  std::int32_t CountResources(Canvara::Code type);
  Canvara::Handle GetResource(Canvara::Code type, std::int16_t index);
  void DeleteResource(Canvara::Code type, std::int16_t index);
  void AddResource(Canvara::Code type, Canvara::Handle data);

  std::optional<std::intptr_t> GetSimpleProperty(Canvara::Code signature, Canvara::Code key,
                                                 std::int32_t index);
  void SetSimpleProperty(Canvara::Code signature, Canvara::Code key, std::int32_t index,
                         std::intptr_t value);
  // The caller's to dispose of; null when there is none.
  Canvara::Handle GetComplexProperty(Canvara::Code signature, Canvara::Code key,
                                     std::int32_t index);
  void SetComplexProperty(Canvara::Code signature, Canvara::Code key, std::int32_t index,
                          Canvara::Handle value);
  bool IsPlipSet();

  // The host tells nobody of changes to the document in between.
  void SuspendHostWatch();
  void ResumeHostWatch();

  bool IsSilentPlay() const;
  virtual bool ShouldShowDialog() const;
  bool CanReadDescriptor() const;
  bool CanWriteDescriptor() const;

  // ---- Drawing through the host ----

  // Draws a rectangle of the pixels with its corner at the port's (x, y).
  void DisplayPixels(const Canvara::PixelMap& map, const CRect& source, CSystemPort& port,
                     std::int32_t x, std::int32_t y);

  // The same for a pixmap of 8 bits a sample, whose planes are the channels of the image mode. With
  // `withMask` the plane after them, if there is one, says how opaque each pixel is.
  void DisplayPlanes(const CBasicPixmap& pixmap, const CRect& source, CSystemPort& port,
                     std::int32_t x, std::int32_t y, bool withMask, Canvara::ImageMode mode);

  // What the host shows behind transparent pixels. Made once, in the size first asked for.
  const CVirtualPixmap& GetTransparencyPattern(std::int32_t size);
  const CVirtualPixmap& GetTransparencyPattern8(std::int32_t size);  // grey, from white on

  // ---- Memory and the about box ----

  // How the host's memory is shared out between its buffers and the plug-in. False: not enough.
  virtual bool SplitBufferSpace(std::uint32_t total, std::uint32_t& first, std::uint32_t& second);
  void SetVirtualHeapBudget();
  static std::uint64_t ComputeHeapBudget(std::uint64_t physicalMemory);

  void RunAbout();

  // ---- As a process and messenger ----

  CString GetProcessName() const override;
  LPCWSTR GetWindowClassName(std::uint32_t kind) const override;
  std::uint32_t GetWindowSignature(std::uint32_t kind) const override;
  bool LookupHostString(CString& text) override;
  void MakeSizeBox(CWindow& window) override;
  bool UseUIFontFace() const override { return true; }
  HWND GetNativeWindow() override;

  // For the colour services: 0 RGB, 1 HSB, 2 CMYK, 3 Lab, 4 grey, 5 HSL.
  static std::int32_t ColorSpaceOfImageMode(std::int32_t mode);

 protected:
  void OnOpen() override;
  void OnClose() override;
  virtual void ShowAbout() {}

  void SetAboutRecord(Canvara::AboutRecord* record) { aboutRecord_ = record; }
  void SetOption(std::uint32_t option, bool set) {
    options_ = set ? options_ | option : options_ & ~option;
  }

 private:
  // Acquires it unless it is there already.
  template <typename Suite>
  const Suite* Obtain(HostSuite<Suite>& suite) {
    if (!suite) suite = HostSuite<Suite>(GetBasicSuite());
    return suite.Get();
  }
  bool IsConsumerEdition();

  bool LookupDictionary(CString& text);
  bool LookupVeloxpane(CString& text);

  std::unique_ptr<CVirtualPixmap> MakePattern(std::int32_t size, std::uint8_t depthIndex,
                                              CImage& scratch);

  void HideHostPalettes() { ShowHostPalettes(false); }
  void ShowHostPalettes(bool show);

  std::uint32_t options_;
  Canvara::AboutRecord* aboutRecord_ = nullptr;
  Canvara::Code hostSignature_ = 0;  // 0: not asked for yet
  std::uint32_t hostVersion_ = 0;

  HostSuite<Canvara::ChannelPortsSuite> channelPorts_;
  HostSuite<Canvara::VeloxpaneSuite> veloxpane_;
  HostSuite<Canvara::PaletteSuite> palettes_;
  HostSuite<Canvara::StringSuite> strings_;
  HostSuite<Canvara::StringDictionarySuite> dictionary_;
  HostSuite<Canvara::UIHooksSuite> hooks_;
  HostSuite<Canvara::HelpSuite> help_;
  bool lookedForStrings_ = false;

  std::unique_ptr<CVirtualPixmap> pattern32_;
  std::unique_ptr<CVirtualPixmap> pattern8_;

  std::uint32_t hiddenPalettes_ = 0;  // by their place among the host's, modulo 32
  std::uint32_t hiddenBars_ = 0;
};

}  // namespace Vantor
