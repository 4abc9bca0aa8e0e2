// Undo steps for planes and their networks. All changes go through the plane manager, so that an
// undo is announced like the edit itself.
//
// A plane belongs to the document while it is in it, and to a step while that keeps it out.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/document/NetworkState.h"
#include "engine/document/SelectionDeed.h"

namespace Calvora {

class AddSurfaceDeed final : public SelectionDeed {
 public:
  AddSurfaceDeed(Document& document, std::unique_ptr<Surface> surface);  // adds it when done

  void Apply() override;
  void Revert() override;

 private:
  Surface* surface_;
  std::unique_ptr<Surface> removed_;  // the same, while it is out of the document
};

class RemoveSurfaceDeed final : public SelectionDeed {
 public:
  RemoveSurfaceDeed(Document& document, std::vector<Surface*> surfaces);  // removes them when done

  // The planes have been removed already.
  RemoveSurfaceDeed(Document& document, std::vector<std::unique_ptr<Surface>> removed);

  void Apply() override;
  void Revert() override;

 private:
  std::vector<Surface*> surfaces_;  // in the order in which they were made, each once
  std::vector<std::unique_ptr<Surface>> removed_;
};

// Records an edit of plane shapes that has been made.
class EditSurfaceDeed final : public SelectionDeed {
 public:
  // before: the shapes of the network's planes when the edit began. Those after it are taken now.
  EditSurfaceDeed(Document& document, SurfaceBoxSnapshot before,
                  const std::shared_ptr<SurfaceRelations>& network);

  void Apply() override;
  void Revert() override;

 private:
  std::weak_ptr<SurfaceRelations> network_;
  SurfaceBoxSnapshot before_;
  SurfaceBoxSnapshot after_;
};

// Records that another plane has become the root of its network.
class MakeRootDeed final : public Deed {
 public:
  // before: the network as it was. Its present state is taken now.
  MakeRootDeed(PlaneService& planes, NetworkState before,
               const std::shared_ptr<SurfaceRelations>& network);

  void Apply() override;
  void Revert() override;

 private:
  PlaneService& planes_;
  std::weak_ptr<SurfaceRelations> network_;
  NetworkState before_;
  NetworkState after_;
};

// An edit that is told by what to call. Each list runs from front to back.
class ActionListDeed final : public Deed {
 public:
  using Actions = std::vector<std::function<void()>>;

  ActionListDeed(Actions doActions, Actions undoActions, bool done);

  void Apply() override;
  void Revert() override;

 private:
  Actions doActions_;
  Actions undoActions_;
};

}  // namespace Calvora
