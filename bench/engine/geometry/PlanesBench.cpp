// What runs on every mouse move over a network of joined planes. Targets: a hit test over 50 planes
// in 20 microseconds, a drag of a plane joined to others in 1 millisecond.
#include <memory>
#include <vector>

#include "bench/Ratio.h"
#include "engine/geometry/BoxConstruction.h"
#include "engine/geometry/SurfaceGeometry.h"
#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {
namespace {

struct FixedDocument : PlaneDocument {
  Point<double> GetViewCenter() const override { return {500, 400}; }
  bool GetCalcProjection() const override { return true; }
};

// A floor with walls all torn off it at a right angle, or each off the one before.
struct Network {
  Network(int count, bool chain)
      : relations(std::make_shared<SurfaceRelations>(nullptr, &document, 30, 30, false, nullptr)) {
    const Point<double> vp[3] = {{1660, 19}, {-323, 19}, {500, 2529}};
    const auto makeBox = [&](EVanishPoint a, EVanishPoint b, double shift) {
      const Point<double> corner{500 - shift, 400 + shift / 2};
      const auto toward = [&](EVanishPoint v) { return corner + (vp[v] - corner) * 0.1; };
      return SurfaceBox(b == kVanishPoint2 ? 180 : 270, kVanishPoint2, vp[2],
                        {corner, vp[a], false, a, 1}, {toward(b), vp[a], false, a, 5},
                        {corner, vp[b], false, b, 7}, {toward(a), vp[b], false, b, 3});
    };
    planes.push_back(
        std::make_unique<Surface>(makeBox(kVanishPoint0, kVanishPoint1, 0)
                                      .WithAngle(SurfaceBox::kNoAngle, kVanishPoint0, vp[0]),
                                  relations, nullptr, true));
    for (int i = 1; i < count; ++i) {
      const bool wall = !chain || i % 2;
      planes.push_back(std::make_unique<Surface>(
          makeBox(wall ? kVanishPoint1 : kVanishPoint0, wall ? kVanishPoint2 : kVanishPoint1, i),
          relations, planes[chain ? i - 1 : 0].get(), true));
    }
  }

  // The plane and the handle under the mouse, looked for from the last plane down.
  NodeID HitTest(const Point<double>& point) const {
    NodeID hit = kNoNode;
    for (auto plane = planes.rbegin(); plane != planes.rend(); ++plane) {
      const SurfaceGeometry geometry(plane->get());
      hit = geometry.HitTestHandle(point, 1);
      if (hit != kNoNode || geometry.ContainsPoint(point)) break;
    }
    return hit;
  }

  FixedDocument document;
  std::shared_ptr<SurfaceRelations> relations;
  std::vector<std::unique_ptr<Surface>> planes;
};

void HitTest50Planes(benchmark::State& state) {
  const Network network(50, state.range(0) != 0);
  MeasureShare(
      state,
      [&] {
        benchmark::DoNotOptimize(network.HitTest({5, 5}));
      },
      20e-6, "the target");
}
BENCHMARK(HitTest50Planes)->ArgName("chain")->Arg(0)->Arg(1)->Iterations(1);

// One mouse move of a drag: back to the shapes of the press, the new proposal, and all outlines for
// the next paint.
void Drag(benchmark::State& state, const Network& network, const SurfaceBox& proposed) {
  Surface* plane = network.planes.front().get();
  const SurfaceBoxSnapshot press = network.relations->GetBoxSnapshot();
  std::size_t changed = 0;
  MeasureShare(
      state,
      [&] {
        network.relations->ApplyBoxes(press);
        changed = network.relations->GetAdjustedBoxes(plane, proposed).size();
        benchmark::DoNotOptimize(network.HitTest({5, 5}));
      },
      1e-3, "the target");
  if (changed == 0) state.SkipWithError("the drag is refused");
}

void DragCorner(benchmark::State& state) {
  const Network network(2, false);
  const SurfaceBox& box = network.planes.front()->GetBox();
  VanishRay r1 = box.GetVanishRay(1), r3 = box.GetVanishRay(3);
  VanishRay r5 = box.GetVanishRay(5), r7 = box.GetVanishRay(7);
  const VanishRay old3 = r3;
  DragRayOrigin(r7, r3, r5, box, {6, 2});
  DragRayOrigin(r1, r5, old3, box, {6, 2});
  Drag(state, network, {r1, r5, r7, r3});
}
BENCHMARK(DragCorner)->Iterations(1);

void SlidePlaneOf11(benchmark::State& state) {
  const Network network(11, false);
  const Surface* plane = network.planes.front().get();
  const SurfaceBox& box = plane->GetBox();
  VanishRay rays[] = {box.GetVanishRay(1), box.GetVanishRay(5), box.GetVanishRay(7),
                      box.GetVanishRay(3)};
  const Matrix3 toPlane = plane->GetImageToSurfaceMatrix(nullptr);
  const Matrix3 toImage = plane->GetSurfaceToImageMatrix(nullptr);
  for (VanishRay& ray : rays) ray.Translate({0.1, 0}, toPlane, toImage);
  Drag(state, network, {rays[0], rays[1], rays[2], rays[3]});
}
BENCHMARK(SlidePlaneOf11)->Iterations(1);

}  // namespace
}  // namespace Calvora
