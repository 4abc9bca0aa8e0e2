// Runs of text on one line, measured and drawn.
#pragma once

#include <string_view>

#include "platform/drawing/DeviceContext.h"
#include "platform/drawing/Fonts.h"

namespace Platform {

Font& SelectedFont(HDC context);
int TextUnits(Font& font, std::u16string_view text);  // in kPixelUnits of a pixel
int TextWidth(Font& font, std::u16string_view text);

// Draws on the canvas's drawable part inside `within`; all in pixels.
inline constexpr RECT kEverywhere{-(1 << 28), -(1 << 28), 1 << 28, 1 << 28};
void DrawRun(HDC context, std::u16string_view text, POINT baseline, const RECT& within);

// A line under or through text: in its colour, as thick as the font's size asks for.
void DrawTextRule(HDC context, int left, int right, int top, const RECT& within);
int RuleThickness(const Font& font);

}  // namespace Platform
