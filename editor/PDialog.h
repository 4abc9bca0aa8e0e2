// The editor's window: the canvas, and the commands that concern the whole edit. It is modal and
// lives for one run of the filter.
//
// Its views come from the layout "PDialog.ixa".
#pragma once

#include <cstdint>

#include "editor/EditorCursors.h"
#include "editor/EditorHost.h"
#include "editor/PZoomMenu.h"
#include "engine/image/Progress.h"
#include "framework/layout/CViewBuilder.h"
#include "framework/window/CDialog.h"
#include "framework/window/CTimer.h"

namespace Vantor {
class CZoomPanel;
}

namespace Project {

class VantorFrameworkView;

class PDialog final : public Vantor::CDialog, private Calvora::ProgressDisplay {
 public:
  PDialog(Vantor::CExecutable* parent, EditorHost& host);
  ~PDialog() override;

  EditorHost& GetHost() const { return host_; }
  static EditorHost& GetHostOf(Vantor::CView& view);  // that of the dialog that the view lies in
  VantorFrameworkView* GetCanvasView();               // null while there is no native window
  PZoomMenu& GetZoomMenu() { return zoomMenu_; }
  void UpdateZoomField();  // the canvas has another zoom or size

  // The content can't be made smaller.
  void SetMinimumSize(std::int32_t width, std::int32_t height) { minimumSize_ = {width, height}; }
  Vantor::CPoint GetMinSize() const override { return minimumSize_; }

  // ---- The edit as a whole ----

  bool HasSomethingToApply() const;
  bool OnOK();  // false when there is nothing to apply: the dialog stays open
  void OnCancel();
  void StartOver();  // back to what the host's document holds

  // While an operation runs that takes long, its outcome can't be refused.
  void SetBusy(bool busy) noexcept override;

  // ---- As a window ----

  void FinishCreate() override;
  void Show() override;
  bool HandleCommand(const Vantor::CCommandMessage& message) override;
  bool HandleMenu(const Vantor::CMenuMessage& message) override;
  bool HandleKey(const Vantor::CKeyboardMessage& message) override;

 protected:
  void CreateContent() override;
  LRESULT HandleMouseMoved(const Vantor::NativeMessage& message) override;
  LRESULT HandleLButtonUp(const Vantor::NativeMessage& message) override;
  LRESULT HandleCaptureChanged(const Vantor::NativeMessage& message) override;

 private:
  // What the Cancel button does, by the modifier keys.
  enum class CancelMode { kCancel, kReset, kDefault };

  void Zoom(std::uint32_t choice);
  void FitOnScreen();
  void UpdateCancelLabel();
  bool EndFieldEdit(const Vantor::CKeyboardMessage& message);
  Vantor::CZoomPanel* GetZoomPanel();

  void ShowProgress(double fraction) noexcept override;
  std::uint32_t GetMilliseconds() noexcept override;

  EditorHost& host_;
  EditorCursors cursors_;
  PZoomMenu zoomMenu_;
  Vantor::CTimer labelTimer_;
  Vantor::CPoint minimumSize_;  // as the layout needs it
  CancelMode cancelMode_ = CancelMode::kCancel;
};

}  // namespace Project

namespace Vantor {

// The program makes the dialog itself and builds the layout into it.
template <>
class CWindowBuilder<Project::PDialog> : public CWindowBuilder<CWindow> {
 public:
  using CWindowBuilder<CWindow>::CWindowBuilder;
  CWindow* Build(CWindow*, CViewParams&) override { return nullptr; }
  void InitWindow(CWindow* window, CViewParams& params) override;
};

}  // namespace Vantor
