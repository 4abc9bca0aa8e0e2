// A rectangle drawn in perspective on a plane, and, once it floats, the copy of it that lies
// elsewhere on that plane or on another one. The marquee, the footprints of the brushes and the
// undo steps all keep one. It is a plain value: copies share only the copied area that they carry.
//
// It has two sides:
//   source       the rectangle, in units of the source plane
//   destination  for a floating selection: where the content lies on the destination plane, and how
//                it is scaled, turned (about its centre) and mirrored there
//
// Positions on a plane are in the plane's own units. Positions in the picture are those of the full
// picture, or, where fullImage is false, of the work image: times the scale of the proxy. Quads
// have their corners in the order of Quad: by row.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/document/PseudoClipboard.h"
#include "engine/geometry/Surface.h"
#include "engine/geometry/SurfaceGeometry.h"
#include "engine/image/SourceImage.h"

namespace Calvora {

// The part of a selection that lies on one plane.
struct SelectionPiece {
  Surface* plane;
  Point<double> center;  // the selection's, carried onto this plane; always of the full picture
  Quad planeOutline;
  Quad selectionOutline;  // as seen on this plane
  Polygon polygon;
};

// A handle of the outline: which (0 to 7, corners even), and the box where it is grabbed. Before
// SelectionGeometry makes it a box it is a mere point.
struct SelectionHandle {
  std::int32_t node;
  XYRect box;
};

class SurfaceSelection {
 public:
  static constexpr std::int32_t kHighestFeather = 50;

  // contentImage: whose pixels it carries: the document's picture, or that of the copied area.
  SurfaceSelection(SourceImage* contentImage, SourceImage* documentImage, Surface* plane,
                   const XYRect& rect, std::shared_ptr<PseudoClipboard> clipboard,
                   bool multiSurface, bool clipToSurface);
  SurfaceSelection(const SurfaceSelection&) = default;
  SurfaceSelection& operator=(const SurfaceSelection&) = default;
  virtual ~SurfaceSelection() = default;

  SourceImage* GetContentImage() const { return contentImage_; }
  const std::shared_ptr<PseudoClipboard>& GetClipboard() const { return clipboard_; }
  bool HasPixelRectClipboard() const { return clipboard_ && clipboard_->HasPixelRect(); }
  Surface* GetHomeSurface() const { return homePlane_; }  // the one that the rectangle was made on
  std::vector<const Surface*> GetSurfaces() const;        // all that it needs
  bool LiesOn(const Surface* plane) const;

  // ---- The source ----

  Surface* GetSourceSurface() const { return sourcePlane_; }
  void SetSourceSurface(Surface* plane);
  const Point<double>& GetSourceCentre() const { return sourceCentre_; }
  void SetSourceCentre(const Point<double>& centre) { sourceCentre_ = centre; }
  void SetRect(const XYRect& rect);  // of the home plane; its centre becomes that of the source
  void ResetSourceToHome();

  Point<double> GetSourceSize() const;
  bool HasSwappedSides() const;  // the source's width is the rectangle's height
  XYRect GetSourceRect() const;
  Quad GetSourceQuad(bool fullImage) const;
  Matrix3 GetSourceSurfaceToImage() const;

  // How many pixels show the source flat, in its own proportions, as large as it is in the picture:
  // at least 1 by 1.
  IntSize GetFlatSize(bool fullImage, IntSize most) const;

  // ---- The destination ----

  bool IsFloating() const { return destinationPlane_ != nullptr; }
  Surface* GetDestinationSurface() const { return destinationPlane_; }
  void SetDestinationSurface(Surface* plane);  // null: floats no more
  const Point<double>& GetCenter() const { return destinationCentre_; }
  void SetCenter(const Point<double>& centre) { destinationCentre_ = centre; }
  const Point<double>& GetScale() const { return scale_; }
  void SetScale(const Point<double>& scale) { scale_ = scale; }
  double GetAngle() const { return angle_; }  // in degrees
  void SetAngle(double degrees) { angle_ = degrees; }
  bool GetFlip() const { return flip_; }  // mirrored in x
  void SetFlip(bool flip) { flip_ = flip; }
  bool GetFlop() const { return flop_; }  // in y
  void SetFlop(bool flop) { flop_ = flop; }

