#include "framework/foundation/CTileStore.h"

#include <algorithm>

#include "framework/foundation/CDirectory.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/CVolume.h"
#include "framework/foundation/Path.h"

namespace Vantor {

CTileStore::CTileStore(const CDirectory& folder, const std::string& base, std::uint32_t& number) {
  // Only a file that nobody had before: other processes may choose the same names.
  do {
    const std::string name = base + std::to_string(number++) + ".tmp";
    file_.SetPath(JoinPath(folder.GetWidePath(), name.c_str()));
  } while (!port_.CreateNew(file_, true));
}

CTileStore::~CTileStore() {
  try {
    port_.SetSize(0);  // so that closing has nothing to write
  } catch (const CException&) {
  }
}

std::span<CVirtualTile> CTileStore::AddTiles(int sizeClass, std::uint32_t wanted) {
  const std::uint64_t size = GetTileSize(sizeClass);
  const std::uint64_t free = CVolume(file_).GetFreeBytes();
  const std::uint64_t available = std::min(free - std::min(free, kReserve), kMaximumSize - used_);
  const std::uint64_t count = std::min<std::uint64_t>(wanted, available / size);
  if (!count) return {};

  // Should the memory for the tiles lack now, the file is too long until the next call.
  port_.SetSize(used_ + count * size);
  std::vector<CVirtualTile>& tiles = tiles_.emplace_back(count);
  for (CVirtualTile& tile : tiles) {
    tile.store_ = this;
    tile.offset_ = used_;
    tile.sizeClass_ = static_cast<std::uint8_t>(sizeClass);
    used_ += size;
  }
  return tiles;
}

void CTileStore::ReadTile(const CVirtualTile& tile, std::uint8_t* data) {
  port_.ReadAt(data, tile.GetSize(), tile.offset_);
}

void CTileStore::WriteTile(const CVirtualTile& tile, const std::uint8_t* data) {
  port_.WriteAt(data, tile.GetSize(), tile.offset_);
}

}  // namespace Vantor
