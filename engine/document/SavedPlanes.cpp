/*
 * Saves the document's planes, units and measurements as text, and replaces them with what such a
 * text holds. The text has two parts: the networks with their planes, then an extension with exact
 * sizes and measurements. The extension refers to networks by their order and to planes by number,
 * so both sides must keep the same list of networks throughout. Reading tolerates damage: what was
 * read before the text breaks off stays in the document.
 */
#include "engine/document/SavedPlanes.h"

#include <algorithm>
#include <cmath>
#include <istream>
#include <limits>
#include <ostream>
#include <ranges>
#include <utility>

#include "engine/document/SurfaceRecords.h"
#include "engine/geometry/BoxConstruction.h"
#include "engine/geometry/CommonSides.h"
#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {

namespace {

// The one version that is written. Reading takes this one and 101: 202 is reported as unsupported,
// anything above 203 as newer, and other numbers, such as 102, leave the document without planes.
constexpr std::int32_t kVersion = 203;
constexpr std::int32_t kVersionWithoutAngles = 101;
constexpr std::int32_t kUnfinishedVersion = 202;

// Extensions: grid sizes and measurements from the first on, measure lengths as well from the
// second.
constexpr std::uint32_t kWithMeasurements = 200;
constexpr std::uint32_t kWithMeasureLengths = 201;
// Numbers from 200 to 999 count as an extension. One above 201 is read like 201, and what it may
// hold beyond that is left unread.
constexpr std::uint32_t kLastExtension = 999;

// Version 101 knew only planes at right angles and didn't say at which.
void ConvertGroupFrom101(SurfaceRelations& network) {
  const Surface* root = network.GetRootSurface();
  if (!root) return;
  const Point<double> centre = network.GetRelationsProjectionData().centre;
  for (Surface* surface : root->GetDescendants()) {
    const Surface* parent = surface->GetParent();
    const SurfaceBox& box = surface->GetBox();
    // The side shared with the parent serves as the hinge, and the box's direction next to it
    // shows how far the plane is turned.
    const NodeID hinge = FindCommonRayForSurfaces(parent, surface).second;
    const VanishRay across = box.GetVanishRay(VanishRay::GetAdjacentID(hinge));
    // The angle is taken off first, so that the measurement goes by the shape seen in the picture;
    // the measured angle is then put into the same box.
    const SurfaceBox seen = box.WithAngle(SurfaceBox::kNoAngle, across.vanishPoint, across.end);
    const double angle = MeasureBoxAngle(parent->GetBox(), seen, centre);
    surface->SetBox(seen.WithAngle(angle, across.vanishPoint, across.end), true);
  }
  network.UpdateVPLocations();
}

class SavedPlanesReader {
 public:
  SavedPlanesReader(Document& document, std::istream& stream)
      : document_(document),
        planes_(*document.GetData().GetPlanes()),
        measurements_(document.GetData().GetMeasurements()),
        stream_(stream),
        gridSize_(planes_.GetGridSize()) {}

  Document::ReadResult Read() {
    std::int32_t version = 0;
    // An empty stream is no error: there are just no planes to read.
    if (!(stream_ >> version)) return Document::kRead;
    if (version > kVersion) return Document::kNewer;
    if (version == kUnfinishedVersion) return Document::kUnsupported;
    if (version != kVersion && version != kVersionWithoutAngles) return Document::kRead;

    std::uint32_t networkCount = 0;
    stream_ >> networkCount;
    // The stream is checked on each round, so a false count ends with the text instead of running
    // on.
    for (std::uint32_t i = 0; i < networkCount && stream_; ++i) ReadNetwork(version);
    ReadExtension();

    planes_.SelectAll();
    if (measurements_) measurements_->SelectAll();
    const bool converted = version == kVersionWithoutAngles && !networks_.empty();
    return converted ? Document::kConverted : Document::kRead;
  }

 private:
  void ReadNetwork(std::int32_t version) {
    const auto network = std::make_shared<SurfaceRelations>(&planes_, &document_, gridSize_,
                                                            gridSize_, false, nullptr);
    std::int32_t gridSize = 0;
    stream_ >> gridSize;
    // The whole number may be 0 for a small grid: 0.5 was written as 0. The network then keeps the
    // default size until the extension brings the exact one.
    if (gridSize > 0) network->SetGridSize(gridSize);

    // The limit holds for the whole text, so each network gets only what the earlier ones have
    // left over.
    SurfaceRecordReader reader(stream_, network, version == kVersion,
                               SurfaceRecordReader::kMostPlanes - planeCount_);
    while (auto surface = reader.ReadNext()) planes_.AddSurface(std::move(surface));
    reader.Finish();
    planeCount_ += reader.GetCount();
    // Needs the complete tree, since each angle is measured against the parent's box.
    if (version == kVersionWithoutAngles) ConvertGroupFrom101(*network);

    surfaces_.insert(reader.GetSurfaces().begin(), reader.GetSurfaces().end());
    // A network without planes still takes a place, as null, because the extension has one entry
    // for each network in the text.
    networks_.push_back(reader.GetCount() == 0 ? nullptr : network);
  }

  void ReadExtension() {
    std::uint32_t extension = 0;
    if (!(stream_ >> extension)) return;
    if (extension < kWithMeasurements || extension > kLastExtension) return;
    for (const auto& network : networks_) {
      // Read even for a null network, or the sizes after it would go to the wrong ones.
      const double gridSize = ReadLength();
      if (network && gridSize > 0) network->SetGridSize(gridSize);
    }
    ReadMeasurements();
    // Extension 200 ends with the measurements.
    if (extension < kWithMeasureLengths) return;
    for (const auto& network : networks_) {
      const double measureLength = ReadLength();
      bool linked = false;
      if (!(stream_ >> linked)) return;
      if (!network) continue;
      if (measureLength > 0) network->SetMeasureLength(measureLength);
      // The link is set after both lengths. Until then the network is unlinked, as ReadNetwork
      // made it, and takes each length by itself.
      network->SetLinkMeasureWithGridSize(linked);
    }
  }

