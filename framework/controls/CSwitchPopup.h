// A pop-up menu with the titles of a switch pane's cases. A choice shows that case.
//
// The titles are read when the window's views are complete. The menu doesn't follow what others do
// to the pane: whoever changes it calls FillItems or SyncCase.
#pragma once

#include "framework/panes/CRadioPopup.h"

namespace Vantor {

class CSwitchPane;

class CSwitchPopup : public CRadioPopup {
 public:
  CSwitchPopup(CView* parent, CViewParams& params);
  ~CSwitchPopup() override { Dispose(); }

  virtual CSwitchPane* GetSwitchPane() const;  // null: there is none
  virtual CObjID GetCurrentCaseID() const;
  virtual void SelectCaseID(CObjID id);
  virtual std::uint32_t GetCurrentCaseIndex() const;  // from 1; 0 for none
  virtual void SelectCaseIndex(std::uint32_t index);

  virtual void FillItems();
  virtual void SyncCase() { SetValue(GetCurrentCaseIndex(), false); }
  void FinishCreate() override;

 protected:
  void SendSelectionMessage(std::uint32_t start, std::uint32_t former, std::uint32_t present,
                            bool tracking, bool post) override;

 private:
  CObjID switchID_;
};

template <>
class CPaneBuilder<CSwitchPopup> : public CPaneBuilder<CRadioPopup> {
 public:
  using CPaneBuilder<CRadioPopup>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
