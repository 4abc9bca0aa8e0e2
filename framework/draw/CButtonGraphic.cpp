/*
 * Chooses and draws button faces. A face is made from a registered class name or a style number,
 * then Draw turns its state and value into one of eighteen virtual operations. Most classic
 * operations first try the visual style's tool-bar part through DrawThemed and paint with the
 * shared brushes only if that returns false. Derived looks replace single operations, and the rest
 * reach them through the virtual fallbacks, so changing one operation can alter several states.
 */
#include "framework/draw/CButtonGraphic.h"

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CFacePainter.h"
#include "framework/draw/CTheme.h"
#include "framework/foundation/Rects.h"

namespace Vantor {
namespace {

// Gives every look a plain function of the one signature that the registry's Factory takes.
template <typename Look>
std::unique_ptr<CGraphic> Make() {
  return std::make_unique<Look>();
}

// Offers the looks by name for as long as the library is loaded.
class Registration {
 public:
  // Only the pointer is kept, so the name must outlive the registration; the string literals below
  // do.
  Registration(const char* name, CGraphic::Factory factory) : name_(name) {
    CGraphic::RegisterClass(name, factory);
  }
  // A copy would take the name out of the registry when it died, while the first registration
  // still stood for it.
  Registration(const Registration&) = delete;
  Registration& operator=(const Registration&) = delete;
  ~Registration() { CGraphic::UnregisterClass(name_); }

