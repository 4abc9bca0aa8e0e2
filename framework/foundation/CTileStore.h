// A temporary file that holds the tiles of the virtual heap while they are out of memory. It grows
// by whole slots, and goes with the store, or with a program that ends before.
#pragma once

#include <cstdint>
#include <list>
#include <span>
#include <vector>

#include "framework/foundation/CFile.h"
#include "framework/foundation/CFilePort.h"
#include "framework/foundation/CVirtualHeap.h"

namespace Vantor {

class CTileStore {
 public:
  static constexpr std::uint64_t kMaximumSize = std::uint64_t{64} << 30;
  static constexpr std::uint64_t kReserve = 8 << 20;  // left free on the volume

  // A new file in the folder: `base` and `number`, or the next number whose name is not taken.
  // `number` becomes the one after it.
  CTileStore(const CDirectory& folder, const std::string& base, std::uint32_t& number);
  CTileStore(const CTileStore&) = delete;
  CTileStore& operator=(const CTileStore&) = delete;
  ~CTileStore();

  // New tiles, as many of those wanted as there is room for.
  std::span<CVirtualTile> AddTiles(int sizeClass, std::uint32_t wanted);

  void ReadTile(const CVirtualTile& tile, std::uint8_t* data);
  void WriteTile(const CVirtualTile& tile, const std::uint8_t* data);

 private:
  CFile file_;
  CFilePort port_;
  std::uint64_t used_ = 0;                      // where the next slot begins
  std::list<std::vector<CVirtualTile>> tiles_;  // their addresses stay
};

}  // namespace Vantor
