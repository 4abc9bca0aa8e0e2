// An off-screen picture to draw on and look at.
#pragma once

#include <cstdint>
#include <string>

#include "framework/draw/CDisplayPixmap.h"
#include "framework/draw/CImagePort.h"
#include "platform/Drawing.h"
#include "tests/support/Picture.h"

class DrawnImage : public Vantor::CImage {
 public:
  DrawnImage(int width, int height, std::uint32_t color = 0xFFFFFF)
      : CImage(Vantor::EPalette::kNone, 32, width, height) {
    FillRect({0, 0, width, height}, Vantor::CBrush(Vantor::CColor(color)));
    SetBrush(Vantor::CBrush());
  }

  // In device coordinates.
  std::uint32_t At(int x, int y) const {
    return reinterpret_cast<const std::uint32_t*>(
               GetPixmap()->GetBaseAddress())[y * GetPixmap()->GetWidth() + x] &
           0xFFFFFF;
  }

  // Rows of '#' for the pixels of a colour and '.' for all others.
  std::string Shape(std::uint32_t color = 0) const {
    std::string shape;
    for (int y = 0; y < GetPixmap()->GetHeight(); ++y) {
      for (int x = 0; x < GetPixmap()->GetWidth(); ++x) shape += At(x, y) == color ? '#' : '.';
      shape += '\n';
    }
    return shape;
  }

  // The system's colours as letters: the face '.', white 'o', shadow 's', dark shadow 'd' and black
  // '#'. All others are '?'.
  std::string Roles() const {
    std::string roles;
    for (int y = 0; y < GetPixmap()->GetHeight(); ++y) {
      for (int x = 0; x < GetPixmap()->GetWidth(); ++x) {
        const std::uint32_t color = At(x, y);
        const auto is = [color](int role) {
          return Vantor::ColorFromCOLORREF(GetSysColor(role)).GetValue() == (color | 0xFF000000);
        };
        roles += is(COLOR_BTNFACE)        ? '.'
                 : is(COLOR_BTNHIGHLIGHT) ? 'o'
                 : is(COLOR_BTNSHADOW)    ? 's'
                 : is(COLOR_3DDKSHADOW)   ? 'd'
                 : color == 0             ? '#'
                                          : '?';
      }
      roles += '\n';
    }
    return roles;
  }

  void Save(const std::string& name) const {
    SavePicture(name, GetPixmap()->GetWidth(), GetPixmap()->GetHeight(),
                GetPixmap()->GetBaseAddress(), GetPixmap()->GetRowBytes());
  }
};
