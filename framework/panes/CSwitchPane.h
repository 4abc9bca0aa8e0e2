// Shows one of several cases: those of its subviews that are CCasePanes. A case is known by its
// identifier, or by its number among them, from 1 on; 0 is none.
#pragma once

#include "framework/panes/CCasePane.h"

namespace Vantor {

class CSwitchPane : public CPane {
 public:
  CSwitchPane(CView* parent, CViewParams& params);

  virtual std::uint32_t CountCases() const;
  virtual CCasePane* GetCaseByIndex(std::uint32_t index) const;  // null: no such case
  virtual CCasePane* FindCase(CObjID id) const;
  virtual CCasePane* GetCurrentCase() const { return FindCase(currentCase_); }
  virtual CObjID GetCurrentCaseID() const { return currentCase_; }
  virtual void SetCurrentCase(CObjID id);  // any other identifier hides them all

  // Positions are indexes, unless a subclass shows its cases in another order.
  virtual CCasePane* GetCaseAtPosition(std::uint32_t position) const;
  virtual CObjID GetCaseIDAt(std::uint32_t position) const;
  virtual std::uint32_t GetCasePosition(CObjID id) const;
  virtual std::uint32_t GetCurrentCasePosition() const { return GetCasePosition(currentCase_); }
  virtual void SetCurrentCaseAtPosition(std::uint32_t position);
  virtual std::uint32_t IndexToPosition(std::uint32_t index) const { return index; }
  virtual std::uint32_t PositionToIndex(std::uint32_t position) const { return position; }

  void FinishCreate() override { SetCurrentCase(currentCase_); }

 private:
  std::vector<CCasePane*> GetCases() const;

  CObjID currentCase_;
};

template <>
class CPaneBuilder<CSwitchPane> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
