// A shared set of pictures of one control, one for each state that it can be in.
#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "framework/draw/CPicture.h"

namespace Vantor {

enum class EIconState : std::uint32_t {
  kNormal = 0,
  kPressed = 1,
  kRollover = 2,
  kInactive = 3,  // the window is not active
  kDisabled = 4,
  kDisabledInactive = 5
};
inline constexpr std::uint32_t kIconStateCount = 6;

class CIcon {
 public:
  CIcon();                          // six empty pictures
  explicit CIcon(const char* name)  // see LoadByName
      : CIcon() {
    LoadByName(name);
  }

  // Replaces the pictures with the resources of the types "PICn", "PICp", "PICr", "PICi", "PICd"
  // and "PICx". Missing ones are made from the others: the inactive picture is the normal one
  // faded.
  void LoadByID(std::uint16_t id);
  void LoadByName(const char* name);
  void Clear();

  static EIconState GetState(bool enabled, bool windowActive, bool pressed, bool rollover);
  CPicture GetStateImage(bool enabled, bool windowActive, bool pressed, bool rollover) const {
    return GetImage(GetState(enabled, windowActive, pressed, rollover));
  }
  CPicture GetImage(EIconState state) const;  // the normal one for an unknown state
  CPicture GetNormalImage() const { return GetImage(EIconState::kNormal); }
  CPicture GetDisabledImage() const { return GetImage(EIconState::kDisabled); }

  std::int32_t GetWidth() const { return GetNormalImage().GetWidth(); }
  std::int32_t GetHeight() const { return GetNormalImage().GetHeight(); }

 private:
  using Pictures = std::array<CPicture, kIconStateCount>;

  template <typename Name>
  void Load(Name name);

  std::shared_ptr<const Pictures> pictures_;
};

}  // namespace Vantor
