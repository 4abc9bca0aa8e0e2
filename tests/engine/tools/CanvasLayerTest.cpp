/*
 * Drives an editor through a test canvas with keys, mouse moves and zooms, and checks what is
 * painted, which areas are repainted, and how tools, cursors and helper texts follow. Editor joins
 * a document, its managers, a canvas and a CanvasLayer around a painted picture, and the tests
 * then read pixels, zoom and scroll position back. Mouse positions are in picture coordinates
 * under the current scroll, so the same screen point gets new coordinates once the picture has
 * moved. Most expected values follow from the view size, the zoom and the colours that
 * PaintCoordinates gives each pixel.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <string>

#include "engine/tools/CanvasLayer.h"
#include "engine/tools/SurfacesModeManager.h"
#include "engine/tools/ViewTrackers.h"
#include "tests/engine/tools/TestCanvas.h"
#include "tests/engine/tools/TestManagers.h"

namespace Calvora {
namespace {

constexpr std::uint32_t kGray = 0x606060;  // around the picture

// A street with a tiled square before it, under a clouded evening sky.
ImagePixel PaintStreet(double x, double y) {
  const auto mix = [](double a, double b, double t) { return a + (b - a) * t; };
  // Computed from the position alone, so the same picture comes out at every run. It shifts all
  // three channels of a pixel by the same amount, at most 6.
  const double grain = 6 * std::sin(x * 1.7 + 3 * std::sin(y * 2.3));
  double red, green, blue;
  if (y > 330) {
    // Here y is above 330, so the divisor stays above 20 and the depth below 450. Tiles shrink
    // towards the horizon, and their edges run towards x = 450. The added 1000 keeps the column
    // number positive in a picture 900 wide, where the term before it stays above -225.
    const double depth = 9000 / (y - 310);
    const bool isDark = (static_cast<int>(std::floor((x - 450) * depth / 900 + 1000)) +
                         static_cast<int>(depth / 9)) %
                            2 !=
                        0;
    red = isDark ? 96 : 176;
    green = isDark ? 82 : 160;
    blue = isDark ? 74 : 140;
  } else if (std::abs(x - 450) > 120 && y > 330 - (std::abs(x - 450) - 60) * 0.7) {
    // The branch starts 120 from the middle, so the divisor stays above 60. The roof line climbs
    // outwards, from y = 288 beside the gap to y = 57 at the left edge: 330 - (450 - 60) * 0.7.
    const double wall = 160 / (std::abs(x - 450) - 60);
    const bool isWindow = std::fmod(wall * 6, 1) > 0.5 && std::fmod((330 - y) * wall / 60, 1) > 0.4;
    red = isWindow ? 60 : x < 450 ? 190 : 140;
    green = isWindow ? 80 : x < 450 ? 120 : 95;
    blue = isWindow ? 110 : 80;
  } else {
    const double cloud = std::sin(x / 70) * std::sin(x / 31 + y / 17) * 24;
    red = mix(80, 250, y / 330) + cloud / 2;
    green = mix(120, 190, y / 330) + cloud / 2;
    blue = mix(190, 140, y / 330) + cloud / 2;
  }
  // Clamps before narrowing, since a sum can leave the byte range: red near the horizon may reach
  // 250 + 12 from the cloud + 6 from the grain = 268.
  const auto channel = [&](double value) {
    return static_cast<std::uint8_t>(std::clamp(value + grain, 0.0, 255.0));
  };
  return {channel(blue), channel(green), channel(red), 0};
}

// Red carries the column and green the row, so a test can tell from a shown colour which picture
// pixel it came from. Blue is the same everywhere.
ImagePixel PaintCoordinates(double x, double y) {
  return {7, static_cast<std::uint8_t>(y), static_cast<std::uint8_t>(x), 0};
}

// Paints pixel by pixel with 8-bit colours and converts each to T, so pictures of both depths show
// the same content.
template <class T>
std::unique_ptr<SourceImage> MakePicture(IntSize size, ImagePixel (*paint)(double, double)) {
  auto image = std::make_unique<TiledImage<T>>(size, true);
  for (int y = 0; y < size.height; ++y) {
    for (int x = 0; x < size.width; ++x) image->SetPixel(x, y, ConvertPixel<T>(paint(x, y)));
  }
  std::unique_ptr<ImageVariant> variant;
  // The variant has one place for each depth, and the other stays null. The choice must be made at
  // compile time, because an image of one pixel type does not fit the other's place.
  if constexpr (std::is_same_v<T, ImagePixel>) {
    variant = std::make_unique<ImageVariant>(std::move(image), nullptr);
  } else {
    variant = std::make_unique<ImageVariant>(nullptr, std::move(image));
  }
  return std::make_unique<SourceImage>(std::move(variant), u"");
}

// A whole editor for one test. Members are built in the order of their declaration, so document
// and canvas must stand before the references data and layers that are taken from them. The export
// callbacks hold this, so an Editor must stay where it was built.
struct Editor {
  Editor(IntSize view, std::unique_ptr<SourceImage> picture)
      : document([](Document& document) {
          // The managers are set while the document is being built, before the layer that is added
          // below can ask for them.
          SurfacesModeManager::MakeFor(document);
          document.GetData().SetManager(std::make_unique<MarqueeModeManager>());
          document.GetData().SetManager(std::make_unique<PaintBrushModeManager>());
        }),
        data(document.GetData()),
        canvas(view.width, view.height),
        layers(canvas.GetView()) {
    // Must be read before the picture is moved into the document, as the pointer is null
    // afterwards.
    const IntSize size = picture->GetSize();
    data.SetSourceImage(std::move(picture));
    data.SetTool(ToolID::kEditPlane);
    // The exports only leave a word each in exported, so a test can see which one ran and in what
    // order.
    layers.AddLayer(std::make_unique<CanvasLayer>(
        document, layers,
        CanvasLayer::Exports{[this](Document&) { exported += "dxf "; },
                             [this](Document&) { exported += "3ds "; }}));
    layers.SetImageSize(size.width, size.height, false);
  }
  void SetZoom(double zoom, const Point<double>& center = {}) {
    layers.SetZoom({zoom, zoom}, center);
  }

  TestCursors cursors;
  TestHelperText helperText;
  Document document;
  DocumentData& data;
  TestCanvas canvas;
  LayeredView& layers;
  std::string exported;
};

// Every view pixel is the nearest pixel of the picture, the last ones included, at both depths and
// also in a picture of several blocks.
TEST(CanvasLayerTest, ShowsTheNearestPixelsUpToTheEdge) {
  constexpr IntSize kSize{261, 259};
  const auto check = [&](std::unique_ptr<SourceImage> picture) {
    Editor editor({300, 290}, std::move(picture));
    for (const double zoom : {0.0625, 1.0 / 3, 0.5, 0.9, 1.0, 1.1, 2.0, 3.0, 16.0}) {
      // Centred on the picture's last corner, so the right and bottom edges come into view, where
      // rounding could run past the end.
      editor.SetZoom(zoom, {261, 259});
      EXPECT_EQ(editor.canvas.CountLeftovers(), 0);
      const IntPoint origin = editor.layers.GetOrigin();
      const IntSize size = editor.layers.GetImageViewSize();
      IntPoint scroll{};
      // Turns the canvas's corner into the scroll offset. Adding it and taking off the origin
      // gives a position within the zoomed picture.
      editor.canvas.ScreenToView(scroll);
      // Samples every third row and every seventh column. The start shifts with the row, so that
      // different columns get their turn.
      for (int y = 0; y < 290; y += 3) {
        for (int x = y % 7; x < 300; x += 7) {
          const IntPoint view = IntPoint{x, y} + scroll - origin;
          if (view.x < 0 || view.y < 0 || view.x >= size.width || view.y >= size.height) continue;
          // Rounds to the nearest column and holds it inside the picture. At zoom 2, view.x 1
          // gives 0.5 + 0.5 = 1, while the last one, 521, gives 260.5 + 0.5 = 261 and is held at
          // 260.
          const int column = std::min(static_cast<int>(view.x / zoom + 0.5), kSize.width - 1);
          const int row = std::min(static_cast<int>(view.y / zoom + 0.5), kSize.height - 1);
          const ImagePixel expected = PaintCoordinates(column, row);
          const std::uint32_t pixel = editor.canvas.GetPixel(x, y);
          ASSERT_NEAR(pixel >> 16, expected.red, 1) << zoom << " at " << x << ", " << y;
          ASSERT_NEAR(pixel >> 8 & 255, expected.green, 1) << zoom << " at " << x << ", " << y;
        }
      }
    }
  };
  check(MakePicture<ImagePixel>(kSize, PaintCoordinates));
  check(MakePicture<ImagePixel16>(kSize, PaintCoordinates));
}

TEST(CanvasLayerTest, SurroundsThePicture) {
  Editor editor({20, 12}, MakePicture<ImagePixel>({10, 6}, PaintCoordinates));
  editor.SetZoom(1);
  editor.canvas.Paint();
  for (int y = 0; y < 12; ++y) {
    for (int x = 0; x < 20; ++x) {
      // The picture is centred, at x 5 to 14 and y 3 to 8. The value is the distance beyond it,
      // zero or less inside: x = 4 gives 1, the black frame, and x = 3 gives 2, the gray.
      const int outside = std::max({5 - x, x - 14, 3 - y, y - 8});
      const std::uint32_t pixel = editor.canvas.GetPixel(x, y);
      EXPECT_EQ(pixel, outside > 1    ? kGray
                       : outside == 1 ? 0U
                                      : std::uint32_t(x - 5) << 16 | (y - 3) << 8 | 7U)
          << x << ", " << y;
    }
  }
}

TEST(CanvasLayerTest, RepaintsWhatChanges) {
  Editor editor({200, 100}, MakePicture<ImagePixel>({400, 400}, PaintCoordinates));
  editor.SetZoom(0.5, {200, 200});
  // Drops what is already waiting for repaint, so that the result holds the areas of this one
  // change alone.
  const auto changes = [&](auto change) {
    editor.canvas.ForgetPending();
    change();
    return editor.canvas.GetPending();
  };
  using Rects = std::vector<XYRect>;
  const auto& areas = editor.data.GetMarqueeModeManager()->areas;
  // Old and new area overlap and are repainted as one. Together they span 10 to 25, and a margin
  // of 8 picture units on each side makes that 2 to 33, a size of 31.
  EXPECT_EQ(changes([&] {
              areas.Broadcast({{10, 10, 9, 9}, {15, 15, 10, 10}, true});
            }),
            (Rects{{2, 2, 31, 31}}));
  // Far apart, each area is repainted by itself with the same margin: 5 + 2 * 8 = 21.
  EXPECT_EQ(changes([&] {
              areas.Broadcast({{10, 10, 5, 5}, {50, 50, 5, 5}, true});
            }),
            (Rects{{2, 2, 21, 21}, {42, 42, 21, 21}}));
  // Empty areas must not grow by the margin, or a change of nothing would repaint something.
  EXPECT_EQ(changes([&] { areas.Broadcast({{10, 10, 0, 5}, {}, true}); }), Rects{});
  EXPECT_EQ(changes([&] { editor.data.SetShowEdges(!editor.data.GetShowEdges()); }),
            Rects{editor.canvas.GetVisibleRect()});
  // A notice without a changed setting repaints nothing.
  EXPECT_EQ(changes([&] { editor.data.NotifySettingsChanged(); }), Rects{});
}

TEST(CanvasLayerTest, SpaceBarLendsTheHand) {
  Editor editor({200, 100}, MakePicture<ImagePixel>({400, 400}, PaintCoordinates));
  editor.SetZoom(1, {200, 200});
  // Sends the space bar and returns the tool that is active after it. The key reports false even
  // when it has switched the tool.
  const auto space = [&](KeyEvent::Kind kind, int modifiers = 0) {
    EXPECT_FALSE(editor.canvas.Key(' ', modifiers, kind));
    return editor.data.GetTool();
  };
  EXPECT_EQ(space(KeyEvent::kReleased), ToolID::kEditPlane);  // its press went elsewhere
  EXPECT_EQ(space(KeyEvent::kPressed), ToolID::kHand);
  // A repeat must not take the hand for the tool to go back to. The release below would then leave
  // the hand in place.
  EXPECT_EQ(space(KeyEvent::kRepeated), ToolID::kHand);
  // Released in the middle of a drag: the drag goes on, the tool is back.
  editor.canvas.Press({200, 200});
  // Moves the visible origin from 100 to 110. The mouse is now at view pixel 90, which shows
  // picture column 200 again, so the release at 200 happens on the spot.
  editor.canvas.Move({190, 200});
  EXPECT_EQ(space(KeyEvent::kReleased), ToolID::kEditPlane);
  editor.canvas.Release({200, 200});
  EXPECT_EQ(editor.canvas.GetVisibleOrigin(), (Point<double>{110, 150}));
  EXPECT_EQ(space(KeyEvent::kPressed, kAlt), ToolID::kZoom);
  EXPECT_EQ(space(KeyEvent::kReleased), ToolID::kEditPlane);
}

TEST(CanvasLayerTest, ZoomKeyGoesBackToWhereItWas) {
  Editor editor({200, 100}, MakePicture<ImagePixel>({400, 400}, PaintCoordinates));
  for (const double zoom : {0.0625, 1.0, 10.0, 16.0}) {
    editor.SetZoom(zoom, {200, 200});
    // A point 50 view pixels from the left and 25 from the top, whatever the zoom is.
    const Point<double> mouse =
        editor.canvas.GetVisibleOrigin() + Point<double>{50 / zoom, 25 / zoom};
    editor.canvas.SetMouse(mouse);
    editor.canvas.Key('X');
    // Holding the key sends repeats, and these must not double the zoom again. It goes to twice
    // the value once and stops at 16, so 10 becomes 16 and not 20.
    editor.canvas.Key('X', 0, KeyEvent::kRepeated);
    EXPECT_EQ(editor.layers.GetZoom().x, std::min(zoom * 2, 16.0));
    if (zoom >= 1) {  // the picture is larger than the view: the point can stay under the mouse
      const Point<double> moved = editor.canvas.GetVisibleOrigin();
      EXPECT_NEAR((mouse.x - moved.x) * editor.layers.GetZoom().x, 50, 1);
      EXPECT_NEAR((mouse.y - moved.y) * editor.layers.GetZoom().y, 25, 1);
    }
    editor.canvas.Key('X', 0, KeyEvent::kReleased);
    EXPECT_DOUBLE_EQ(editor.layers.GetZoom().x, zoom);
    // A second release has no press to undo and must leave the zoom alone.
    editor.canvas.Key('X', 0, KeyEvent::kReleased);
    EXPECT_DOUBLE_EQ(editor.layers.GetZoom().x, zoom);
  }
}

// The proxy shows and yields what the full picture does, and the zoom key waits.
TEST(CanvasLayerTest, ProxyStandsInForThePicture) {
  Editor editor({200, 100}, MakePicture<ImagePixel16>({400, 200}, PaintCoordinates));
  // At 0.5 the whole picture just fills the view, so view pixel (90, 70) shows picture pixel (180,
  // 140), the one that the eyedropper picks below.
  editor.SetZoom(0.5, {200, 100});
  editor.data.SetTool(ToolID::kEyedropper);
  editor.canvas.Paint();
  const std::uint32_t before = editor.canvas.GetPixel(90, 70);
  editor.data.GetSourceImage()->BuildProxy(0.5);
  ASSERT_TRUE(editor.data.GetSourceImage()->HasProxy());
  EXPECT_EQ(editor.canvas.CountLeftovers(), 0);
  EXPECT_EQ(editor.canvas.GetPixel(90, 70), before);
  editor.canvas.Press({180, 140});
  EXPECT_EQ(editor.data.GetPaintBrushModeManager()->color.red, before >> 16);
  // With a proxy in place the zoom key does nothing, so the zoom is still 0.5.
  editor.canvas.Key('X');
  EXPECT_EQ(editor.layers.GetZoom().x, 0.5);
}

TEST(CanvasLayerTest, CommandKeys) {
  Editor editor({204, 104}, MakePicture<ImagePixel>({400, 400}, PaintCoordinates));
  editor.SetZoom(2);
  // Fits the picture into the view: at 0.25 its 400 rows take 100 of the 104 view pixels.
  EXPECT_FALSE(editor.canvas.Key('0', kControl));
  EXPECT_EQ(editor.layers.GetZoom().x, 0.25);
  EXPECT_FALSE(editor.canvas.Key('0', kControl | kAlt));
  EXPECT_EQ(editor.layers.GetZoom().x, 1);
  // The middle of the picture is in the middle of the view: 200 - 204 / 2 = 98 and 200 - 104 / 2 =
  // 148.
  EXPECT_EQ(editor.canvas.GetVisibleOrigin(), (Point<double>{98, 148}));
  // Either key zooms in by one step, from 1 to 2 and on to 3, and 109 goes one step back.
  EXPECT_TRUE(editor.canvas.Key(187, kControl));
  EXPECT_TRUE(editor.canvas.Key(107, kControl));
  EXPECT_EQ(editor.layers.GetZoom().x, 3);
  EXPECT_TRUE(editor.canvas.Key(109, kControl));
  EXPECT_EQ(editor.layers.GetZoom().x, 2);

  const bool edges = editor.data.GetShowEdges();
  const bool measurements = editor.data.GetShowMeasurements();
  // Shift selects the second setting. Both are compared with their first values at the end, so a
  // key that flipped the wrong one would show.
  EXPECT_TRUE(editor.canvas.Key('H', kControl));
  EXPECT_TRUE(editor.canvas.Key('H', kControl | kShift));
  EXPECT_NE(editor.data.GetShowEdges(), edges);
  EXPECT_NE(editor.data.GetShowMeasurements(), measurements);

  EXPECT_TRUE(editor.canvas.Key('E', kControl));
  EXPECT_TRUE(editor.canvas.Key('E', kControl | kShift));
  EXPECT_EQ(editor.exported, "dxf 3ds ");

  // The key is taken while the plane tool is active and refused under the measuring tool. The
  // count of 1 shows that the refused press did not reach the manager.
  EXPECT_TRUE(editor.canvas.Key('D', kControl));
  editor.data.SetTool(ToolID::kMeasure);
  EXPECT_FALSE(editor.canvas.Key('D', kControl));
  EXPECT_EQ(editor.data.GetMarqueeModeManager()->recordedDrops, 1);
  EXPECT_FALSE(editor.canvas.Key('H'));
  EXPECT_FALSE(editor.canvas.Key('Q', kControl));
}

// --- The view's tools ---

TEST(ViewTrackersTest, HandKeepsThePointUnderTheMouse) {
  Editor editor({200, 100}, MakePicture<ImagePixel>({400, 400}, PaintCoordinates));
  editor.SetZoom(2, {200, 200});
  editor.data.SetTool(ToolID::kHand);
  editor.canvas.Move({200, 200});
  EXPECT_EQ(editor.cursors.shown, CursorID::kHand);
  editor.canvas.Press({200, 200});
  editor.canvas.Move({205, 200});  // by ten view pixels
  // The view shows 100 by 50 picture units from (150, 175). The hand went 5 units to the right, so
  // the origin goes 5 to the left.
  EXPECT_EQ(editor.canvas.GetVisibleOrigin(), (Point<double>{145, 175}));
  editor.canvas.Move({200, 200});  // the mouse rests: the picture came along
  EXPECT_EQ(editor.canvas.GetVisibleOrigin(), (Point<double>{145, 175}));
}

TEST(ViewTrackersTest, ZoomToolClicksAndDrags) {
  Editor editor({200, 100}, MakePicture<ImagePixel>({400, 400}, PaintCoordinates));
  editor.data.SetTool(ToolID::kZoom);
  struct Case {
    double zoom;
    Point<double> way;
    int modifiers;
    double expected;
  };
  // A click goes to the next zoom step, with Alt to the one below. A drag fits its band into the
  // 200 by 100 view by the tighter side: 40 by 25 gives min(200 / 40, 100 / 25) = 4. Alt ignores
  // the band, and a band that is too flat or covers all that is visible counts as a click. At 16
  // the zoom stays.
  for (const Case& c : std::initializer_list<Case>{{1, {}, 0, 2},
                                                   {1, {3, -3}, 0, 2},  // strayed, but a click
                                                   {1, {}, kAlt, 2.0 / 3},
                                                   {1, {40, 25}, kAlt, 2.0 / 3},
                                                   {1, {-40, -25}, 0, 4},
                                                   {1, {0.5, 10}, 0, 10},  // by the height alone
                                                   {1, {50, 0.5}, 0, 2},   // too flat
                                                   {2, {100, 50}, 0, 3},   // all that is visible
                                                   {16, {12.5, 6.25}, 0, 16}}) {
    editor.SetZoom(c.zoom, {200, 200});
    editor.canvas.Paint();
    // The way is centred on the middle of the view, so both ends of the drag lie within it.
    const Point<double> from = Point<double>{200, 200} - c.way * 0.5;
    editor.canvas.Drag(from, from + c.way, c.modifiers);
    EXPECT_NEAR(editor.layers.GetZoom().x, c.expected, 1e-9) << c.zoom << ": " << c.way.x;
    EXPECT_EQ(editor.canvas.CountLeftovers(), 0) << c.zoom << ": " << c.way.x;
  }
  // Relies on the last case above, which leaves the zoom at its limit of 16.
  editor.canvas.Move({200, 200});
  EXPECT_EQ(editor.cursors.shown, CursorID::kZoomLimit);
  editor.canvas.Move({200, 200}, kAlt);
  EXPECT_EQ(editor.cursors.shown, CursorID::kZoomOut);
}

// Whatever way the mouse goes, only the latest band is on the screen.
TEST(ViewTrackersTest, BandLeavesNothingBehind) {
  for (const double zoom : {0.0625, 0.3, 1.0, 5.0}) {
    Editor editor({200, 160}, MakePicture<ImagePixel>({400, 400}, PaintCoordinates));
    editor.data.SetTool(ToolID::kZoom);
    editor.SetZoom(zoom, {200, 200});
    editor.canvas.Paint();
    // Takes offsets in view pixels, so the band has the same size on the screen at each zoom.
    const auto at = [&](double x, double y) {
      return Point<double>{200 + x / zoom, 200 + y / zoom};
    };
    editor.canvas.Press(at(0, 0));
    // The path passes to all sides of the starting point, so the band grows, shrinks and turns
    // over in both directions.
    for (const auto& [x, y] : std::initializer_list<std::pair<double, double>>{
             {60, 40}, {30, 50}, {-40, 45}, {-70.4, -30.3}, {20, -60}, {-60, 60}, {50, 30}}) {
      editor.canvas.Move(at(x, y));
      editor.canvas.Paint();
    }
    // Four lines of the band: 51 by 31 pixels at most.
    EXPECT_LE(editor.canvas.CountLeftovers(), 2 * (51 + 31)) << zoom;
    editor.canvas.Move(at(-30, 20));
    const int band = editor.canvas.CountLeftovers();
    // The lower bound shows that there is a band at all, the upper one that the larger band before
    // it is gone.
    EXPECT_GE(band, 2 * (30 + 20) - 6) << zoom;
    EXPECT_LE(band, 2 * (31 + 21)) << zoom;
  }
}

TEST(ViewTrackersTest, EyedropperPicksWhatIsSeen) {
  const auto check = [](std::unique_ptr<SourceImage> picture) {
    Editor editor({200, 100}, std::move(picture));
    // A reference, so each check below sees the colour as the latest mouse event left it.
    const Color& color = editor.data.GetPaintBrushModeManager()->color;
    editor.data.SetTool(ToolID::kEyedropper);
    editor.SetZoom(1, {50, 50});
    editor.canvas.Move({40, 50});
    EXPECT_EQ(editor.cursors.shown, CursorID::kEyedropper);
    EXPECT_EQ(color.alpha, 1);  // nothing picked yet
    editor.canvas.Press({40, 50});
    EXPECT_NEAR(color.red, 40, 1);
    EXPECT_NEAR(color.green, 50, 1);
    EXPECT_EQ(color.alpha, 0);
    // The button is still down, so picking goes on with each move. Beside the picture it yields a
    // fixed colour, not the gray that is painted there.
    editor.canvas.Move({-10, 50});  // beside the picture
    EXPECT_EQ(color, (Color{0, 255, 255, 255}));
    editor.canvas.Move({500, 50});  // off the canvas
    EXPECT_EQ(color, Color{});
  };
  check(MakePicture<ImagePixel>({100, 100}, PaintCoordinates));
  check(MakePicture<ImagePixel16>({100, 100}, PaintCoordinates));
}

TEST(HelperTextTest, TemporaryTextsGiveWay) {
  TestCursors cursors;
  TestHelperText text;
  text.SetText(2);
  // The second, equal call shows nothing anew, so showCount stays at 2: one for the tool's text
  // and one for this.
  text.ShowTemporary(24);
  text.ShowTemporary(24);
  EXPECT_EQ(text.showCount, 2);
  text.SetText(2);  // the tool is the same
  EXPECT_EQ(text.shown, 24U);
  text.ShowTemporary(27, {u"3", u"4"});
  // The same text with another parameter is shown again, which brings the count to 4.
  text.ShowTemporary(27, {u"3", u"5"});
  EXPECT_EQ(text.shownParameters.back(), u"5");
  // Only the arrow ends a temporary text here; the hand leaves it. The tool's text then returns as
  // the fifth showing.
  PlatformCursors::SetCursor(CursorID::kHand);
  EXPECT_EQ(text.shown, 27U);
  PlatformCursors::SetCursor(CursorID::kArrow);
  EXPECT_EQ(text.shown, 2U);
  EXPECT_EQ(text.showCount, 5);
}

TEST(CanvasPictureTest, StreetAtSeveralZooms) {
  // Mostly for the eye: the pictures are saved at each stage, and the only check is the one for
  // leftovers at the end.
  Editor editor({640, 400}, MakePicture<ImagePixel16>({900, 600}, PaintStreet));
  editor.layers.ZoomToFit(640, 400);
  editor.canvas.Paint();
  editor.canvas.Save("canvas-fit");

  editor.data.SetTool(ToolID::kZoom);
  editor.canvas.Press({260, 180});
  editor.canvas.Move({500, 400});
  // The band shrinks again before the picture is saved, so lines left over from the larger one
  // would be seen in it.
  editor.canvas.Move({440, 290});
  editor.canvas.Save("canvas-band");
  editor.canvas.Release({440, 290});
  editor.canvas.Paint();
  editor.canvas.Save("canvas-zoomed");

  editor.data.SetTool(ToolID::kHand);
  editor.canvas.Drag({300, 200}, {400, 260});
  editor.canvas.Paint();
  editor.canvas.Save("canvas-panned");

  // Goes to the picture's last corner at the largest zoom, where the picture ends inside the view
  // and the surroundings begin.
  editor.SetZoom(16, {900, 600});
  EXPECT_EQ(editor.canvas.CountLeftovers(), 0);
  editor.canvas.Save("canvas-corner");
}

}  // namespace
}  // namespace Calvora
