/*
 * A plane enters its network when it is built and leaves it when it is destroyed; in between it
 * keeps its box and a link to its parent that goes null if the parent dies first. The two matrices
 * are a cache, filled on demand from the box and from side lengths that the network measures.
 * SetBox drops the cache, but a change in the network's measurements reaches it only through
 * InvalidateMatrices.
 */
#include "engine/geometry/Surface.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/geometry/BoxConstruction.h"
#include "engine/geometry/Lines.h"
#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {

namespace {

std::uint64_t NextSerial() {
  static std::uint64_t last = 0;
  return ++last;
}

// Whatever measures a plane takes it for granted that its box has its four sides.
const SurfaceBox& WellFormed(const SurfaceBox& box) {
  if (!box.IsWellFormed()) throw std::logic_error("Ray is badly formed.");
  return box;
}

// No hinge tells a root plane where its sides would run at a right angle: it remembers where they
// do. A new box of parallel sides has one of their corners instead.
SurfaceBox Settle(const SurfaceBox& box, const Surface* parent) {
  return parent ? WellFormed(box) : RememberOwnVP(WellFormed(box));
}

Matrix3 MakeSurfaceToImage(const Quad& quad, const Point<double>& sideLengths) {
  Matrix3 matrix, scale;
  SquareToQuad(matrix, quad);
  // The scale is applied first and brings plane coordinates into the unit square. With sides of 8
  // and 5 grid steps, (8, 5) becomes (1, 1) and lands on corner 3.
  Matrix3::MakeScale(scale, 1 / sideLengths.x, 1 / sideLengths.y);
  return matrix.Multiply(scale);
}

}  // namespace

Surface::Surface(const SurfaceBox& box, std::shared_ptr<SurfaceRelations> relations,
                 Surface* parent, bool enabled)
    : box_(Settle(box, parent)),
      enabled_(enabled),
      serial_(NextSerial()),
      relations_(std::move(relations)) {
  SetSelected(true);
  SetParent(parent);
  // Comes last, so that the network is given a plane with its parent already set.
  relations_->AddSurface(this);
}

// Selection, box and matrices are carried over as they stand. The box was settled when the other
// plane got it, so it isn't checked again. The serial is new, and the other plane's children stay
// with that plane.
Surface::Surface(const Surface& other, std::shared_ptr<SurfaceRelations> relations, Surface* parent,
                 bool enabled)
    : Selectable(other),
      box_(other.box_),
      imageToSurface_(other.imageToSurface_),
      surfaceToImage_(other.surfaceToImage_),
      matricesValid_(other.matricesValid_),
      enabled_(enabled),
      serial_(NextSerial()),
      relations_(std::move(relations)) {
  SetParent(parent);
  relations_->AddSurface(this);
}

Surface::~Surface() {
  // The children become roots first, so that the network finds one when it looks for its vanishing
  // points without this plane.
  referenced_.ClearReferences();
  // The link to the parent still stands during this call; it is undone with the members, after the
  // body. The plane's own share in the network keeps the network alive until then.
  relations_->RemoveSurface(this);
}

void Surface::SetParent(Surface* parent) {
  // Takes the plane off the former parent's list. Setting the same parent again therefore moves
  // the plane to the end of that parent's children.
  parentLink_.reset();
  if (parent) parentLink_ = std::make_unique<Reference<Surface>>(this, &parent->referenced_);
}

void Surface::SetBox(const SurfaceBox& box, bool force) {
  // Without force a badly formed box throws even if nothing would change; with force the check is
  // left to Settle.
  if (!force && !WellFormed(box).IsDifferentFrom(box_)) return;
  box_ = Settle(box, GetParent());
  matricesValid_ = false;
}

Surface* Surface::GetParent() const { return parentLink_ ? parentLink_->Get() : nullptr; }

std::vector<Surface*> Surface::GetChildren(bool enabledOnly) const {
  std::vector<Surface*> children = referenced_.GetHolders();
  if (enabledOnly) std::erase_if(children, [](const Surface* child) { return !child->enabled_; });
  return children;
}

std::vector<Surface*> Surface::GetDescendants() const {
  std::vector<Surface*> descendants;
  CollectDescendants(descendants);
  return descendants;
}

