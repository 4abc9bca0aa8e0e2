/*
 * Paints plane outlines, grids and measurements into the pixels of the work image, and puts the
 * old pixels back later. RenderedOverlays clones the picture and then runs the two render
 * functions as the document's settings ask, grids first, so that measurements lie on top. Its
 * destructor copies the whole clone back, so an edit made to the picture in between would be lost.
 * The render functions reach the work image without a check and need a document that has one.
 */
#include "engine/measure/RenderOverlays.h"

#include <array>
#include <charconv>
#include <ranges>
#include <string>
#include <string_view>

#include "engine/geometry/SurfaceGeometry.h"
#include "engine/image/AreaCopy.h"
#include "engine/image/ColorLuma.h"
#include "engine/image/DrawThickLine.h"
#include "engine/measure/MeasurementColors.h"
#include "engine/measure/MeasurementGeometry.h"
#include "engine/measure/MeasurementManager.h"
#include "engine/tools/SurfacesModeManager.h"
#include "engine/tools/ViewLines.h"

namespace Calvora {

namespace {

constexpr ImagePixel ToPixel(const Color& color) {
  return {color.blue, color.green, color.red, color.alpha};
}
constexpr ImagePixel kBlue = ToPixel(kMeasurementBlue);
constexpr ImagePixel kWhite = ToPixel(kMeasurementWhite);

void DrawLine(const Segment& segment, ImageVariant& picture, const ImagePixel& color, int width) {
  // Clipped before the ends are rounded to whole pixels, as they can lie far outside the picture.
  // A line with no part inside kReachable isn't drawn.
  if (const auto line = ClipSegment(segment, kReachable)) {
    DrawThickLine(RoundPoint(line->first), RoundPoint(line->second), picture, color, width);
  }
}

// A disc with a blue ring; its middle is the pixel before the fourth row and column.
void DrawEndMarker(const Point<double>& end, ImageVariant& picture) {
  constexpr std::array<std::string_view, 6> kPattern{
      " BBBB ",  //
      "BBWWBB",  //
      "BWWWWB",  //
      "BWWWWB",  //
      "BBWWBB",  //
      " BBBB ",
  };
  // With an end at (10, 20) the corner is (7, 17), and the marker takes columns 7 to 12 and rows
  // 17 to 22. The loops index the pattern by 2 * kHalf, so both have to change together.
  constexpr int kHalf = 3;
  const IntPoint corner = RoundPoint(end) - IntPoint{kHalf, kHalf};
  picture.Visit([&]<class T>(TiledImage<T>& image) {
    for (int y = 0; y < 2 * kHalf; ++y) {
      for (int x = 0; x < 2 * kHalf; ++x) {
        if (kPattern[y][x] == ' ') continue;
        image.SetPixel(corner.x + x, corner.y + y,
                       ConvertPixel<T>(kPattern[y][x] == 'B' ? kBlue : kWhite));
      }
    }
  });
}

std::u16string FormatFixed(double value, int decimals) {
  // The largest double has 309 digits before the point. With a sign, the point and two decimals,
  // the most asked for here, that makes 313 characters.
  std::array<char, 400> text;  // for any double
  const char* end = std::to_chars(text.data(), text.data() + text.size(), value,
                                  std::chars_format::fixed, decimals)
                        .ptr;
  return {static_cast<const char*>(text.data()), end};
}

void DrawLabel(const Point<double>& middle, const std::u16string& text, LabelRenderer& labels,
               ImageVariant& picture) {
  const std::unique_ptr<Image<ImagePixel>> label = labels.RenderLabel(text, kMeasurementBlue);
  const IntSize size = label->GetSize();
  // A label of 41 by 12 pixels starts 20 to the left of its middle and 6 above it, as the halves
  // are whole numbers.
  const IntPoint corner = RoundPoint(middle) - IntPoint{size.width / 2, size.height / 2};
  picture.Visit([&](auto& image) {
    CopyTileToImage(*label, image, label->GetBounds(),
                    {corner.x, corner.y, size.width, size.height}, CompositeMode::CopyOpaque);
  });
}

void DrawMeasurement(const Measurement& measurement, LabelRenderer& labels, ImageVariant& picture) {
  const Surface* plane = measurement.GetSurface();
  const SurfaceProjectionData* projection = FindProjection(plane);
  if (!projection) return;
  const Segment& ends = measurement.GetEnds();
  const AngleMarker marker = ComputeAngleMarker(plane, ends, *projection, 1);
  // Both lines get their wide blue pass before either gets its white core. Drawn line by line, the
  // blue of the second would cut through the core of the first where they meet.
  for (const auto& [color, width] : {std::pair{kBlue, 3}, {kWhite, 1}}) {
    DrawLine(marker.line, picture, color, width);
    DrawLine(ends, picture, color, width);
  }
  const LabelPlaces places = PlaceLabels(ends);
  if (places.length) {
    DrawLabel(*places.length, FormatFixed(GetMeasuredLength(*projection, ends), 2), labels,
              picture);
  }
  if (places.angle) {
    DrawLabel(*places.angle, FormatFixed(marker.angle, 1) + u'\u00B0', labels, picture);
  }
  DrawEndMarker(ends.first, picture);
  DrawEndMarker(ends.second, picture);
}

}  // namespace

void RenderGridsToImage(Document& document) {
  constexpr double kOutlineLuma = 0.6;
  const ImagePixel outlineColor = ToPixel(ScaleColorLuma(kMeasurementBlue, kOutlineLuma));
  ImageVariant& picture = *document.GetData().GetSourceImage()->GetWorkImage();
  const SurfacesModeManager& planes = *document.GetData().GetSurfacesModeManager();
  for (auto plane = planes.SurfacesBegin(); plane != planes.SurfacesEnd(); ++plane) {
    const Quad quad = SurfaceGeometry(plane->get()).GetOutline();
    // The corners of a Quad run row by row, 0 and 1, then 2 and 3, so the way around it is 0, 1,
    // 3, 2.
    for (const auto& [from, to] : {std::pair{0, 1}, {1, 3}, {3, 2}, {2, 0}}) {
      DrawLine({quad[from], quad[to]}, picture, outlineColor, 1);
    }
    const SurfaceProjectionData* projection = FindProjection(plane->get());
    if (!projection) continue;
    for (const auto& [vanish, lines] : projection->GetGridLines()) {
      for (const Segment& line : lines) DrawLine(line, picture, kBlue, 1);
    }
  }
}

void RenderMeasurementsToImage(Document& document, LabelRenderer& labels) {
  ImageVariant& picture = *document.GetData().GetSourceImage()->GetWorkImage();
  const MeasurementList measurements =
      document.GetData().GetMeasurementManager()->GetMeasurementsSelectedFirst();
  // The selected ones are first in the list. Drawn from its end, they come last and lie over the
  // others.
  for (const Measurement* measurement : measurements | std::views::reverse) {
    DrawMeasurement(*measurement, labels, picture);
  }
}

RenderedOverlays::RenderedOverlays(Document& document, LabelRenderer& labels) {
  const DocumentData& data = document.GetData();
  if (!data.GetSourceImage() || (!data.GetRenderGrids() && !data.GetRenderMeasurements())) return;
  data.GetSourceImage()->ReleaseProxy();  // the full picture is the result
  picture_ = data.GetSourceImage()->GetWorkImage();
  // The clone has to be complete before the first line is drawn. Until then before_ is null, and
  // Remove does nothing.
  before_ = ImageVariant::Clone(*picture_, true);
  try {
    if (data.GetRenderGrids()) RenderGridsToImage(document);
    if (data.GetRenderMeasurements()) RenderMeasurementsToImage(document, labels);
  } catch (...) {
    // The destructor doesn't run for an object whose constructor throws, so the picture is put
    // back here.
    Remove();
    throw;
  }
}

void RenderedOverlays::Remove() noexcept {
  if (!before_) return;
  CopyImageArea(*before_, *picture_, picture_->GetBounds(), picture_->GetBounds(),
                CompositeMode::Copy);
}

}  // namespace Calvora
