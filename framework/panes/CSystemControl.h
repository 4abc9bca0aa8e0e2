// The base of every pane that shows a native control. The pane is a full member of the view tree;
// the native window in it follows its place, visibility and state, and hands all its messages to
// the pane first.
//
// A subclass makes the native window in its constructor and disposes of it in its destructor:
//
//   CreateNative(u"BUTTON", BS_PUSHBUTTON);
//   SetText(label);
//   ShowNative();
//
// The native window exists only while the pane lies in a window; without it, its operations do
// nothing.
#pragma once

#include <cstdint>

#include "framework/draw/CFont.h"
#include "framework/panes/CPane.h"
#include "framework/window/NativeMessage.h"
#include "platform/Windows.h"

struct DRAWITEMSTRUCT;

namespace Vantor {

class CSystemControl : public CPane {
 public:
  // As a layout describes it, with `forcedOptions` added; or with its tips only.
  CSystemControl(CView* parent, CViewParams& params, const CRect& insets, const CFont& font,
                 std::uint32_t forcedOptions = 0);
  CSystemControl(CView* parent, CViewParams& params, const CRect& frame, const CRect& insets,
                 std::uint32_t options, std::uint32_t binding, CObjID id, const CFont& font);
  // The frame is that of the native window, the pane lies around it by the insets.
  CSystemControl(CView* parent, const CRect& frame, const CRect& insets, std::uint32_t options,
                 std::uint32_t binding, CObjID id, const CFont& font);
  ~CSystemControl() override { Dispose(); }

  HWND GetNativeControl() const { return handle_; }

  // The notices of the native window to the one that it lies in: HandleNotification gets those of
  // WM_COMMAND. A subclass overrides what its control sends, and answers whether it has dealt with
  // it. Heights of items are not asked for: give them with CB_SETITEMHEIGHT.
  bool AnswerNotice(const NativeMessage& message) override;
  virtual bool HandleScroll(std::uint16_t /*code*/, std::int16_t /*position*/) { return false; }
  virtual bool HandleDrawItem(const DRAWITEMSTRUCT&) { return false; }

  virtual CString GetText() const;
  virtual void SetText(const CString& text);  // localised
  const CFont* GetFont() const override { return &font_; }
  virtual void SetFont(const CFont& font);

  void SetParent(CView* parent) override;
  CRect GetFrame() const override;  // of the native window

  void Draw(const CDrawRequest& request) override;  // the native window, at once
  HWND GetFocusWindow() override { return handle_ ? handle_ : CPane::GetFocusWindow(); }
  void ResizeWithParent(const CRect& delta) override;
  void Activate() override;
  void Deactivate() override;

 protected:
  void Dispose() override;

  // The signature tells kinds of controls apart: 1 containers, 2 any, 3 pop-ups, 4 combo boxes.
  void CreateNative(LPCWSTR className, DWORD style, DWORD exStyle = 0, std::uint32_t signature = 2,
                    void* details = nullptr);
  void ShowNative();
  virtual bool CanBeEnabled() const { return true; }  // beside the view's own state
  virtual bool IsNativeActive() const { return IsActive(); }

  // The messages of the native window. CallNativeProc is what it does with them by itself.
  virtual LRESULT HandleMessage(const NativeMessage& message);
  LRESULT CallNativeProc(const NativeMessage& message);
  virtual bool HandleNotification(std::uint16_t /*notification*/) { return false; }
  virtual LRESULT HandleButton(const NativeMessage& message);  // a press or release
  virtual LRESULT HandleLeftDoubleClick(const NativeMessage& message) {
    return HandleButton(message);
  }
  virtual LRESULT HandleKeyMessage(const NativeMessage& message);
  virtual LRESULT HandleSysKeyMessage(const NativeMessage& message);
  virtual LRESULT HandleSetFocus(const NativeMessage& message);

  // A click always gives the keyboard to the native window. A view that isn't to have it by clicks
  // passes it on as soon as it no longer needs it.
  virtual bool NeedsKeys() const { return false; }
  void EndClick();

  void OnShow() override;
  void OnHide() override;
  void OnEnable() override;
  void OnDisable() override;
  bool DidScrollHook(std::int32_t dx, std::int32_t dy) override;

 private:
  static LRESULT CALLBACK WindowProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
  CRect GetNativeRect() const;  // in local coordinates
  void PlaceNativeWindow();

  HWND handle_ = nullptr;
  WNDPROC nativeProc_ = nullptr;
  CRect insets_;
  CFont font_;
  bool hasKeysByClick_ = false;
};

template <>
class CPaneBuilder<CSystemControl> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
