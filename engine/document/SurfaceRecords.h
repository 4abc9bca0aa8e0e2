// Single planes as the saved text has them, for every record that keeps planes. SavedPlanes.h tells
// what the text looks like.
#pragma once

#include <cstddef>
#include <cstdint>
#include <ios>
#include <locale>
#include <map>
#include <memory>
#include <vector>

#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {

// While it lives, the stream reads and writes numbers in this text's way, whatever the user's
// language or the stream's settings.
class PlainNumbers {
 public:
  explicit PlainNumbers(std::ios& stream);
  PlainNumbers(const PlainNumbers&) = delete;
  PlainNumbers& operator=(const PlainNumbers&) = delete;
  ~PlainNumbers();

 private:
  std::ios& stream_;
  std::locale locale_;
  std::ios::fmtflags flags_;
  std::streamsize precision_;
};

using SurfaceIDs = std::map<const Surface*, std::uint64_t>;
using SurfacesByID = std::map<std::uint64_t, Surface*>;

void WriteDouble(std::ostream& stream, double value);  // six digits; 0 for what is no number
void WritePoint(std::ostream& stream, const Point<double>& point);
bool ReadPoint(std::istream& stream, Point<double>& point);

// The planes of a network that are written, in order.
std::vector<Surface*> GetGroupPlanesForWriting(const SurfaceRelations& network);

// Writes the planes' count and the planes, and adds their numbers to ids.
void WriteSurfaceRecords(std::ostream& stream, const std::vector<Surface*>& surfaces,
                         SurfaceIDs& ids);

// Reads the planes of one network, text and count as written above.
class SurfaceRecordReader {
 public:
  // Far more planes than anyone draws. Damaged text could hold so many that the editor would hang,
  // or in so deep a tree that walking it would exhaust the stack.
  static constexpr std::size_t kMostPlanes = 1000;

  // With hasAngles false, planes are read as version 101 has them. Those beyond mostPlanes are
  // passed over.
  SurfaceRecordReader(std::istream& stream, std::shared_ptr<SurfaceRelations> network,
                      bool hasAngles, std::size_t mostPlanes = kMostPlanes);

  // The next plane, or null at the end, which may come early. A plane that can't be is passed over,
  // and with it those that hang from it. The planes belong to the caller and stay alive until
  // Finish.
  std::unique_ptr<Surface> ReadNext();

  // All planes have been read: puts their children into order.
  void Finish();

  const SurfacesByID& GetSurfaces() const { return surfaces_; }
  std::size_t GetCount() const { return inOrder_.size(); }

 private:
  struct Record;
  bool ReadRecord(Record& record);
  std::unique_ptr<Surface> MakeSurface(const Record& record);

  std::istream& stream_;
  std::shared_ptr<SurfaceRelations> network_;
  bool hasAngles_;
  std::size_t mostPlanes_;
  std::uint32_t left_ = 0;
  std::vector<Surface*> inOrder_;
  SurfacesByID surfaces_;
};

}  // namespace Calvora
