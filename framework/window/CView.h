// A node of the view tree: a rectangle that draws itself, takes events and owns the views in it.
// Every window is the root of such a tree, every pane and control a view below it.
//
// Subviews are stacked, the first in front: it covers the later ones and gets the mouse first. A
// view's own, local coordinates are those of its bounds; they scroll with its content. Regions of
// one view:
//
//   GetRegion                what it fills, without its border
//   GetOuterRegion           the same with its border
//   GetContentRegion         what the views around it leave to be seen of GetRegion
//   GetVisibleContentRegion  the same less its subviews: where it draws itself
//
// A view is shown when it and all its parents are visible, and likewise enabled. `CMessenger` is
// the part that holds the keyboard; its IsActive, SetActive and SetEnabled are about that and
// hidden by the view's own.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "framework/draw/CDrawRequest.h"
#include "framework/draw/CRegion.h"
#include "framework/foundation/CMessenger.h"
#include "framework/foundation/CString.h"
#include "framework/foundation/Events.h"
#include "framework/window/CTip.h"
#include "framework/window/ViewOptions.h"

namespace Vantor {

class CBrush;
class CContext;
class CDrop;
class CFont;
class CSystemPort;
class CViewTracker;
class CWindow;
struct NativeMessage;

class CView : public virtual CMessenger {
 public:
  // The frame is in the parent's coordinates, the image size that of the content. The context is
  // the root of the tree; a root passes null and then calls BecomeContext.
  CView(CMessenger* supervisor, CContext* context, const CRect& frame, std::uint32_t options,
        std::uint32_t binding, std::int32_t imageWidth, std::int32_t imageHeight, CObjID id);
  ~CView() override;

  // FinishCreate runs once, after that of the subviews, when the tree has been built.
  void FinishCreateTree();
  virtual void FinishCreate() {}
  bool IsCreated() const { return Has(kCreated); }

  // ---- The tree ----

  CContext* GetContext() const { return context_; }  // null outside every window
  CSystemPort* GetPort() const { return port_; }     // where the view draws
  virtual CWindow* GetWindow();                      // null when the context is no window
  virtual CView* GetParentView() const { return nullptr; }

  std::uint32_t CountSubviews() const { return static_cast<std::uint32_t>(subviews_.size()); }
  CView* GetSubview(std::uint32_t index) const { return subviews_[index]; }
  std::uint32_t IndexOfSubview(const CView* view) const;         // the count for any other view
  virtual void InsertSubview(std::uint32_t index, CView* view);  // takes ownership
  void AddSubview(CView* view) { InsertSubview(CountSubviews(), view); }
  virtual void RemoveSubview(CView* view);  // gives it back
  void DeleteSubviews();                    // the last first

  CView* FindAncestorByID(CObjID id, bool up) const;
  CView* FindSubview(CObjID id, bool deep) const;  // direct subviews before theirs
  CMessenger* FindSubviewByID(CObjID id);          // each subview's before the next
  CMessenger* FindChildByID(CObjID id) override { return FindSubviewByID(id); }

  // What a parent asks of the views in it. Panes know their parent and may have a border.
  virtual void SetParent(CView*) {}
  virtual void ParentGone(CView*) {}
  virtual void MouseDownInOuter(const CMouseButtonEvent& event) { DispatchMouseDown(event); }
  virtual void MouseUpInOuter(const CMouseButtonEvent& event) { DispatchMouseUp(event); }
  virtual void MouseMovedInOuter(const CEventInfo& event) { DispatchMouseMoved(event); }
  virtual void DrawAll(const CDrawRequest& request) { DrawRequest(request); }
  // The same two for trackers, which take the place of what a pane would do by itself.
  virtual void DrawOuter(const CDrawRequest& request) { DrawRequest(request); }
  virtual void DrawBorder(const CDrawRequest&) {}

  // ---- Tips ----

