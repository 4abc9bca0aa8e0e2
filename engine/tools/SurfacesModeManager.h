// Owns the planes of a document. Every change to them goes through here and is announced, whether
// an edit, an undo step or the reader of the saved planes makes it.
//
// Whoever makes a network of planes for the document names this manager as its listener; that is
// how the manager knows which networks there are.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/document/Document.h"
#include "engine/tools/SurfaceMessages.h"
#include "engine/tools/SurfaceOptions.h"

namespace Calvora {

class SurfacesModeManager final : public PlaneService,
                                  public Listener<MultiUndoer::UndoerNotifyState> {
 public:
  using Surfaces = std::vector<std::unique_ptr<Surface>>;

  explicit SurfacesModeManager(Document& document);
  ~SurfacesModeManager() override;

  // For the constructor of a Document.
  static void MakeFor(Document& document);

  // --- The planes ---

  // The plane added last comes first. Planes are drawn in this order.
  bool IsEmpty() const { return surfaces_.empty(); }
  Surfaces::const_iterator SurfacesBegin() const { return surfaces_.begin(); }
  Surfaces::const_iterator SurfacesEnd() const { return surfaces_.end(); }

  // In the order in which the mouse finds them: selected planes, then from the top down. Right
  // after a plane that is selected alone come those that it is joined to.
  std::vector<Surface*> GetSurfaces() const;

  std::vector<SurfaceRelations*> GetSurfaceGroups(bool all) const override;

  // The corners clicked so far for a new plane, and the one that follows the mouse.
  std::vector<Point<double>>& GetCreationNodes() { return creationNodes_; }

  void AddSurface(std::unique_ptr<Surface> surface) override;
  std::unique_ptr<Surface> RemoveSurface(Surface* surface, bool destroy) override;
  void RemoveAllSurfaces() override;

  // --- Their shapes and units, without an undo step ---

  // Gives a plane a new shape and makes the planes joined to it follow. False when they can't; then
  // nothing has changed. `earlier` are changes made just before that nobody has heard of yet: one
  // message tells them all.
  bool SetSurfaceBox(Surface* surface, const SurfaceBox& box, const SurfaceBoxList& earlier = {});

  void ApplySurfaceEdit(SurfaceRelations& network, const SurfaceBoxSnapshot& boxes) override;
  void RestoreNetwork(SurfaceRelations& network, const NetworkState& state) override;

  // Linking gives the grid the measure length; unlinking leaves the measure length as it was.
  void SetGroupGridSize(double value, SurfaceRelations* network);
  void SetGroupMeasureLength(double value, SurfaceRelations* network);
  void SetGroupLinkMeasureWithGridSize(bool linked, SurfaceRelations* network);

  // --- Commands: each is one undo step ---

  // Adds a plane that is joined to no other. With auto-revert, the tool that edits it comes next.
  void CreateSurface(const SurfaceBox& box);

  // Makes the plane the one that the others of its network hang from.
  void MakeRoot(Surface* surface);

  // The next three belong to the options bar and work on the networks of the selected planes.
  // While a control is dragged, only its last value, with gestureEnds, makes the step; its first
  // one has gestureBegins.
  void ChangeGridSize(double value, bool gestureBegins, bool gestureEnds) {
    options_.ChangeGridSize(value, gestureBegins, gestureEnds);
  }
  void ChangePlaneAngle(double shown, bool gestureBegins, bool gestureEnds) {
    options_.ChangePlaneAngle(shown, gestureBegins, gestureEnds);
  }
  // That of the grid or the angle is under way and has changed planes already.
  bool HasOpenGesture() const { return options_.HasOpenGesture(); }
  // All is as it was before it, without an undo step.
  void AbandonGesture() { options_.AbandonGesture(); }
  void ChangeLinkMeasureWithGridSize(bool linked) {
    options_.ChangeLinkMeasureWithGridSize(linked);
  }

  // --- The values that the options bar shows ---

  // Those of the first selected plane's network. New networks start with the ones read last.
  double GetGridSize() override { return options_.GetGridSize(); }
  bool GetLinkMeasureWithGridSize() { return options_.GetLinkMeasureWithGridSize(); }
  void SetGridSize(double value) { options_.SetGridSize(value); }  // for new networks only

  // Only a plane that was torn off, is selected alone and has nothing hanging from it can be
  // turned.
  bool CanEditPlaneAngle() const { return options_.CanEditPlaneAngle(); }
  // In degrees from flat over the parent; 0 when there is none.
  double GetPlaneAngle() const { return options_.GetPlaneAngle(); }

  // --- The selection ---

  Items GetItems() const override;
  void ToggleItems(const Items& items) override;
  std::vector<Surface*> GetSelectedSurfaces() const { return ToSurfaceList(GetSelected()); }
  static std::vector<Surface*> ToSurfaceList(const Items& items);

  // --- Listeners ---

  void AddListener(Listener<AddSurfaceMessage const&>* listener) { added_.AddListener(listener); }
  void AddListener(Listener<RemoveSurfaceMessage const&>* listener) {
    removed_.AddListener(listener);
  }
  void AddListener(Listener<ChangeSurfaceMessage const&>* listener) {
    changed_.AddListener(listener);
  }
  void AddListener(Listener<SurfaceSelectionMessage const&>* listener) {
    selected_.AddListener(listener);
  }
  void AddListener(Listener<SurfaceBornMessage const&>* listener) { born_.AddListener(listener); }
  void AddListener(Listener<SurfaceDiedMessage const&>* listener) { died_.AddListener(listener); }
  void AddListener(Listener<SurfaceEnableMessage const&>* listener) {
    enabled_.AddListener(listener);
  }

  // --- Told by the networks and by the undo history ---

  void RelationsBorn(SurfaceRelations* network) override;
  void RelationsDied(SurfaceRelations* network) override;
  void SurfaceBorn(Surface* surface) override;
  void SurfaceDied(Surface* surface) override;
  void SurfaceEnable(Surface* surface) override;
  void HandleMessage(MultiUndoer::UndoerNotifyState state) override;

 private:
  // Does something that gives the network's planes other units, and tells about it.
  void ChangeUnits(const SurfaceRelations& network, const std::function<void()>& change);

  Document& document_;
  Broadcaster<AddSurfaceMessage const&> added_;
  Broadcaster<RemoveSurfaceMessage const&> removed_;
  Broadcaster<ChangeSurfaceMessage const&> changed_;
  Broadcaster<SurfaceSelectionMessage const&> selected_;
  Broadcaster<SurfaceBornMessage const&> born_;
  Broadcaster<SurfaceDiedMessage const&> died_;
  Broadcaster<SurfaceEnableMessage const&> enabled_;

  std::vector<Point<double>> creationNodes_;
  std::vector<SurfaceRelations*> networks_;  // in the order they were made
  SurfaceOptions options_;
  Surfaces surfaces_;
};

}  // namespace Calvora
