// What the clone stamp and the paint brush paint, against the room that the picture shows.
#include <gtest/gtest.h>

#include "engine/image/AlphaFill.h"
#include "engine/image/AreaBlend.h"
#include "engine/selection/PixelArea.h"
#include "tests/engine/selection/BrushRoom.h"

namespace Calvora {
namespace {

// The floor's plane goes on up the back wall.
XYZPoint Unfold(const XYZPoint& p) { return {p.x, p.y - p.z, 0}; }

struct CloneCase {
  const char* name;
  // Where the stamp takes its source, by a click with Alt.
  XYZPoint source;
  std::vector<XYZPoint> stroke;
};

// The parameter chooses the depth: true for 16 bits per channel.
class CloneStroke : public testing::TestWithParam<bool> {};

// Works out for each fully covered pixel which place of the room should have been copied there,
// and compares the pixel with the texture at that place. The texture is computed and not read from
// the picture, so the errors include those of resampling.
TEST_P(CloneStroke, LiesWhereTheRoomHasIt) {
  const CloneCase cases[] = {
      {"wall", OnWall(0.7, 1.4), {OnWall(1.9, 1.2), OnWall(2.6, 0.9), OnWall(3.3, 1.0)}},
      {"fold", OnFloor(0.9, 1), {OnFloor(2, 2.2), OnFloor(2.1, 2.9), OnWall(2.3, 0.8)}},
  };
  for (const CloneCase& test : cases) {
    SCOPED_TRACE(test.name);
    BrushRoom room(GetParam());
    room.SetMultiSurface(true);
    room.clone.SetDiameter(90);
    room.data.SetTool(ToolID::kCloneStamp);
    room.canvas.Click(room.At(test.source), kAlt);
    room.Stroke(test.stroke);

    // From source to stroke, measured with floor and wall laid out flat. In "fold" it is (1.1,
    // 1.2): the wall point at x 2.3 and height 0.8 unfolds to (2.3, 3.8), and its colour has to
    // come from (1.2, 2.6) on the floor.
    const XYZPoint way = Unfold(test.stroke[0]) - Unfold(test.source);
    const bool fromWall = test.source.z != 0;
    int count = 0;
    double sum = 0;
    double worst = 0;
    for (int y = 0; y < room.size.height; ++y) {
      for (int x = 0; x < room.size.width; ++x) {
        const auto pixel = room.GetPixel(x, y);
        // The soft rim is mixed with what lay below, so it can't be compared.
        if (pixel[3] < 0.999) continue;
        XYZPoint from = Unfold(room.See({double(x), double(y)}).place) - way;
        // Folds the place up onto the wall again. In "wall" the way is (1.2, -0.2): the point at x
        // 2.6 and height 0.9 unfolds to (2.6, 3.9), comes from (1.4, 4.1), and that is height 1.1.
        if (fromWall) from = {from.x, 3, 3 - from.y};
        const auto truth = BrushRoom::GetTexture({fromWall ? kBackWall : kFloor, from});
        for (int i = 0; i < 3; ++i) {
          const double error = std::abs(pixel[i] - truth[i]);
          // A third for each channel, so that sum / count is the mean error of a channel.
          sum += error / 3;
          worst = std::max(worst, error);
        }
        ++count;
      }
    }
    EXPECT_GT(count, 4000);
    // Tight on average, while single pixels, as at the joints, may be off by up to 0.03, which is
    // between 7 and 8 levels of 255.
    EXPECT_LT(sum / count, 0.004);
    EXPECT_LT(worst, 0.03);
    room.Save(std::string("brush-clone-") + test.name + (GetParam() ? "-16" : ""));
  }
}
INSTANTIATE_TEST_SUITE_P(Depths, CloneStroke, testing::Bool());

TEST(PaintBrush, DabIsACircleInThePlane) {
  const XYZPoint places[] = {OnFloor(1.4, 1.1), OnFloor(3, 2.2), OnWall(2.3, 1.1)};
  for (const XYZPoint& place : places) {
    BrushRoom room;
    room.data.SetTool(ToolID::kPaintBrush);
    room.paint.SetDiameter(150);
    room.paint.SetHardness(80);
    room.canvas.Click(room.At(place));

    // The edge is where the coverage is a half.
    double least = 1e9;
    double most = 0;
    for (int y = 0; y < room.size.height; ++y) {
      for (int x = 1; x < room.size.width; ++x) {
        const double before = room.GetPixel(x - 1, y)[3] - 0.5;
        const double after = room.GetPixel(x, y)[3] - 0.5;
        // Both on the same side of a half means no edge between them. Going on with different
        // signs also keeps the divisor below from being 0.
        if ((before < 0) == (after < 0)) continue;
        // The crossing is found by a straight line between the two pixels. With coverages 0.3 and
        // 0.7 it lies at x - 0.2 / 0.4, half a pixel back, and is then looked up in the room.
        const XYZPoint edge = room.See({x - after / (after - before), double(y)}).place;
        const XYZPoint away = edge - place;
        // In units of the room and not in pixels, since the dab is a circle there and an ellipse
        // or so in the picture.
        const double radius = std::sqrt(Dot(away, away));
        least = std::min(least, radius);
        most = std::max(most, radius);
      }
    }
    EXPECT_GT(least, 0.2);
    // Within a pixel, of which there are about 130 to the unit.
    EXPECT_LT(most - least, 2.0 / 130);
    const auto middle =
        room.GetPixel(static_cast<int>(room.At(place).x), static_cast<int>(room.At(place).y));
    // Index 2 is red, as the channels come blue first.
    EXPECT_NEAR(middle[2], BrushRoom::kRed.red / 255.0, 0.01);
    if (&place == &places[0]) room.Save("brush-dab");
  }
}

// Wherever they are between the pixels, and however flat the plane lies there.
TEST(Brushes, SmallestTipsPaintDotsAndLines) {
  for (const ToolID tool : {ToolID::kCloneStamp, ToolID::kPaintBrush}) {
    for (const int diameter : {1, 2}) {
      for (const double shift : {0.0, 0.3, 0.5}) {
        BrushRoom room;
        const auto before = room.Copy();
        room.data.SetTool(tool);
        room.clone.SetDiameter(diameter);
        room.paint.SetDiameter(diameter);
        if (tool == ToolID::kCloneStamp) room.canvas.Click(room.At(OnFloor(2, 2)), kAlt);
        const Point<double> at = room.At(OnFloor(1.4, 1.1));
        // Put on whole pixels first, so that the shift alone decides where the tip lies between
        // them.
        const Point<double> start{std::round(at.x) + shift, std::round(at.y) + shift};
        // The strongest coverage in a column, in whatever row the dot or line passes.
        const auto findStrongest = [&](int x) {
          double strongest = 0;
          for (int y = 0; y < room.size.height; ++y) {
            strongest = std::max(strongest, room.GetPixel(x, y)[3]);
          }
          return strongest;
        };
        room.canvas.Click(start);
        const int dot = room.CountChanges(*before);
        EXPECT_GE(dot, 1);
        // A tip of at most 2 pixels that lies between them may touch 2 by 2.
        EXPECT_LE(dot, 4);
        EXPECT_GT(findStrongest(static_cast<int>(std::lround(start.x))), 0.6);

        room.canvas.Press(start);
        room.canvas.Move(start + Point<double>{60, 20});
        room.canvas.Release(start + Point<double>{60, 20});
        for (int x = 1; x < 60; ++x) {
          // No gap is allowed: each column between the ends needs a pixel that is clearly painted.
          ASSERT_GT(findStrongest(static_cast<int>(start.x) + x), 0.6) << diameter << " " << x;
        }
        // 61 columns with 4 pixels each at the most on average, the first dot included.
        EXPECT_LT(room.CountChanges(*before), 61 * 4);
      }
    }
  }
}

// A brush of one's own: a square of grey, and a drop of it far to the right. It has undo steps of
// its own as well.
class SquareBrush final : public BrushModeManager {
 public:
  using BrushModeManager::BrushModeManager;
  void SetGrey(std::uint8_t grey) {
    // Changed through the base class, so that a preview which is already there is shown in the new
    // grey.
    ChangeFootprint([&] { grey_ = grey; });
  }
  int strokes = 0;
  // Up by one with Revert and down by one with Apply. Committing a stroke must not apply its step
  // again: the test expects 1 after the first undo, not 0.
  int undone = 0;

