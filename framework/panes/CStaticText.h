// A label: one text, in one line or wrapped.
//
// It may serve another view, named by its identifier. With a hot key the letter after "&" gives
// that view the keyboard. With a scrub target a drag on the label changes that field's number.
#pragma once

#include "framework/draw/CFont.h"
#include "framework/draw/TextStyle.h"
#include "framework/panes/CPane.h"

namespace Vantor {

enum EStaticOption : std::uint32_t {
  kStatic_NoOptions = 0,
  kStatic_Wrap = 1,
  kStatic_GroupTitle = 2,  // in the colour of the titles of group boxes
};

class CStaticText : public CPane {
 public:
  CStaticText(CView* parent, CViewParams& params);
  CStaticText(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
              CObjID id, const CString& text, const CFont& font,
              std::int32_t alignX = kAlign_Default, std::int32_t alignY = kAlign_Default,
              std::uint32_t staticOptions = kStatic_NoOptions);
  ~CStaticText() override { Dispose(); }

  const CString& GetText() const { return text_; }

  // `now` draws it at once. Texts may be localisable.
  void SetText(const CString& text, bool now);
  void SetFont(const CFont& font, bool now);
  void SetAlignX(std::int32_t align, bool now);
  void SetAlignY(std::int32_t align, bool now);
  void SetTrim(std::int32_t trim, bool now);  // where a line that is too long is shortened
  void SetHotKeyID(CObjID id, bool now);
  void SetScrubID(CObjID id, bool now);
  void SetWrap(bool wrap, bool now);
  void SetGroupTitle(bool on, bool now);

  CObjID GetHotKeyID() const { return hotKeyID_; }
  CObjID GetScrubID() const { return scrubID_; }
  CPane* FindHotKeyTarget() const { return FindTarget(hotKeyID_); }
  CPane* FindScrubTarget() const { return FindTarget(scrubID_); }
  bool CanScrubTarget() const;

  const CFont* GetFont() const override { return &font_; }
  CPoint GetMinSize() const override;
  void Draw(const CDrawRequest& request) override;
  void AdjustCursor(const CEventInfo& event) override;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override;
  bool HandleMnemonic(const CKeyboardMessage& message) override;

  bool TrackStart(CViewTracker& tracker) override;
  bool TrackMove(CViewTracker& tracker, bool moved, bool modifiersChanged) override;
  bool TrackIdle(CViewTracker& tracker, const CEventInfo& event) override;
  void TrackEnd(CViewTracker& tracker, bool aborted) override;

 private:
  CPane* FindTarget(CObjID id) const;
  void ScrubTarget(const CViewTracker& tracker, std::int32_t amount, std::uint32_t phase) const;
  TextStyle GetTextStyle() const { return hotKeyID_.IsNull() ? 0U : TextStyle{kTextMnemonics}; }
  void UpdateMnemonic();
  CPoint Measure(std::int32_t width) const;

  CString text_;
  CFont font_;
  std::int32_t alignX_;
  std::int32_t alignY_;
  std::int32_t trim_ = kTrim_None;
  CObjID hotKeyID_;
  CObjID scrubID_;
  bool wrap_;
  bool groupTitle_;

  mutable CPoint naturalSize_;
  mutable std::int32_t measuredWidth_ = -1;  // what the size was found for; -1: nothing yet
};

template <>
class CPaneBuilder<CStaticText> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
