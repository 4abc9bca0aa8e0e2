// The plug-in's own filter: it owns the engine's document, and shows the editor's dialog when the
// host starts it.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "editor/EditorHost.h"
#include "editor/ToolSet.h"
#include "framework/window/CWindow.h"
#include "plugin/CCanvaraFilter.h"
#include "plugin/FilterSettings.h"

namespace Project {

class PFilter final : public Vantor::CCanvaraFilter, public EditorHost {
 public:
  static std::unique_ptr<Vantor::CCanvaraFilter> Create();

  PFilter();
  ~PFilter() override;

  // The one that exists; null when there is none.
  static PFilter* GetInstance();

  // ---- The windows ----

  // What the filter shows: the editor's dialog unless another maker is set. The filter opens, runs
  // and destroys what it makes.
  using WindowMaker = std::function<std::unique_ptr<Vantor::CWindow>(PFilter& owner)>;
  static void SetDialogMaker(WindowMaker make);

  Vantor::CWindow* GetDialog() const { return dialog_; }  // null unless it is running

  // ---- For the editor ----

  Calvora::Document& GetDocument() override { return document_; }
  void DisplayPixels(const Calvora::PixelBuffer& buffer, const Vantor::CRect& source,
                     Vantor::CSystemPort& port, std::int32_t x, std::int32_t y) override;
  std::int32_t GetColorSpace() const override { return CCanvaraFilter::GetColorSpace(); }
  bool CanPickColor() const override;
  std::optional<Vantor::CColor> PickColor(Vantor::CColor color) override;
  void StoreDocument() override;
  HostContent ReadHostContent() override;
  void ResetSettings() override;

  // ---- Settings ----

  // Those of the last run, or, while Control, Alt and Shift are held at the first call, the
  // defaults. There is one record as long as the filter lives.
  FilterSettings& GetSettings();

  // Hand them to the document, and take them from it. Settings of tools that the document doesn't
  // have stay as they are.
  void ApplySettings(const FilterSettings& settings);
  void ReadBackSettings(FilterSettings& settings) const;

  // Without a sound file the settings stay as they are. Nobody hears of a file that can't be
  // written.
  void LoadPreferences(FilterSettings& settings) const;
  void SavePreferences(const FilterSettings& settings) const;
  Vantor::CDirectory GetPreferencesFolder() const override;

  // ---- As a plug-in, process and messenger ----

  bool SplitBufferSpace(std::uint32_t total, std::uint32_t& first, std::uint32_t& second) override;
  Vantor::CString GetProcessName() const override;
  HWND GetNativeWindow() override;
  Vantor::CExecutable* GetExecutable() override;

 protected:
  bool DoParameters() override;
  bool DoPrepare() override;
  bool DoStart() override;
  void DoFinish() override;
  void ShowAbout() override;

 private:
  void RunDialog();

  // Reads the document from the host, with what earlier runs have left in it and beside it.
  void LoadDocument();

  Calvora::Document document_;
  ToolSet tools_;
  std::optional<FilterSettings> settings_;
  Vantor::CWindow* dialog_ = nullptr;
  bool applied_ = false;  // the user has accepted the edit, and it has been stored
};

}  // namespace Project
