// A window of the framework: a native window, the view tree in it, and an executable that opens and
// closes. Most of it is about keeping the three in step.
//
//   CDialog dialog(process, kWin_CanMove | kWin_CanClose, CWindowState(...), id);
//   dialog.BuildNativeWindow();  // or override CreateContent
//   new CMyPane(&dialog, ...);
//   dialog.Run();
//
// The native window and the views live from BuildNativeWindow (Open calls it when need be) to the
// closing; after that the window may open again. Subclasses that override any hook of this end call
// Dispose in their destructors.
//
// Rectangles of the window are in placement coordinates: those of the screen, or, for an MDI
// document, of its frame's client window.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "framework/window/CContext.h"
#include "framework/window/CExecutable.h"
#include "framework/window/CWindowButtons.h"
#include "framework/window/CWindowPlacement.h"
#include "framework/window/NativeMessage.h"
#include "framework/window/WindowOptions.h"

namespace Vantor {

class CMenuBar;
class CWinDragTarget;

class CWindow : public CContext, public CExecutable {
 public:
  CWindow(CExecutable* parent, EWindowKind kind, std::uint32_t options, const CWindowState& state,
          CObjID id, bool opensWithParent = false);
  ~CWindow() override;

  // Null for a window that is none of the framework's.
  static CWindow* FromHWND(HWND window);
  static CView* FindControlView(HWND control);        // which shows it; null for any other window
  static CWindow* FindWindowOrAncestor(HWND window);  // the nearest around a native one
  static CWindow* FindWindowAtScreenPoint(CPoint p);

  // Calls visit(window) for each open one, the front one first, and goes on with the next when it
  // throws.
  static void VisitWindows(const std::function<void(CWindow&)>& visit);
  static void UpdateAllWindows();  // paints all that waits to be painted, at once

  void Run() override;  // modally; then the keyboard goes back to who had it

  // ---- The native window ----

  void BuildNativeWindow();  // hidden and in its place; nothing when it is there
  HWND GetHandle() const { return handle_; }
  HWND GetParentHandle() const { return parentHandle_; }
  CWindow* GetOwnerWindow() const;  // the framework window that it belongs to

  EWindowKind GetKind() const { return kind_; }
  bool HasFeature(EWindowOption feature) const { return features_ & feature; }
  bool IsPopup() const { return kind_ == kWin_Popup; }
  bool IsFloating() const { return kind_ == kWin_Palette || kind_ == kWin_Toolbar; }
  bool IsMDIDocument() const { return kind_ == kWin_MDIDocument && parentHandle_; }
  bool IsFloatingOrFrame() const;
  bool IsMainWindow() const;  // one that the user works in: no pop-up and nothing floating
  void SetModal(bool modal);  // and whether it disables its owner

  CString GetTitle() const;
  void SetTitle(CString title);  // localised
  // For windows with a line for the help texts of the views in them.
  virtual void ShowHelpText(const CString& /*text*/, CView* /*view*/) {}
  void SetLargeIcon(HICON icon);
  void SetSmallIcon(HICON icon);
  bool AcceptsDroppedFiles() const { return HasFeature(kWin_DropFiles); }
  void SetAcceptsDroppedFiles(bool accepts);

  // Draws itself in one piece and at once whenever its size changes.
  bool GetRedrawOnResize() const { return placement_.GetRedrawOnResize(); }
  void SetRedrawOnResize(bool on);

  // ---- The menu bar ----
  // It stays its owner's. Its items are asked for their status whenever that may have changed.

  CMenuBar* GetMenuBar() const { return menuBar_; }
  void SetMenuBar(CMenuBar* bar);  // null: none
  void DetachMenuBar();
  void RedrawMenuBar();
  void UpdateMenuBar();

  // ---- Showing and activation ----

  void Show() override;
  void Hide() override;
  void Enable() override;
  void Disable() override;
  void Activate() override;
  void Deactivate() override;
  // For the first time: gives the first tab stop the keyboard. The program's first main window
  // opens as the system has asked for (CProcess::GetStartShowCommand).
  virtual void ShowAndActivate();
  void BringToFront();
  void Select();
  void DrawAsActive(bool active);
  virtual bool TakesTargetOnFocus() const { return !IsPopup() && !IsFloatingOrFrame(); }

  // Whether letters that give the keyboard are underlined, and whether its holder is marked.
  bool ShowsAccelerators() const;
  bool ShowsFocusRects() const;
  void SetShowAccelerators(bool show);  // floating windows follow their owner
  void SetShowFocusRects(bool show);

