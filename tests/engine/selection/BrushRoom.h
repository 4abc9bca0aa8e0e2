// A room whose floor and walls bear a texture that is known at every point, on a canvas with the
// brushes: what they paint is checked against the room itself.
#pragma once

#include <array>
#include <cmath>
#include <memory>
#include <string>

#include "engine/image/AreaCopy.h"
#include "engine/selection/CloneBrushLayer.h"
#include "engine/selection/CloneBrushModeManager.h"
#include "engine/selection/MarqueeModeManager.h"
#include "engine/selection/PaintBrushModeManager.h"
#include "engine/tools/CanvasLayer.h"
#include "engine/tools/SurfacesModeManager.h"
#include "tests/engine/geometry/RoomPicture.h"
#include "tests/engine/tools/TestCanvas.h"
#include "tests/support/Picture.h"

namespace Calvora {

// Heights go up while z goes down: OnWall(2, 0.7) is {2, 3, -0.7}.
constexpr XYZPoint OnWall(double x, double height) { return {x, 3, -height}; }
constexpr XYZPoint OnFloor(double x, double y) { return {x, y, 0}; }

// Inside, or a few pixels away from it.
inline bool IsNearQuad(const Quad& quad, const Point<double>& point) {
  // The point is shifted instead of the quad being widened. Whatever way an edge runs, one of the
  // four diagonal shifts moves the point at least 3 pixels towards the inside, so a point 2 pixels
  // beyond an edge still counts, except perhaps right at a corner.
  constexpr double kNear = 3;
  return IsPointInQuad(quad, point) || IsPointInQuad(quad, point + Point<double>{kNear, kNear}) ||
         IsPointInQuad(quad, point - Point<double>{kNear, kNear}) ||
         IsPointInQuad(quad, point + Point<double>{kNear, -kNear}) ||
         IsPointInQuad(quad, point - Point<double>{kNear, -kNear});
}

struct BrushRoom {
  static constexpr Color kRed{0, 230, 30, 20};

  // Scale: of the picture, which is 1000 by 800 pixels at 1.
  explicit BrushRoom(bool deep = false, int scale = 1)
      : size{1000 * scale, 800 * scale},
        document([](Document& made) {
          // The managers have to be made in this callback, while the document is being
          // constructed: the members after it are references to what the getters return.
          SurfacesModeManager::MakeFor(made);
          DocumentData& data = made.GetData();
          data.SetManager(std::make_unique<MarqueeModeManager>(made));
          data.SetManager(std::make_unique<CloneBrushModeManager>(made));
          data.SetManager(std::make_unique<PaintBrushModeManager>(made, kRed));
        }),
        data(document.GetData()),
        planes(*data.GetSurfacesModeManager()),
        clone(*data.GetCloneBrushModeManager()),
        paint(*data.GetPaintBrushModeManager()) {
    scene.room = {0, 0.7, 4};
    // Focal length and centre grow with the picture, so that the same part of the room is seen
    // with more pixels.
    scene.focalLength *= scale;
    scene.centre = scene.centre * scale;
    // Comes after the camera has been set, because the colour of a pixel is found by looking
    // through it.
    SetPicture(deep);
    // The floor is 4 wide and 3 deep. Both walls are torn off it, 2 high, one along y = 3 and the
    // other along x = 4.
    floor = Add(scene.MakeBox({0, 0, 0}, {4, 0, 0}, kVanishPoint0, {0, 3, 0}, kVanishPoint1));
    backWall = Add(scene.MakeTornOffBox(floor->GetBox(), {0, 3, -2}, {0, 0, 2}, kVanishPoint2,
                                        {4, 0, 0}, kVanishPoint0),
                   floor);
    sideWall = Add(scene.MakeTornOffBox(floor->GetBox(), {4, 0, -2}, {0, 3, 0}, kVanishPoint1,
                                        {0, 0, 2}, kVanishPoint2),
                   floor);
    LayeredView& view = canvas.GetView();
    view.AddLayer(std::make_unique<CanvasLayer>(document, view));
    view.AddLayer(std::make_unique<CloneBrushLayer>(document, view));
    view.SetImageSize(size.width, size.height, false);
    view.SetZoom({1, 1}, scene.centre);
  }

  Surface* Add(const SurfaceBox& box, Surface* parent = nullptr) {
    // A torn-off plane joins its parent's relations; one without a parent starts a set of its own.
    const auto network =
        parent ? parent->GetRelations()
               : std::make_shared<SurfaceRelations>(&planes, &document, 30, 30, false, nullptr);
    auto surface = std::make_unique<Surface>(box, network, parent, false);
    // Taken before the move, after which the unique_ptr is empty. The planes own the surface from
    // then on.
    Surface* added = surface.get();
    planes.AddSurface(std::move(surface));
    return added;
  }

  // Moves the mouse there, presses, and draws the line through all places.
  void Stroke(const std::vector<XYZPoint>& places, int modifiers = 0) {
    // For places A and B the canvas gets: move to A, press at A, move to A, move to B, release at
    // B. There must be at least one place.
    canvas.Move(At(places.front()), modifiers);
    canvas.Press(At(places.front()), modifiers);
    for (const XYZPoint& place : places) canvas.Move(At(place), modifiers);
    canvas.Release(At(places.back()), modifiers);
  }

  // ---- The truth ----