void Surface::CollectDescendants(std::vector<Surface*>& descendants) const {
  for (Surface* child : GetChildren(true)) {
    // Depth first: if A has the children B and C, and B has D, then A gives D, B, C. A disabled
    // child is not entered.
    child->CollectDescendants(descendants);
    descendants.push_back(child);
  }
}

Point<double> Surface::GetSideLengths() const {
  const SurfaceProjectionData& data =
      relations_->GetRelationsProjectionData().GetProjectionData(this);
  if (!data.valid) return {1, 1};
  const auto [vp1, vp7] = box_.GetVPs();
  const Point<double> lengths{data.unitLengths.at(vp1) / data.gridScale,
                              data.unitLengths.at(vp7) / data.gridScale};
  // The lengths become divisors in MakeSurfaceToImage, so zero, negative, infinite and NaN values
  // are replaced. With (1, 1), plane coordinates run over the unit square.
  const bool usable =
      std::isfinite(lengths.x) && std::isfinite(lengths.y) && lengths.x > 0 && lengths.y > 0;
  return usable ? lengths : Point<double>{1, 1};
}

void Surface::UpdateMatrices() const {
  surfaceToImage_ = MakeSurfaceToImage(box_.GetQuad(), GetSideLengths());
  InvertMatrix(imageToSurface_, surfaceToImage_);
  matricesValid_ = true;
}

Matrix3 Surface::GetSurfaceToImageMatrix(const Surface* reference) const {
  if (!matricesValid_) UpdateMatrices();
  // With equal sets of vanishing points the axes already agree, so the cached matrix serves. Other
  // results are worked out anew on each call.
  if (!reference || reference == this || box_.GetVPSet() == reference->box_.GetVPSet()) {
    return surfaceToImage_;
  }
  Quad quad = box_.GetQuad();
  Point<double> lengths = GetSideLengths();
  const Surface* current = this;
  // Compares the current plane with the next, so current moves on only at the end. The lengths
  // change places at each step: 8 by 5 becomes 5 by 8 after one step and 8 by 5 again after two.
  const auto stepTo = [&](const Surface* next) {
    current->box_.MatchQuadOrientation(quad, next->box_);
    std::swap(lengths.x, lengths.y);
    current = next;
  };
  for (const Surface* next : relations_->FindPath(this, reference)) stepTo(next);
  // The path leaves out both ends, so the step to the reference is made separately.
  stepTo(reference);
  return MakeSurfaceToImage(quad, lengths);
}

Matrix3 Surface::GetImageToSurfaceMatrix(const Surface* reference) const {
  if (!matricesValid_) UpdateMatrices();
  if (!reference || reference == this || box_.GetVPSet() == reference->box_.GetVPSet()) {
    return imageToSurface_;
  }
  return Invert(GetSurfaceToImageMatrix(reference));
}

XYRect Surface::GetExtent() const {
  Quad quad;
  // Corner 0 maps to the origin and corner 3 to the side lengths, so the bounds run from about (0,
  // 0) to those lengths.
  TransformQuad(box_.GetQuad(), quad, GetImageToSurfaceMatrix(nullptr));
  XYRect extent;
  Quad::GetBounds(extent, quad);
  return extent;
}

Point<double> Surface::GetCenterScale() const {
  constexpr double kStep = 0.1;
  const Quad& q = box_.GetQuad();
  const auto middle = [&](int a, int b) { return (q[a] + q[b]) * 0.5; };
  // The middle on the picture, where the lines joining the middles of opposite sides meet. Under
  // perspective the diagonals meet elsewhere: for the corners (0, 0), (4, 0), (0, 4), (3, 3) this
  // is (1.75, 1.75), and they cross at (2, 2).
  const Point<double> centre =
      MeetingPoint({middle(0, 1), middle(2, 3)}, {middle(1, 3), middle(0, 2)});

  Point<double> onPlane;
  TransformPoint(centre, onPlane, GetImageToSurfaceMatrix(nullptr));
  const Matrix3 toImage = GetSurfaceToImageMatrix(nullptr);
  // Perspective changes the scale from place to place, so a short step from the centre is mapped
  // and measured on the picture.
  const auto stepLength = [&](const Point<double>& step) {
    Point<double> stepped;
    TransformPoint(onPlane + step, stepped, toImage);
    return Distance(stepped, centre);
  };
  const double shorter = std::min(stepLength({kStep, 0}), stepLength({0, kStep}));
  return {shorter, shorter};
}

}  // namespace Calvora
