/*
 * Shows a modal dialog for choosing a colour and passes the choice back through the caller's
 * record. ChooseColor checks the record, packs its components as 0xRRGGBB and runs a ColorPicker
 * that starts from that colour. Inside, the mouse changes shade_ and derives color_ from it, while
 * typing changes color_ and derives shade_; Paint draws from both. The record is written only
 * after the dialog was accepted.
 */
#include "host/ColorPicker.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <string>

#include "platform/ButtonLook.h"
#include "platform/Drawing.h"
#include "platform/ModalDialog.h"
#include "platform/Rects.h"
#include "platform/Text.h"

namespace {

constexpr std::int16_t kRGBSpace = 0;
constexpr std::int16_t kGraySpace = 4;

constexpr int kFieldSize = 192;
constexpr RECT kField{12, 12, 12 + kFieldSize, 12 + kFieldSize};
constexpr RECT kHues{216, 12, 236, 12 + kFieldSize};
constexpr RECT kSwatch{250, 12, 332, 60};
constexpr RECT kCode{250, 66, 332, 86};
constexpr RECT kOk{250, 148, 332, 172};
constexpr RECT kCancel{250, 180, 332, 204};
constexpr SIZE kClient{344, 216};

// Each from 0 to 1.
struct Shade {
  double hue = 0;
  double saturation = 0;
  double brightness = 0;
};

// As 0xRRGGBB.
std::uint32_t ToColor(const Shade& shade) {
  std::uint32_t color = 0;
  for (const double offset : {0.0, 4.0, 2.0}) {
    // The three channels follow the same curve over the hues, a third of the circle apart: with
    // hue 0 the places are 0, 4 and 2 and the strengths 1, 0 and 0, which is red. Lower saturation
    // lifts the weak channels: 0.5 at full brightness gives 0xFF8080.
    const double place = std::fmod(shade.hue * 6 + offset, 6.0);
    const double strength = std::clamp(std::fabs(place - 3) - 1, 0.0, 1.0);
    const double value = shade.brightness * (1 - shade.saturation * (1 - strength));
    color = color << 8 | static_cast<std::uint32_t>(std::lround(value * 255));
  }
  return color;
}

Shade ToShade(std::uint32_t color, double formerHue) {
  const double r = (color >> 16 & 0xFF) / 255.0;
  const double g = (color >> 8 & 0xFF) / 255.0;
  const double b = (color & 0xFF) / 255.0;
  const double most = std::max({r, g, b});
  const double range = most - std::min({r, g, b});
  // Greys have no hue, so the former one stays and the marker on the strip doesn't jump. This also
  // keeps black, where most is 0, from the divisions below.
  if (range == 0) return {formerHue, 0, most};
  // Adding 6 keeps the red case from going negative: 0xFF0080 gives about -0.5 + 6 = 5.5 sixths, a
  // hue near 0.92.
  const double sixths = most == r   ? std::fmod((g - b) / range + 6, 6.0)
                        : most == g ? (b - r) / range + 2
                                    : (r - g) / range + 4;
  return {sixths / 6, range / most, most};
}

COLORREF ToColorRef(std::uint32_t color) {
  // COLORREF holds red in its lowest byte: 0x112233 becomes 0x332211.
  return (color & 0xFF) << 16 | (color & 0xFF00) | color >> 16;
}

// A field of saturation and brightness, a strip of hues, and the colour's code, which can be typed.
class ColorPicker : Platform::ModalDialog {
 public:
  ColorPicker(std::uint32_t color, std::u16string prompt)
      : ModalDialog(GetActiveWindow()),
        former_(color),
        color_(color),
        shade_(ToShade(color, 0)),
        prompt_(std::move(prompt)) {}

  // False when the user has cancelled.
  bool Run() {
    // If the window can't be opened, accepted_ stays false and the caller sees a cancel.
    if (Open(prompt_, kClient)) ModalDialog::Run();
    return accepted_;
  }

  std::uint32_t GetColor() const { return color_; }