  Point<double> At(const XYZPoint& place) const { return scene.Project(place); }

  // The way back from At: the plane and the place that show at a pixel.
  RoomPoint See(const Point<double>& pixel) const { return FindRoomPoint(scene, pixel); }

  // Blue, green and red, 0 to 1: stones with soft joints, shaded so that no two look the same.
  static std::array<double, 3> GetTexture(const RoomPoint& point) {
    // Indexed by the plane, so the rows have to keep the order of the plane constants.
    constexpr std::array<std::array<double, 3>, 3> kStones{
        {{0.52, 0.66, 0.74}, {0.66, 0.74, 0.78}, {0.42, 0.55, 0.68}}};
    const XYZPoint& p = point.place;
    // The side wall runs along y, the other two along x. On the floor v is the depth, on the walls
    // it is z.
    const double u = point.plane == kSideWall ? p.y : p.x;
    const double v = point.plane == kFloor ? p.y : p.z;
    const auto joint = [](double at, double spacing) {
      // The distance to the nearest joint, in units of 0.03. At 0.53 with a spacing of 0.5 it is
      // 1, and the joint has faded to exp(-1), about 0.37; on the joint itself it is 1.
      const double away = (at / spacing - std::round(at / spacing)) * spacing / 0.03;
      return std::exp(-away * away);
    };
    // Stays between 0.58 and 1.12. The brightest stone channel is 0.78, so a product reaches 0.88
    // at most and needs no clamping when it is turned into a pixel.
    const double light = 1 - 0.3 * std::max(joint(u, 0.5), joint(v, 0.25)) +
                         0.12 * std::sin(3.1 * u + 1.7 * v) * std::sin(2.3 * v - 0.9 * u);
    const std::array<double, 3>& stone = kStones.at(point.plane);
    return {stone[0] * light, stone[1] * light, stone[2] * light};
  }

  template <class T>
  std::unique_ptr<TiledImage<T>> RenderRoom() const {
    auto picture = std::make_unique<TiledImage<T>>(size, true);
    for (int y = 0; y < size.height; ++y) {
      for (int x = 0; x < size.width; ++x) {
        const auto color = GetTexture(See({double(x), double(y)}));
        const auto channel = [&](int i) {
          return static_cast<ChannelOf<T>>(std::lround(color[i] * PixelTraits<T>::kFull));
        };
        // Alpha starts at 0 all over the picture, which is how the tests can tell later what a
        // brush has covered.
        picture->SetPixel(x, y, {channel(0), channel(1), channel(2), 0});
      }
    }
    return picture;
  }
  void SetPicture(bool deep) {
    auto image = deep ? std::make_unique<ImageVariant>(RenderRoom<ImagePixel16>())
                      : std::make_unique<ImageVariant>(RenderRoom<ImagePixel>());
    data.SetSourceImage(std::make_unique<SourceImage>(std::move(image), u""));
  }

  // ---- The picture as it is ----

  ImageVariant& GetImage() const { return *data.GetSourceImage()->GetWorkImage(); }
  // Blue, green, red and alpha from 0 to 1 at either depth, so that one tolerance serves for 8 and
  // 16 bits. Index 3 is the coverage.
  std::array<double, 4> GetPixel(int x, int y) const {
    std::array<double, 4> levels{};
    GetImage().Visit([&]<class T>(const TiledImage<T>& image) {
      const T pixel = image.GetPixel(x, y);
      const double full = PixelTraits<T>::kFull;
      levels = {pixel.blue / full, pixel.green / full, pixel.red / full, pixel.alpha / full};
    });
    return levels;
  }
  std::unique_ptr<ImageVariant> Copy() const { return ImageVariant::Clone(GetImage(), true); }
  // How many pixels differ, alpha included.
  int CountChanges(const ImageVariant& before) const {
    int count = 0;
    before.Visit([&]<class T>(const TiledImage<T>& image) {
      // The picture is asked for the pixel type of the earlier copy, so the depth must not have
      // changed in between.
      const TiledImage<T>& now = *GetImage().Get<T>();
      for (int y = 0; y < size.height; ++y) {
        for (int x = 0; x < size.width; ++x) count += image.PixelRef(x, y) != now.PixelRef(x, y);
      }
    });
    return count;
  }
  void Save(const std::string& name) {
    // All that is visible is painted anew, whatever had been invalidated before.
    canvas.InvalidateImageRect(canvas.GetVisibleRect());
    canvas.Paint();
    canvas.Save(name);
  }

  void SetMultiSurface(bool on) {
    clone.SetMultiSurface(on);
    paint.SetMultiSurface(on);
  }

  IntSize size;
  PinholeScene scene;
  // Has to stay above the references, which are bound to its data and managers, and below size and
  // scene in use: the picture is rendered from those once the document is there.
  Document document;
  DocumentData& data;
  SurfacesModeManager& planes;
  CloneBrushModeManager& clone;
  PaintBrushModeManager& paint;
  Surface* floor = nullptr;
  Surface* backWall = nullptr;
  Surface* sideWall = nullptr;
  TestCursors cursors;
  TestHelperText help;
  // Declared last and so destroyed first, because the layers in its view were made with a
  // reference to the document. Its size stays the same at any scale of the picture.
  TestCanvas canvas{1000, 800};
};

}  // namespace Calvora
