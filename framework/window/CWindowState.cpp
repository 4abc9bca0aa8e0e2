#include "framework/window/CWindowState.h"

#include <algorithm>
#include <cstdlib>

#include "framework/foundation/CContainer.h"
#include "framework/foundation/Numeric.h"

namespace Vantor {
namespace {

constexpr std::uint32_t kVersion = 1;
constexpr std::uint32_t kLength = 60;

// No screen reaches further. Sums of such numbers never overflow.
constexpr std::int32_t kFarthest = 1 << 20;

bool IsNear(std::int32_t value) { return value >= -kFarthest && value <= kFarthest; }
bool IsNear(const CPoint& p) { return IsNear(p.x) && IsNear(p.y); }

bool IsPlace(const CRect& rect) {
  return IsNear(rect.GetTopLeft()) && IsNear({rect.right, rect.bottom}) && !rect.IsEmpty();
}

bool MakesSense(const CWindowState& state) {
  if (state.state > kWinState_ScreenZoomed || !IsNear(state.size) || !IsNear(state.position)) {
    return false;
  }
  if (state.state == kWinState_Default) return true;
  return IsPlace(state.state == kWinState_ScreenZoomed ? state.user : state.last);
}

// All 32-bit values in the order in which they are stored.
template <typename State, typename Visit>
void VisitLongs(State& state, Visit visit) {
  visit(state.state);
  visit(state.monitor);
  for (auto* rect : {&state.last, &state.user}) {
    visit(rect->left);
    visit(rect->top);
    visit(rect->right);
    visit(rect->bottom);
  }
  visit(state.size.x);
  visit(state.size.y);
  visit(state.position.x);
  visit(state.position.y);
}

std::int32_t TakePercent(std::int32_t negativePercent, std::int32_t length) {
  return RoundToInt(std::abs(negativePercent) / 100.0 * length);
}

struct Span {
  std::int32_t low;
  std::int32_t high;
};

// One direction of the client area. The frame lies `low` and `high` further out.
Span Place(Span area, Span insets, std::int32_t size, std::int32_t position) {
  const std::int32_t border = insets.high - insets.low;
  const std::int32_t room = area.high - area.low;
  const std::int32_t length = size >= 0 ? std::max(size, 1) : TakePercent(size, room) - border;
  const std::int32_t start =
      area.low + (position >= 0 ? position : TakePercent(position, room - length - border));
  return {start - insets.low, start - insets.low + length};
}

}  // namespace

void CWindowState::Write(CContainer& container) const {
  container.WriteLong(kVersion);
  container.WriteLong(kLength);
  VisitLongs(*this, [&](auto value) { container.WriteLong(static_cast<std::uint32_t>(value)); });
  container.WriteShort(static_cast<std::uint16_t>(slopX));
  container.WriteShort(static_cast<std::uint16_t>(slopY));
}

void CWindowState::Read(CContainer& container) {
  const std::uint32_t version = container.ReadLong();
  const std::uint64_t length = container.ReadLong();
  if (version != kVersion) {
    container.Advance(std::min(length, container.GetLength() - container.GetPosition()));
    *this = {};
    return;
  }
  CWindowState read;
  VisitLongs(read, [&](auto& value) {
    value = static_cast<std::remove_reference_t<decltype(value)>>(container.ReadLong());
  });
  read.slopX = static_cast<std::int16_t>(container.ReadShort());
  read.slopY = static_cast<std::int16_t>(container.ReadShort());
  *this = MakesSense(read) ? read : CWindowState();
}

CRect CWindowState::ComputeClientRect(CRect area, const CRect& insets) const {
  area = {area.left + slopX, area.top + slopY, area.right - slopX, area.bottom - slopY};
  const Span x = Place({area.left, area.right}, {insets.left, insets.right}, size.x, position.x);
  const Span y = Place({area.top, area.bottom}, {insets.top, insets.bottom}, size.y, position.y);
  return {x.low, y.low, x.high, y.high};
}

}  // namespace Vantor