 private:
  const char* name_;
};

// Constructing the array registers the looks during static initialisation, and destroying it
// withdraws them in reverse order.
const Registration registrations[] = {{"CBevelButtonGraphic", Make<CBevelButtonGraphic>},
                                      {"CButtonGraphic", Make<CButtonGraphic>},
                                      {"CDisclosureButtonGraphic", Make<CDisclosureButtonGraphic>},
                                      {"CToolButtonGraphic", Make<CToolButtonGraphic>},
                                      {"CEmptyButtonGraphic", Make<CEmptyButtonGraphic>}};

// States of a visual style's tool-bar buttons.
enum ToolBarState : std::int32_t {
  kNormal = 1,
  kHot = 2,
  kPressed = 3,
  kDisabled = 4,
  kChecked = 5,
  kHotChecked = 6
};

// The content goes down with a face that is pressed.
CRect ContentOfMovingFace(const CButtonGraphic& face) {
  // The insets are virtual, so each look supplies its own. A 27 by 23 tool face at the origin has
  // its content at (2, 2, 25, 21), and at (3, 3, 26, 22) while pressed. Being on does not move it;
  // only the pressed state does.
  CRect content = ShrinkBy(face.GetRect(), face.GetInsets());
  if (face.GetState() == EIconState::kPressed) content.Offset(1, 1);
  return content;
}

CDrawTools& Tools() { return *CDrawTools::Get(); }

}  // namespace

// ---- Making one ----

std::unique_ptr<CButtonGraphic> CButtonGraphic::CreateByName(const CString& className) {
  // An unknown name may yield null and a known one a graphic that is no button face. The cast
  // gives null for both, and the plain face is made instead.
  std::unique_ptr<CGraphic> graphic = Create(std::string(className.GetUTF8()));
  if (auto* face = dynamic_cast<CButtonGraphic*>(graphic.get())) {
    // Ownership passes to the typed pointer; without the release both pointers would delete the
    // face.
    graphic.release();
    return std::unique_ptr<CButtonGraphic>(face);
  }
  return std::make_unique<CButtonGraphic>();
}

std::unique_ptr<CButtonGraphic> CButtonGraphic::CreateByStyle(std::int32_t style) {
  // Only four styles have looks of their own. Push, check, radio and round styles, like numbers
  // outside the enumeration, get the plain face.
  switch (style) {
    case kButtonStyle_Bevel:
      return std::make_unique<CBevelButtonGraphic>();
    case kButtonStyle_Disclosure:
      return std::make_unique<CDisclosureButtonGraphic>();
    case kButtonStyle_Tool:
      return std::make_unique<CToolButtonGraphic>();
    case kButtonStyle_None:
      return std::make_unique<CEmptyButtonGraphic>();
    default:
      return std::make_unique<CButtonGraphic>();
  }
}

std::unique_ptr<CButtonGraphic> CButtonGraphic::CreateForView(const CString& className,
                                                              std::int32_t style) {
  return className.HasText() ? CreateByName(className) : CreateByStyle(style);
}

CRect CButtonGraphic::GetOutsetsForStyle(std::int32_t style) {
  // The outsets are a virtual property of the look, so a temporary face is made just to be asked.
  return CreateByStyle(style)->GetOutsets();
}

CRect CButtonGraphic::GetOutsetsForView(const CString& className, std::int32_t style) {
  return CreateForView(className, style)->GetOutsets();
}

// ---- State and sizes ----

void CButtonGraphic::SetState(bool enabled, bool windowActive, bool pressed, bool rollover) {
  state_ = CIcon::GetState(enabled, windowActive, pressed, rollover);
}

CRect CButtonGraphic::GetContentRect() const { return ShrinkBy(rect_, GetInsets()); }

std::int32_t CButtonGraphic::GetNaturalWidth() const {
  // Sizes add up from the content outwards: the plain face is 2 + 22 + 2 = 26 wide and, with its
  // deeper lower inset, 2 + 18 + 3 = 23 high.
  const CRect insets = GetInsets();
  return GetDefaultWidth() + insets.left + insets.right;
}

std::int32_t CButtonGraphic::GetNaturalHeight() const {
  const CRect insets = GetInsets();
  return GetDefaultHeight() + insets.top + insets.bottom;
}

// ---- Drawing ----

void CButtonGraphic::Draw(CSystemPort& port) const {
  using Operation = void (CButtonGraphic::*)(CSystemPort&) const;
  using Self = CButtonGraphic;
  // Rows are indexed by the number of the state and columns by that of the value, so their order
  // must follow EIconState and EButtonValue. The pointers are to virtual methods, so a call
  // through them still reaches the override of a derived look.
  static constexpr Operation kOperations[kIconStateCount][3] = {
      {&Self::DrawNormalOff, &Self::DrawNormalOn, &Self::DrawNormalMixed},
      {&Self::DrawPressedOff, &Self::DrawPressedOn, &Self::DrawPressedMixed},
      {&Self::DrawRolloverOff, &Self::DrawRolloverOn, &Self::DrawRolloverMixed},
      {&Self::DrawInactiveOff, &Self::DrawInactiveOn, &Self::DrawInactiveMixed},
      {&Self::DrawDisabledOff, &Self::DrawDisabledOn, &Self::DrawDisabledMixed},
      {&Self::DrawDisabledInactiveOff, &Self::DrawDisabledInactiveOn,
       &Self::DrawDisabledInactiveMixed}};
  // As an unsigned number a negative state becomes a huge one, so a single comparison catches both
  // ends. A state out of range is drawn as the first row, a value out of range as off.
  const auto state = static_cast<std::uint32_t>(state_);
  const std::uint32_t value = value_;
  (this->*kOperations[state < kIconStateCount ? state : 0][value < 3 ? value : 0])(port);
}

bool CButtonGraphic::DrawThemed(CSystemPort& port, std::int32_t state) const {
  constexpr std::int32_t kToolBarButton = 1;
  const CTheme theme(port, u"TOOLBAR");
  // Callers rely on nothing having been painted when this returns false, since they then draw the
  // classic face themselves.
  if (!theme.IsOpen()) return false;
  // The button colour goes down first, so that whatever the style's part leaves uncovered does not
  // show old pixels.
  port.FillRect(rect_, *Tools().GetButtonBrush());
  theme.DrawBackground(port.GetDC(), kToolBarButton, state, rect_);
  return true;
}

void CButtonGraphic::DrawNormalOff(CSystemPort& port) const {
  if (DrawThemed(port, kNormal)) return;
  port.FillRect(rect_, *Tools().GetButtonBrush());
}

void CButtonGraphic::DrawNormalOn(CSystemPort& port) const {
  if (DrawThemed(port, kChecked)) return;
  CFacePainter(port, rect_)
      .Frame(Tools().GetButtonBrush())
      .BevelTopLeftLast(Tools().GetBlackColorBrush(), Tools().GetShadowBrush())
      .Fill(Tools().GetWindowBrush());
}

void CButtonGraphic::DrawPressedOff(CSystemPort& port) const {
  // The call is virtual: without a visual style a pressed bevelled button gets the bevelled on
  // face, not the plain one. Since DrawPressedOn leads here by default, pressing looks the same
  // whether the button is on or off.
  if (!DrawThemed(port, kPressed)) DrawNormalOn(port);
}

void CButtonGraphic::DrawRolloverOff(CSystemPort& port) const {
  if (DrawThemed(port, kHot)) return;
  CFacePainter(port, rect_)
      .Frame(Tools().GetButtonBrush())
      .BevelBottomRightLast(Tools().GetHighlightBrush(), Tools().GetDarkShadowBrush())
      .Fill(Tools().GetFaceColorBrush());
}

void CButtonGraphic::DrawRolloverOn(CSystemPort& port) const {
  if (DrawThemed(port, kHotChecked)) return;
  CFacePainter(port, rect_)
      .Frame(Tools().GetButtonBrush())
      .BevelTopLeftLast(Tools().GetBlackColorBrush(), Tools().GetShadowBrush())
      .Fill(Tools().GetFaceColorBrush());
}

void CButtonGraphic::DrawInactiveOff(CSystemPort& port) const {
  // Disabled faces fall back to the inactive ones, so this one part serves both an inactive window
  // and a disabled button.
  if (DrawThemed(port, kDisabled)) return;
  port.FillRect(rect_, *Tools().GetButtonBrush());
}

void CButtonGraphic::DrawInactiveOn(CSystemPort& port) const {
  // The visual style draws the same part as for off. Only the classic face below marks the button
  // as on, with a shadow frame.
  if (DrawThemed(port, kDisabled)) return;
  CFacePainter(port, rect_)
      .Frame(Tools().GetButtonBrush())
      .Frame(Tools().GetShadowBrush())
      .Fill(Tools().GetFaceColorBrush());
}

// ---- The bevelled face ----

CRect CBevelButtonGraphic::GetContentRect() const { return ContentOfMovingFace(*this); }
CRect CToolButtonGraphic::GetContentRect() const { return ContentOfMovingFace(*this); }

void CBevelButtonGraphic::DrawNormalOff(CSystemPort& port) const {
  // The hot part rather than the normal one, because this look shows its edge even when the mouse
  // is elsewhere. DrawNormalOn uses the hot checked part for the same reason.
  if (DrawThemed(port, kHot)) return;
  CFacePainter(port, GetRect())
      .Frame(Tools().GetBlackColorBrush())
      .BevelTopLeftLast(Tools().GetHighlightBrush(), Tools().GetShadowBrush())
      .Fill(Tools().GetFaceColorBrush());
}

void CBevelButtonGraphic::DrawNormalOn(CSystemPort& port) const {
  if (DrawThemed(port, kHotChecked)) return;
  CFacePainter(port, GetRect())
      .Frame(Tools().GetBlackColorBrush())
      .BevelTopLeftLast(Tools().GetDarkShadowBrush(), Tools().GetShadowBrush())
      .Fill(Tools().GetShadowBrush());
}

void CBevelButtonGraphic::DrawInactiveOff(CSystemPort& port) const {
  // Also draws the inactive on face and, through the base class, the disabled ones, so none of
  // these shows whether the button is on.
  if (DrawThemed(port, kHot)) return;
  CFacePainter(port, GetRect()).Frame(Tools().GetShadowBrush()).Fill(Tools().GetFaceColorBrush());
}

// ---- The disclosure face ----
// In a visual style the chevron stands alone; otherwise on a plain face.

std::int32_t CDisclosureButtonGraphic::GetDefaultWidth() const { return IsThemed() ? 16 : 15; }
// With the insets of 1 on each side the natural size is 18 by 19 in a visual style and 17 by 16
// otherwise.
std::int32_t CDisclosureButtonGraphic::GetDefaultHeight() const { return IsThemed() ? 17 : 14; }
// In a visual style no face is painted under the chevron, so what lies behind must be drawn first.
bool CDisclosureButtonGraphic::IsTransparent() const { return IsThemed(); }

void CDisclosureButtonGraphic::DrawChevron(CSystemPort& port, bool pointsUp) const {
  const CIcon* chevron =
      pointsUp ? Tools().GetDiscloseChevronUpIcon() : Tools().GetDiscloseChevronDownIcon();
  // The icon has an image for each state, so the chevron reflects the state even where no face is
  // drawn.
  port.DrawPicture(chevron->GetImage(GetState()), GetRect());
}

void CDisclosureButtonGraphic::DrawNormalOff(CSystemPort& port) const {
  // The qualified name calls the plain face directly; a virtual call would come straight back here
  // without end.
  if (IsUnthemed()) CButtonGraphic::DrawNormalOff(port);
  DrawChevron(port, false);
}

void CDisclosureButtonGraphic::DrawNormalOn(CSystemPort& port) const {
  // The off face is meant here too: this button shows that it is on by the chevron's direction,
  // not by a sunken face. The neutral value ends up here as well and so points up.
  if (IsUnthemed()) CButtonGraphic::DrawNormalOff(port);
  DrawChevron(port, true);
}

void CDisclosureButtonGraphic::DrawPressedOff(CSystemPort& port) const {
  // Not the base's DrawPressedOff: that makes a virtual call to DrawNormalOn, which would come to
  // this class's override and add an upward chevron below the downward one.
  if (IsUnthemed()) CButtonGraphic::DrawNormalOn(port);
  DrawChevron(port, false);
}

void CDisclosureButtonGraphic::DrawPressedOn(CSystemPort& port) const {
  if (IsUnthemed()) CButtonGraphic::DrawNormalOn(port);
  DrawChevron(port, true);
}

void CDisclosureButtonGraphic::DrawRolloverOff(CSystemPort& port) const {
  if (IsUnthemed()) CButtonGraphic::DrawRolloverOff(port);
  DrawChevron(port, false);
}

void CDisclosureButtonGraphic::DrawRolloverOn(CSystemPort& port) const {
  // As in the normal state, on and off share one face and differ only in the chevron.
  if (IsUnthemed()) CButtonGraphic::DrawRolloverOff(port);
  DrawChevron(port, true);
}

void CDisclosureButtonGraphic::DrawInactiveOff(CSystemPort& port) const {
  // Disabled states arrive here too through the base's fallbacks; GetState still tells them apart
  // when the chevron's image is chosen.
  if (IsUnthemed()) CButtonGraphic::DrawInactiveOff(port);
  DrawChevron(port, false);
}

void CDisclosureButtonGraphic::DrawInactiveOn(CSystemPort& port) const {
  if (IsUnthemed()) CButtonGraphic::DrawInactiveOff(port);
  DrawChevron(port, true);
}

}  // namespace Vantor