  // How much larger the destination's network shows things than the source's.
  const Point<double>& GetDestinationNetworkScale() const { return destinationNetworkScale_; }

  struct Mirror {
    bool x = false;
    bool y = false;
    friend bool operator==(const Mirror&, const Mirror&) = default;
  };
  Mirror GetCrossPlaneMirror() const;  // between planes that face each other

  Point<double> GetDestinationSize() const;
  Quad GetDestinationQuad(bool fullImage) const;
  Matrix3 GetDestinationMatrix() const;   // from destination units to the full picture
  SurfaceSelection FloatInPlace() const;  // a copy that floats right over its source

  // ---- Onto another plane, staying in place in the picture ----

  void MoveSourceToSurface(Surface* plane);
  void MoveDestinationToSurface(Surface* plane);
  void TransferToSurface(Surface* plane);  // the side that shows: the destination if it floats

  // ---- When the planes get other units ----

  // Does that, and keeps the place in the picture.
  void StayInPlace(const std::function<void()>& change);

  // Whether the outline can be seen in perspective at all.
  bool IsValid() const;

  // ---- Options ----

  std::int32_t GetHeal() const { return heal_; }  // 0 off, 1 luminance, 2 on
  void SetHeal(std::int32_t heal) { heal_ = heal; }
  std::int32_t GetFeather() const { return feather_; }
  void SetFeather(std::int32_t feather) { feather_ = feather; }
  std::int32_t GetOpacity() const { return opacity_; }  // percent
  void SetOpacity(std::int32_t opacity) { opacity_ = opacity; }
  bool GetMultiSurface() const { return multiSurface_; }  // goes on across joined planes
  void SetMultiSurface(bool on) { multiSurface_ = on; }
  bool GetClipToSurface() const { return clipToSurface_; }  // ends at the planes' edges
  void SetClipToSurface(bool on) { clipToSurface_ = on; }

  // ---- On the planes that it covers. sourceSide: the source also of a floating selection ----

  std::vector<SelectionPiece> GetPieces(bool fullImage, bool sourceSide) const;  // at least one
  // Where it ends at the planes' edges, there may be none.
  std::vector<SelectionPiece> GetPiecesInside(bool fullImage, bool sourceSide) const;
  XYRect GetBounds(bool fullImage, bool sourceSide) const;  // a pixel larger on each side
  bool HitTest(bool fullImage, const Point<double>& point) const;
  struct PlanePoint {
    Surface* plane;
    Point<double> point;  // in the full picture
  };
  PlanePoint GetSourcePlaneAtCentre() const;
  std::vector<Segment> GetOutlineSegments(bool fullImage) const;  // without cuts at planes' edges
  std::vector<SelectionHandle> GetPieceHandles(bool fullImage) const;

 private:
  SourceImage* contentImage_;
  SourceImage* documentImage_;
  Surface* homePlane_;
  XYRect homeRect_;
  Surface* sourcePlane_;
  Point<double> sourceCentre_;
  Point<double> sourceNetworkScale_{1, 1};  // of the home network to the source's
  Surface* destinationPlane_ = nullptr;
  Point<double> destinationCentre_;
  Point<double> scale_{1, 1};
  double angle_ = 0;
  bool flip_ = false;
  bool flop_ = false;
  Point<double> destinationNetworkScale_{1, 1};
  std::int32_t heal_ = 0;
  std::int32_t feather_ = 1;
  std::int32_t opacity_ = 100;
  bool multiSurface_;
  bool clipToSurface_;
  std::shared_ptr<PseudoClipboard> clipboard_;
};

// Inside the quad's outline, by its corners 0, 1, 3, 2.
bool IsPointInQuad(const Quad& quad, const Point<double>& point);

// What an outline in the picture spans on a plane, in the plane's units.
XYRect GetRectOn(const Surface& plane, const Quad& outline);

bool QuadsEqual(const Quad& first, const Quad& second);

}  // namespace Calvora
