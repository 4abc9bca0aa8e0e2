#include "framework/draw/CPixTilePlan.h"

#include <algorithm>
#include <utility>

namespace Vantor {
namespace {

CRect Moved(CRect rect, CPoint by) {
  rect.Offset(by.x, by.y);
  return rect;
}

}  // namespace

bool CPixTilePlan::Add(const CPixmap& pixmap, const CRect& rect, const CPlaneRange& planes) {
  Member member{Tiling::kSingle, std::make_unique<CPixTileIterator>(pixmap, rect, planes), nullptr};
  const CPixTileIterator& tiles = *member.tiles;
  if (!tiles.HasTiles()) return false;
  if (!members_.empty()) {
    const CRect first = members_[0].tiles->GetClippedRect();
    const CRect own = tiles.GetClippedRect();
    if (own.GetWidth() != first.GetWidth() || own.GetHeight() != first.GetHeight()) return false;
  }
  if (tiles.IsMultiTile()) {
    const Member* primary = Find(Tiling::kPrimary);
    const Member* secondary = Find(Tiling::kSecondary);
    member.tiling = Tiling::kPrimary;
    if (primary && !tiles.SameTileGeometry(*primary->tiles)) {
      if (secondary && !tiles.SameTileGeometry(*secondary->tiles)) return false;
      member.tiling = Tiling::kSecondary;
      member.follower = std::make_unique<CPixTileIterator>(pixmap, planes);
    }
  }
  members_.push_back(std::move(member));
  return true;
}

const CPixTilePlan::Member* CPixTilePlan::Find(Tiling tiling) const {
  const auto found = std::find_if(members_.begin(), members_.end(),
                                  [&](const Member& member) { return member.tiling == tiling; });
  return found == members_.end() ? nullptr : &*found;
}

bool CPixTilePlan::Advance(Tiling tiling) {
  return std::all_of(members_.begin(), members_.end(), [&](const Member& member) {
    return member.tiling != tiling || member.GetWalker().NextTile();
  });
}

void CPixTilePlan::Run(const std::function<bool()>& work) {
  Release();
  try {
    Walk(work);
  } catch (...) {
    Release();
    throw;
  }
  Release();
}

void CPixTilePlan::Walk(const std::function<bool()>& work) {
  if (members_.empty() || !Advance(Tiling::kSingle)) return;
  const Member* primary = Find(Tiling::kPrimary);
  if (!primary) {
    for (Member& member : members_) member.tiles->SetAccess();
    work();
    return;
  }
  const bool hasFollowers = Find(Tiling::kSecondary);
  while (Advance(Tiling::kPrimary)) {
    const CRect piece = primary->tiles->GetPart();
    if (hasFollowers) {
      if (!WalkFollowers(piece, work)) return;
      continue;
    }
    for (Member& member : members_) {
      const bool isSingle = member.tiling == Tiling::kSingle;
      isSingle ? member.tiles->SetAccess(piece) : member.tiles->SetAccess();
    }
    if (!work()) return;
  }
}

bool CPixTilePlan::WalkFollowers(const CRect& piece, const std::function<bool()>& work) {
  for (Member& member : members_) {
    if (!member.follower) continue;
    member.follower->SetRect(Moved(piece, member.tiles->GetClippedRect().GetTopLeft()));
  }
  const CPixTileIterator& leader = *Find(Tiling::kSecondary)->follower;
  while (Advance(Tiling::kSecondary)) {
    const CRect part = leader.GetPart();
    for (Member& member : members_) {
      switch (member.tiling) {
        case Tiling::kSingle:
          member.tiles->SetAccess(Moved(part, piece.GetTopLeft()));
          break;
        case Tiling::kPrimary:
          member.tiles->SetAccess(part);
          break;
        case Tiling::kSecondary:
          member.follower->SetAccess();
          break;
      }
    }
    if (!work()) return false;
  }
  return true;
}

void CPixTilePlan::Release() {
  for (Member& member : members_) {
    member.tiles->Release();
    if (member.follower) member.follower->Reset();
  }
}

}  // namespace Vantor