  // The keys that nobody in this window took, for the mnemonics of its floating windows, or of all.
  bool OfferKeyToFloating(const CKeyboardMessage& message);
  static bool OfferKeyToAnyFloating(const CKeyboardMessage& message);

  // ---- Place and size ----

  CPoint GetClientOrigin() const { return placement_.GetClientOrigin(); }
  CPoint LocalToPort(CPoint p) const { return p + GetClientOrigin(); }
  CPoint PortToLocal(CPoint p) const { return p - GetClientOrigin(); }
  CRect GetFrameRect() const { return placement_.GetFrameRect(); }  // on the screen
  CRect GetPlacedFrame() const { return placement_.GetPlacedFrame(); }
  CRect GetPlacedClientRect() const { return placement_.GetPlacedClientRect(); }
  // How far each side of the frame lies out; left and top less than 0.
  CRect GetFrameInsets() { return placement_.UpdateFrameInsets(); }
  CPoint GetFrameSize() const;
  CPoint GetClientSize() const;
  CPoint GetMinSize() const override { return {16, 16}; }
  CPoint GetMaximumClientSize() const { return GetMaxSize(); }

  // Where windows may lie: on a monitor of EMonitorChoice, on that of this window; and the last
  // even for MDI documents.
  CRect GetMonitorRect(std::uint32_t monitor) const { return placement_.GetMonitorRect(monitor); }
  CRect GetNearestWorkArea() const { return placement_.GetNearestWorkArea(); }
  CRect GetWorkArea() const { return placement_.GetWorkArea(); }
  virtual CRect GetScreenMargins() const { return {2, 2, 2, 2}; }
  // The largest client area that the screen and GetMaxSize allow; true when it is that one already.
  bool ConstrainClientRect(CRect& rect) { return placement_.ConstrainClientRect(rect); }

  void SetClientRect(const CRect& rect) { placement_.SetClientRect(rect); }
  void SetFrameRect(const CRect& rect) { placement_.SetFrameRect(rect); }
  void AdjustClientRect(const CRect& delta) { placement_.AdjustClientRect(delta); }  // each side
  void SetClientSize(std::int32_t width, std::int32_t height);
  void ResizeBy(std::int32_t dx, std::int32_t dy) { AdjustClientRect({0, 0, dx, dy}); }
  void MoveClientTo(CPoint p) { placement_.MoveClientTo(p); }
  void MoveFrameTo(CPoint p) { MoveClientTo(p - GetFrameInsets().GetTopLeft()); }
  void MoveBy(std::int32_t dx, std::int32_t dy) {
    MoveClientTo(GetClientOrigin() + CPoint{dx, dy});
  }
  void EnforceSizeLimits() { placement_.EnforceSizeLimits(); }
  void FitOnScreen(bool shrink) { placement_.FitOnScreen(shrink); }  // to where it can be seen
  enum ECenter { kCenter_Screen = 1, kCenter_Owner = 2 };
  void CenterWindow(ECenter where);  // the client's corner goes where the frame's would
  void PlaceOnScreen(double fractionX, double fractionY) {
    placement_.PlaceOnScreen(fractionX, fractionY);
  }

  void Maximize() { placement_.ShowUnzoomed(SW_SHOWMAXIMIZED); }
  void Minimize() { placement_.ShowUnzoomed(SW_SHOWMINIMIZED); }
  void Restore() { placement_.ShowUnzoomed(SW_SHOWNORMAL); }

  // Over the whole of a monitor.
  bool IsScreenZoomed() const { return placement_.IsScreenZoomed(); }
  void ZoomToScreen() { placement_.ZoomToScreen(); }
  void LeaveScreenZoom() { placement_.LeaveScreenZoom(); }
  void ToggleScreenZoom() { IsScreenZoomed() ? LeaveScreenZoom() : ZoomToScreen(); }

  // While the user moves or sizes the window it sends kMessageWindowMove or kMessageWindowResize:
  // kValueChangeBegins, kValueChanging..., kValueChangeEnds, kValueCommitted.
  bool IsResizing() const { return placement_.IsResizing(); }
  bool IsMoving() const { return placement_.IsMoving(); }
  void SetResizing(bool on) { placement_.SetResizing(on); }
  void SetMoving(bool on) { placement_.SetMoving(on); }

  // ---- The saved place ----

  const CWindowState& GetWindowState() const { return placement_.GetState(); }
  void SetWindowState(const CWindowState& state) { placement_.SetState(state); }
  void ApplyWindowState() { placement_.ApplyState(); }
  void SaveWindowState() { placement_.SaveState(); }  // done whenever it is hidden

