// Measuring with the mouse in the editor's own window.
#include <gtest/gtest.h>

#include "EditorSession.h"
#include "editor/LabelFonts.h"
#include "engine/measure/RenderOverlays.h"

namespace Project {
namespace {

TEST(MeasuringTour, ShowsLengthsOnScreenAndInThePicture) {
  TestHost host;
  // Turns a place in the scene into the nearest whole pixel, so the mouse can be led by scene
  // coordinates.
  const auto see = [&](double x, double y, double z) {
    const Calvora::Point<double> point = host.scene.Project({x, y, z});
    return Vantor::CPoint{static_cast<int>(std::lround(point.x)),
                          static_cast<int>(std::lround(point.y))};
  };
  EditorSession session(host);
  session.Key('C');
  for (const auto& corner : {see(0, 0, 0), see(4, 0, 0), see(4, 3, 0), see(0, 3, 0)}) {
    session.Click(corner);
  }
  session.Hold(VK_CONTROL);
  // With Control held, a drag from the middle of the floor's edge at y = 3 pulls out a wall that
  // is 2 deep.
  session.Drag(see(2, 3, 0), see(2, 3, -2));
  session.Let(VK_CONTROL);
  session.Key('R');
  session.Drag(see(0.5, 3, -0.4), see(3.5, 3, -1.6));
  Calvora::DocumentData& data = host.document.GetData();
  Calvora::MeasurementManager& measurements = *data.GetMeasurementManager();
  ASSERT_EQ(measurements.GetItems().size(), 1U);
  // The line spans 3 along the wall and 1.2 across it, about 3.23 in all. Telling its true length
  // sets the scale, so the floor line from 0.5 to 2.5 has to measure 2 without being told.
  measurements.SetMeasurementLength(std::hypot(3, 1.2), true, true);
  session.Drag(see(0.5, 0.5, 0), see(0.5, 2.5, 0));
  session.Drag(see(3.5, 0.5, 0), see(3.5, 2.5, 0));
  EXPECT_NEAR(measurements.GetMeasurementLength(), 2, 0.05);  // clicks hit whole pixels
  session.TakePicture("measuring-tour");
  EXPECT_EQ(session.CountLeftovers(), 0U);

  data.SetRenderGrids(true);
  data.SetRenderMeasurements(true);
  LabelFonts labels;
  // Stays in scope while the pixels are read, which come from the document's source image and not
  // from this object.
  const Calvora::RenderedOverlays overlays(host.document, labels);
  std::vector<Calvora::ImagePixel> pixels;
  for (int y = 0; y < 800; ++y) {
    for (int x = 0; x < 1000; ++x) {
      pixels.push_back(data.GetSourceImage()->GetWorkImage()->Get8()->GetPixel(x, y));
    }
  }
  // The loops above go row by row, as the picture is stored: 1000 pixels of 4 bytes make 4000
  // bytes a row.
  SavePicture("measuring-rendered", 1000, 800, pixels.data(), 4000);
}

}  // namespace
}  // namespace Project