 private:
  // Wraps the stroke's own deed and passes do and undo on to it, counting as it goes.
  class Step final : public Deed {
   public:
    Step(std::shared_ptr<Deed> stroke, int& undone)
        : Deed(true), stroke_(std::move(stroke)), undone_(undone) {}
    void Apply() override {
      stroke_->Do();
      --undone_;
    }
    void Revert() override {
      stroke_->Undo();
      ++undone_;
    }

   private:
    std::shared_ptr<Deed> stroke_;
    // Belongs to the brush, so no step may be applied or reverted once the brush is gone.
    int& undone_;
  };
  class Dab final : public BrushDeed {
   public:
    // Serves for previews, with a null stroke, and for real strokes, which bring their images.
    Dab(SquareBrush& brush, StrokeImages* stroke)
        : BrushDeed(brush.GetDocument(), *brush.GetFootprint(), brush.GetWorkImage(),
                    brush.GetTip(), kSampleBilinear, stroke),
          grey_(brush.grey_) {}

   protected:
    const TiledImage<MattePixel>& PrepareBrushMatte() const override {
      // Built at the first use and then shared by all dabs. It covers fully up to its corners, so
      // the tip is a square without a soft rim.
      static const auto matte = [] {
        auto square = std::make_unique<TiledImage<MattePixel>>(IntSize{8, 8}, true);
        SetAlphaInRect(*square, square->GetBounds(), 255);
        return square;
      }();
      return *matte;
    }
    void ColorPiece(ImageVariant& piece, const IntRect& area) override {
      RecolorImageArea({grey_, grey_, grey_, 255}, piece, area);
    }
    void Finish() override {
      // Adds the drop to the finished result. The result has to be allocated there before alpha
      // and colour can be set, and the affected area has to grow by it, or the drop would lie
      // outside the area that is reported as changed.
      const IntRect drop = GetDrop();
      result_->AllocateRect(drop);
      result_->Visit([&](auto& picture) { SetAlphaInRect(picture, drop, 255); });
      ColorPiece(*result_, drop);
      affected_ = Unite(affected_, drop);
    }
    IntRect GetAffectedRect() const override {
      // Names the drop's place as well, which the base class knows nothing of.
      return Unite(BrushDeed::GetAffectedRect(), GetDrop());
    }