  // ---- Buttons and mnemonics ----

  void AddButton(CWindowButton* button);
  void RemoveButton(CWindowButton* button);
  void SetDefaultButton(CWindowButton* button) { buttons_.SetDefault(button); }
  void SetCancelButton(CWindowButton* button) { buttons_.SetCancel(button); }
  void SwapDefaultAndCancel() { buttons_.SwapDefaultAndCancel(); }  // their places
  // Among those that can be pressed now; null for none. The action button is the one that Enter
  // presses: the one with the keyboard, or else the default one.
  CWindowButton* GetDefaultButton() const { return buttons_.GetDefault(); }
  CWindowButton* GetCancelButton() const { return buttons_.GetCancel(); }
  CWindowButton* GetActionButton() const { return FindActionButton(true); }
  CWindowButton* FindActionButton(bool usableOnly) const { return buttons_.FindAction(usableOnly); }
  void UpdateDefaultHighlight() { buttons_.UpdateHighlight(); }

  void AddMnemonicView(CView* view) override { buttons_.AddMnemonicView(view); }
  void RemoveMnemonicView(CView* view) override { buttons_.RemoveMnemonicView(view); }
  bool HandleMnemonic(const CKeyboardMessage& message) override;  // offers it to those views

  // A key that nobody took: Enter presses the default button of the target's window, others go to
  // the floating windows.
  static bool HandleLeftoverKey(const CKeyboardMessage& message);

  // ---- Native controls in the window ----

  // They draw themselves: what is validated around them stays invalid there.
  void AddNativeControl(CView* view) { nativeControls_.push_back(view); }
  void RemoveNativeControl(CView* view) { std::erase(nativeControls_, view); }

  // A key message that arrived here or in a control. True when the framework has dealt with it.
  // Unless forced, a character whose key-down was dealt with goes with it.
  bool TranslateKey(const NativeMessage& message, bool force);

  // ---- As a context, port, view, messenger and executable ----

  HWND GetWindowHandle() const override { return handle_; }
  HDC GetDC() const override { return deviceContext_; }
  CRegion GetPendingRegion() const override;
  void ValidatePendingRegion(const CRegion& region) override;
  void InvalidatePendingRegion(const CRegion& region) override;

  CWindow* GetWindow() override { return this; }
  const CBrush* GetBackgroundBrush(CPoint& patternOrigin) const override;
  void DrawTree(const CDrawRequest& request) override;

  CMessenger* FindChildByID(CObjID id) override;
  HWND GetFocusWindow() override { return handle_; }
  HWND GetNativeWindow() override { return handle_ ? handle_ : GetParentNativeWindow(); }
  CExecutable* GetExecutable() override { return this; }
  bool HandleCommand(const CCommandMessage& message) override;  // the close box
  bool HandleKey(const CKeyboardMessage& message) override;

  // The mouse is over the window: hands the event, in screen coordinates, to the view under it.
  void MouseOver(const CEventInfo& event);
  bool IsActiveAt(CPoint screenPoint) const;  // active, and the point is in its client area

  // Every message of the native window, each to its handler.
  LRESULT WindowProc(const NativeMessage& message);

 protected:
  // Closes and ends the native window. Never throws.
  void Dispose();

  // Run when the native window has been made and placed, and before it and the views go.
  virtual void CreateContent() {}
  virtual void DestroyContent() {}

  bool CanClose() override;
  void OnOpen() override;
  void OnClose() override;
  void OnSuspend() override;
  void OnResume(bool activate) override;
  void OnShow() override { UpdateDefaultHighlight(); }
  void OnDutyEnd() override { UpdateDefaultHighlight(); }
  void OnTargetChanged() override;
  void OnEnable() override { RedrawMenuBar(); }
  void OnDisable() override { RedrawMenuBar(); }
  void OnActivate() override { RedrawMenuBar(); }
  void OnDeactivate() override { RedrawMenuBar(); }

  // The client window for the default handling of an MDI frame.
  virtual HWND GetMDIClient() const { return nullptr; }
  // What the system does with the message.
  LRESULT CallDefaultProc(const NativeMessage& message);

