// The faces of buttons.
//
// A button keeps one, and before each drawing tells it where and in which state:
//
//   face->SetRect(bounds);
//   face->SetState(enabled, windowActive, pressed, rollover);
//   face->SetValue(kOn);
//   port.DrawGraphic(*face);
//
// In a window with visual styles the faces are those of the style's tool bars.
#pragma once

#include <cstdint>
#include <memory>

#include "framework/draw/CGraphic.h"
#include "framework/draw/CIcon.h"
#include "framework/foundation/CString.h"
#include "framework/foundation/Geometry.h"

namespace Vantor {

enum EButtonValue : std::uint32_t { kOff = 0, kOn = 1, kNeutral = 2 };  // neutral: some are on

// The layout language's names of the looks.
enum EButtonStyle : std::int32_t {
  kButtonStyle_Default = 0,
  kButtonStyle_Bevel = 1,
  kButtonStyle_Push = 2,
  kButtonStyle_Check = 3,
  kButtonStyle_Radio = 4,
  kButtonStyle_Round = 5,
  kButtonStyle_SmallCheck = 6,
  kButtonStyle_SmallRadio = 7,
  kButtonStyle_SmallRound = 8,
  kButtonStyle_Disclosure = 9,
  kButtonStyle_Tool = 10,
  kButtonStyle_None = 11
};

class CButtonGraphic : public CGraphic {
 public:
  // An unknown name or style gives the plain face. A layout may name both: the class wins.
  static std::unique_ptr<CButtonGraphic> CreateByName(const CString& className);
  static std::unique_ptr<CButtonGraphic> CreateByStyle(std::int32_t style);
  static std::unique_ptr<CButtonGraphic> CreateForView(const CString& className,
                                                       std::int32_t style);

  // How far a look reaches beyond the frame that the layout gives the button.
  static CRect GetOutsetsForStyle(std::int32_t style);
  static CRect GetOutsetsForView(const CString& className, std::int32_t style);

  const CRect& GetRect() const { return rect_; }
  void SetRect(const CRect& rect) { rect_ = rect; }
  EIconState GetState() const { return state_; }
  void SetState(EIconState state) { state_ = state; }
  void SetState(bool enabled, bool windowActive, bool pressed, bool rollover);
  EButtonValue GetValue() const { return value_; }
  void SetValue(EButtonValue value) { value_ = value; }

  void Draw(CSystemPort& port) const override;

  // Where the label or icon goes, and how far that is from the edges.
  virtual CRect GetContentRect() const;
  virtual CRect GetInsets() const { return {2, 2, 2, 3}; }
  virtual CRect GetOutsets() const { return {}; }

  // Of a face around a content of the default size.
  std::int32_t GetNaturalWidth() const;
  std::int32_t GetNaturalHeight() const;
  virtual std::int32_t GetDefaultWidth() const { return 22; }
  virtual std::int32_t GetDefaultHeight() const { return 18; }

  // Whether something of what lies behind the face shows through: it must be drawn first.
  virtual bool IsTransparent() const { return false; }

 protected:
  // One for each state and value. Those not defined by a look are drawn as the one named here.
  virtual void DrawNormalOff(CSystemPort& port) const;
  virtual void DrawNormalOn(CSystemPort& port) const;
  virtual void DrawNormalMixed(CSystemPort& port) const { DrawNormalOn(port); }
  virtual void DrawPressedOff(CSystemPort& port) const;
  virtual void DrawPressedOn(CSystemPort& port) const { DrawPressedOff(port); }
  virtual void DrawPressedMixed(CSystemPort& port) const { DrawPressedOn(port); }
  virtual void DrawRolloverOff(CSystemPort& port) const;
  virtual void DrawRolloverOn(CSystemPort& port) const;
  virtual void DrawRolloverMixed(CSystemPort& port) const { DrawRolloverOn(port); }
  virtual void DrawInactiveOff(CSystemPort& port) const;
  virtual void DrawInactiveOn(CSystemPort& port) const;
  virtual void DrawInactiveMixed(CSystemPort& port) const { DrawInactiveOn(port); }
  virtual void DrawDisabledOff(CSystemPort& port) const { DrawInactiveOff(port); }
  virtual void DrawDisabledOn(CSystemPort& port) const { DrawInactiveOn(port); }
  virtual void DrawDisabledMixed(CSystemPort& port) const { DrawInactiveMixed(port); }
  virtual void DrawDisabledInactiveOff(CSystemPort& port) const { DrawDisabledOff(port); }
  virtual void DrawDisabledInactiveOn(CSystemPort& port) const { DrawDisabledOn(port); }
  virtual void DrawDisabledInactiveMixed(CSystemPort& port) const { DrawDisabledMixed(port); }

  // The visual style's tool-bar button; false without one, and nothing is drawn.
  bool DrawThemed(CSystemPort& port, std::int32_t state) const;

 private:
  CRect rect_;
  EIconState state_ = EIconState::kNormal;
  EButtonValue value_ = kOff;
};

// Has an edge in every state. The content moves when it is pressed.
class CBevelButtonGraphic : public CButtonGraphic {
 public:
  CRect GetContentRect() const override;
  CRect GetInsets() const override { return {2, 2, 2, 2}; }
  std::int32_t GetDefaultWidth() const override { return 23; }
  std::int32_t GetDefaultHeight() const override { return 19; }

 protected:
  void DrawNormalOff(CSystemPort& port) const override;
  void DrawNormalOn(CSystemPort& port) const override;
  void DrawRolloverOff(CSystemPort& port) const override { DrawNormalOff(port); }
  void DrawRolloverOn(CSystemPort& port) const override { DrawNormalOn(port); }
  void DrawInactiveOff(CSystemPort& port) const override;
  void DrawInactiveOn(CSystemPort& port) const override { DrawInactiveOff(port); }
};

// The plain face with the bevelled one's sizes.
class CToolButtonGraphic : public CButtonGraphic {
 public:
  CRect GetContentRect() const override;
  CRect GetInsets() const override { return {2, 2, 2, 2}; }
  std::int32_t GetDefaultWidth() const override { return 23; }
  std::int32_t GetDefaultHeight() const override { return 19; }
};

// Only a place for the content.
class CEmptyButtonGraphic : public CButtonGraphic {
 public:
  void Draw(CSystemPort&) const override {}
  CRect GetInsets() const override { return {2, 2, 2, 2}; }
  bool IsTransparent() const override { return true; }
};

// Opens and closes a part of a window: a chevron that points down while off, up while on.
class CDisclosureButtonGraphic : public CButtonGraphic {
 public:
  CRect GetInsets() const override { return {1, 1, 1, 1}; }
  std::int32_t GetDefaultWidth() const override;
  std::int32_t GetDefaultHeight() const override;
  bool IsTransparent() const override;

 protected:
  void DrawNormalOff(CSystemPort& port) const override;
  void DrawNormalOn(CSystemPort& port) const override;
  void DrawPressedOff(CSystemPort& port) const override;
  void DrawPressedOn(CSystemPort& port) const override;
  void DrawRolloverOff(CSystemPort& port) const override;
  void DrawRolloverOn(CSystemPort& port) const override;
  void DrawInactiveOff(CSystemPort& port) const override;
  void DrawInactiveOn(CSystemPort& port) const override;

 private:
  void DrawChevron(CSystemPort& port, bool pointsUp) const;
};

}  // namespace Vantor