  CTip* FindTip(std::uint32_t kind, std::uint32_t fallbackKind) const;
  void AddTip(const CString& text, std::uint32_t kind);
  void AddTipInRect(const CString& text, const CRect& rect, std::uint32_t kind);
  void AddTipAt(const CString& text, std::int32_t placement, std::uint32_t kind);
  void AttachTip(std::unique_ptr<CTip> tip);
  void DeleteTips() { tips_.clear(); }
  // For tips that leave it open.
  virtual CRect GetTipArea(const CPoint&) const { return bounds_; }
  virtual CString GetTipText() const { return {}; }
  virtual CString GetHelpText() const { return {}; }

  // ---- Coordinates ----

  CPoint GetScrollOffset() const { return -content_.GetTopLeft(); }
  CPoint GetParentOffset() const { return frameLocation_ - bounds_.GetTopLeft(); }
  virtual CPoint GetContextOffset() const { return GetParentOffset(); }
  CPoint GetScreenOffset() const;

  CPoint LocalToParent(const CPoint& p) const { return p + GetParentOffset(); }
  CRect LocalToParent(const CRect& rect) const { return Moved(rect, GetParentOffset()); }
  CPoint ParentToLocal(const CPoint& p) const { return p - GetParentOffset(); }
  CRect ParentToLocal(const CRect& rect) const { return Moved(rect, -GetParentOffset()); }
  CPoint LocalToContext(const CPoint& p) const { return p + GetContextOffset(); }
  CRect LocalToContext(const CRect& rect) const { return Moved(rect, GetContextOffset()); }
  CPoint ContextToLocal(const CPoint& p) const { return p - GetContextOffset(); }
  CPoint LocalToScreen(const CPoint& p) const { return p + GetScreenOffset(); }
  CPoint ScreenToLocal(const CPoint& p) const { return p - GetScreenOffset(); }

  // Regions are moved in place.
  void LocalToParent(CRegion& region) const { Move(region, GetParentOffset()); }
  void ParentToLocal(CRegion& region) const { Move(region, -GetParentOffset()); }
  void LocalToContext(CRegion& region) const { Move(region, GetContextOffset()); }
  void ContextToLocal(CRegion& region) const { Move(region, -GetContextOffset()); }

  // ---- Regions ----

  virtual CRegion GetRegion() const { return bounds_; }
  virtual CRegion GetOuterRegion() const { return GetRegion(); }
  virtual CRect GetOuterBounds() const { return bounds_; }  // a rectangle around the outer region
  virtual CRegion GetContentRegion() const { return bounds_; }
  CRegion GetVisibleContentRegion() const;
  // Leaves of a region what lies in the content region. Cheap for small regions.
  virtual void ClipToContent(CRegion& region) const {
    region.Intersect(GetContentRegion(), region);
  }
  bool OuterContains(const CPoint& p) const;

  // Takes the outer regions of the shown subviews out of the region, up to the excepted one.
  void ClipOutSubviews(CRegion& region, const CView* except = nullptr) const;

  // What the view's native control tells the window that it lies in. False when the view doesn't
  // deal with it.
  virtual bool AnswerNotice(const NativeMessage&) { return false; }

  // ---- State ----

  bool IsShown() const { return Has(kVisible) && Has(kParentShown); }
  bool IsVisible() const { return Has(kVisible); }
  bool IsParentShown() const { return Has(kParentShown); }
  void SetVisible(bool visible) { visible ? Show() : Hide(); }
  virtual void Show();
  virtual void Hide();
  virtual void SetParentShown(bool shown);

  bool IsEnabledNow() const { return Has(kEnabled) && Has(kParentEnabled); }
  bool IsEnabled() const { return Has(kEnabled); }
  bool IsParentEnabled() const { return Has(kParentEnabled); }
  void SetEnabled(bool enabled) { enabled ? Enable() : Disable(); }
  virtual void Enable();
  virtual void Disable();
  virtual void SetParentEnabled(bool enabled);

  bool IsActive() const { return Has(kActive); }  // the window is
  void SetActive(bool active) { active ? Activate() : Deactivate(); }
  virtual void Activate();
  virtual void Deactivate();