  double ReadLength() {  // 0 when there is no usable one
    double length = 0;
    // A number that is read but unusable, such as -1, gives 0 and leaves the stream good, so
    // reading goes on with the next value.
    return stream_ >> length && PlaneService::IsUsableLength(length) ? length : 0;
  }

  void ReadMeasurements() {
    std::uint32_t count = 0;
    stream_ >> count;
    for (std::uint32_t i = 0; i < count; ++i) {
      std::uint64_t surfaceID = 0;
      Segment segment;
      if (!(stream_ >> surfaceID) || !ReadPoint(stream_, segment.first) ||
          !ReadPoint(stream_, segment.second)) {
        return;
      }
      const auto surface = surfaces_.find(surfaceID);
      // A measurement whose plane is unknown, or that has no manager to go to, is passed over only
      // after it has been read in full, as the measure lengths come behind it.
      if (measurements_ && surface != surfaces_.end()) {
        measurements_->AddMeasuredSegment(surface->second, segment);
      }
    }
  }

  Document& document_;
  PlaneService& planes_;
  MeasurementService* measurements_;
  std::istream& stream_;
  const double gridSize_;
  std::vector<std::shared_ptr<SurfaceRelations>> networks_;  // null: none of its planes was usable
  SurfacesByID surfaces_;
  std::size_t planeCount_ = 0;
};

// The whole part of a size, as far as the text's whole numbers reach.
std::int32_t Truncate(double size) {
  // Limited before the cast, since casting a double that doesn't fit is undefined. 25.9 becomes
  // 25, and 3e9 becomes 2147483647.
  return static_cast<std::int32_t>(
      std::min<double>(size, std::numeric_limits<std::int32_t>::max()));
}

}  // namespace

bool WriteSavedPlanes(const Document& document, std::ostream& stream) {
  const PlainNumbers plain(stream);
  std::vector<SurfaceRelations*> networks;
  std::vector<std::vector<Surface*>> planes;
  std::size_t left = SurfaceRecordReader::kMostPlanes;
  bool complete = true;
  for (SurfaceRelations* network : document.GetData().GetPlanes()->GetSurfaceGroups(false)) {
    std::vector<Surface*> surfaces = GetGroupPlanesForWriting(*network);
    if (surfaces.size() > left) {
      // With room for 5 and 8 planes in the network, the first 5 are written. As parents come
      // first, none of them lacks its parent. Networks after that are cut to nothing and left out.
      surfaces.resize(left);  // each comes after its parent
      complete = false;
    }
    // Left out of both lists, so that the count, the plane records and the extension's entries
    // agree.
    if (surfaces.empty()) continue;
    left -= surfaces.size();
    networks.push_back(network);
    planes.push_back(std::move(surfaces));
  }

  // Shared by all networks, as the measurements name a plane by its number alone.
  SurfaceIDs ids;
  stream << kVersion << '\n' << networks.size() << '\n';
  for (std::size_t i = 0; i < networks.size(); ++i) {
    stream << Truncate(networks[i]->GetGridSize()) << '\n';
    WriteSurfaceRecords(stream, planes[i], ids);
  }

  stream << kWithMeasureLengths << '\n';
  // The exact sizes, of which the records above hold only the whole part.
  for (const SurfaceRelations* network : networks) WriteDouble(stream, network->GetGridSize());

  std::vector<std::pair<std::uint64_t, Segment>> segments;
  if (const MeasurementService* measurements = document.GetData().GetMeasurements()) {
    // Goes through the written planes only, so ids.at finds a number for each. The segments are
    // gathered first because their count precedes them.
    for (const Surface* surface : planes | std::views::join) {
      for (const Segment& segment : measurements->GetMeasuredSegments(surface)) {
        segments.emplace_back(ids.at(surface), segment);
      }
    }
  }
  stream << segments.size() << '\n';
  for (const auto& [id, segment] : segments) {
    stream << id << '\n';
    WritePoint(stream, segment.first);
    WritePoint(stream, segment.second);
  }

  for (const SurfaceRelations* network : networks) {
    WriteDouble(stream, network->GetMeasureLength());
    stream << network->GetLinkMeasureWithGridSize() << '\n';
  }
  return complete;
}

bool AreNewerPlanes(std::istream& stream) {
  // Takes the version off the stream, so the text must be read from its start again afterwards.
  std::int32_t version = 0;
  return stream >> version && version > kVersion;
}

Document::ReadResult ReadSavedPlanes(Document& document, std::istream& stream) {
  const PlainNumbers plain(stream);
  // Undo steps speak of planes that are about to go.
  MultiUndoer& undoer = document.GetData().GetUndoer();
  if (!undoer.IsEmpty()) undoer.Clear();
  // Made before the planes go, so the grid size it notes is the one from before the removal.
  SavedPlanesReader reader(document, stream);
  // The old planes go before the version is known: after kNewer or kUnsupported the document has
  // none. AreNewerPlanes can tell beforehand whether the text is too new.
  document.GetData().GetPlanes()->RemoveAllSurfaces();
  return stream.good() ? reader.Read() : Document::kRead;
}

}  // namespace Calvora
