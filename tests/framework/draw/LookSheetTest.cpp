// The looks of buttons, frames, icons, cursors and controls: build/pictures/look-*.png. Nothing is
// blank or leaves its place, and states differ where they should.
#include <gtest/gtest.h>

#include "framework/draw/CBitmap.h"
#include "framework/draw/CButtonGraphic.h"
#include "framework/draw/CCursor.h"
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CFrameGraphic.h"
#include "framework/draw/CPopupGraphic.h"
#include "framework/foundation/Numeric.h"
#include "tests/framework/draw/DrawnImage.h"
#include "tests/support/Looks.h"

using namespace Vantor;

namespace {

constexpr std::uint32_t kFace = 0xF0F0F0;
// In the order of EIconState, since the same column number picks the label here and is cast to the
// state.
const char* const kStates[] = {"Normal",   "Pressed",  "Rollover",
                               "Inactive", "Disabled", "Disabled, inactive"};

class LookSheet : public testing::Test {
 protected:
  ~LookSheet() override { CService::DestroyAll(); }

  static CDrawTools& Tools() { return *CDrawTools::Get(); }

  // The point is the middle of the text's height; align says whether it is the text's centre or
  // its left end.
  static void Label(CSystemPort& port, const CString& text, const CPoint& p,
                    std::int32_t align = kAlign_Center) {
    port.DrawString(text, p, *Tools().GetUISmallFont(), align, kAnchor_Middle);
  }
};

TEST_F(LookSheet, Buttons) {
  const struct {
    const char* name;
    std::int32_t style;
    // Equal letters mean equal looks, lettered in order of appearance. Plain reads abb bbb cdd eff
    // eff eff: at rest "on" and "mixed" look alike, pressed looks like "on" whatever the value,
    // and the last three states can't be told apart.
    const char* looks;  // off, on and mixed in each state
  } faces[] = {{"Plain", kButtonStyle_Push, "abbbbbcddeffeffeff"},
               {"Bevel", kButtonStyle_Bevel, "abbcccdeefffffffff"},
               {"Tool", kButtonStyle_Tool, "abbcccdeefggfggfgg"},
               {"Disclosure", kButtonStyle_Disclosure, "abbcddeffghhghhghh"},
               {"None", kButtonStyle_None, "aaaaaabbbccccccccc"}};
  const CIcon icon("TB_editPlane.png");
  // Room for 18 columns of 50 and five rows of 40, besides the names on the left and two lines of
  // headings.
  DrawnImage image(80 + 18 * 50, 60 + 5 * 40, kFace);
  // Six states times three values. Column 7 is state 7 / 3 = 2 with value 7 % 3 = 1, so rollover
  // and on.
  for (std::int32_t column = 0; column < 18; ++column) {
    const std::int32_t x = 105 + column * 50;
    // Stands over the middle one of the state's three columns, hence the 50.
    if (column % 3 == 0) Label(image, kStates[column / 3], {x + 50, 14});
    const char* const values[] = {"off", "on", "mixed"};
    Label(image, values[column % 3], {x, 36});
  }
  std::int32_t y = 72;
  for (const auto& [name, style, expected] : faces) {
    Label(image, name, {12, y}, kAlign_Left);
    Looks looks;
    for (std::int32_t column = 0; column < 18; ++column) {
      // A new face for each column, so that nothing carries over from the one before.
      const auto face = CButtonGraphic::CreateByStyle(style);
      const std::int32_t width = face->GetNaturalWidth();
      const std::int32_t height = face->GetNaturalHeight();
      // Centres the face on its grid point at its natural size, so faces of different sizes still
      // line up.
      const CPoint corner{105 + column * 50 - width / 2, y - height / 2};
      face->SetRect({corner.x, corner.y, corner.x + width, corner.y + height});
      face->SetState(static_cast<EIconState>(column / 3));
      face->SetValue(static_cast<EButtonValue>(column % 3));
      image.DrawGraphic(*face);
      if (style != kButtonStyle_Disclosure) {
        // Rectangle, state and value must be set before this, as the icon takes its place and its
        // state from the face.
        image.DrawPicture(icon.GetImage(face->GetState()), face->GetContentRect().GetTopLeft(), 0,
                          0, RoundNearest);
      }
      // Added after the icon, so a letter stands for face and icon together.
      looks.Add(image, face->GetRect());
    }
    EXPECT_EQ(looks.Take(), expected) << name;
    y += 40;
  }
  image.Save("look-buttons");
}

TEST_F(LookSheet, Frames) {
  const struct {
    const char* name;
    std::uint32_t kind;
  } frames[] = {{"Empty", kFrameEmpty},
                {"Primary group", kFramePrimaryGroup},
                {"Secondary group", kFrameSecondaryGroup},
                {"Solid dark", kFrameSolidDark},
                {"Solid grey", kFrameSolidGray},
                {"Solid light", kFrameSolidLight},
                {"Active border", kFrameActiveBorder},
                {"Dim border", kFrameDimBorder},
                {"Out 3D", kFrameOut3D},
                {"In 3D", kFrameIn3D},
                {"Scroller well", kFrameScrollerWell},
                {"Etched", kFrameEtched},
                {"Target ring", kFrameTargetRing},
                {"Placard", kFramePlacard},
                {"Left", kDividerLeft},
                {"Top", kDividerTop},
                {"Right", kDividerRight},
                {"Bottom", kDividerBottom},
                {"Left, right", kDividerLeftRight},
                {"Top, bottom", kDividerTopBottom}};
  // Five frames in a row, each in a cell of 130 by 60, and a strip of 50 below for the arrows.
  DrawnImage image(5 * 130 + 10, 4 * 60 + 50, kFace);
  Looks looks;
  int index = 0;
  for (const auto& [name, kind] : frames) {
    // Index 7 is column 2 of row 1, so its corner is at 270, 70.
    const CPoint p{10 + index % 5 * 130, 10 + index / 5 * 60};
    const CRect frame{p.x, p.y, p.x + 120, p.y + 30};
    image.DrawGraphic(CFrameGraphic(frame, kind));
    looks.Add(image, frame);
    // Lies below the 30 pixels of the frame, so the text has no part in the compared look.
    Label(image, name, {p.x + 60, p.y + 42});
    ++index;
  }
  // The dot is the empty frame, which leaves the background as it was. Both groups, both borders,
  // the etched frame and the placard share the look "a"; the solid frames, the 3D frames and the
  // six dividers each have their own.
  EXPECT_EQ(looks.Take(), ".aabcdaaefgahaijklmn");
  int x = 20;
  // Four directions in three states make twelve arrows. They stand 26 apart, with a wider gap
  // after each direction.
  for (std::uint32_t direction = 0; direction < 4; ++direction) {
    for (const EIconState look :
         {EIconState::kNormal, EIconState::kPressed, EIconState::kDisabled}) {
      const CRect arrow{x, 256, x + 18, 274};
      image.DrawGraphic(CPopupGraphic(arrow, direction, look));
      looks.Add(image, arrow);
      x += 26;
    }
    x += 20;
  }
  // Take has started the letters afresh, so these begin at "a" again. All twelve must differ.
  EXPECT_EQ(looks.Take(), "abcdefghijkl");
  image.Save("look-frames");
}

TEST_F(LookSheet, Icons) {
  struct Entry {
    std::string name;
    CIcon icon;
  };
  std::vector<Entry> icons;
  for (const char* name :
       {"TB_editPlane", "TB_createPlane", "TB_planeSelect", "TB_clonebrush", "TB_paintbrush",
        "TB_transform", "TB_eyedropper", "TB_measure", "TB_hand", "TB_zoom", "P_Info_Md",
        "ZoomBack", "ZoomMinus", "ZoomPlus"}) {
    // Loaded by resource name, unlike the icons added below, which come from the table of drawing
    // tools.
    icons.push_back({name, CIcon((std::string(name) + ".png").c_str())});
  }
  const auto add = [&]<typename Type>(const Type* entry, const char* name) {
    if constexpr (std::is_same_v<Type, CIcon>) {
      // An icon without a picture has no look to compare, so it is left out.
      // LibraryPicturesTest.cpp counts the empty ones.
      if (entry->GetWidth() > 0) icons.push_back({name, *entry});
    }
  };
// Expands the table once more, this time to collect icons; entries of other types do nothing in
// add.
#define ENTRY(Type, Name, ...) add(Tools().Get##Name(), #Name);
#include "framework/draw/DrawToolsTable.h"
#undef ENTRY

  constexpr int kColumns = 4;
  // Rounded up so that the last column may be short: 50 icons need 53 / 4 = 13 rows.
  const int rows = (static_cast<int>(icons.size()) + kColumns - 1) / kColumns;
  DrawnImage image(kColumns * 405, rows * 42 + 10, kFace);
  for (std::size_t i = 0; i < icons.size(); ++i) {
    // Fills the sheet column by column. With 13 rows, icon 14 is in column 1 and row 1, at left
    // 405 and y 67.
    const int left = static_cast<int>(i) / rows * 405;
    const int y = static_cast<int>(i) % rows * 42 + 25;
    Label(image, icons[i].name.c_str(), {left + 10, y}, kAlign_Left);
    Looks looks;
    for (std::uint32_t state = 0; state < kIconStateCount; ++state) {
      const CPicture picture = icons[i].icon.GetImage(static_cast<EIconState>(state));
      // Six states, 41 apart, centred on points from 165 to 370 within a column of 405, to the
      // right of the name.
      const CPoint corner{left + 165 + static_cast<int>(state) * 41 - picture.GetWidth() / 2,
                          y - picture.GetHeight() / 2};
      image.DrawPicture(picture, corner, 0, 0, RoundNearest);
      looks.Add(image, CRect{corner.x, corner.y, corner.x + picture.GetWidth(),
                             corner.y + picture.GetHeight()});
    }
    // At rest, pressed and hot may be alike; all that can't be used is pale. Masks have one look.
    const std::string look = looks.Take();
    // Letters follow the states normal, pressed, rollover and then the three pale ones. "abaccc"
    // thus means that only pressed stands out among the first three. As a look has six letters and
    // no space, the search below can match whole groups only.
    const std::string usual =
        icons[i].name.find("Fill") == std::string::npos ? "aaabbb aabccc abaccc abcddd" : "aaaaaa";
    EXPECT_NE(usual.find(look), std::string::npos) << icons[i].name << ' ' << look;
  }
  image.Save("look-icons");
}

TEST_F(LookSheet, Cursors) {
  const std::int32_t ids[] = {2000,  2002,  2003,  2004,  2005,  2006,  2007,  2008,  2009,
                              2010,  2011,  2012,  25000, 25001, 25005, 25006, 25008, 25009,
                              25010, 25021, 25022, 25030, 25031, 25046, 25048, 25066, 25056,
                              25057, 25058, 25059, 25060, 25061, 25062, 25063};
  // Nine cursors to a row and four rows, which gives 36 places for the 34 ids.
  DrawnImage image(9 * 90, 4 * 64 + 4, kFace);
  // Black and white cursors could vanish on one background and still show on the other, so both
  // are judged separately.
  Looks looks[2];  // on white and on dark
  int index = 0;
  for (const std::int32_t id : ids) {
    // Index 10 is column 1 of row 1, at 94, 68.
    const CPoint p{4 + index % 9 * 90, 4 + index / 9 * 64};
    ++index;
    image.FillRect({p.x, p.y, p.x + 40, p.y + 40}, CBrush(CColor(255, 255, 255)));
    image.FillRect({p.x + 40, p.y, p.x + 80, p.y + 40}, CBrush(CColor(46, 56, 74)));
    const CSystemCursor cursor(id);
    for (const int dark : {0, 1}) {
      // The cursor's 32 pixels sit 4 in from the edges of their 40 pixel half. The dark half
      // begins 40 further right.
      const CRect place{p.x + 4 + dark * 40, p.y + 4, p.x + 36 + dark * 40, p.y + 36};
      // The system treats cursors and icons alike here, so a cursor's handle can be drawn as an
      // icon.
      image.DrawIcon({cursor.GetHandle(), 32, 32}, place);
      looks[dark].Add(image, place);
    }
    Label(image, std::to_string(id).c_str(), {p.x + 40, p.y + 50});
  }
  // As many different letters as there are ids: no two cursors may look the same on either
  // background. A new id needs a new letter here.
  for (Looks& each : looks) EXPECT_EQ(each.Take(), "abcdefghijklmnopqrstuvwxyzABCDEFGH");
  image.Save("look-cursors");
}

// ---- Controls, put together from their pieces ----

// Lying or upright: along and across become x and y.
CRect Along(bool isUpright, const CPoint& p, int from, int to, int near, int far) {
  // At 12, 12 a piece from 35 to 38 along and 0 to 15 across is 47, 12, 50, 27 when lying and 12,
  // 47, 27, 50 when upright.
  return isUpright ? CRect{p.x + near, p.y + from, p.x + far, p.y + to}
                   : CRect{p.x + from, p.y + near, p.x + to, p.y + far};
}

TEST_F(LookSheet, Controls) {
  DrawnImage image(820, 330, kFace);
  // Fills the whole rectangle, so a picture one pixel wide can serve as a long middle piece.
  const auto put = [&](const CIcon* icon, EIconState state, const CRect& rect) {
    image.DrawPicture(icon->GetImage(state), rect);
  };
  // Shared by the bars, sliders, dials and buttons below. Each group ends with Take, so the
  // letters of the next begin at "a".
  Looks looks;

  // Scroll bars: the pieces in the order track, two buttons, start, middle and end of the thumb.
  const auto drawBar = [&](const CPoint& p, bool isUpright, int thickness, int button,
                           const CIcon* const(&pieces)[6], const CIcon* grip, EIconState state) {
    constexpr int kLength = 130;
    const auto place = [&](int from, int to) {
      return Along(isUpright, p, from, to, 0, thickness);
    };
    // The track runs between the buttons and stays normal, whatever the state of the other pieces.
    // It comes first because the thumb lies on it.
    put(pieces[0], EIconState::kNormal, place(button, kLength - button));
    put(pieces[1], state, place(0, button));
    put(pieces[2], state, place(kLength - button, kLength));
    // The thumb reaches from 35 to 80: two ends of 3 pixels, which is their natural size, and a
    // middle stretched to 39.
    put(pieces[3], state, place(35, 38));
    put(pieces[4], state, place(38, 77));
    put(pieces[5], state, place(77, 80));
    if (grip) {
      // For a thickness of 15 the middle is 7, so the grip covers 5 to 10 across. Along the bar 54
      // to 61 is the centre of the thumb, and both spans match the grip's 7 by 5 pixels.
      const int middle = thickness / 2;
      put(grip, state, Along(isUpright, p, 54, 61, middle - 2, middle + 3));
    }
    looks.Add(image, place(0, kLength));
  };
  // The compiler checks that there are six pieces but not their order, which drawBar relies on.
  const CIcon* const lying[] = {Tools().GetTSB1HTrackIcon(),    Tools().GetTSB1HBtnLeftIcon(),
                                Tools().GetTSB1HBtnRightIcon(), Tools().GetTSB1HThumbLeftIcon(),
                                Tools().GetTSB1HThumbMidIcon(), Tools().GetTSB1HThumbRightIcon()};
  const CIcon* const upright[] = {
      Tools().GetTSB1VTrackIcon(),    Tools().GetTSB1VBtnUpIcon(),
      Tools().GetTSB1VBtnDownIcon(),  Tools().GetTSB1VThumbTopIcon(),
      Tools().GetTSB1VThumbMidIcon(), Tools().GetTSB1VThumbBottomIcon()};
  const CIcon* const smallLying[] = {
      Tools().GetSBHBackgroundIcon(), Tools().GetSBHBtnLeftIcon(),  Tools().GetSBHBtnRightIcon(),
      Tools().GetSBHThumbLeftIcon(),  Tools().GetSBHThumbMidIcon(), Tools().GetSBHThumbRightIcon()};
  const CIcon* const smallUpright[] = {
      Tools().GetSBVBackgroundIcon(), Tools().GetSBVBtnUpIcon(),
      Tools().GetSBVBtnDownIcon(),    Tools().GetSBVThumbTopIcon(),
      Tools().GetSBVThumbMidIcon(),   Tools().GetSBVThumbBottomIcon()};
  int i = 0;
  // Lying bars are stacked downwards and upright ones sideways. A step of 22 leaves 7 pixels
  // between bars 15 thick.
  for (const EIconState state :
       {EIconState::kNormal, EIconState::kRollover, EIconState::kPressed}) {
    drawBar({12, 12 + i * 22}, false, 15, 14, lying, Tools().GetTSB1HGripIcon(), state);
    drawBar({160 + i * 22, 12}, true, 15, 14, upright, Tools().GetTSB1VGripIcon(), state);
    ++i;
  }
  // The small bars have no grip, hence the null pointer.
  drawBar({12, 90}, false, 9, 8, smallLying, nullptr, EIconState::kNormal);
  drawBar({12, 108}, false, 9, 8, smallLying, nullptr, EIconState::kPressed);
  drawBar({230, 12}, true, 9, 8, smallUpright, nullptr, EIconState::kNormal);
  // Letters go lying, upright, lying, upright through the three states, then come the three small
  // bars. All nine differ.
  EXPECT_EQ(looks.Take(), "abcdefghi");

  // Sliders of each look: how far the thumb reaches and where the groove lies across.
  const struct {
    const CPicture* groove[3];
    const CIcon* thumb;
    // back and forward are measured from the slider's position, the rest from the corner of its
    // box. The first thumb is 3 + 4 = 7 wide and 12 - 1 = 11 high, the natural size of its
    // picture. inset is where the groove begins and cap where its middle piece takes over.
    int back, forward, near, far, grooveNear, grooveFar, inset, cap;
  } sliders[] = {{{Tools().GetSliderGrooveLeftImage(), Tools().GetSliderGrooveHMidImage(),
                   Tools().GetSliderGrooveRightImage()},
                  Tools().GetSliderDnButtonSmIcon(),
                  3,
                  4,
                  1,
                  12,
                  3,
                  7,
                  4,
                  6},
                 {{Tools().GetSliderGrooveLeftImage(), Tools().GetSliderGrooveHMidImage(),
                   Tools().GetSliderGrooveRightImage()},
                  Tools().GetSliderDnButtonLgIcon(),
                  4,
                  5,
                  0,
                  16,
                  5,
                  9,
                  6,
                  8},
                 {{Tools().GetSlider2GrooveLeftImage(), Tools().GetSlider2GrooveHMidImage(),
                   Tools().GetSlider2GrooveRightImage()},
                  Tools().GetSlider2DnButtonIcon(),
                  4,
                  5,
                  0,
                  16,
                  6,
                  10,
                  3,
                  4},
                 {{Tools().GetSlider3GrooveLeftImage(), Tools().GetSlider3GrooveHMidImage(),
                   Tools().GetSlider3GrooveRightImage()},
                  Tools().GetSlider3DnButtonIcon(),
                  6,
                  7,
                  0,
                  12,
                  3,
                  9,
                  4,
                  7}};
  for (int row = 0; row < 4; ++row) {
    const auto& slider = sliders[row];
    // Stops before the disabled states, as slider thumbs carry pictures for normal, pressed,
    // rollover and inactive.
    for (std::uint32_t state = 0; state < 4; ++state) {
      const CPoint p{270 + static_cast<int>(state) * 130, 14 + row * 28};
      // Four edges bound three pieces. For the first slider they are 4, 6, 114 and 116, so the end
      // pieces are 2 wide and the middle takes the rest.
      const int starts[] = {slider.inset, slider.cap, 120 - slider.cap, 120 - slider.inset};
      for (int piece = 0; piece < 3; ++piece) {
        image.DrawPicture(*slider.groove[piece],
                          CRect{p.x + starts[piece], p.y + slider.grooveNear,
                                p.x + starts[piece + 1], p.y + slider.grooveFar});
      }
      // Drawn after the groove, so that it covers it at position 50.
      put(slider.thumb, static_cast<EIconState>(state),
          {p.x + 50 - slider.back, p.y + slider.near, p.x + 50 + slider.forward, p.y + slider.far});
      looks.Add(image, CRect{p.x, p.y, p.x + 120, p.y + 16});
    }
  }
  EXPECT_EQ(looks.Take(), "abcdefghijklmnop");

  // Tabs like cards, the front one over its neighbours.
  const CRect strip{12, 160, 392, 175};
  // Grey behind the tabs, and below it the page in the tabs' own colour. Tabs and icon bar are
  // added to no Looks, so they can be judged in the saved picture only.
  image.FillRect(strip, *Tools().GetGreyBrush());
  image.FillRect({12, 175, 392, 200}, *Tools().GetTabBrush());
  const CIcon* const back[] = {Tools().GetTb2BackLeftIcon(), Tools().GetTb2BackCenterIcon(),
                               Tools().GetTb2BackRightIcon()};
  const CIcon* const backFill[] = {Tools().GetTb2BackLeftFillIcon(),
                                   Tools().GetTb2BackCenterFillIcon(),
                                   Tools().GetTb2BackRightFillIcon()};
  const CIcon* const front[] = {Tools().GetTb2FrontLeftNoGripIcon(),
                                Tools().GetTb2FrontCenterIcon(), Tools().GetTb2FrontRightIcon()};
  const CIcon* const frontFill[] = {Tools().GetTb2FrontLeftFillIcon(),
                                    Tools().GetTb2FrontCenterFillIcon(),
                                    Tools().GetTb2FrontRightFillIcon()};
  const auto drawTab = [&](int left, int right, bool isFront, const char* title) {
    // Back tabs end at 174 and leave the white line below them visible. The front tab is one pixel
    // higher and covers the line, which joins it to the page.
    const int bottom = isFront ? 175 : 174;
    // The ends keep their natural widths of 17 and 28, and the middle takes what is left: 12 to
    // 112 splits at 29 and 84. A tab narrower than 45 would turn its middle piece inside out.
    const int edges[] = {left, left + 17, right - 28, right};
    for (int piece = 0; piece < 3; ++piece) {
      const CRect area{edges[piece], 160, edges[piece + 1], bottom};
      // The fill goes down first, through a mask in the shape of the tab, and the outline is drawn
      // over it. The other way round the fill could cover the outline.
      image.DrawPictureMask((isFront ? frontFill : backFill)[piece]->GetNormalImage(), area,
                            *Tools().GetTabBrush(), false);
      image.DrawPicture((isFront ? front : back)[piece]->GetNormalImage(), area);
    }
    image.DrawString(title, {left + 12, 172},
                     isFront ? *Tools().GetUISmallBoldFont() : *Tools().GetUISmallFont(),
                     kAlign_Left, kAnchor_Baseline);
  };
  // Has to come before the tabs, since the front one must paint over it.
  image.FillRect({12, 174, 392, 175}, *Tools().GetWhiteBrush());
  drawTab(188, 288, false, "Measure");
  drawTab(12, 112, false, "Planes");
  // Last, because from 88 to 212 it overlaps both neighbours, which end at 112 and begin at 188.
  drawTab(88, 212, true, "Perspective");
  const CRect option{355, 162, 392, 175};
  image.DrawPictureMask(Tools().GetTb2FlyoutShapeFillIcon()->GetNormalImage(), option,
                        *Tools().GetTabBrush(), false);
  put(Tools().GetTb2FlyoutShapeIcon(), EIconState::kNormal, option);
  put(Tools().GetTb2OptionFlyoutIcon(), EIconState::kNormal, {377, 164, 390, 175});

  // The icon bar.
  image.DrawPicture(*Tools().GetIconTabFillTopImage(), CRect{412, 160, 602, 185});
  image.DrawPicture(*Tools().GetIconTabFillBottomImage(), CRect{412, 185, 602, 200});
  for (int tab = 0; tab < 4; ++tab) {
    // The second tab is shown as the chosen one. Boxes are 22 wide and 24 apart.
    put(Tools().GetIconTabBoxIcon(), tab == 1 ? EIconState::kPressed : EIconState::kNormal,
        {416 + tab * 24, 161, 438 + tab * 24, 183});
    const CIcon* const icons[] = {Tools().GetEyeIcon(), Tools().GetFolderOpenIcon(),
                                  Tools().GetNewIcon(), Tools().GetTrashIcon()};
    // The point is the centre of the box, and the two halves place the picture's own centre there,
    // so icons of different sizes need no offsets.
    image.DrawPicture(icons[tab]->GetNormalImage(), {427 + tab * 24, 172}, 0.5, 0.5, Floor);
  }
  put(Tools().GetIconTabFlyoutIcon(), EIconState::kNormal, {586, 189, 600, 196});

  // The dials, the fly-out button, the zoom buttons and the palette.
  for (const EIconState state : {EIconState::kNormal, EIconState::kInactive}) {
    const int x = state == EIconState::kNormal ? 630 : 675;
    put(Tools().GetDialIcon(), state, {x, 162, x + 36, 198});
    // The hub's 3 pixels sit in the middle of the dial's 36, and the pointer starts from there, so
    // it is drawn last.
    put(Tools().GetDialHubIcon(), state, {x + 17, 179, x + 20, 182});
    image.DrawLine(x + 18, 180, x + 30, 168, CPen(CColor(85, 85, 85)));
    looks.Add(image, CRect{x, 162, x + 36, 198});
  }
  EXPECT_EQ(looks.Take(), "ab");
  for (std::uint32_t state = 0; state < kIconStateCount; ++state) {
    const int x = 12 + static_cast<int>(state) * 26;
    const auto look = static_cast<EIconState>(state);
    put(Tools().GetZEPFlyoutIcon(), look, {x, 220, x + 18, 233});
    const int left = 190 + static_cast<int>(state) * 50;
    // The back picture stays normal in all states; only the minus and plus signs on it change.
    image.DrawPicture(CIcon("ZoomBack.png").GetNormalImage(), CRect{left, 218, left + 38, 236});
    image.DrawPicture(CIcon("ZoomMinus.png").GetImage(look), {left + 11, 226}, 0.5, 0.5, Floor);
    image.DrawPicture(CIcon("ZoomPlus.png").GetImage(look), {left + 28, 226}, 0.5, 0.5, Floor);
    looks.Add(image, CRect{x, 220, x + 18, 233});
    looks.Add(image, CRect{left, 218, left + 38, 236});
  }
  // Two letters for each state, fly-out first and zoom buttons second. Normal, pressed and
  // rollover differ throughout, while the last three states share "gh".
  EXPECT_EQ(looks.Take(), "abcdefghghgh");
  int x = 12;
  for (const char* tool : {"editPlane", "createPlane", "planeSelect", "clonebrush", "paintbrush",
                           "transform", "eyedropper", "measure", "hand", "zoom"}) {
    const CIcon icon((std::string("TB_") + tool + ".png").c_str());
    // One face serves all three rows, so each round must set rectangle, state and value again.
    CToolButtonGraphic face;
    for (int row = 0; row < 3; ++row) {
      face.SetRect({x, 250 + row * 25, x + 25, 271 + row * 25});
      face.SetState(row == 1   ? EIconState::kRollover
                    : row == 2 ? EIconState::kDisabled
                               : EIconState::kNormal);
      // Only the first tool, at x = 12, is on, and only in the top row. All other faces are off.
      face.SetValue(row == 0 && x == 12 ? kOn : kOff);
      image.DrawGraphic(face);
      image.DrawPicture(icon.GetImage(face.GetState()), {x + 1, 251 + row * 25}, 0, 0, Floor);
      looks.Add(image, face.GetRect());
    }
    x += 30;
  }
  // Ten tools in three rows give 30 looks, all different: a to z, then A to D.
  EXPECT_EQ(looks.Take(), "abcdefghijklmnopqrstuvwxyzABCD");
  image.Save("look-controls");
}

TEST_F(LookSheet, About) {
  DrawnImage image(400, 350, kFace);
  image.DrawBitmap(CBitmap(16000), CRect{0, 0, 400, 350});
  const CRect title{13, 220, 387, 240};
  const CRect text{13, 250, 387, 342};
  const CRect version{100, 190, 387, 210};
  Looks looks;
  // Takes all three places each time, so that text drawn into one place shows up if it spills into
  // another.
  const auto look = [&] {
    for (const CRect& place : {title, text, version}) looks.Add(image, place, 0);
  };
  look();
  image.DrawTextInRect("Quadrane", title, *Tools().GetUILargeBoldFont(), kAlign_Center,
                       kAlign_Center);
  look();
  image.DrawTextBox("The power tool for images with perspective.", text, *Tools().GetUISmallFont(),
                    kAlign_Center);
  look();
  image.DrawTextInRect("1.0", version, *Tools().GetUISmallFont(), kAlign_Right, kAlign_Top);
  look();
  // Four looks at three places: abc, dbc, dec, def. The first is the bare picture, and after that
  // each text changes its own place and leaves the other two as they were.
  EXPECT_EQ(looks.Take(), "abcdbcdecdef");
  image.Save("look-about");
}

}  // namespace
