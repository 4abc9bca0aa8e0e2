// Runs a pixel loop in the widest form that the processor offers.
//
// The loop is written once, as the static function Run of a kernel, and marked VECTORIZED. It is
// compiled plainly, for every processor that the program runs on; on 64-bit PCs also for those with
// AVX2, and for those with the common parts of AVX-512. No form may fuse multiplications with
// additions, so all of them give the same results.
#pragma once

#define VECTORIZED [[gnu::always_inline]] static inline

namespace Processor {

enum class VectorForm { kPlain, kAvx2, kAvx512 };

inline VectorForm FindVectorForm() {
#ifdef __x86_64__
  __builtin_cpu_init();
  if (__builtin_cpu_supports("x86-64-v4")) return VectorForm::kAvx512;
  if (__builtin_cpu_supports("avx2")) return VectorForm::kAvx2;
#endif
  return VectorForm::kPlain;
}

// Chosen once, when the program starts. Tests switch it to compare the forms.
inline VectorForm vectorForm = FindVectorForm();

#ifdef __x86_64__
template <class Kernel, class... Arguments>
[[gnu::target("arch=x86-64-v4,prefer-vector-width=512"), gnu::noinline]] auto RunAvx512(
    Arguments... arguments) {
  return Kernel::Run(arguments...);
}

template <class Kernel, class... Arguments>
[[gnu::target("avx2"), gnu::noinline]] auto RunAvx2(Arguments... arguments) {
  return Kernel::Run(arguments...);
}
#endif

template <class Kernel, class... Arguments>
[[gnu::noinline]] auto RunPlain(Arguments... arguments) {
  return Kernel::Run(arguments...);
}

template <class Kernel, class... Arguments>
auto Run(Arguments... arguments) {
#ifdef __x86_64__
  if (vectorForm == VectorForm::kAvx512) return RunAvx512<Kernel>(arguments...);
  if (vectorForm == VectorForm::kAvx2) return RunAvx2<Kernel>(arguments...);
#endif
  return RunPlain<Kernel>(arguments...);
}

}  // namespace Processor