   private:
    IntRect GetDrop() const {
      // Called by its full name on purpose: the override calls GetDrop, and a virtual call would
      // go round without end.
      const IntRect footprint = BrushDeed::GetAffectedRect();
      // A footprint at (400, 300) puts the drop at (700, 300), 5 by 5 pixels.
      return {footprint.x + 300, footprint.y, 5, 5};
    }

    // A copy taken when the dab is made, so a later SetGrey doesn't recolour strokes that are in
    // the history.
    std::uint8_t grey_;
  };
  std::unique_ptr<BrushDeed> MakePreviewDeed() override {
    return std::make_unique<Dab>(*this, nullptr);
  }
  std::unique_ptr<BrushDeed> MakeStrokeDeed() override {
    return std::make_unique<Dab>(*this, GetStroke());
  }
  void CommitStrokeDeed(const std::shared_ptr<Deed>& stroke) override {
    // The base class gets the wrapped deed, so undo and redo go through Step.
    BrushModeManager::CommitStrokeDeed(std::make_shared<Step>(stroke, undone));
  }
  Point<double> GetFootprintSize() const override { return {0.5, 0.5}; }
  // Previews aren't counted: the test expects 0 after one has been shown.
  void OnStrokeStarted() override { ++strokes; }

  // 51 of 255 is 0.2, and the 204 set later is 0.8, the levels that the test looks for.
  std::uint8_t grey_ = 51;
};

TEST(Brushes, CanBeAdded) {
  BrushRoom room;
  const auto before = room.Copy();
  SquareBrush brush(room.document);
  const Point<double> middle = room.At(OnFloor(2, 1));
  brush.SetBrushSelection(
      brush.MakeFootprint(*room.floor, middle, brush.ComputeBrushSize(middle, *room.floor)));
  const Point<double> center = brush.GetBrushSelection()->GetSourceCentre();
  // At nine tenths of the way to a corner; a disc that fits into a square ends at about 71
  // hundredths.
  const Point<double> corner =  // where no disc would reach
      middle + (brush.GetBrushSelection()->GetSourceQuad(true)[0] - middle) * 0.9;
  const auto getGrey = [&] { return room.GetPixel(int(corner.x), int(corner.y))[1]; };
  // True asks for a preview, false further below for a stroke that goes into the history.
  ASSERT_TRUE(brush.BeginStroke(room.floor, center, true));
  EXPECT_NEAR(getGrey(), 0.2, 0.01);
  brush.SetGrey(204);
  EXPECT_NEAR(getGrey(), 0.8, 0.01);
  EXPECT_EQ(brush.strokes, 0);
  ASSERT_TRUE(brush.BeginStroke(room.floor, center, false));
  brush.EndStroke();
  EXPECT_EQ(brush.strokes, 1);
  EXPECT_NEAR(getGrey(), 0.8, 0.01);
  const auto after = room.Copy();
  room.data.GetUndoer().Undo();
  EXPECT_EQ(brush.undone, 1);
  // The whole picture is compared, so the drop has to be gone too.
  EXPECT_EQ(room.CountChanges(*before), 0);
  room.data.GetUndoer().Redo();
  EXPECT_EQ(brush.undone, 0);
  EXPECT_EQ(room.CountChanges(*after), 0);
}

// One light falls on the left half of the back wall, another on the right.
TEST(CloneStamp, HealingTakesTheLightOfThePlace) {
  // Paints one healing mode in a fresh room and returns by how many levels the green has changed
  // on average where the stroke lies.
  const auto paint = [](std::int32_t healMode) {
    BrushRoom room;
    TiledImage<ImagePixel>& image = *room.GetImage().Get8();
    for (int y = 0; y < room.size.height; ++y) {
      for (int x = 0; x < room.size.width; ++x) {
        const RoomPoint seen = room.See({double(x), double(y)});
        // Darkens the right half of the back wall and leaves the rest of the room as it is.
        if (seen.plane != kBackWall || seen.place.x < 2) continue;
        ImagePixel pixel = image.GetPixel(x, y);
        // Reckoned in int, so nothing overflows: 200 becomes 600 / 5 = 120.
        for (std::uint8_t* level : {&pixel.blue, &pixel.green, &pixel.red}) *level = *level * 3 / 5;
        image.SetPixel(x, y, pixel);
      }
    }
    // Taken after the darkening, so that the differences come from the brush alone.
    const auto before = room.Copy();
    room.clone.SetHealMode(healMode);
    room.clone.SetDiameter(60);
    room.data.SetTool(ToolID::kCloneStamp);
    room.canvas.Click(room.At(OnWall(1, 1.3)), kAlt);
    room.Stroke({OnWall(2.5, 1.3), OnWall(3, 0.9)});  // half a room away: the joints fit
    room.Save("brush-heal-" + std::to_string(healMode));

    double sum = 0;
    int count = 0;
    for (int y = 0; y < room.size.height; ++y) {
      for (int x = 0; x < room.size.width; ++x) {
        // Alpha is still 0 where the brush hasn't been.
        if (image.GetPixel(x, y).alpha == 0) continue;
        sum += image.GetPixel(x, y).green - before->Get8()->GetPixel(x, y).green;
        ++count;
      }
    }
    EXPECT_GT(count, 2000);
    room.canvas.Key('Z', kControl);
    EXPECT_EQ(room.CountChanges(*before), 0);
    return sum / count;
  };
  // A plain copy brings the light of the left half along: where green was 150 there, the darkened
  // place has 90, and the stroke is 60 too bright. Healed, the mean has to stay within 8 levels of
  // what was there.
  EXPECT_GT(paint(0), 30);
  EXPECT_NEAR(paint(1), 0, 8);
  EXPECT_NEAR(paint(2), 0, 8);
}

}  // namespace
}  // namespace Calvora
