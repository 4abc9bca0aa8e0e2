/*
 * Turns measured numbers into text for the help line. ShowSurfaceSize reads a plane's lengths from
 * the projection data of its network, sends each through FormatMeasure and hands the texts to
 * HelperText. The separator is shared state, so setting it affects the texts made afterwards.
 */
#include "engine/tools/MeasureText.h"

#include <charconv>
#include <cmath>
#include <iterator>

#include "engine/geometry/SurfaceRelations.h"
#include "engine/tools/HelperText.h"

namespace Calvora {

namespace {

char16_t decimalSeparator = u'.';

}  // namespace

void SetDecimalSeparator(char16_t separator) { decimalSeparator = separator; }

std::u16string FormatMeasure(double value, int decimals) {
  constexpr int kSignificantDigits = 13;
  const double scale = std::pow(10, decimals);
  // With two decimals 3.14159 becomes 314 and then 3.14, while -0.001 rounds to -0, which adding
  // 0.0 turns into 0.
  const double rounded = std::round(value * scale) / scale + 0.0;  // no "-0"
  char buffer[32];
  // The general format drops zeros at the end, and goes over to an exponent from 1e13 up.
  const char* end = std::to_chars(buffer, std::end(buffer), rounded, std::chars_format::general,
                                  kSignificantDigits)
                        .ptr;
  std::u16string text(static_cast<const char*>(buffer), end);
  if (const std::size_t point = text.find(u'.'); point != std::u16string::npos) {
    text[point] = decimalSeparator;
  }
  return text;
}

void ShowSurfaceSize(const Surface& surface) {
  const SurfaceProjectionData& data =
      surface.GetRelations()->GetRelationsProjectionData().GetProjectionData(&surface);
  // The help line keeps its present text then.
  if (!data.valid) return;
  HelperText::Parameters sizes;
  for (const auto& [vanish, length] : data.unitLengths) {
    sizes.push_back(FormatMeasure(length / data.gridScale));
  }
  HelperText::Get().ShowTemporary(kHelpPlaneSize, sizes);
}

}  // namespace Calvora
