// What the options bar shows of the selected planes and changes about them. While a control is
// dragged, each value is seen at once, and one undo step records the whole gesture.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/document/Document.h"

namespace Calvora {

class SurfacesModeManager;

// The plane manager owns them, and has the same operations with a word on each.
class SurfaceOptions {
 public:
  SurfaceOptions(SurfacesModeManager& planes, Document& document)
      : planes_(planes), document_(document) {}

  double GetGridSize();
  bool GetLinkMeasureWithGridSize();
  void SetGridSize(double value);

  bool CanEditPlaneAngle() const;
  double GetPlaneAngle() const;

  void ChangeGridSize(double value, bool gestureBegins, bool gestureEnds);
  void ChangePlaneAngle(double shown, bool gestureBegins, bool gestureEnds);
  void ChangeLinkMeasureWithGridSize(bool linked);

  bool HasOpenGesture() const { return !gridGesture_.empty() || angleGesture_; }
  void AbandonGesture();  // puts everything back
  void ForgetGesture();   // leaves everything as it is

 private:
  using Network = std::shared_ptr<SurfaceRelations>;

  // The units of a network at one moment.
  struct Units {
    std::weak_ptr<SurfaceRelations> network;
    double gridSize;
    bool linked;
  };
  struct AngleGesture {
    std::uint64_t surfaceSerial;
    std::weak_ptr<SurfaceRelations> network;
    SurfaceBoxSnapshot boxes;  // of the whole network
  };

  static Units GetUnits(const Network& network);
  void SetUnits(const Units& units) const;
  std::vector<Network> GetSelectedNetworks() const;
  void AddStep(const std::vector<Units>& before, const std::vector<Units>& after) const;

  SurfacesModeManager& planes_;
  Document& document_;
  double gridSize_ = 30;  // these two for new networks
  bool linkMeasureWithGridSize_ = false;
  std::vector<Units> gridGesture_;  // where it began
  std::optional<AngleGesture> angleGesture_;
};

// Between the angle of a torn-off plane's box and the one shown to the user, both in [0, 360).
double PlaneAngleFromBoxAngle(const Surface* surface);
double BoxAngleFromPlaneAngle(const Surface* surface, double shown);

}  // namespace Calvora
