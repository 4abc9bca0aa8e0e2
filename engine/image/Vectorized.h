// Runs a pixel loop in the widest form that the processor offers.
//
// The loop is written once, as the static function Run of a kernel, and marked VECTORIZED. It is
// compiled for the processors that all have SSE2, for those with AVX2, and for those with the
// common parts of AVX-512. No form may fuse multiplications with additions, so all of them give the
// same results.
#pragma once

#define VECTORIZED [[gnu::always_inline]] static inline

namespace Calvora {

enum class VectorForm { kSse2, kAvx2, kAvx512 };

inline VectorForm FindVectorForm() {
  __builtin_cpu_init();
  if (__builtin_cpu_supports("x86-64-v4")) return VectorForm::kAvx512;
  return __builtin_cpu_supports("avx2") ? VectorForm::kAvx2 : VectorForm::kSse2;
}

// Chosen once, when the program starts. Tests switch it to compare the forms.
inline VectorForm vectorForm = FindVectorForm();

template <class Kernel, class... Arguments>
[[gnu::target("arch=x86-64-v4,prefer-vector-width=512"), gnu::noinline]] auto RunAvx512(
    Arguments... arguments) {
  return Kernel::Run(arguments...);
}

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
  switch (vectorForm) {
    case VectorForm::kAvx512:
      return RunAvx512<Kernel>(arguments...);
    case VectorForm::kAvx2:
      return RunAvx2<Kernel>(arguments...);
    default:
      return RunSse2<Kernel>(arguments...);
  }
}

}  // namespace Calvora
