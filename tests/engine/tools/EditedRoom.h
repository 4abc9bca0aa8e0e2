// A document with planes over the picture of a room, and plain stand-ins for the managers of
// the folders above.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/document/SurfaceDeeds.h"
#include "engine/tools/SurfacesModeManager.h"
#include "tests/engine/geometry/PinholeScene.h"
#include "tests/engine/tools/TestManagers.h"

namespace Calvora {

// Keeps segments by the address of their surface. The entry goes when the surface dies, or a later
// surface at the same address would inherit it.
class MeasurementManager final : public MeasurementService,
                                 public Listener<SurfaceDiedMessage const&> {
 public:
  explicit MeasurementManager(Document& document) : document(document) {}
  // Needs the surfaces manager to be in the document's data already.
  void Connect() override { document.GetData().GetSurfacesModeManager()->AddListener(this); }
  void HandleMessage(SurfaceDiedMessage const& message) override {
    segments.erase(message.surface);
  }
  Items GetItems() const override { return {}; }
  std::vector<Segment> GetMeasuredSegments(const Surface* surface) const override {
    const auto found = segments.find(surface);
    return found == segments.end() ? std::vector<Segment>{} : found->second;
  }
  void AddMeasuredSegment(Surface* surface, const Segment& segment) override {
    segments[surface].push_back(segment);
  }
  Document& document;
  std::map<const Surface*, std::vector<Segment>> segments;
};

struct EditedRoom {
  // A rectangle of the room, with the vanishing points of its two directions.
  struct Rectangle {
    // The corners are corner, corner + a, corner + b and corner + a + b. For kFloor that is
    // (0,0,0) to (4,3,0).
    XYZPoint corner;
    XYZPoint a;
    EVanishPoint vpA;
    XYZPoint b;
    EVanishPoint vpB;
  };
  // The rectangles share edges, and up is negative z. The back wall meets the floor at y = 3, the
  // side wall at x = 4, and the ledge starts from the back wall's top at z = -2.
  static constexpr Rectangle kFloor{{0, 0, 0}, {4, 0, 0}, kVanishPoint0, {0, 3, 0}, kVanishPoint1};
  static constexpr Rectangle kBackWall{
      {0, 3, -2}, {0, 0, 2}, kVanishPoint2, {4, 0, 0}, kVanishPoint0};
  static constexpr Rectangle kSideWall{
      {4, 0, -2}, {0, 3, 0}, kVanishPoint1, {0, 0, 2}, kVanishPoint2};
  static constexpr Rectangle kLedge{{0, 2, -2}, {4, 0, 0}, kVanishPoint0, {0, 1, 0}, kVanishPoint1};

  EditedRoom()
      : document([](Document& document) {
          // The managers have to be in place before the initializers of planes and undoer below
          // fetch them from the document.
          SurfacesModeManager::MakeFor(document);
          document.GetData().SetManager(std::make_unique<MeasurementManager>(document));
          document.GetData().SetManager(std::make_unique<MarqueeModeManager>());
        }),
        planes(*document.GetData().GetSurfacesModeManager()),
        undoer(document.GetData().GetUndoer()) {
    document.GetData().SetSourceImage(std::make_unique<SourceImage>(
        std::make_unique<ImageVariant>(
            std::make_unique<TiledImage<ImagePixel>>(IntSize{1000, 800}, false), nullptr),
        u""));
  }

  // Adds a plane as a tool does, as an undo step.
  Surface* Add(const Rectangle& r, Surface* parent = nullptr) {
    // A plane with a parent joins the parent's network. One without starts a network of its own
    // with the manager's present grid size.
    const auto network =
        parent ? parent->GetRelations()
               : std::make_shared<SurfaceRelations>(&planes, &document, planes.GetGridSize(),
                                                    planes.GetGridSize(), false, nullptr);
    const SurfaceBox box =
        parent ? scene.MakeTornOffBox(parent->GetBox(), r.corner, r.a, r.vpA, r.b, r.vpB)
               : scene.MakeBox(r.corner, r.a, r.vpA, r.b, r.vpB);
    auto surface = std::make_unique<Surface>(box, network, parent, false);
    // Taken before the deed gets the surface, because the unique_ptr is empty after the move.
    Surface* added = surface.get();
    undoer.AddDeed(std::make_shared<AddSurfaceDeed>(document, std::move(surface)));
    return added;
  }

  // Parents come before what hangs from them. Each plane is an undo step of its own, so it takes
  // four undos to empty the room again.
  void AddAll() {
    floor = Add(kFloor);
    backWall = Add(kBackWall, floor);
    sideWall = Add(kSideWall, floor);
    ledge = Add(kLedge, backWall);
  }

  std::string Save() {
    const auto stream = document.OpenWriteStream();
    document.WritePlanes(*stream);
    return stream->str();
  }
  // The text goes into the document's data first, since the read stream is opened without it. The
  // pointers floor to ledge are not set anew, so look planes up again after loading.
  Document::ReadResult Load(const std::string& text) {
    document.GetData().SetSavedPlanes(text);
    return document.ReadPlanes(*document.OpenReadStream());
  }

  PinholeScene scene;
  // Has to stay before planes and undoer: members are initialized in the order of declaration, and
  // both refer into the document.
  Document document;
  SurfacesModeManager& planes;
  MultiUndoer& undoer;
  Surface* floor = nullptr;
  Surface* backWall = nullptr;
  Surface* sideWall = nullptr;
  Surface* ledge = nullptr;  // hangs from the back wall
};

}  // namespace Calvora