  // Whether the user can work with it now; CanAct leaves open whether it can be seen.
  bool CanAct() const { return IsEnabledNow() && IsActive(); }
  bool IsUsable() const { return IsShown() && CanAct(); }

  // The size state of the window.
  bool IsMinimized() const { return Has(kMinimized); }
  bool IsMaximized() const { return Has(kMaximized); }
  bool IsRestored() const { return !IsMinimized() && !IsMaximized(); }
  void SetMinimized();
  void SetMaximized();
  void SetRestored();

  virtual bool UsesDrawBuffer() const { return Has(kDrawBuffer); }
  // Whether it draws all of itself and then the subviews on top, the front one last. Otherwise each
  // pixel is drawn once, by whoever is in front.
  virtual bool IsBackToFront() const { return false; }
  virtual bool WantsMouseEvents() const { return !Has(kIgnoreMouseEvents); }
  bool HasTargetRing() const { return Has(kTargetRing); }
  bool HasContextClick() const { return Has(kContextClick); }
  bool HasNoFocusOnClick() const { return Has(kNoFocusOnClick); }
  bool HasNoTabNavigate() const { return Has(kNoTabNavigate); }
  bool SupressesSurrenders() const { return Has(kSupressSurrenders); }
  bool TracksIdle() const { return Has(kTrackIdle); }
  void SetInvalidOnActivate(bool on) { Set(kInvalidOnActivate, on); }
  void SetDrawBuffer(bool on) { Set(kDrawBuffer, on); }
  void SetDrawParts(bool on) { Set(kDrawParts, on); }
  void SetContextClick(bool on) { Set(kContextClick, on); }
  void SetIgnoreMouseEvents(bool on) { Set(kIgnoreMouseEvents, on); }
  void SetMultiOnMouseUp(bool on) { Set(kMultiOnMouseUp, on); }
  void SetNoFocusOnClick(bool on) { Set(kNoFocusOnClick, on); }
  void SetNoTabNavigate(bool on) { Set(kNoTabNavigate, on); }
  void SetSupressSurrenders(bool on) { Set(kSupressSurrenders, on); }
  virtual void SetTrackIdle(bool on) { Set(kTrackIdle, on); }

  // ---- Keyboard target ----

  bool HasTarget() const { return Has(kTargetLevel); }
  bool HasBullseye() const { return Has(kBullseyeLevel); }
  virtual bool HasTabStop() const { return Has(kTabStopLevel); }
  bool IsTabStopNow() const { return HasTabStop() && IsReady(); }
  void SetTargetLevels(bool target, bool bullseye, bool tabStop);  // each implies those before it
  void UpdateMessengerState();

  // The one that gets the keyboard when the window opens.
  virtual CView* FindFirstTabStopEntry() { return FindFirstTabStop(); }
  virtual CView* FindFirstTabStop();
  virtual CView* FindLastTabStop();
  // After (or before) a subview, in the order of the whole window. Null: from the beginning.
  virtual CView* FindNextTabStop(CView* from, bool forward);
  // Forward: the Tab key comes from before the view.
  virtual bool BecomeTarget(bool /*forward*/) { return SwitchTargetByUser(false); }
  bool FocusFirstTabStop(bool forward);
  bool HandleTabKey(const CKeyboardMessage& message);
  // The letter that gives the view the keyboard; the window asks the views that have told it so.
  virtual std::uint32_t GetMnemonic() const { return 0; }
  virtual bool HandleMnemonic(const CKeyboardMessage&) { return false; }
  bool HandleKey(const CKeyboardMessage& message) override { return HandleTabKey(message); }

  // ---- Size, and following the parent ----

