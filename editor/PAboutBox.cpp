/*
 * Shows a picture with three texts over it in a dialog of its own, and closes on a mouse press,
 * Enter or Escape. CreateContent places the texts by their distances from the edges of the box;
 * the handlers only request the close and leave other input to CDialog.
 */
#include "editor/PAboutBox.h"

#include <algorithm>
#include <string>

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/panes/CStaticText.h"

namespace Project {

using namespace Vantor;

namespace {

constexpr std::uint16_t kPicture = 16000;
constexpr CPoint kSize{400, 350};

// The second and third text begin with their own line break, so they are joined without a
// separator. Replacing single bytes cannot damage other characters: in UTF-8 the bytes of the
// longer ones are all above 127.
CString GetBodyText() {
  std::string body;
  for (const char* line :
       {"$$$/Quadrane/About/Line1=Lay planes on a photograph, and work in it as if it were a room.",
        "$$$/Quadrane/About/Line2=^rSelect, clone, paint and measure in perspective.",
        "$$$/Quadrane/About/Line3=^rThe power tool for images with perspective."}) {
    body += CString(line).Localize().GetUTF8();
  }
  std::ranges::replace(body, '\r', '\n');
  return CString(body.c_str());
}

}  // namespace

PAboutBox::PAboutBox(CExecutable* parent)
    : CDialog(parent, kWin_CanTabStop, CWindowState(kMonitor_Main, kSize, {-50, -33}), CObjID()),
      picture_(kPicture) {}

void PAboutBox::CreateContent() {
  const CRect& box = GetBounds();
  CDrawTools& tools = *CDrawTools::Get();
  constexpr std::int32_t kMargin = 13;
  // In a box of 400 by 350 the texts end at 387 on the right; the title lies from 220 to 240 and
  // the body below it from 250 to 342.
  const std::int32_t left = box.left + kMargin, right = box.right - kMargin;
  // The box owns them.
  new CStaticText(this, {left, box.bottom - 130, right, box.bottom - 110}, 0,
                  kBind_XSizeable + kBind_Top, CObjID(), "$$$/Quadrane/About/Title=Quadrane",
                  *tools.GetUILargeBoldFont(), kAlign_Center, kAlign_Center);
  new CStaticText(this, {left, box.bottom - 100, right, box.bottom - 8}, 0, kBind_Sizeable,
                  CObjID(), GetBodyText(), *tools.GetUISmallFont(), kAlign_Center, kAlign_Top,
                  kStatic_Wrap);
  new CStaticText(this, {box.right - 300, box.top + 190, right, box.top + 210}, 0,
                  kBind_FixedTopRight, CObjID(), "$$$/Quadrane/About/Version=Version 4",
                  *tools.GetUISmallFont(), kAlign_Right, kAlign_Top);
}

void PAboutBox::Draw(const CDrawRequest&) { GetPort()->DrawBitmap(picture_, GetBounds()); }

void PAboutBox::DispatchMouseDown(const CMouseButtonEvent& event) {
  SetCloseRequest(true);
  CDialog::DispatchMouseDown(event);
}

bool PAboutBox::HandleKey(const CKeyboardMessage& message) {
  const bool closes = message.IsEnter() || message.IsEscape();
  // While the box is not usable, Enter and Escape take the same way as all other keys.
  if (!closes || !IsUsable()) return CDialog::HandleKey(message);
  SetCloseRequest(true);
  return true;
}

}  // namespace Project
