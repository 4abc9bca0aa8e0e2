// What all sliders that the user drags have in common, straight or round: the value, the hover and
// the drag with its messages. A subclass says where the thumb is and draws it.
//
// The thumb's place is a number along the way that it can go: pixels, or degrees of a dial.
//
// A drag sends kValueChangeBegins, kValueChanging for each change, kValueCommitted if the value is
// another one than before, and kValueChangeEnds. While the mouse is far off, the slider shows and
// sends the value that it had before. A press beside the slider's active area begins the drag when
// the mouse comes there.
#pragma once

#include "framework/panes/CPane.h"
#include "framework/panes/CSliderControl.h"

namespace Vantor {

class CDragSlider : public CPane, public CSliderControl {
 public:
  enum Flag : std::uint32_t {
    kActive = 1,   // the mouse was pressed in the active area, or has come there since
    kFollows = 2,  // and the thumb follows it: the pressed look
    kRollover = 4,
    kDragging = 8,
  };
  struct State {
    std::uint32_t flags = 0;
    CNumber value = 0;
    double place = 0;  // of the thumb while it is dragged

    bool operator==(const State&) const = default;
  };

  CDragSlider(CView* parent, CViewParams& params);
  CDragSlider(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
              CObjID id, const CNumber& value, const CNumber& minimum, const CNumber& maximum);

  void SetID(CObjID id) override { CPane::SetID(id); }
  CObjID GetID() const override { return CPane::GetID(); }
  void SetValues(const CNumber& value, const CNumber& minimum, const CNumber& maximum) override;

  // Change the value as a key does, and tell it.
  void Step(const CNumber& delta);
  void StepBack(const CNumber& delta) { Step(-delta); }

  // Draws what the new state changes.
  State GetState() const { return {flags_, GetValue(), place_}; }
  void SetState(const State& state, bool redrawNow);
  double GetThumbPlace() const;
  bool IsPressed() const { return flags_ & kFollows; }
  bool IsRollover() const { return flags_ & kRollover; }

  virtual bool HitThumb(const CPoint&) const { return false; }  // a drag keeps hold of it there
  virtual bool HitTrack(const CPoint& p) const = 0;             // the active area
  virtual bool WithinSlop(const CPoint&) const { return true; }
  virtual double PointToPlace(const CPoint& p) const = 0;
  virtual double PinPlace(double place) const = 0;
  virtual double ValueToPlace(const CNumber& value) const = 0;
  virtual CNumber PlaceToValue(double place) const = 0;
  virtual CNumber PinValue(const CNumber& value) const;

  void MouseEnter(const CEventInfo& event) override;
  void MouseWithin(const CEventInfo& event) override { MouseEnter(event); }
  void MouseLeave() override;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;
  void HandleContextDown(const CMouseButtonEvent& event) override { HandlePrimaryDown(event); }

 protected:
  // What looks different when the thumb has gone from one place to the other.
  virtual CRegion GetMovedRegion(double /*from*/, double /*to*/) const { return GetRegion(); }

  // Assigns a value that the user has chosen otherwise than by a drag, and tells it with this code.
  void ChangeValue(const CNumber& value, std::uint32_t code);

 private:
  void SetFlag(Flag flag, bool on);

  std::uint32_t flags_ = 0;
  double place_ = 0;
};

}  // namespace Vantor
