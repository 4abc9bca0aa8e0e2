// What the document and its undo steps ask of the managers that the folders above implement.
#pragma once

#include <cmath>
#include <functional>
#include <memory>
#include <vector>

#include "engine/document/Broadcaster.h"
#include "engine/document/SelectionManager.h"
#include "engine/geometry/SurfaceLifetimeNotify.h"
#include "engine/geometry/SurfaceRelations.h"
#include "engine/image/Color.h"
#include "engine/image/IntRect.h"

namespace Calvora {

class NetworkState;
class SurfaceSelection;

// Owns the planes. Whoever makes a network for the document names it as the network's listener.
class PlaneService : public SurfaceLifetimeNotify, public SelectionManager {
 public:
  // Grid sizes and measure lengths are positive; others are refused everywhere.
  static bool IsUsableLength(double length) { return std::isfinite(length) && length > 0; }

  // The grid size that new networks start with.
  virtual double GetGridSize() = 0;

  // Takes the plane into the document and enables it.
  virtual void AddSurface(std::unique_ptr<Surface> surface) = 0;

  // Takes a plane out of the document. One that is not destroyed stays in its network, disabled,
  // and belongs to the caller. Null for a plane that is not in the document.
  virtual std::unique_ptr<Surface> RemoveSurface(Surface* surface, bool destroy) = 0;
  virtual void RemoveAllSurfaces() = 0;  // destroys them

  // Give the planes of a network their former shapes, or all that they had.
  virtual void ApplySurfaceEdit(SurfaceRelations& network, const SurfaceBoxSnapshot& boxes) = 0;
  virtual void RestoreNetwork(SurfaceRelations& network, const NetworkState& state) = 0;

  // The networks in the order they were made: all, or those whose root is in the document.
  virtual std::vector<SurfaceRelations*> GetSurfaceGroups(bool all) const = 0;
};

// The two options that the selection tools and the brushes share.
class SurfaceOptionsService {
 public:
  virtual ~SurfaceOptionsService() = default;

  virtual void Connect() = 0;  // all managers are there: listen to the planes

  virtual bool GetMultiSurface() const = 0;
  virtual void SetMultiSurface(bool multiSurface) = 0;
  virtual bool GetClipToSurface() const = 0;
  virtual void SetClipToSurface(bool clip) = 0;
};

// Pixels of the picture have changed in one or two areas. Deferred: they needn't be drawn at once.
struct ModifyAreaMessage {
  IntRect first;
  IntRect second;
  bool deferred;
};

// Keeps the marquee selection: the current one, and the saved one from before the edit under way.
class MarqueeService : public SurfaceOptionsService {
 public:
  using SelectionCopy = std::shared_ptr<const SurfaceSelection>;  // null: no selection

  virtual SelectionCopy CopySelection() const = 0;
  virtual SelectionCopy CopySavedSelection() const = 0;
  virtual void PutSelection(const SurfaceSelection& selection, bool broadcast) = 0;
  virtual void ClearSelection() = 0;
  virtual void RestoreSavedSelection(SelectionCopy selection) = 0;

  void SaveSelection() { RestoreSavedSelection(CopySelection()); }  // the current one
  void ReplaceSelection(const SelectionCopy& selection) {
    selection ? PutSelection(*selection, true) : ClearSelection();
  }

  // Drops the current selection, which becomes the saved one; with record, as an undo step.
  virtual void Deselect(bool record) = 0;

  // Ends a move that is still open, as if the button or the key had been let go.
  virtual void FinishOpenGesture() = 0;

  // Does something that gives planes other units. The selection keeps its place in the picture.
  virtual void ChangeUnits(const std::function<void()>& change) = 0;

  virtual void NotifyModifyArea(const IntRect& first, const IntRect& second, bool deferred) = 0;
  virtual void AddListener(Listener<ModifyAreaMessage const&>* listener) = 0;

  // Between the two the selection's matte is not kept up.
  virtual void SuspendMatte() = 0;
  virtual void ResumeMatte() = 0;

  // Does something in between.
  template <class Work>
  void WithoutMatte(Work work) {
    SuspendMatte();
    try {
      work();
    } catch (...) {
      try {
        ResumeMatte();
      } catch (...) {
      }
      throw;
    }
    ResumeMatte();
  }
};

class BrushService : public SurfaceOptionsService {
 public:
  // Ends the brush's pending state: takes back its preview and, with drop, forgets the footprint.
  virtual void CommitBrush(bool broadcastClear, bool drop) = 0;
};

// Virtual: the paint brush is also one of the brushes, which share their implementation.
class PaintBrushService : public virtual BrushService {
 public:
  virtual void SetColor(const Color& color) = 0;  // its alpha is 0
};

class MeasurementService : public SelectionManager {
 public:
  virtual void Connect() = 0;

  // What has been measured on a plane, between image points, in the manager's order.
  virtual std::vector<Segment> GetMeasuredSegments(const Surface* surface) const = 0;
  virtual void AddMeasuredSegment(Surface* surface, const Segment& segment) = 0;
};

}  // namespace Calvora