 private:
  LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override {
    using Platform::Holds;
    const POINT point = Platform::PointOf(lParam);
    switch (message) {
      case WM_LBUTTONDOWN:
      case WM_LBUTTONDBLCLK:
        // The drag belongs to the area where it began; the capture keeps moves coming when the
        // mouse leaves the window.
        dragged_ = Holds(kField, point) ? &kField : Holds(kHues, point) ? &kHues : nullptr;
        if (dragged_) SetCapture(Window());
        Drag(point);
        return 0;
      case WM_MOUSEMOVE:
        Drag(point);
        return 0;
      case WM_LBUTTONUP:
        // A release that ends a drag presses no button, even when the mouse is over one.
        if (dragged_) {
          dragged_ = nullptr;
          ReleaseCapture();
        } else if (Holds(kOk, point)) {
          Answer(true);
        } else if (Holds(kCancel, point)) {
          Answer(false);
        }
        return 0;
      case WM_CHAR:
        Type(static_cast<char16_t>(wParam));
        return 0;
      default:
        return DefWindowProcW(Window(), message, wParam, lParam);
    }
  }

  void Answer(bool accepted) {
    accepted_ = accepted;
    End();
  }

  void Drag(POINT p) {
    if (!dragged_) return;
    // Pixel 0 gives 0 and pixel 191 gives 1; the clamp is for captured moves outside the area.
    const auto place = [](LONG at) { return std::clamp(at / double(kFieldSize - 1), 0.0, 1.0); };
    if (dragged_ == &kHues) {
      shade_.hue = place(p.y - kHues.top) * 0.9999;  // 1 would be 0 again
    } else {
      shade_.saturation = place(p.x - kField.left);
      shade_.brightness = 1 - place(p.y - kField.top);
    }
    color_ = ToColor(shade_);
    typed_.clear();
    Redraw();
  }

  // Six hexadecimal digits make a colour.
  void Type(char16_t unit) {
    constexpr char16_t kEnter = 13;
    constexpr char16_t kEscape = 27;
    constexpr char16_t kBackspace = 8;
    // Enter takes color_ as it is, so an unfinished code is ignored.
    if (unit == kEnter || unit == kEscape) return Answer(unit == kEnter);
    if (unit == kBackspace && !typed_.empty()) typed_.pop_back();
    // isxdigit is only defined for the values of an unsigned char and EOF, hence the test before
    // it. A digit after a complete code starts a new one.
    if (unit < 128 && std::isxdigit(unit)) {
      if (typed_.size() == 6) typed_.clear();
      typed_ += static_cast<char>(std::toupper(unit));
    }
    // typed_ holds only hexadecimal digits, so stoul can't throw. With fewer than six, color_
    // keeps its last value.
    if (typed_.size() == 6) {
      color_ = static_cast<std::uint32_t>(std::stoul(typed_, nullptr, 16));
      shade_ = ToShade(color_, shade_.hue);
    }
    Redraw();
  }

  // Draws colorAt(x, y) in a rectangle of at most the field's size.
  template <typename ColorAt>
  static void PaintColors(HDC context, const RECT& rect, ColorAt colorAt) {
    const int width = rect.right - rect.left;
    const int height = rect.bottom - rect.top;
    BITMAPINFO info{};
    // The negative height puts the top row first, so pixels[0] is the upper left corner; rows of
    // 32-bit pixels need no padding.
    info.bmiHeader = {sizeof info.bmiHeader, width, -height, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    void* bits = nullptr;
    const HBITMAP bitmap = CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
    if (!bitmap) return;
    auto* pixels = static_cast<std::uint32_t*>(bits);
    for (int i = 0; i < width * height; ++i) {
      pixels[i] = 0xFF000000 | colorAt(i % width, i / width);
    }
    const HDC source = CreateCompatibleDC(nullptr);
    const HGDIOBJ before = SelectObject(source, bitmap);
    BitBlt(context, rect.left, rect.top, width, height, source, 0, 0, SRCCOPY);
    SelectObject(source, before);
    DeleteDC(source);
    DeleteObject(bitmap);
  }

  static void FillWith(HDC context, const RECT& rect, std::uint32_t color) {
    const HBRUSH brush = CreateSolidBrush(ToColorRef(color));
    FillRect(context, &rect, brush);
    DeleteObject(brush);
  }

  void Paint(HDC context) override {
    constexpr double kLast = kFieldSize - 1;
    PaintColors(context, kField, [&](int x, int y) {
      return ToColor({shade_.hue, x / kLast, 1 - y / kLast});
    });
    PaintColors(context, kHues, [](int, int y) { return ToColor({y / kLast, 1, 1}); });
    // The inverse of Drag's scale: saturation 0.5 is lround(95.5) = 96 pixels from the left edge.
    const int x = kField.left + static_cast<int>(std::lround(shade_.saturation * kLast));
    const int y = kField.top + static_cast<int>(std::lround((1 - shade_.brightness) * kLast));
    const int hue = kHues.top + static_cast<int>(std::lround(shade_.hue * kLast));
    // Right and bottom edges are exclusive, so this is 9 by 9 pixels centred on the chosen place.
    // The white frame within the black one keeps it visible on light and dark colours.
    const RECT spot{x - 4, y - 4, x + 5, y + 5};
    const RECT inner = Platform::Inset(spot, 1);
    FrameRect(context, &spot, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
    FrameRect(context, &inner, static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH)));
    const RECT bar{kHues.left - 2, hue - 2, kHues.right + 2, hue + 3};
    FrameRect(context, &bar, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));

