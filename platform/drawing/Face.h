// What buttons, bars and fields are made of, in the colours that tell their state.
#pragma once

#include "platform/Drawing.h"

namespace Platform {

enum class Mood { kRest, kHot, kPressed, kDisabled };

inline Mood MoodOf(bool isDisabled, bool isPressed, bool isHot) {
  return isDisabled  ? Mood::kDisabled
         : isPressed ? Mood::kPressed
         : isHot     ? Mood::kHot
                     : Mood::kRest;
}

// A raised face with a thin edge. What lies beneath shows at its round corners.
void DrawFace(HDC context, const RECT& rect, Mood mood);
// A place for text or a mark, with the same edge.
void DrawField(HDC context, const RECT& rect, Mood mood);
COLORREF FieldColor(Mood mood);
// Over the edge of either: the one that the keyboard goes to.
void DrawFocusEdge(HDC context, const RECT& rect);
// In the middle of a rectangle; `arrow` is a DFCS_SCROLL sign.
void DrawArrow(HDC context, const RECT& rect, UINT arrow, COLORREF color);
COLORREF InkOn(Mood mood);  // for signs on a face
COLORREF EdgeOf(Mood mood);

void FillWith(HDC context, const RECT& rect, COLORREF color);
void Outline(HDC context, const RECT& rect, COLORREF color);  // one pixel wide, inside

}  // namespace Platform
