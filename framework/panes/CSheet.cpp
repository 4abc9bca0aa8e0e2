/*
 * Lets a scrolling pane edit text in place, in a field that StartEdit creates as a subview.
 * EndEdit only hides and disables the field; it is deleted at a later StartEdit, because it may
 * still be in the middle of its own message. Scrolling, resizing, deactivation and a change of
 * keyboard target all end the edit. Calls into the field can delete it or the sheet, so a
 * CViewWatch is asked before either is used again.
 */
#include "framework/panes/CSheet.h"

#include <algorithm>

#include "framework/draw/CSystemPort.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/menus/CMenu.h"

namespace Vantor {
namespace {

const CPaneBuilder<CSheet> builder("CSheet");

constexpr std::uint32_t kUsualBinding = kBind_Sizeable | kBind_Scrollable | kBind_LimitTopLeft;

}  // namespace

CSheet::CSheet(CView* parent, CViewParams& params)
    : CSheet(parent, params, params.GetFrameInterior(parent),
             params.GetViewOptions(kView_ContextClick), params.GetViewBinding(kUsualBinding),
             params.GetViewBoundsWidth(0), params.GetViewBoundsHeight(0),
             params.GetViewID(CObjID())) {}

// Whatever the layout says, kView_DrawParts is taken out and kView_InvalidOnActivate put in.
CSheet::CSheet(CView* parent, CViewParams& params, const CRect& frame, std::uint32_t options,
               std::uint32_t binding, std::int32_t imageWidth, std::int32_t imageHeight, CObjID id)
    : CScrollPane(parent, params, frame, (options & ~kView_DrawParts) | kView_InvalidOnActivate,
                  binding, imageWidth, imageHeight, id) {}

CView* CPaneBuilder<CSheet>::Build(CView* parent, CViewParams& params) {
  return new CSheet(parent, params);  // the parent owns it
}

void CSheet::Dispose() {
  // Cleared first, so that an EndEdit reached during the base's teardown returns at once.
  editField_ = nullptr;
  CScrollPane::Dispose();
}

// Editing in place

CEditString* CSheet::GetActiveEditField() const {
  const bool editing = editField_ && editField_->IsShown() && editField_->IsEnabledNow();
  return editing ? editField_ : nullptr;
}

CEditString* CSheet::StartEdit(const CRect& area, const CFont& font, const CString& text,
                               std::int32_t align, bool takesKeyboard) {
  EndEdit();
  // EndEdit leaves the pointer set, so it is dropped here before the old field may be deleted.
  editField_ = nullptr;
  DeleteFormerFields();
  editField_ = MakeEditField(area, font, align);
  if (!editField_) return nullptr;
  editField_->Enable();
  editField_->SetText(text);
  editField_->Show();
  RedrawAll();
  if (takesKeyboard) {
    // Taking the keyboard runs other code that may delete the field; the caller then gets null,
    // not a dead pointer.
    const CViewWatch watch(editField_);
    editField_->SwitchTarget(false);
    if (!watch.IsAlive()) return nullptr;
    editField_->SelectAll();
  }
  return editField_;
}

// One that is just ending, or whose own message has brought us here, stays hidden until the next
// time.
void CSheet::DeleteFormerFields() {
  // An EndEdit further up the call stack is still using its field.
  if (endings_ > 0) return;
  // Counts down, because a deleted field leaves the list and shifts those behind it.
  for (std::uint32_t i = CountSubviews(); i-- > 0;) {
    auto* field = dynamic_cast<CEditString*>(GetSubview(i));
    if (field && field->GetID() == kSheetEditField && !field->IsTelling()) delete field;
  }
}

CEditString* CSheet::MakeEditField(const CRect& area, const CFont& font, std::int32_t align) {
  const CRect& all = GetBounds();
  // One pixel wider at the left, right and bottom, to match the {1, 0, 1, 1} below: {10, 20, 110,
  // 36} becomes {9, 20, 111, 37}. Clamping keeps the frame within the sheet.
  const CRect frame = {std::clamp(area.left - 1, all.left, all.right),
                       std::clamp(area.top, all.top, all.bottom),
                       std::clamp(area.right + 1, all.left, all.right),
                       std::clamp(area.bottom + 1, all.top, all.bottom)};
  return new CEditString(  // this view owns it
      this, frame, kView_Invisible | kView_Disabled, kBind_FixedTopLeft, kSheetEditField,
      {1, 0, 1, 1}, kEdit_NoFrame, font, align, 0);
}

// Also when the sheet itself is hidden or disabled, and so the field is already.
void CSheet::EndEdit() {
  if (!editField_) return;
  const CViewWatch watch(this);
  CEditString* field = editField_;
  const CViewWatch fieldWatch(field);
  // A counter and not a flag, since hiding the field may change the target and bring us here
  // again. If the sheet is gone by the end, the counter is gone with it and must not be touched.
  ++endings_;
  field->Hide();
  if (fieldWatch.IsAlive()) field->Disable();
  if (watch.IsAlive()) --endings_;
}

bool CSheet::HandleEditKey(const CKeyboardMessage& message) {
  CEditString* field = GetActiveEditField();
  if (!field || !field->IsActive() || !message.IsEnter()) return false;
  const CViewWatch watch(this);
  // If the sheet dies on the way, the key counts as handled.
  return field->IsOnDuty() && (field->PassTargetUp(false) || !watch.IsAlive());
}

// Elsewhere than in the field, which gives the keyboard up even if the sheet doesn't take it.
void CSheet::HandleMouseDown(const CMouseButtonEvent& event) {
  const CViewWatch watch(this);
  if (CEditString* field = GetActiveEditField()) field->PassTargetUp(SupressesSurrenders());
  if (watch.IsAlive()) CScrollPane::HandleMouseDown(event);
}

void CSheet::RemoveSubview(CView* view) {
  // Forgets the field whoever removes it, so the pointer can't outlive it.
  if (view == editField_) editField_ = nullptr;
  CScrollPane::RemoveSubview(view);
}

void CSheet::ResizeWithParent(const CRect& delta) {
  CScrollPane::ResizeWithParent(delta);
  EndEdit();
}

void CSheet::Deactivate() {
  CScrollPane::Deactivate();
  EndEdit();
}

void CSheet::OnDutyEnd() {
  CScrollPane::OnDutyEnd();
  EndEdit();
}

// Within the sheet: to itself, or to another subview.
void CSheet::OnTargetChanged() {
  CScrollPane::OnTargetChanged();
  // The field's own gain of the keyboard in StartEdit also comes through here and must not end the
  // edit.
  if (GetSubTarget() != editField_) EndEdit();
}

// The field's pixels have moved with the others.
bool CSheet::DidScrollHook(std::int32_t dx, std::int32_t dy) {
  // Asked before EndEdit, after which the answer would be no.
  const bool wasEditing = IsEditing();
  EndEdit();
  return CScrollPane::DidScrollHook(dx, dy) || wasEditing;
}

// For the sheets

bool CSheet::ShowMenu(CMenu& menu, const CMouseButtonEvent& event, const CPoint& place) {
  const CViewWatch watch(this);
  CMouseButtonEvent onScreen = event;
  onScreen.location = LocalToScreen(place);
  menu.PopUp(this, onScreen, 0, 0);
  // False means that the sheet was deleted while the menu was up, and the caller must not use it
  // any more.
  return watch.IsAlive();
}

void CSheet::EraseBackground(const CRegion& region) {
  CPoint origin;
  GetPort()->FillRegion(region, *GetBackgroundBrush(origin));
}

void CSheet::RefreshVisible(const CRect& rect, bool now) {
  // Clipped to the bounds, so a rectangle scrolled out of sight causes no refresh.
  const CRect visible = rect.Intersect(GetBounds());
  if (IsShown() && !visible.IsEmpty()) RefreshInContent(visible, now);
}

}  // namespace Vantor