    // The new colour above the one before.
    const LONG middle = (kSwatch.top + kSwatch.bottom) / 2;
    FillWith(context, {kSwatch.left, kSwatch.top, kSwatch.right, middle}, color_);
    FillWith(context, {kSwatch.left, middle, kSwatch.right, kSwatch.bottom}, former_);

    char code[16];
    std::snprintf(code, sizeof code, "#%06X", static_cast<unsigned>(color_));
    // A complete code is already in color_, so only one to five digits are shown as typed.
    const bool isTyping = !typed_.empty() && typed_.size() < 6;
    const std::u16string shownCode = Platform::ToUtf16(isTyping ? "#" + typed_ + "_" : code);
    RECT place = kCode;
    DrawTextW(context, shownCode.c_str(), -1, &place, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    Platform::DrawPushButton(context, kOk, u"OK", {.isDefault = true});
    Platform::DrawPushButton(context, kCancel, u"Cancel", {});
  }

  std::uint32_t former_;
  std::uint32_t color_;
  Shade shade_;
  std::u16string prompt_;
  std::string typed_;
  // Points to kField or kHues and is compared by address; null outside a drag.
  const RECT* dragged_ = nullptr;
  bool accepted_ = false;
};

std::u16string GetPrompt(const Canvara::ColorServicesRecord& record) {
  const auto* counted = static_cast<const char*>(record.selectorParameter);
  if (!counted || !*counted) return u"Color Picker";
  // The first byte is the length, read as unsigned because a char above 127 could be negative; the
  // text needs no terminating zero.
  return Platform::ToUtf16(std::string(counted + 1, static_cast<std::uint8_t>(*counted)));
}

}  // namespace

Canvara::Result ChooseColor(Canvara::ColorServicesRecord* record) {
  if (!record || record->size < static_cast<std::int32_t>(sizeof *record) ||
      record->selector != 0 || record->sourceSpace != record->resultSpace ||
      (record->sourceSpace != kRGBSpace && record->sourceSpace != kGraySpace)) {
    return Canvara::kBadParameter;
  }
  const bool isGray = record->sourceSpace == kGraySpace;
  std::uint32_t color = 0;
  // A grey is read three times, so that 0x80 becomes 0x808080.
  for (int i = 0; i < 3; ++i) color = color << 8 | (record->components[isGray ? 0 : i] & 0xFF);

  ColorPicker picker(color, GetPrompt(*record));
  if (!picker.Run()) return Canvara::kUserCanceled;
  const auto component = [chosen = picker.GetColor()](int shift) {
    return static_cast<std::int16_t>(chosen >> shift & 0xFF);
  };
  const std::int16_t red = component(16);
  const std::int16_t green = component(8);
  const std::int16_t blue = component(0);
  if (isGray) {
    // The picker can return a colour here too, so the mean is taken, rounded to the nearest: 200,
    // 100 and 101 give 402 / 3 = 134.
    record->components[0] = static_cast<std::int16_t>((red + green + blue + 1) / 3);
  } else {
    record->components[0] = red;
    record->components[1] = green;
    record->components[2] = blue;
  }
  record->gamutInfoValid = record->inGamut = 1;
  return 0;
}
