#include <algorithm>

#include "engine/export/Scene.h"
#include "engine/export/WriteSceneFiles.h"
#include "engine/geometry/SurfaceRelations.h"
#include "engine/measure/MeasurementManager.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Calvora {

namespace {

// A drawing is lines in pairs: a code that says what the value behind it is.
struct Pair {
  std::string_view code;
  std::string_view value;
};

constexpr Pair kHead[] = {
    {"999", "DXF created from Quadrane"},
    {"0", "SECTION"},
    {"2", "HEADER"},
    {"9", "$ACADVER"},
    {"1", "AC1006"},
    {"9", "$INSBASE"},
    {"10", "0.0"},
    {"20", "0.0"},
    {"30", "0.0"},
    {"9", "$EXTMIN"},
    {"10", "0.0"},
    {"20", "0.0"},
    {"9", "$EXTMAX"},
    {"10", "1000.0"},
    {"20", "1000.0"},
    {"0", "ENDSEC"},
    {"0", "SECTION"},
    {"2", "TABLES"},
    {"0", "TABLE"},
    {"2", "LTYPE"},
    {"70", "1"},
    {"0", "LTYPE"},
    {"2", "CONTINUOUS"},
    {"70", "64"},
    {"3", "Solid line"},
    {"72", "65"},
    {"73", "0"},
    {"40", "0.000000"},
    {"0", "ENDTAB"},
    {"0", "TABLE"},
    {"2", "LAYER"},
    {"70", "6"},
    {"0", "LAYER"},
    {"2", "1"},
    {"70", "64"},
    {"62", "7"},
    {"6", "CONTINUOUS"},
    {"0", "LAYER"},
    {"2", "2"},
    {"70", "64"},
    {"62", "7"},
    {"6", "CONTINUOUS"},
    {"0", "ENDTAB"},
    {"0", "TABLE"},
    {"2", "STYLE"},
    {"70", "0"},
    {"0", "ENDTAB"},
    {"0", "ENDSEC"},
    {"0", "SECTION"},
    {"2", "BLOCKS"},
    {"0", "ENDSEC"},
    {"0", "SECTION"},
    {"2", "ENTITIES"},
};
constexpr Pair kFoot[] = {{"0", "ENDSEC"}, {"0", "EOF"}};
// Code 8 names the layer: faces go on 1 and measured lines on 2, both declared in the LAYER table
// of kHead.
constexpr Pair kFace[] = {{"0", "3DFACE"}, {"8", "1"}, {"62", "3"}};
constexpr Pair kLine[] = {{"0", "3DLINE"}, {"8", "2"}, {"62", "3"}};

template <std::size_t kCount>
void WritePairs(OByteStream& stream, const Pair (&pairs)[kCount]) {
  for (const auto& [code, value] : pairs) stream << code << "\n" << value << "\n";
}

// The index tells the points of one entity apart: for index 2 the codes of x, y and z are 12, 22
// and 32.
void WritePoint(OByteStream& stream, int index, const XYZPoint& point) {
  stream << double(10 + index) << "\n" << point.x << "\n";
  stream << double(20 + index) << "\n" << point.y << "\n";
  stream << double(30 + index) << "\n" << point.z << "\n";
}

void WriteEntities(OByteStream& stream, const Document& document, const Surface* surface) {
  const PlaneCorners* corners = FindPlaneCorners(surface);
  if (!corners) return;
  WritePairs(stream, kFace);
  int index = 0;
  // Corners 0 and 3 lie opposite each other, while a face takes its corners in turn around the
  // edge. In the order 0, 1, 2, 3 the outline would cross itself.
  for (const int corner : {0, 1, 3, 2}) WritePoint(stream, index++, (*corners)[corner]);

  SurfaceRelationsProjectionData& network = surface->GetRelations()->GetRelationsProjectionData();
  const SurfaceProjectionData& data = network.GetProjectionData(surface);
  // Takes a point of the picture to its place on the plane, from the same corners as the face, so
  // that the lines lie in it.
  const auto lift = [&](const Point<double>& point) {
    return XYZFromImagePoint(surface->GetBox(), *corners, data.geometry, point, data.measureScale,
                             network.measureLength);
  };
  for (const Segment& ends :
       document.GetData().GetMeasurementManager()->GetMeasuredSegments(surface)) {
    WritePairs(stream, kLine);
    WritePoint(stream, 0, lift(ends.first));
    WritePoint(stream, 1, lift(ends.second));
  }
}

}  // namespace

// Only the last extension is replaced: house.old.txt gives house.old.dxf.
std::u16string GetDXFFileName(const std::u16string& fileName) {
  return GetBaseName(fileName) + u".dxf";
}

std::size_t CountDXFPlanes(const Document& document) {
  const std::vector<Surface*> planes = document.GetData().GetSurfacesModeManager()->GetSurfaces();
  // FindPlaneCorners serves as the test itself, a null pointer counting as false, so this agrees
  // with the early return in WriteEntities.
  return static_cast<std::size_t>(std::ranges::count_if(planes, FindPlaneCorners));
}

void WriteDXF(const Document& document, const std::u16string& fileName, ExportFolder& folder) {
  constexpr std::uint32_t kCapacity = 32768;
  // The writer captures by reference, so WriteFiles has to run it before returning.
  folder.WriteFiles(
      {MakeBufferedFile(GetDXFFileName(fileName), kCapacity, [&](OByteStream& stream) {
        WritePairs(stream, kHead);
        const SurfacesModeManager& planes = *document.GetData().GetSurfacesModeManager();
        for (auto plane = planes.SurfacesBegin(); plane != planes.SurfacesEnd(); ++plane) {
          WriteEntities(stream, document, plane->get());
        }
        WritePairs(stream, kFoot);
      })});
}

}  // namespace Calvora
