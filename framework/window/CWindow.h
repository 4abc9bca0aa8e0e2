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
#include "framework/window/CWindowAccess.h"
#include "framework/window/CWindowState.h"
#include "framework/window/NativeMessage.h"
#include "framework/window/WindowOptions.h"

namespace Vantor {

class CWinDragTarget;
class CWindowButton;

class CWindow : public CContext, public CExecutable, public CWindowAccess {
 public:
  CWindow(CExecutable* parent, EWindowKind kind, std::uint32_t options, const CWindowState& state,
          CObjID id, bool opensWithParent = false);
  ~CWindow() override;

  // Null for a window that is none of the framework's.
  static CWindow* FromHWND(HWND window) { return ToWindow(FromHandle(window, false)); }
  static CWindow* FindWindowOrAncestor(HWND window) { return ToWindow(FromHandle(window, true)); }
  static CWindow* FindWindowAtScreenPoint(CPoint p) { return ToWindow(AtScreenPoint(p)); }

  // Calls visit(window) for each open one, the front one first, and goes on with the next when it
  // throws.
  static void VisitWindows(const std::function<void(CWindow&)>& visit);
  static void UpdateAllWindows();  // paints all that waits to be painted, at once

  void Run() override;  // modally; then the keyboard goes back to who had it

  // ---- The native window ----

  void BuildNativeWindow();  // hidden and in its place; nothing when it is there
  HWND GetHandle() const override { return handle_; }
  HWND GetParentHandle() const override { return parentHandle_; }
  CWindow* GetOwnerWindow() const;  // the framework window that it belongs to

  EWindowKind GetKind() const { return kind_; }
  bool HasFeature(EWindowOption feature) const { return features_ & feature; }
  bool IsModalKind() const { return modal_; }
  bool IsPopup() const { return kind_ == kWin_Popup; }
  bool IsFloating() const { return kind_ == kWin_Palette || kind_ == kWin_Toolbar; }
  bool IsMDIDocument() const { return kind_ == kWin_MDIDocument && parentHandle_; }
  bool IsFloatingOrFrame() const;
  bool IsMainWindow() const override;
  void SetModal(bool modal);  // and whether it disables its owner

  CString GetTitle() const;
  void SetTitle(CString title);  // localised
  void SetLargeIcon(HICON icon);
  void SetSmallIcon(HICON icon);
  bool AcceptsDroppedFiles() const { return HasFeature(kWin_DropFiles); }
  void SetAcceptsDroppedFiles(bool accepts);

  // Draws itself in one piece and at once whenever its size changes.
  bool GetRedrawOnResize() const { return redrawOnResize_; }
  void SetRedrawOnResize(bool on);

  // ---- Showing and activation ----

  void Show() override;
  void Hide() override;
  void Enable() override;
  void Disable() override;
  void Activate() override;
  void Deactivate() override;
  virtual void ShowAndActivate();  // for the first time: gives the first tab stop the keyboard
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

  CPoint GetClientOrigin() const;
  CPoint LocalToPort(CPoint p) const { return p + GetClientOrigin(); }
  CPoint PortToLocal(CPoint p) const { return p - GetClientOrigin(); }
  CRect GetFrameRect() const;  // on the screen
  CRect GetPlacedFrame() const;
  CRect GetPlacedClientRect() const;
  CRect GetFrameInsets();  // how far each side of the frame lies out; left and top less than 0
  CPoint GetFrameSize() const;
  CPoint GetClientSize() const;
  CPoint GetMinSize() const override { return {16, 16}; }
  CPoint GetMaximumClientSize() const { return GetMaxSize(); }

  CRect GetMonitorRect(std::uint32_t monitor) const;  // of EMonitorChoice: where windows may lie
  CRect GetNearestWorkArea() const;                   // the same where this window lies
  CRect GetWorkArea() const;                          // of the monitor, even for MDI documents
  virtual CRect GetScreenMargins() const { return {2, 2, 2, 2}; }
  bool ConstrainClientRect(CRect& rect);  // the client area moved into the screen; true: it is

  void SetClientRect(const CRect& rect);
  void SetFrameRect(const CRect& rect);
  void AdjustClientRect(const CRect& delta);  // how far each side moves
  void SetClientSize(std::int32_t width, std::int32_t height);
  void ResizeBy(std::int32_t dx, std::int32_t dy) { AdjustClientRect({0, 0, dx, dy}); }
  void MoveClientTo(CPoint p);
  void MoveFrameTo(CPoint p);
  void MoveBy(std::int32_t dx, std::int32_t dy);
  void EnforceSizeLimits();
  void FitOnScreen(bool shrink);  // moves it to where it can be seen
  enum ECenter { kCenter_Screen = 1, kCenter_Owner = 2 };
  void CenterWindow(ECenter where);  // the client's corner goes where the frame's would
  void PlaceOnScreen(double fractionX, double fractionY);

  void Maximize();
  void Minimize();
  void Restore();

  // Over the whole of a monitor.
  bool IsScreenZoomed() const { return screenZoomed_; }
  void ZoomToScreen();
  void LeaveScreenZoom();
  void ToggleScreenZoom() { screenZoomed_ ? LeaveScreenZoom() : ZoomToScreen(); }

