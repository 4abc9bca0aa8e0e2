// Panels of a docking arrangement that does not exist yet: what layouts can make of them by itself.
#pragma once

#include "framework/panes/CPane.h"

namespace Vantor {

// A panel for a tab dock. It stays hidden until somebody shows it. Without an identifier of its own
// it has one of the block kTabPane, by its index.
class CTabPane : public CPane {
 public:
  CTabPane(CView* parent, CViewParams& params);

  std::uint32_t GetIndex() const { return index_; }
  void SetIndex(std::uint32_t index);

 private:
  std::uint32_t index_ = 0;
};

// What encloses docked content, whoever it is.
class CTabEnclosure {
 public:
  virtual CPane* GetPane() = 0;
  virtual std::uint32_t GetIndex() const = 0;
  virtual bool KeepsContentLayout() const { return false; }

 protected:
  ~CTabEnclosure() = default;
};

// An enclosure that is still empty: an area in the colour of the workspace.
class CTabEnclosurePane : public CPane, public CTabEnclosure {
 public:
  CTabEnclosurePane(CView* parent, CViewParams& params);

  CPane* GetPane() override { return this; }
  std::uint32_t GetIndex() const override { return index_; }
  void Draw(const CDrawRequest& request) override;

 private:
  std::uint32_t index_;
};

template <>
class CPaneBuilder<CTabPane> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void RegisterConstants(CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

template <>
class CPaneBuilder<CTabEnclosurePane> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  void ResolveSize(CWindow* context, CViewParams& params) override;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
