/*
 * Loads one picture for each state of a control and fills the gaps from states loaded earlier. The
 * set is built aside and then published as constant, so copies of a CIcon can share it, and
 * loading one again leaves the others with their old pictures.
 */
#include "framework/draw/CIcon.h"

#include <utility>

namespace Vantor {
namespace {

constexpr double kInactiveStrength = 0.4;

constexpr std::size_t IndexOf(EIconState state) { return static_cast<std::size_t>(state); }

const auto& EmptyPictures() {
  static const auto pictures = std::make_shared<const std::array<CPicture, kIconStateCount>>();
  return pictures;
}

}  // namespace

CIcon::CIcon() : pictures_(EmptyPictures()) {}

void CIcon::Clear() { pictures_ = EmptyPictures(); }
void CIcon::LoadByID(std::uint16_t id) { Load(id); }
void CIcon::LoadByName(const char* name) { Load(name); }

template <typename Name>
void CIcon::Load(Name name) {
  struct State {
    EIconState state;
    const char* type;
    EIconState substitute;
  };
  // The order matters: a substitute must be filled before the row that uses it. With only "PICn"
  // present, the inactive picture is the normal one faded, the disabled one copies that, and the
  // last copies the disabled one.
  constexpr State kStates[] = {{EIconState::kPressed, "PICp", EIconState::kNormal},
                               {EIconState::kRollover, "PICr", EIconState::kNormal},
                               {EIconState::kInactive, "PICi", EIconState::kNormal},
                               {EIconState::kDisabled, "PICd", EIconState::kInactive},
                               {EIconState::kDisabledInactive, "PICx", EIconState::kDisabled}};

  Clear();
  auto pictures = std::make_shared<Pictures>();
  (*pictures)[0].LoadResource("PICn", name);
  for (const auto& [state, type, substitute] : kStates) {
    CPicture& picture = (*pictures)[IndexOf(state)];
    if (picture.LoadResource(type, name)) continue;
    picture = (*pictures)[IndexOf(substitute)];
    // Only this step fades; later rows copy the result and would otherwise be faded twice.
    if (state == EIconState::kInactive) picture.Fade(kInactiveStrength);
  }
  pictures_ = std::move(pictures);
}

CPicture CIcon::GetImage(EIconState state) const {
  const std::size_t index = IndexOf(state);
  return (*pictures_)[index < kIconStateCount ? index : 0];
}

// Disabled outranks an inactive window, which outranks pressed, which outranks rollover.
EIconState CIcon::GetState(bool enabled, bool windowActive, bool pressed, bool rollover) {
  if (!enabled) return windowActive ? EIconState::kDisabled : EIconState::kDisabledInactive;
  if (!windowActive) return EIconState::kInactive;
  if (pressed) return EIconState::kPressed;
  return rollover ? EIconState::kRollover : EIconState::kNormal;
}

}  // namespace Vantor
