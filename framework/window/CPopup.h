// A transient window that a view opens next to itself, such as the slider of a number field.
//
// Open pop-ups close together: with a click elsewhere, when the application becomes inactive, when
// a dialog comes up. A pop-up that has closed passes the command kMessagePopupClosed up to its
// opener.
#pragma once

#include "framework/window/CWindow.h"

namespace Vantor {

class CPopup : public CWindow {
 public:
  // The opener becomes the supervisor. It may go before the pop-up, which then closes.
  CPopup(CView* opener, std::uint32_t options, const CWindowState& state, CObjID id);
  // One that comes with its parent, from a layout say, has no opener.
  CPopup(CExecutable* parent, CView* opener, std::uint32_t options, const CWindowState& state,
         CObjID id);
  ~CPopup() override;

  // Opens with the given fractions of its size to the left and above the anchor (on the screen),
  // and hands the press that did it on to the view inside that takes it. True when that was held
  // longer than a click: it has chosen something, and the pop-up may close.
  virtual void ShowAt(const CPoint& anchor, double fractionX, double fractionY, Rounding round);
  virtual bool TrackClick(const CMouseButtonEvent& event);
  virtual bool PopUp(const CMouseButtonEvent& event, const CPoint& anchor, double fractionX,
                     double fractionY, Rounding round);

  virtual CPoint GetPopupSize() const { return {100, 100}; }
  virtual CView* FindClickView(const CMouseButtonEvent&) { return this; }
  virtual bool AcceptsOutsideClick(const CPoint&) { return true; }  // false: it only closes

  void Open() override;
  void Close() override;
  void ShowAndActivate() override;
  void DispatchMouseDown(const CMouseButtonEvent& event) override;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;
  bool HandleKey(const CKeyboardMessage& message) override;

  // All open ones, the newest first. Each answers whether there was anything to do, and paints all
  // windows then when `repaint` is set.
  static bool AnyOpen();
  static bool CloseAll(bool repaint);
  static bool CloseAllExcept(const CPopup* keep, bool repaint);
  static bool CloseThrough(const CPopup* last, bool repaint);  // the newest down to that one
  static bool HideAll();
  static bool RequestCloseAll();

  // What a press in a window does to them; false when it does nothing else.
  static bool FilterMouseDown(CWindow* window, const CPoint& screenPoint);

  static void ForgetOpener(const CView* view);

 private:
  CView* opener_;
  CMouseButtonEvent openingPress_;  // its place is on the screen
};

}  // namespace Vantor