  std::uint32_t GetBinding() const { return binding_; }
  void SetBinding(std::uint32_t binding) { binding_ = binding; }
  const CRect& GetBounds() const { return bounds_; }    // what shows, in local coordinates
  const CRect& GetImage() const { return image_; }      // what can be scrolled to
  const CRect& GetContent() const { return content_; }  // what there is
  virtual CRect GetLayoutContent() const { return content_; }
  // Where a layout puts subviews that ask for one of the view's interiors by number.
  virtual CRect GetInterior(std::uint32_t) const { return bounds_; }
  virtual CRect GetFrame() const;  // in the parent's coordinates
  void SetFrame(const CRect& frame);
  void SetSize(std::int32_t width, std::int32_t height);
  void ResizeFrameBy(const CRect& delta);  // how far each side moves
  virtual CPoint GetMinSize() const { return {}; }
  virtual CPoint GetMaxSize() const { return {0x7FFFFFFF, 0x7FFFFFFF}; }
  virtual CPoint GetNaturalSize() const { return GetMinSize(); }
  virtual CPoint GetPreferredSize() const { return GetNaturalSize(); }  // the comfortable one

  virtual void ParentResized(const CRect& delta);     // the parent's content moved that far
  virtual void ResizeWithParent(const CRect& delta);  // the frame did
  virtual void ContentChanged(const CRect& oldContent);
  void NotifySubviewsOfResize(const CRect& delta);
  virtual CRect GetParentInterior() const { return bounds_; }

  // Gives the content another extent so that its point `anchor` shows at the given fractions of
  // the bounds.
  virtual void PlaceImage(const CRect& content, const CPoint& anchor, double fractionX,
                          double fractionY, Rounding round, bool invalidate);
  void SetContentRect(const CRect& content, bool invalidate);  // keeps the scroll position

  // ---- Scrolling ----
  // `notify` tells ScrollChanged, and so the scroll bars. `portFocused` says that the caller is
  // drawing in this view: origin and clip are left as they were.

  bool IsXScrollable() const { return binding_ & kBind_XScrollable; }
  bool IsYScrollable() const { return binding_ & kBind_YScrollable; }
  bool HasBigCoordinates() const { return Has(kBigCoordinates); }
  CPoint GetScrollPosition() const { return bounds_.GetTopLeft() - image_.GetTopLeft(); }
  CPoint GetScrollRange() const;
  void ClampScrollPosition(CPoint& position) const;
  virtual void SetScrollPosition(const CPoint& position);  // redraws instead of moving pixels
  virtual void ScrollBy(std::int32_t dx, std::int32_t dy, bool notify, bool portFocused = false);
  void ScrollTo(const CPoint& position, bool notify, bool portFocused = false);
  void CenterRectInView(const CRect& rect, bool notify, bool portFocused = false);
  // Scrolls as little as needed; without `wheneverOut` only for what lies wholly outside.
  void ScrollRectIntoView(const CRect& rect, bool wheneverOut, bool notify,
                          bool portFocused = false);
  void EnsureRectVisible(const CRect& rect, bool notify, bool portFocused = false) {
    ScrollRectIntoView(rect, false, notify, portFocused);
  }
  virtual bool IsOutsideBounds(const CPoint& p) const { return !bounds_.Contains(p); }

  void GetScrollStyle(bool& entire, bool& chunky) const;
  void SetScrollStyle(bool entire, bool chunky);  // redraw all; draw exposed strips one by one
  void SetNormalScroll() { SetScrollStyle(false, false); }
  void SetChunkyScroll() { SetScrollStyle(false, true); }
  void SetEntireScroll() { SetScrollStyle(true, false); }

  // ---- Drawing ----
  // Invalidate marks for the next paint, Redraw draws all that lies there at once, Refresh draws
  // this view and its subviews only (at once, or as Invalidate). Regions are in local coordinates.

  void ValidateRegion(const CRegion& region);
  void InvalidateRegion(const CRegion& region);
  virtual void InvalidateAll() { InvalidateContent(); }
  void InvalidateInContent(const CRegion& region);
  void InvalidateContent() { InvalidateRegion(GetContentRegion()); }
  void InvalidateInUncovered(const CRegion& region);
  void InvalidateUncovered() { InvalidateRegion(GetVisibleContentRegion()); }

