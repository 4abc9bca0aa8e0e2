#include "framework/controls/CToolGrid.h"

#include <iterator>

#include "framework/draw/CFrameGraphic.h"
#include "framework/draw/CSystemPort.h"

namespace Vantor {
namespace {

constexpr CPoint kCell = {25, 21};
constexpr CPoint kSpacing = {1, 1};

// What a frame leaves free on each side, and the line it draws there.
struct ToolFrame {
  CRect sides;
  EFrameKind divider;
};
constexpr ToolFrame kFrames[] = {{{0, 0, 0, 0}, kFrameEmpty},
                                 {{4, 1, 0, 1}, kDividerLeft},
                                 {{1, 4, 1, 0}, kDividerTop},
                                 {{0, 1, 3, 1}, kDividerRight},
                                 {{1, 0, 1, 3}, kDividerBottom}};

const ToolFrame& FindToolFrame(std::uint32_t toolFrame) {
  return kFrames[toolFrame < std::size(kFrames) ? toolFrame : kToolFrame_Normal];
}

const CPaneBuilder<CToolGrid> builder("CToolGrid");

}  // namespace

CToolGrid::CToolGrid(CView* parent, CViewParams& params)
    : CGridPane(parent, params, ReadGrid(params)),
      toolFrame_(params.GetFlags("tool_frame", kToolFrame_Normal)) {}

CGridPane::Grid CToolGrid::ReadGrid(const CViewParams& params) {
  return {params.GetCellCount({1, 1}), kCell, kSpacing,
          FindToolFrame(params.GetFlags("tool_frame", kToolFrame_Normal)).sides};
}

void CToolGrid::Draw(const CDrawRequest& request) {
  DrawBackdrop(request);
  GetPort()->DrawGraphic(CFrameGraphic(GetBounds(), FindToolFrame(toolFrame_).divider));
}

void CPaneBuilder<CToolGrid>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({NAMED(kToolFrame_Normal), NAMED(kToolFrame_LDiv), NAMED(kToolFrame_TDiv),
                          NAMED(kToolFrame_RDiv), NAMED(kToolFrame_BDiv)});
}

void CPaneBuilder<CToolGrid>::ResolveSize(CWindow* context, CViewParams& params) {
  const CPoint size = CToolGrid::ReadGrid(params).GetSize();
  params.CompleteSize(size.x, size.y);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CToolGrid>::Build(CView* parent, CViewParams& params) {
  return new CToolGrid(parent, params);
}

}  // namespace Vantor