  // While the user moves or sizes the window it sends kMessageWindowMove or kMessageWindowResize:
  // kValueChangeBegins, kValueChanging..., kValueChangeEnds, kValueCommitted.
  bool IsResizing() const { return resizing_; }
  bool IsMoving() const { return moving_; }
  void SetResizing(bool on);
  void SetMoving(bool on);

  // ---- The saved place ----

  const CWindowState& GetWindowState() const { return state_; }
  void SetWindowState(const CWindowState& state) { state_ = state; }
  void ApplyWindowState();
  void SaveWindowState();  // done whenever it is hidden

  // ---- Buttons and mnemonics ----

  void AddButton(CWindowButton* button);
  void RemoveButton(CWindowButton* button);
  void SetDefaultButton(CWindowButton* button);
  void SetCancelButton(CWindowButton* button);
  void SwapDefaultAndCancel();  // their places
  // Among those that can be pressed now; null for none. The action button is the one that Enter
  // presses: the one with the keyboard, or else the default one.
  CWindowButton* GetDefaultButton() const;
  CWindowButton* GetCancelButton() const;
  CWindowButton* GetActionButton() const { return FindActionButton(true); }
  CWindowButton* FindActionButton(bool usableOnly) const;
  void UpdateDefaultHighlight();

  void AddMnemonicView(CView* view) override;
  void RemoveMnemonicView(CView* view) override;
  bool HandleMnemonic(const CKeyboardMessage& message) override;  // offers it to those views

  // ---- Native controls in the window ----

  // They draw themselves: what is validated around them stays invalid there.
  void AddNativeControl(CView* view) { nativeControls_.push_back(view); }
  void RemoveNativeControl(CView* view) { std::erase(nativeControls_, view); }

  // A key message that arrived here or in a control. True when the framework has dealt with it.
  // Unless forced, a character whose key-down was dealt with goes with it.
  bool TranslateKey(const NativeMessage& message, bool force);
  static void ResetKeyRepeat();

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

  bool IsActiveAt(CPoint screenPoint) const override;
  bool TakesMouse() const override { return WantsMouseEvents(); }
  void MouseOver(const CEventInfo& event) override;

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
  void OnTargetChanged() override { UpdateDefaultHighlight(); }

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
  virtual LRESULT HandleKeyMessage(const NativeMessage& message);
  virtual LRESULT HandleSysKeyMessage(const NativeMessage& message);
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

  static CWindow* ToWindow(CWindowAccess* window) { return static_cast<CWindow*>(window); }

  // The native window
  void CreateNativeWindow(DWORD style, DWORD exStyle);
  HWND FindNativeParent() const;
  void DestroyNativeWindow();
  void ReleaseNativeWindow();

  // Mouse and keyboard
  using ButtonRoute = void (CView::*)(const CMouseButtonEvent&);
  LRESULT HandleButton(const NativeMessage& message, CObjID button, CObjID kind, ButtonRoute route);
  void HoverAt(CEventInfo event);  // in local coordinates
  bool PressForKey(const CKeyboardMessage& message);

  // Activation
  void DisableOwner();
  void RestoreOwner();
  void SendActivation(bool activating, HWND other);
  CWindow* GetDirectOwner() const { return FromHWND(parentHandle_); }
  bool IsInGroupOf(const CWindow* other) const;
  void VisitOwnedFloating(const std::function<void(CWindow&)>& visit);
  void ChangeUIState(WORD cue, bool show);

  // Place and size
  CRect GetAreaAt(const CRect& clientRect) const;
  CRect GetMDIArea() const;
  void UpdateFrameInsets();
  void MoveFrame(const CRect& frame);
  void AdaptViewToClient();
  void ShowUnzoomed(int showCommand);
  void SendNotice(CObjID message, std::uint32_t code);
  void SendChangeNotices(CObjID message, bool inProgress, void (CWindow::*setInProgress)(bool));

  HWND handle_ = nullptr;  // null while there is no native window
  HWND parentHandle_ = nullptr;
  HDC deviceContext_ = nullptr;
  EWindowKind kind_;
  std::uint32_t options_;
  std::uint32_t features_ =
      0;  // the options as the kind allows them, while there is a native window
  CWindowState state_;
  CRect insets_;
  CRect unzoomedRect_;  // what the screen zoom goes back to

  std::vector<CView*> mnemonicViews_;
  std::vector<CWindowButton*> buttons_;
  std::vector<CView*> nativeControls_;
  CWinDragTarget* dropTarget_ = nullptr;  // counts its references

  bool modal_ = false;
  bool countedAsModal_ = false;  // by the desktop
  bool disabledOwner_ = false;
  bool resizing_ = false;
  bool moving_ = false;
  bool inSizeMoveLoop_ = false;
  bool redrawOnResize_ = false;
  bool screenZoomed_ = false;
  bool coversMainMonitor_ = false;
  bool hiddenBySuspend_ = false;
  bool deactivatedBySuspend_ = false;
};

}  // namespace Vantor
