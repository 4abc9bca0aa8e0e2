// Walks several pixmaps together, over rectangles of one size. Their tiles may differ: the common
// rectangle is cut into pieces, each of which lies inside one tile of every pixmap.
//
//   CPixTilePlan plan;
//   if (plan.Add(a, rectA) && plan.Add(b, rectB)) {
//     plan.Run([&] { return Work(plan.GetAccess(0), plan.GetAccess(1)); });
//   }
#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <vector>

#include "framework/draw/CPixTileIterator.h"

namespace Vantor {

class CPixTilePlan {
 public:
  // False, and not added, when nothing of the rectangle lies in the pixmap, when the size of that
  // part is not that of the pixmaps before, or when it would be the third way of tiling.
  bool Add(const CPixmap& pixmap, const CRect& rect, const CPlaneRange& planes = {});

  // Calls back for every piece, until that answers false.
  void Run(const std::function<bool()>& work);

  // The current piece of a pixmap, by order of adding.
  const CPixelAccess& GetAccess(std::size_t index) const {
    return members_[index].GetWalker().GetAccess();
  }
  void MarkModified(std::size_t index) { members_[index].GetWalker().MarkTilesModified(); }

 private:
  enum class Tiling { kSingle, kPrimary, kSecondary };

  struct Member {
    Tiling tiling;
    std::unique_ptr<CPixTileIterator> tiles;
    // Walks the tiles of a secondary inside each tile of the primaries.
    std::unique_ptr<CPixTileIterator> follower;

    CPixTileIterator& GetWalker() const { return follower ? *follower : *tiles; }
  };

  const Member* Find(Tiling tiling) const;
  bool Advance(Tiling tiling);
  void Walk(const std::function<bool()>& work);
  bool WalkFollowers(const CRect& piece, const std::function<bool()>& work);
  void Release();

  std::vector<Member> members_;
};

}  // namespace Vantor
