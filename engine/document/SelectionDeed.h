// Steps that remember the marquee selection around an edit. Edits of planes drop the selection;
// taking them back brings it back.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/document/Deed.h"
#include "engine/document/ManagerServices.h"

namespace Calvora {

class Document;

class SelectionDeed : public Deed {
 public:
  // Remembers the marquee's current selection as that after the edit, and the saved one as that
  // before it. The kind tells the marquee which steps it may fold into one; 0 for others.
  SelectionDeed(Document& document, std::int32_t kind, bool done);

  void Apply() override;
  void Revert() override;

  std::int32_t GetKind() const { return kind_; }
  const MarqueeService::SelectionCopy& GetSelectionBefore() const { return before_; }

  // Revert then only puts the selection before the edit back as the saved one: the marquee is about
  // to fold this step into a new one.
  void SetRevertsSavedOnly(bool savedOnly) { revertsSavedOnly_ = savedOnly; }

 protected:
  Document& GetDocument() const { return document_; }
  PlaneService& GetPlanes() const;

 private:
  void PutSelection(const MarqueeService::SelectionCopy& selection) const;

  Document& document_;
  MarqueeService::SelectionCopy after_;
  MarqueeService::SelectionCopy before_;
  std::int32_t kind_;
  bool revertsSavedOnly_ = false;
};

// A step whose own part can be taken out of the picture, and put in again, without the rest of what
// its undo does.
class DetachableStep {
 public:
  virtual ~DetachableStep() = default;
  virtual void ApplyAlone() = 0;
  virtual void RevertAlone() = 0;
};

// Deletes the floating selection. The copy that was just stamped into the picture for it goes too.
class DeleteAreaDeed final : public SelectionDeed {
 public:
  // stamp: the step that made the copy, or null.
  DeleteAreaDeed(Document& document, std::shared_ptr<DetachableStep> stamp);

  void Apply() override;
  void Revert() override;

 private:
  std::shared_ptr<DetachableStep> stamp_;
};

}  // namespace Calvora