  void RedrawRegion(const CRegion& region);
  virtual void RedrawAll() { RedrawContent(); }
  virtual void RedrawContent() { RedrawRegion(GetContentRegion()); }
  void RedrawUncovered() { RedrawRegion(GetVisibleContentRegion()); }

  virtual void RefreshAll(bool now) { Refresh(now); }
  void RefreshInContent(const CRegion& region, bool now);
  void Refresh(bool now);
  void RefreshInUncovered(const CRegion& region, bool now);  // without subviews
  void RefreshUncovered(bool now);
  void RefreshInContentRect(const CRegion& region, bool now);
  void RefreshContentRect(bool now);

  // The look of the view: all of it, or, with kView_DrawParts, the content and what is around it.
  // Each fills with the background unless overridden.
  virtual void Draw(const CDrawRequest& request) { FillWithBackground(request); }
  virtual void DrawContent(const CDrawRequest& request) { FillWithBackground(request); }
  virtual void DrawFrame(const CDrawRequest& request) { FillWithBackground(request); }

  // The way to it. The port has the view's origin and is clipped to the request.
  void DrawRequest(const CDrawRequest& request);       // the tracker, or the tree
  virtual void DrawTree(const CDrawRequest& request);  // subviews, then the view where none is
  void DrawBuffered(const CDrawRequest& request);      // the view alone
  virtual void DrawSelf(const CDrawRequest& request);
  // The view alone on another port: behind what a transparent subview draws there.
  void DrawOnPort(CSystemPort* port, const CDrawRequest& request);

  // The brush is shared; the point is where its pattern begins.
  virtual const CBrush* GetBackgroundBrush(CPoint& patternOrigin) const;
  void EraseBackground();
  virtual const CFont* GetFont() const;
  virtual const CFont* GetBoldFont() const;
  virtual const CFont* GetFont2() const { return GetFont(); }
  virtual const CFont* GetFont3() const { return GetFont(); }

  CPoint GetOriginInPort() const { return -GetContextOffset(); }
  void FocusPort();  // drawing takes local coordinates from now on
  void FocusPortFor(const CView& child);
  void ClipPortToContent();
  void ClipPortToVisible();
  void ClipPortToContentRect();

  // ---- The mouse ----
  // Events are in the coordinates of the view that gets them.

  virtual CView* FindViewAt(const CPoint& p);
  virtual void DispatchMouseDown(const CMouseButtonEvent& event);
  virtual void DispatchMouseUp(const CMouseButtonEvent& event);
  virtual void DispatchMouseMoved(const CEventInfo& event);
  virtual void HandleMouseDown(const CMouseButtonEvent& event);  // focus, click count, then:
  virtual void HandleMouseUp(const CMouseButtonEvent& event);

  virtual void HandlePrimaryDown(const CMouseButtonEvent&) {}
  virtual void HandleContextDown(const CMouseButtonEvent&) {}
  virtual void HandleTertiaryDown(const CMouseButtonEvent&) {}
  virtual void HandleBackwardDown(const CMouseButtonEvent&) {}
  virtual void HandleForwardDown(const CMouseButtonEvent&) {}
  virtual void HandlePrimaryUp(const CMouseButtonEvent&) {}
  virtual void HandleContextUp(const CMouseButtonEvent&) {}
  virtual void HandleTertiaryUp(const CMouseButtonEvent&) {}
  virtual void HandleBackwardUp(const CMouseButtonEvent&) {}
  virtual void HandleForwardUp(const CMouseButtonEvent&) {}
  // A second or later click; false hands it on as a single one.
  virtual bool HandleMultiPrimary(const CMouseButtonEvent&, std::uint32_t) { return false; }
  virtual bool HandleMultiContext(const CMouseButtonEvent&, std::uint32_t) { return false; }
  virtual bool HandleMultiTertiary(const CMouseButtonEvent&, std::uint32_t) { return false; }
  virtual bool HandleMultiBackward(const CMouseButtonEvent&, std::uint32_t) { return false; }
  virtual bool HandleMultiForward(const CMouseButtonEvent&, std::uint32_t) { return false; }