  virtual LRESULT HandleLButtonDown(const NativeMessage& message);
  virtual LRESULT HandleLButtonUp(const NativeMessage& message);
  virtual LRESULT HandleRButtonDown(const NativeMessage& message);
  virtual LRESULT HandleRButtonUp(const NativeMessage& message);
  virtual LRESULT HandleMButtonDown(const NativeMessage& message);
  virtual LRESULT HandleMButtonUp(const NativeMessage& message);
  virtual LRESULT HandleXButtonDown(const NativeMessage& message);
  virtual LRESULT HandleXButtonUp(const NativeMessage& message);
  virtual LRESULT HandleMouseMoved(const NativeMessage& message);
  virtual LRESULT HandleMouseWheel(const NativeMessage& message);
  virtual LRESULT HandleSetCursor(const NativeMessage& message);
  virtual LRESULT HandleCancelMode(const NativeMessage& message);
  virtual LRESULT HandleCaptureChanged(const NativeMessage& message);  // the mouse is let go
  virtual LRESULT HandleKeyMessage(const NativeMessage& message);
  virtual LRESULT HandleSysKeyMessage(const NativeMessage& message);
  virtual LRESULT HandleCommandMessage(const NativeMessage& message);  // of menus and controls
  virtual LRESULT HandleInitMenu(const NativeMessage& message);
  virtual LRESULT HandleNotice(const NativeMessage& message);  // of a native control
  virtual LRESULT HandleClose(const NativeMessage& message);
  virtual LRESULT HandlePaint(const NativeMessage& message);
  virtual LRESULT HandleDisplayChange(const NativeMessage& message);
  virtual LRESULT HandleThemeChanged(const NativeMessage& message);
  virtual LRESULT HandleUpdateUIState(const NativeMessage& message);
  virtual LRESULT HandleActivate(const NativeMessage& message);
  virtual LRESULT HandleNCActivate(const NativeMessage& message);
  virtual LRESULT HandleActivateApp(const NativeMessage& message);
  virtual LRESULT HandleMDIActivate(const NativeMessage& message);
  virtual LRESULT HandleSetFocus(const NativeMessage& message);
  virtual LRESULT HandleShowWindow(const NativeMessage& message);
  virtual LRESULT HandleEnable(const NativeMessage& message);
  virtual LRESULT HandleGetMinMaxInfo(const NativeMessage& message);
  virtual LRESULT HandleEnterSizeMove(const NativeMessage& message);
  virtual LRESULT HandleExitSizeMove(const NativeMessage& message);
  virtual LRESULT HandleMove(const NativeMessage& message);
  virtual LRESULT HandleSize(const NativeMessage& message);
  virtual LRESULT HandleWindowPosChanged(const NativeMessage& message);
  virtual LRESULT HandleOtherMessage(const NativeMessage& message);  // those without their own

 private:
  struct MessageEntry;
  static const MessageEntry kMessages[];

  // The native window
  void CreateNativeWindow(DWORD style, DWORD exStyle);
  HWND FindNativeParent() const;
  void DestroyNativeWindow();
  void ReleaseNativeWindow();

  // Mouse and keyboard

  // What the handler answers; also true when it has done away with the window.
  bool IsHandled(const std::function<bool()>& handle);
  using ButtonRoute = void (CView::*)(const CMouseButtonEvent&);
  LRESULT HandleButton(const NativeMessage& message, CObjID button, CObjID kind, ButtonRoute route);
  void HoverAt(CEventInfo event);  // in local coordinates
  bool PressForKey(const CKeyboardMessage& message);

  // Activation
  void DisableOwner();
  void RestoreOwner();
  int ChooseShowCommand();
  void SendActivation(bool activating, HWND other);
  CWindow* GetDirectOwner() const { return FromHWND(parentHandle_); }
  bool IsInGroupOf(const CWindow* other) const;
  void VisitOwnedFloating(const std::function<void(CWindow&)>& visit);
  void ChangeUIState(WORD cue, bool show);

  HWND handle_ = nullptr;  // null while there is no native window
  HWND parentHandle_ = nullptr;
  HDC deviceContext_ = nullptr;
  EWindowKind kind_;
  std::uint32_t options_;
  // The options as the kind allows them, while there is a native window.
  std::uint32_t features_ = 0;
  CWindowPlacement placement_;
  CWindowButtons buttons_;
  std::vector<CView*> nativeControls_;
  CMenuBar* menuBar_ = nullptr;
  CWinDragTarget* dropTarget_ = nullptr;  // counts its references

  int startShowCommand_ = 0;  // for the next showing; 0 (SW_HIDE): none
  bool modal_ = false;
  bool countedAsModal_ = false;  // by the desktop
  bool disabledOwner_ = false;
  bool hiddenBySuspend_ = false;
  bool deactivatedBySuspend_ = false;
};

}  // namespace Vantor
