// Panels of a docking arrangement, and what they ask of the rest of it: docks and hosts are the
// program's to write. Without them the panes stand on their own.
#pragma once

#include <memory>

#include "framework/panes/CPane.h"

namespace Vantor {

class CTabPane;

// The pane that tab panes lie in: their parent. One of them at a time is current.
class CTabDock {
 public:
  virtual CRect GetPanelRect(std::int32_t width, std::int32_t height) const = 0;
  virtual CTabPane* GetCurrentPanel() const = 0;
  virtual void SetCurrentPanel(CTabPane* panel) = 0;
  virtual void UpdateTabs() = 0;               // another panel is current now
  virtual bool ReportsPanelSizes() const = 0;  // when they change with the dock
  virtual bool KeepsPanelHeights() const = 0;  // only widths are reported

 protected:
  ~CTabDock() = default;
};

// Keeps the size and the number of one panel. The build that makes the panel names it; see
// CViewParams.
class CTabHost {
 public:
  virtual std::uint32_t GetIndex() const = 0;
  virtual void SetIndex(std::uint32_t index) = 0;
  virtual CPoint GetSize() const = 0;
  virtual void SetSize(const CPoint& size) = 0;
  virtual void SetSizes(const CPoint& size, const CPoint& minimum, const CPoint& maximum) = 0;
  virtual void SetPanel(CTabPane* panel) = 0;  // null: it has gone

 protected:
  ~CTabHost() = default;
};

// A panel for a tab dock. It stays hidden until somebody shows it. Without an identifier of its own
// it has one of the block kTabPane, by its index.
class CTabPane : public CPane {
 public:
  CTabPane(CView* parent, CViewParams& params);
  ~CTabPane() override { Dispose(); }

  void SetDock(CTabDock* dock) { dock_ = dock; }  // null: it is in none any more
  std::uint32_t GetIndex() const { return index_; }
  void SetIndex(std::uint32_t index);
  void Select();      // makes it the dock's current panel
  void ReportSize();  // to the host

  void ResizeWithParent(const CRect& delta) override;

 protected:
  void Dispose() override;

 private:
  void StoreIndex(std::uint32_t index);

  CTabDock* dock_;
  CTabHost* host_;
  std::uint32_t index_ = 0;
};

// What an enclosure has in it: a pane, as a rule.
class CTabContent {
 public:
  virtual ~CTabContent() = default;
  virtual void LayOut() = 0;  // the enclosure has another size
};

// What encloses docked content, whoever it is.
class CTabEnclosure {
 public:
  virtual CTabHost* GetHost() const = 0;  // null: none
  virtual CTabContent* GetContent() const = 0;
  virtual CPane* GetPane() = 0;
  virtual CWindow* GetWindow() { return GetPane()->GetWindow(); }
  virtual std::uint32_t GetIndex() const = 0;
  virtual CPoint GetSize();
  virtual bool KeepsContentLayout() const { return false; }

  // What has happened to it.
  virtual void Docked() {}
  virtual void ContentChanged() {}
  virtual void Selected() {}
  virtual void Deselected() {}
  virtual void Undocked() {}

 protected:
  ~CTabEnclosure() = default;
};

// An enclosure in a layout. Around its content, and without one, it has the workspace's colour.
class CTabEnclosurePane : public CPane, public CTabEnclosure {
 public:
  CTabEnclosurePane(CView* parent, CViewParams& params);
  ~CTabEnclosurePane() override { Dispose(); }

  CTabHost* GetHost() const override { return host_; }
  void SetHost(CTabHost* host) { host_ = host; }
  CTabContent* GetContent() const override { return content_.get(); }
  void SetContent(std::unique_ptr<CTabContent> content);
  CPane* GetPane() override { return this; }
  using CPane::GetWindow;
  std::uint32_t GetIndex() const override { return index_; }
  void ContentChanged() override { RefreshAll(true); }

  void Draw(const CDrawRequest& request) override;
  void ResizeWithParent(const CRect& delta) override;

 protected:
  void Dispose() override;

 private:
  CTabHost* host_ = nullptr;
  std::unique_ptr<CTabContent> content_;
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