  void RecordClick(const CMouseButtonEvent& event);  // the first of a new count
  void MouseUpReset();
  static void ResetMouseState();  // forgets the last click
  bool WaitForDrag(const CMouseButtonEvent& event, const CPoint& threshold);

  virtual void MouseMoved(const CEventInfo& event);  // cursor, texts, MouseWithin
  virtual void MouseEnter(const CEventInfo&) {}
  virtual void MouseWithin(const CEventInfo&) {}
  virtual void MouseLeave() {}
  virtual void AdjustCursor(const CEventInfo& event);
  virtual void AdjustContextCursor(const CEventInfo& event);
  virtual void ShowTip(const CEventInfo& event);
  virtual void ShowHelp(const CEventInfo& event);

  static CView* GetHoverView();  // the view under the mouse
  static void SetHoverView(CView* view, const CEventInfo& event);
  static void ClearHoverView();

  // The wheel by lines (axis 1 horizontal, 2 vertical), or any other device by pixels.
  virtual bool HandleWheel(const CEventInfo& event, std::int32_t axis, std::int32_t lines);
  virtual bool DoWheel(const CEventInfo&, std::int32_t, std::int32_t) { return false; }
  virtual bool HandleScrollDelta(const CEventInfo& event, const CPoint& delta);
  virtual bool DoScrollDelta(const CEventInfo&, const CPoint&) { return false; }

  // What a CViewTracker of this view does. False ends the tracking.
  virtual void TrackBegin(CViewTracker&) {}
  virtual bool TrackStart(CViewTracker&) { return true; }
  virtual bool TrackMove(CViewTracker&, bool, bool) { return true; }  // moved, modifiers changed
  virtual bool TrackKey(CViewTracker&, const CKeyboardMessage&) { return true; }
  virtual bool TrackOtherClick(CViewTracker&, const CMouseButtonEvent&) { return true; }
  virtual bool TrackIdle(CViewTracker&, const CEventInfo&) { return true; }
  virtual void TrackEnd(CViewTracker&, bool) {}  // aborted
  virtual bool TrackFinish(CViewTracker&) { return false; }

  // ---- Drag and drop ----

  static CView* GetDropView();  // the view that the drag is over
  static void SetDropView(CView* view);
  virtual CView* FindDropTarget(CDrop&) { return nullptr; }
  virtual void DragEnter(CDrop&) {}
  virtual void DragOver(CDrop&) {}
  virtual bool ReleasesDrag(CDrop&) { return true; }  // false keeps a drag that has left
  virtual void DragLeave(CDrop&) {}
  virtual void Drop(CDrop&) {}

 protected:
  // As kView_NoFocusOnClick says. False when the view that holds the keyboard does not let it go.
  bool TakeFocusOnClick();

  // Hooks of the state changes above. Each runs once for a change.
  virtual void OnShow() {}
  virtual void OnHide() {}
  virtual void OnEnable() {}
  virtual void OnDisable() {}
  virtual void OnActivate() {}
  virtual void OnDeactivate() {}
  virtual void OnRestored() {}
  virtual void OnMinimized() {}
  virtual void OnMaximized() {}

  // Hooks of a scroll, in this order. DidScrollHook answers whether all has to be drawn again.
  virtual void WillScrollHook(std::int32_t, std::int32_t) {}
  virtual void ScrollAreaHook() {}
  virtual void ScrollChanged(const CPoint& /*position*/, const CPoint& /*delta*/,
                             const CPoint& /*visibleSize*/, const CPoint& /*range*/) {}
  virtual bool DidScrollHook(std::int32_t, std::int32_t) { return false; }
  virtual void ScrollDoneHook(std::int32_t, std::int32_t) {}

  // A root is its own context and starts inside nothing, so as if its parent were shown or not.
  void BecomeContext(CContext* context);

  // Takes over what a new parent passes on; null: what a view without parent has.
  void InheritFrom(const CView* parent);

  virtual void Reset();  // without place, size and state, as after its window has gone

