// Runs a pixel loop in the widest form that the processor offers.
//
// The loop is written once, as the static function Run of a kernel, and marked VECTORIZED. It is
// compiled twice, for the processors that all have SSE2, and for those with AVX2; neither form may
// fuse multiplications with additions, so both give the same results.
#pragma once

#include <utility>

#define VECTORIZED [[gnu::always_inline]] static inline

namespace Calvora {

// Chosen once, when the program starts. Tests switch it to compare the two forms.
inline bool useAvx2 = (__builtin_cpu_init(), __builtin_cpu_supports("avx2") != 0);

template <class Kernel, class... Arguments>
[[gnu::target("avx2"), gnu::noinline]] auto RunAvx2(Arguments... arguments) {
  return Kernel::Run(arguments...);
}

template <class Kernel, class... Arguments>
[[gnu::noinline]] auto RunSse2(Arguments... arguments) {
  return Kernel::Run(arguments...);
}

template <class Kernel, class... Arguments>
auto RunVectorized(Arguments... arguments) {
  return useAvx2 ? RunAvx2<Kernel>(arguments...) : RunSse2<Kernel>(arguments...);
}

}  // namespace Calvora
