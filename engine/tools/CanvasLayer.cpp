/*
 * Paints the bottom of the canvas and answers the view's tools and shortcuts. Draw fills the
 * background if there is no picture; otherwise it draws the picture and then the area around it.
 * The message handlers turn changes in the document, the marquee and the planes into refreshes of
 * the view, grown by a margin that depends on the zoom. Keys held down for a while, the space bar
 * and X, save the tool or zoom on the press and bring it back on the release, so each relies on
 * state kept between two events.
 */
#include "engine/tools/CanvasLayer.h"

#include <cmath>
#include <utility>

#include "engine/geometry/SurfaceGeometry.h"
#include "engine/tools/SurfacesModeManager.h"
#include "engine/tools/ViewTrackers.h"

namespace Calvora {

namespace {

constexpr unsigned kOrderNumber = 2;
constexpr int kBackground = 1;

XYRect ToXYRect(const IntRect& rect) {
  return {double(rect.x), double(rect.y), double(rect.width), double(rect.height)};
}

}  // namespace

CanvasLayer::CanvasLayer(Document& document, LayeredView& view, Exports exports)
    : Layer(kOrderNumber, true), document_(document), view_(view), exports_(std::move(exports)) {
  DocumentData& data = document.GetData();
  data.AddSettingListener(this);
  // The marquee service and the plane manager may be absent; their messages then simply don't
  // come.
  if (MarqueeService* marquee = data.GetMarquee()) marquee->AddListener(this);
  if (SurfacesModeManager* planes = data.GetSurfacesModeManager()) planes->AddListener(this);
}

std::unique_ptr<Tracker> CanvasLayer::MakeTool(const Point<double>& /*point*/, bool /*flag*/) {
  switch (document_.GetData().GetTool()) {
    case ToolID::kHand:
      return std::make_unique<HandTracker>(view_);
    case ToolID::kZoom:
      return std::make_unique<ZoomTracker>(view_);
    case ToolID::kEyedropper:
      return std::make_unique<EyedropperTracker>(view_, document_);
    default:
      return nullptr;
  }
}

// --- Drawing ---

void CanvasLayer::Draw(const XYRect& imageRect, PlatformDrawer& drawer) {
  const SourceImage* source = document_.GetData().GetSourceImage();
  IntRect viewRect = view_.GetViewRect(imageRect);
  if (!source) {
    drawer.SetColor(drawer.GetCanvasBackgroundColor(kBackground));
    drawer.FillRect(viewRect);
    return;
  }
  // What changes may reach far out of sight.
  viewRect = viewRect.Intersect(view_.GetViewRect(view_.GetFrameworkView().GetVisibleRect()));
  try {
    DrawPicture(viewRect, drawer);
  } catch (...) {  // out of memory, most likely: the canvas must stay usable
    drawer.SetColor(drawer.GetCanvasBackgroundColor(kBackground));
    drawer.FillRect(viewRect);
  }
  // Outside the try block, so the surroundings are painted even when the picture failed. It needs
  // a source image, which the early return above ensures.
  DrawSurroundings(viewRect, drawer);
}

void CanvasLayer::DrawPicture(const IntRect& viewRect, PlatformDrawer& drawer) {
  const SourceImage& source = *document_.GetData().GetSourceImage();
  const ImageVariant* picture = source.GetWorkImage();
  if (!picture) return;
  const Point<double> zoom = view_.GetZoom();
  const ViewPlace place{view_.GetOrigin(),
                        {source.GetScale() / zoom.x, source.GetScale() / zoom.y}};
  // Clipped to the picture's own place in the view; what lies beyond is left to DrawSurroundings.
  const IntRect shown =
      viewRect.Intersect(view_.GetViewRect(ToXYRect(IntRect::Of(source.GetSize()))));
  picture_.Draw(*picture, place, shown,
                [&](const PixelBuffer& buffer, const IntRect& part, const IntPoint& position) {
                  drawer.DrawPixels(buffer, part,
                                    ToXYRect({position.x, position.y, part.width, part.height}));
                });
}

void CanvasLayer::DrawSurroundings(const IntRect& viewRect, PlatformDrawer& drawer) const {
  const IntSize size = document_.GetData().GetSourceImage()->GetSize();
  const IntRect picture = view_.GetViewRect(ToXYRect(IntRect::Of(size)));
  // Everything of the rectangle that lies outside `inner` but within `margin` pixels of it.
  const auto fillAround = [&](const IntRect& inner, std::int64_t margin) {
    // Edges are 64 bits wide because a margin of 2^32 doesn't fit into 32; Clip brings them back
    // into the view rectangle.
    const auto fill = [&](std::int64_t left, std::int64_t top, std::int64_t right,
                          std::int64_t bottom) {
      const IntRect strip = viewRect.Clip(left, top, right, bottom);
      if (!strip.IsEmpty()) drawer.FillRect(strip);
    };
    const std::int64_t left = inner.x - margin;
    const std::int64_t right = inner.Right() + margin;
    // The top and bottom strips take in the corners and the side strips only the height between,
    // so no pixel is filled twice. Around a picture from (10, 20) to (110, 70) with margin 1, the
    // top strip runs from x 9 to 111 and the left one from y 20 to 70.
    fill(left, inner.y - margin, right, inner.y);
    fill(left, inner.y, inner.x, inner.Bottom());
    fill(inner.Right(), inner.y, right, inner.Bottom());
    fill(left, inner.Bottom(), right, inner.Bottom() + margin);
  };
  constexpr std::int64_t kEverything = std::int64_t{1} << 32;
  drawer.SetColor(drawer.GetCanvasBackgroundColor(kBackground));
  fillAround(picture, kEverything);
  // The black line one pixel wide must come after the background, which would cover it.
  drawer.SetColor(kBlack);
  fillAround(picture, 1);
}

// --- Changes ---

void CanvasLayer::HandleMessage(ModifyAreaMessage const& message) {
  const int margin = GetRedrawMargin(view_.GetZoom().x);
  const XYRect first = ToXYRect(message.first);
  const XYRect second = ToXYRect(message.second);
  // Overlapping areas become one refresh. Areas apart are refreshed singly, since their union
  // could take in a large stretch between them that hasn't changed.
  if (!message.first.Intersect(message.second).IsEmpty()) {
    XYRect both;
    XYRect::UnionOf(first, both, second);
    view_.RefreshRect(Grow(both, margin), message.deferred);
    return;
  }
  if (!first.IsEmpty()) view_.RefreshRect(Grow(first, margin), message.deferred);
  if (!second.IsEmpty()) view_.RefreshRect(Grow(second, margin), message.deferred);
}

void CanvasLayer::HandleMessage(DocumentSettingMessage const& message) {
  const bool isVisible = message.kind == DocumentSettingMessage::kShowEdges ||
                         message.kind == DocumentSettingMessage::kShowMeasurements ||
                         message.kind == DocumentSettingMessage::kCalcProjection;
  if (IsEnabled() && isVisible) {
    view_.RefreshRect(view_.GetFrameworkView().GetVisibleRect(), true);
  }
}

void CanvasLayer::HandleMessage(SurfaceSelectionMessage const& message) {
  if (!IsEnabled() || !document_.GetData().GetShowEdges()) return;
  const int margin = GetRedrawMargin(view_.GetZoom().x);
  XYRect changed;
  for (const Surface* surface : *message.surfaces) {
    XYRect bounds;
    Quad::GetBounds(bounds, surface->GetBox().GetQuad());
    changed.Union(Grow(bounds, margin));
  }
  view_.RefreshRect(changed, true);
}

// --- Keys ---

bool CanvasLayer::HandleKey(const KeyEvent& event) {
  if (event.key == kKeySpaceBar) {
    HandleSpaceBar(event);
    return false;
  }
  // Only presses go this way. The release of X after Ctrl+X still reaches HandleZoomKey, which
  // ignores it because no temporary zoom is on.
  if (event.kind == KeyEvent::kPressed && (event.modifiers & kControl) != 0) {
    return HandleCommandKey(event);
  }
  if (event.key == 'X') HandleZoomKey(event);
  return false;
}

void CanvasLayer::HandleSpaceBar(const KeyEvent& event) {
  DocumentData& data = document_.GetData();
  // The temporary flag keeps a second press from overwriting savedTool_ with the hand or zoom
  // tool, and a release without a press from restoring anything.
  if (event.kind == KeyEvent::kPressed && !data.IsTemporaryTool()) {
    savedTool_ = data.GetTool();
    data.SetTool((event.modifiers & (kControl | kAlt)) != 0 ? ToolID::kZoom : ToolID::kHand);
    data.SetTemporaryTool(true);
  } else if (event.kind == KeyEvent::kReleased && data.IsTemporaryTool()) {
    data.SetTool(savedTool_);
    data.SetTemporaryTool(false);
  }
}

void CanvasLayer::HandleZoomKey(const KeyEvent& event) {
  constexpr double kFactor = 2;
  const bool zoomIn = event.kind == KeyEvent::kPressed;
  // Repeats are dropped, and so is a press or release that doesn't change the state, so
  // zoomBefore_ keeps the zoom from the first press.
  if (event.kind == KeyEvent::kRepeated || zoomIn == temporaryZoom_) return;
  temporaryZoom_ = zoomIn;
  const double zoom = view_.GetZoom().x;
  if (zoomIn) zoomBefore_ = zoom;
  const SourceImage* source = document_.GetData().GetSourceImage();
  if (source && source->HasProxy()) return;
  // Dividing by zoom / zoomBefore_ leads back to the old zoom even if it was changed while X was
  // down: from 0.5 to 1 on the press, then on to 3, the factor is 6 and 3 / 6 is 0.5.
  TemporaryZoom(zoomIn, zoomIn ? kFactor : zoom / zoomBefore_);
}

bool CanvasLayer::HandleCommandKey(const KeyEvent& event) {
  DocumentData& data = document_.GetData();
  const bool shift = (event.modifiers & kShift) != 0;
  switch (event.key) {
    case '0':
      if (!data.GetSourceImage()) return false;
      (event.modifiers & kAlt) ? view_.ZoomToActualPixels() : view_.ZoomToFitInView();
      return false;
    case 'D':
      if (data.GetTool() == ToolID::kMeasure) return false;
      if (MarqueeService* marquee = data.GetMarquee()) marquee->Deselect(true);
      return true;
    case 'E':
      // An export that wasn't supplied is an empty function and is skipped, but the key still
      // returns true.
      if (const auto& run = shift ? exports_.export3DS : exports_.exportDXF) run(document_);
      return true;
    case 'H':
      shift ? data.SetShowMeasurements(!data.GetShowMeasurements())
            : data.SetShowEdges(!data.GetShowEdges());
      return true;
    case 'Z':
      // Pending work is finished before the undoer steps in either direction.
      data.FinishPendingWork();
      shift ? data.GetUndoer().Redo() : data.GetUndoer().Undo();
      return true;
    case kKeyKeypadPlus:
    case kKeyPlus:
      view_.ZoomInAtCenter();
      return true;
    case kKeyKeypadMinus:
    case kKeyMinus:
      view_.ZoomOutAtCenter();
      return true;
    default:
      return false;
  }
}

void CanvasLayer::TemporaryZoom(bool zoomIn, double factor) {
  const Point<double> before = view_.GetZoom();
  const double wanted = zoomIn ? before.x * factor : before.x / factor;
  const Point<double> zoom = view_.ClampZoom({wanted, wanted});
  // Taken from the clamped zoom, not from the factor: at a zoom limit the growth may be smaller,
  // and the centre has to match it.
  const double growth = zoom.x / before.x;
  const FrameworkView& frameworkView = view_.GetFrameworkView();
  const Point<double> mouse = frameworkView.GetMouseImagePoint();
  const Point<double> toMouse = mouse - frameworkView.GetVisibleOrigin();
  const Point<double> toCenter = frameworkView.GetVisibleSize() * 0.5;
  // The distance from mouse to centre shrinks as the zoom grows. With 200 visible from 0, the
  // mouse at 150 and growth 2, the new centre is 150 - 50 / 2 = 125. Then 75 to 175 is visible,
  // and the mouse is still three quarters of the way across.
  view_.SetZoom(zoom, mouse + (toCenter - toMouse) * (1 / growth));
}

}  // namespace Calvora
