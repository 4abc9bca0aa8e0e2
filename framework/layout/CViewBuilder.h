// Builders: for each class that a layout may name, one object that knows how to make a view of it.
// It stands beside the class and registers itself while the library loads.
//
//   // CMyPane.h
//   template <>
//   class CPaneBuilder<CMyPane> : public CPaneBuilder<CPane> {  // the builder of its base class
//    public:
//     using CPaneBuilder<CPane>::CPaneBuilder;
//     void ResolveSize(CWindow* context, CViewParams& params) override;
//     CView* Build(CView* parent, CViewParams& params) override;
//   };
//
//   // CMyPane.cpp
//   const CPaneBuilder<CMyPane> builder("CMyPane");
#pragma once

#include "framework/layout/CViewParams.h"

namespace Vantor {

class CContext;
class CPane;
class CView;
class CWindow;

class CViewBuilderBase {
 public:
  // The last builder registered under a name is the one that is found.
  explicit CViewBuilderBase(const char* className);
  CViewBuilderBase(const CViewBuilderBase&) = delete;
  CViewBuilderBase& operator=(const CViewBuilderBase&) = delete;
  virtual ~CViewBuilderBase() = default;

  static CViewBuilderBase* FindBuilder(const char* className);  // null: no such class
  static void RegisterAllConstants(CViewParams& params);

  virtual void RegisterConstants(CViewParams&) {}  // names for the class's own numbers
  virtual void PrepareParameters(CViewParams&) {}
};

// Of a class from which layouts make no views.
template <typename View>
class CViewBuilder;

template <>
class CViewBuilder<CView> : public CViewBuilderBase {
 public:
  using CViewBuilderBase::CViewBuilderBase;
};

template <>
class CViewBuilder<CContext> : public CViewBuilder<CView> {
 public:
  using CViewBuilder<CView>::CViewBuilder;
};

class CPaneBuilderBase : public CViewBuilder<CView> {
 public:
  using CViewBuilder<CView>::CViewBuilder;

  // Completes the width and height that the layout leaves open, before the views are placed. Texts
  // are measured in the context. Ends in the rule of CPane.
  virtual void ResolveSize(CWindow* context, CViewParams& params) = 0;
  virtual CView* Build(CView* parent, CViewParams& params) = 0;  // the parent owns the new pane
};

// The builder of a pane class. That of CPane stands beside it.
template <typename Pane>
class CPaneBuilder;

class CWindowBuilderBase : public CViewBuilder<CContext> {
 public:
  using CViewBuilder<CContext>::CViewBuilder;

  virtual CWindow* Build(CWindow* parent, CViewParams& params) = 0;
  // Gives a window, which may be the caller's own, the size and title of the layout.
  virtual void InitWindow(CWindow* window, CViewParams& params);
};

// The builder of a window class. Those of the framework's own are in WindowBuilders.cpp.
template <typename Window>
class CWindowBuilder;

template <>
class CWindowBuilder<CWindow> : public CWindowBuilderBase {
 public:
  using CWindowBuilderBase::CWindowBuilderBase;
  CWindow* Build(CWindow* parent, CViewParams& params) override;
};

}  // namespace Vantor
