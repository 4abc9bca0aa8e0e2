// Undo steps that change pixels of the work image. Each keeps the pixels of the area that it
// changes, as they were and as it leaves them: nothing is rendered twice.
//
// While a step is nested it changes pixels only and restores no selection: the marquee works that
// way with the stamp of a floating selection until it commits the step to the history.
#pragma once

#include <memory>

#include "engine/document/SelectionDeed.h"
#include "engine/image/ImageVariant.h"
#include "engine/image/Progress.h"
#include "engine/selection/SurfaceSelection.h"

namespace Calvora {

// Pixels, and where in the work image they belong.
class SavedImageArea {
 public:
  SavedImageArea(std::unique_ptr<ImageVariant> pixels, const IntPoint& destination, bool merge);
  SavedImageArea(std::unique_ptr<ImageVariant> pixels, const IntRect& source,
                 const IntPoint& destination, bool merge);

  const ImageVariant& GetPixels() const { return *pixels_; }
  std::unique_ptr<ImageVariant> TakePixels() { return std::move(pixels_); }  // ends its use
  const IntRect& GetSource() const { return source_; }
  IntRect GetDestination() const;

  // Merges by coverage, or blends by alpha.
  void RestoreInto(ImageVariant& image) const;

 private:
  std::unique_ptr<ImageVariant> pixels_;
  IntRect source_;
  IntPoint destination_;
  bool merge_;
};

class ImageDeed : public SelectionDeed {
 public:
  ImageDeed(Document& document, ImageVariant* image);

  void Apply() override;
  void Revert() override;

  // For a drag, which makes step after step of the same image: what the former one has saved is not
  // saved again. That one saves anew if it is made again. Null: this is the first.
  void TakeSavedCells(ImageDeed* former);

  bool IsNested() const { return nested_; }
  void SetNested(bool nested) { nested_ = nested; }

 protected:
  virtual IntRect GetAffectedRect() const = 0;
  virtual void Perform() = 0;  // changes the image for the first time

  ImageVariant& GetImage() const { return *image_; }
  void NotifyChange(const IntRect& area) const;
  void SetAfterArea(std::unique_ptr<SavedImageArea> area) { after_ = std::move(area); }
  std::unique_ptr<SavedImageArea> TakeAfterArea() { return std::move(after_); }

 private:
  void SaveBefore();

  ImageVariant* image_;
  bool nested_ = true;
  std::unique_ptr<SavedImageArea> after_;
  std::unique_ptr<SavedImageArea> before_;
  std::unique_ptr<ImageVariant> savedCells_;  // until there is a before area
};

// Renders a floating selection, piece by piece: each piece of its source on each piece of its
// destination.
class MultiSurfaceImageDeed : public ImageDeed {
 public:
  // merge: see SavedImageArea.
  MultiSurfaceImageDeed(Document& document, const SurfaceSelection& selection, ImageVariant* image,
                        bool merge);

 protected:
  IntRect GetAffectedRect() const override;
  void Perform() override;

  virtual std::vector<SelectionPiece> GetPieces(bool sourceSide) const {
    return selection_.GetPieces(false, sourceSide);
  }
  virtual std::unique_ptr<ImageVariant> MakeResult();
  virtual void Prepare() = 0;
  // The selection stands on the two pieces. Draws into the result, and adds to the affected area.
  virtual void RenderPiece(const Quad& sourcePiece, Polygon destinationPiece) = 0;
  virtual void Finish() = 0;
  virtual double GetFinishShare() const = 0;  // of the progress
  virtual bool OwnsProgress() const { return !IsNested(); }

  SurfaceSelection& GetSelection() { return selection_; }
  const SurfaceSelection& GetSelection() const { return selection_; }

  std::unique_ptr<ImageVariant>
      result_;  // as large as the picture, with tiles where it is drawn on
  IntRect affected_;
  std::unique_ptr<Progress> progress_;  // while it performs, if it owns one
  double pieceShare_ = 0;

 private:
  void StandOnSource(const SurfaceSelection& original, const Surface& plane);

  SurfaceSelection selection_;
  bool merge_;
};

}  // namespace Calvora