  // The nearest tab stop after a subview, or before it down to the view itself. Null: none left.
  CView* FindTabStopBeside(const CView* from, bool forward);

  // Draws on the port from outside a paint, and leaves the port as it was.
  void DrawAtOnce(const CRegion& region, const std::function<void(const CDrawRequest&)>& draw);

  void AdjustImage();  // content and bounds must fit each other

 private:
  enum State : std::uint32_t {
    kVisible = 0x1,
    kParentShown = 0x2,
    kEnabled = 0x4,
    kParentEnabled = 0x8,
    kActive = 0x10,
    kMinimized = 0x20,
    kMaximized = 0x40,
    kTargetLevel = 0x80,
    kBullseyeLevel = 0x100,
    kTabStopLevel = 0x200,
    kTargetRing = 0x400,
    kInvalidOnActivate = 0x800,
    kDrawBuffer = 0x1000,
    kDrawParts = 0x2000,
    kChunkyScroll = 0x4000,
    kEntireScroll = 0x8000,
    kBigCoordinates = 0x10000,
    kContextClick = 0x20000,
    kIgnoreMouseEvents = 0x40000,
    kMultiOnMouseUp = 0x80000,
    kNoFocusOnClick = 0x100000,
    kNoTabNavigate = 0x200000,
    kSupressSurrenders = 0x400000,
    kCreated = 0x800000,
    kTrackIdle = 0x2000000,
  };
  struct OptionState;
  static const OptionState kOptionStates[];

  static CRect Moved(CRect rect, const CPoint& d) {
    rect.Offset(d.x, d.y);
    return rect;
  }
  static void Move(CRegion& region, const CPoint& d) { region.Offset(d.x, d.y); }

  bool Has(std::uint32_t bit) const { return state_ & bit; }
  void Set(std::uint32_t bit, bool on) { state_ = on ? state_ | bit : state_ & ~bit; }
  void EndHover();
  static void ForgetClicks(const CView* view);

  using ButtonEntry = void (CView::*)(const CMouseButtonEvent&);
  bool DescendToSubview(const CMouseButtonEvent& event, CObjID message, ButtonEntry entry);

  void DrawSubview(CView& view, CRegion part);  // a part of it, in this view's coordinates
  void DrawLayered(const CDrawRequest& request);
  void DrawParts(const CDrawRequest& request);
  void DrawWhole(const CDrawRequest& request);
  void DrawContentPart(const CDrawRequest& request);
  void DrawFramePart(const CDrawRequest& request);
  void FillWithBackground(const CDrawRequest& request);
  void DrawUnbuffered(const CDrawRequest& request);
  CRect GetShownContent() const { return content_.Intersect(bounds_); }

  void MoveBoundsBy(std::int32_t dx, std::int32_t dy);
  CRegion MovePixels(const CRegion& visible, std::int32_t dx, std::int32_t dy);
  // Where a subview is, all in the window.
  struct Place {
    CRect outer;
    CPoint origin;   // of its coordinates
    CPoint content;  // the top left of it
  };
  std::vector<Place> GetSubviewPlaces() const;
  void AddStrayedSubviews(const std::vector<Place>& former, const CPoint& moved,
                          CRegion& exposed) const;
  void DrawExposed(CRegion& exposed, std::int32_t dx, std::int32_t dy);
  void WillScroll(std::int32_t dx, std::int32_t dy);
  bool DidScroll(std::int32_t dx, std::int32_t dy);

  CContext* context_;
  CSystemPort* port_;  // another one only while the view draws buffered
  CPoint frameLocation_;
  CRect bounds_;
  CRect image_;
  CRect content_;
  std::vector<CView*> subviews_;  // owned; their destructors take them out of here
  std::uint32_t state_ = 0;
  std::uint32_t binding_;
  std::vector<std::unique_ptr<CTip>> tips_;  // the newest last
};

using CViewWatch = CMessengerWatch;

void SwapViewFrames(CView& a, CView& b);  // each takes the other's place

}  // namespace Vantor
