/*
 * Runs CDrop::NegotiateEffect over a table of allowed effects, keys and requested effects and
 * compares the effect that comes out.
 */
#include <gtest/gtest.h>

#include "framework/window/CDrop.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

TEST(CDrop, NegotiatesWhatTheKeysAndTheSourceAllow) {
  constexpr DWORD kBoth = DROPEFFECT_MOVE | DROPEFFECT_COPY;
  constexpr DWORD kLinkKeys = MK_CONTROL | MK_SHIFT;
  struct Case {
    DWORD allowed;
    DWORD keys;
    EDropEffect requested;
    DWORD result;
  };
  // Keys beat the request: Shift moves though a copy is requested. An effect the source doesn't
  // allow gives way to one it does, so Control with Shift copies where linking isn't allowed.
  const Case cases[] = {
      {kBoth, 0, EDropEffect::kNone, DROPEFFECT_MOVE},
      {kBoth, MK_CONTROL, EDropEffect::kNone, DROPEFFECT_COPY},
      {kBoth, MK_SHIFT, EDropEffect::kCopy, DROPEFFECT_MOVE},
      {kBoth, kLinkKeys, EDropEffect::kNone, DROPEFFECT_COPY},
      {kBoth | DROPEFFECT_LINK, kLinkKeys, EDropEffect::kNone, DROPEFFECT_LINK},
      {kBoth, 0, EDropEffect::kCopy, DROPEFFECT_COPY},
      {DROPEFFECT_COPY, MK_SHIFT, EDropEffect::kNone, DROPEFFECT_COPY},
      {DROPEFFECT_LINK, 0, EDropEffect::kNone, DROPEFFECT_LINK},
      {DROPEFFECT_NONE, 0, EDropEffect::kNone, DROPEFFECT_NONE},
  };
  for (const Case& one : cases) {
    CDrop drop(nullptr, one.keys, {}, one.allowed);
    drop.NegotiateEffect(one.requested);
    EXPECT_EQ(drop.GetDropEffect(), one.result)
        << "allowed " << one.allowed << ", keys " << one.keys;
  }
}

}  // namespace
}  // namespace Vantor
