/*
 * Paints the frame in either of its two styles: folder tabs with titles, or a row of icons with
 * the current title below. Draw places the tabs, then paints the strip and the body, each clipped
 * to its share of the requested region. DrawStrip paints the ground and calls DrawTabs, which goes
 * from the back to the front, so later tabs cover earlier ones. The current tab comes last and
 * joins the body below it. The strip height, the tab rectangles and the pressed and hot states
 * come from the layout and mouse code of the class.
 */
#include "framework/controls/CTabbedFrame.h"
#include "framework/draw/CDrawTools.h"
#include "framework/foundation/Rects.h"
#include "framework/window/CPortScope.h"

namespace Vantor {
namespace {

constexpr std::int32_t kOptionFolderWidth = 37;

// The three pieces of a folder tab: their shapes, which are filled, and the lines around them.
struct FolderPieces {
  // Both arrays go from left to right, in step with the three places in DrawFolderTab.
  const CIcon* shapes[3];
  const CIcon* lines[3];
};

FolderPieces GetFolderPieces(bool isFront) {
  CDrawTools& t = *CDrawTools::Get();
  if (isFront) {
    return {
        {t.GetTb2FrontLeftFillIcon(), t.GetTb2FrontCenterFillIcon(), t.GetTb2FrontRightFillIcon()},
        {t.GetTb2FrontLeftNoGripIcon(), t.GetTb2FrontCenterIcon(), t.GetTb2FrontRightIcon()}};
  }
  return {{t.GetTb2BackLeftFillIcon(), t.GetTb2BackCenterFillIcon(), t.GetTb2BackRightFillIcon()},
          {t.GetTb2BackLeftIcon(), t.GetTb2BackCenterIcon(), t.GetTb2BackRightIcon()}};
}

}  // namespace

void CTabbedFrame::Draw(const CDrawRequest& request) {
  if (!GetPort()) return;
  // The tab rectangles may be out of date after a change of size, title or shown tabs, so they are
  // set before anything is drawn from them.
  LayoutTabs();
  GetPort()->FrameRect(GetBounds(), *CDrawTools::Get()->GetTabFramePen());

  // The frame line lies outside both the strip and the body, so it is drawn before their clips are
  // set.
  const CPortScope scope(*GetPort());
  const CRect strip = GetStripRect();
  const CRect inner = GetInnerRect();
  CRegion part;
  if (request.GetRegion().Intersect(strip, part)) {
    GetPort()->SetClip(part);
    DrawStrip(part);
  }
  if (request.GetRegion().Intersect({inner.left, strip.bottom, inner.right, inner.bottom}, part)) {
    GetPort()->SetClip(part);
    DrawBody(part);
  }
}

void CTabbedFrame::DrawStrip(const CRegion& region) {
  IsIconBar() ? DrawIconStrip() : DrawFolderStrip(region);
}

// Only the current tab can have the option button beside it, and GetOptionMenu is null when that
// tab isn't shown.
void CTabbedFrame::DrawTabs() {
  for (const CTabbedPane* tab : GetTabsFromBack()) {
    const bool selected = tab == GetCurrentTab();
    DrawTab(*tab, selected, selected && GetOptionMenu());
  }
}

void CTabbedFrame::DrawTab(const CTabbedPane& tab, bool selected, bool withOption) {
  IsIconBar() ? DrawIconTab(tab, selected) : DrawFolderTab(tab, selected, withOption);
}

// With a tab in front, the body has that tab's colour and the two look like one sheet. With tabs
// but none in front it has the colour of a back tab, and with no tabs at all it is grey like the
// empty strip.
void CTabbedFrame::DrawBody(const CRegion& region) {
  CDrawTools& tools = *CDrawTools::Get();
  GetPort()->FillRegion(region, GetFrontTab()           ? *tools.GetTabBrush()
                                : CountShownTabs() == 0 ? *tools.GetGreyBrush()
                                                        : *tools.GetBackTabBrush());
}

// Folders

void CTabbedFrame::DrawFolderStrip(const CRegion& region) {
  GetPort()->FillRegion(region, *CDrawTools::Get()->GetGreyBrush());
  DrawTabs();
  // A menu means that there is a front tab, whose drawing has already made the light edge and left
  // room for this folder.
  if (GetOptionMenu()) return DrawOptionFolder();
  // With no front tab, DrawFolderTab has drawn no light edge, so here it goes across the whole
  // strip.
  if (CountShownTabs() > 0 && !GetFrontTab()) {
    const CRect strip = GetStripRect();
    GetPort()->FillRect({strip.left, strip.bottom - 1, strip.right, strip.bottom},
                        *CDrawTools::Get()->GetWhiteBrush());
  }
}

void CTabbedFrame::DrawFolderTab(const CTabbedPane& tab, bool selected, bool withOption) {
  CSystemPort& port = *GetPort();
  CDrawTools& tools = *CDrawTools::Get();
  const bool isFront = selected || IsPressedTab(tab);
  const CRect& rect = tab.GetTabRect();
  // Back tabs stop one pixel higher and leave the row of the light edge free; a front tab covers
  // it and opens into the body.
  const std::int32_t bottom = isFront ? rect.bottom : rect.bottom - 1;
  const CRect places[] = {{rect.left, rect.top, rect.left + 17, bottom},
                          {rect.left + 17, rect.top, rect.right - 28, bottom},
                          {rect.right - 28, rect.top, rect.right, bottom}};
  // The light edge of the body goes on behind the current tab, up to its slanting sides. To the
  // left of the first tab there is none.
  if (selected) {
    const CRect strip = GetStripRect();
    const std::int32_t start = rect.left > strip.left ? strip.left : places[1].left;
    const std::int32_t end = withOption ? strip.right - kOptionFolderWidth : strip.right;
    port.FillRect({start, strip.bottom - 1, end, strip.bottom}, *tools.GetWhiteBrush());
  }
  const FolderPieces pieces = GetFolderPieces(isFront);
  for (int i = 0; i < 3; ++i) {
    // The end pieces take 17 and 28, together 45. A tab of the least width, 43, has nothing left
    // for the middle piece.
    if (places[i].IsEmpty()) continue;
    // The shape is filled first and hides the tabs behind; the lines go on top of it.
    port.DrawPictureMask(pieces.shapes[i]->GetNormalImage(), places[i], *tools.GetTabBrush(),
                         false);
    port.DrawPicture(pieces.lines[i]->GetNormalImage(), places[i]);
  }

  constexpr CColor kBackText(0xFF4B4B4B);
  const CFont& font = selected ? boldFont_ : font_;
  CString title = tab.GetTitle();
  // TrimText shortens the copy, not the pane's own title. A tab of full width is 37 wider than its
  // bold title, so with 32 taken off here the title still has 5 to spare.
  port.TrimText(title, font, rect.GetWidth() - 32, kTrim_End);
  port.SetBrush(isFront ? *tools.GetBlackBrush() : CBrush(kBackText));
  // Measured from rect.bottom and not from bottom, so the title keeps its height when the tab
  // comes to the front.
  port.DrawString(title, {rect.left + 12, rect.bottom - 3}, font, kAlign_Left, kAnchor_Baseline,
                  kTextFillColor);
}

// The folder is 37 wide but only the 18 of GetOptionRect at its right end react to the mouse. The
// icon begins 22 from the left, which is 3 inside that part.
void CTabbedFrame::DrawOptionFolder() {
  CDrawTools& tools = *CDrawTools::Get();
  const CRect option = GetOptionRect();
  const CRect folder{option.right - kOptionFolderWidth, option.top + 3, option.right,
                     option.bottom};
  GetPort()->DrawPictureMask(tools.GetTb2FlyoutShapeFillIcon()->GetNormalImage(), folder,
                             *tools.GetTabBrush(), false);
  GetPort()->DrawPicture(tools.GetTb2FlyoutShapeIcon()->GetNormalImage(), folder);
  GetPort()->DrawPicture(tools.GetTb2OptionFlyoutIcon()->GetStateImage(
                             IsEnabledNow(), IsActive(), optionPressed_, optionRollover_),
                         {folder.left + 22, folder.top + 2}, 0, 0, KeepFraction);
}

// Icons

void CTabbedFrame::DrawIconStrip() {
  CSystemPort& port = *GetPort();
  CDrawTools& tools = *CDrawTools::Get();
  const CRect strip = GetStripRect();
  const CRect icons{strip.left, strip.top, strip.right, strip.top + kIconRowHeight};
  // Ends one pixel above the strip's bottom, and the lower line is drawn in that last row.
  CRect label{strip.left, icons.bottom, strip.right, strip.bottom - 1};
  port.FillRect(strip, *tools.GetTabBrush());
  const bool isLit = CanAct();
  port.DrawPicture(isLit ? *tools.GetIconTabFillTopImage() : *tools.GetIconTabFillTopFrontImage(),
                   icons);
  port.DrawPicture(
      isLit ? *tools.GetIconTabFillBottomImage() : *tools.GetIconTabFillTopFrontImage(), label);
  const CPen line(isLit ? CColor(0xFF505050) : CColor(0xFF808080));
  port.DrawLine(icons.left, icons.bottom - 1, icons.right - 1, icons.bottom - 1, line);
  port.DrawLine(label.left, label.bottom, label.right - 1, label.bottom, line);

  // The tabs come after the lines, because the face of the current tab has to cover the line below
  // the icon row.
  DrawTabs();
  const CTabbedPane* current = GetFrontTab();
  if (!current) return;
  if (GetOptionMenu()) {
    // The title is centred in what the option button leaves free, not in the whole strip.
    label.right = GetOptionRect().left;
    port.DrawPicture(tools.GetIconTabFlyoutIcon()->GetStateImage(IsEnabledNow(), IsActive(),
                                                                 optionPressed_, optionRollover_),
                     GetMiddle(GetOptionRect()), 0.5, 0.5, KeepFraction);
  }
  CString title = current->GetTitle();
  port.TrimText(title, boldFont_, label.GetWidth() - 4, kTrim_End);
  port.SetBrush(CBrush(isLit ? CColor(0xFF202020) : CColor(0xFF808080)));
  port.DrawTextInRect(title, label, boldFont_, kAlign_Center, kAlign_Center, kTextFillColor);
}

void CTabbedFrame::DrawIconTab(const CTabbedPane& tab, bool selected) {
  CSystemPort& port = *GetPort();
  CDrawTools& tools = *CDrawTools::Get();
  const CRect& rect = tab.GetTabRect();
  // A tab is 22 wide and 24 high, so with 2 taken off at the bottom the box is a square of 22.
  const CRect box{rect.left, rect.top, rect.right, rect.bottom - 2};
  if (selected) {
    // Fills the gaps of 2 on both sides and reaches the top of the strip; the current tab is drawn
    // last, so no neighbour cuts into it.
    const CRect face{rect.left - 2, rect.top - 1, rect.right + 2, rect.bottom};
    port.FillRect(face, *tools.GetTabBrush());
    port.DrawPicture(*tools.GetIconTabFillTopFrontImage(), face);
  }
  // The box looks pressed for as long as the tab is current, the icon in it only during the press
  // itself.
  port.DrawPicture(tools.GetIconTabBoxIcon()->GetStateImage(IsEnabledNow(), IsActive(),
                                                            selected || IsPressedTab(tab), false),
                   box);
  port.DrawPicture(
      tab.GetIcon().GetStateImage(IsEnabledNow(), IsActive(), IsPressedTab(tab), IsHotTab(tab)),
      GetMiddle(box), 0.5, 0.5, KeepFraction);
}

}  // namespace Vantor
