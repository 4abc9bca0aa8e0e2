// Edits of every kind with undo and redo in between, compared by the text that would be saved.
#include <gtest/gtest.h>

#include <algorithm>
#include <deque>
#include <random>

#include "EditedRoom.h"

namespace Calvora {
namespace {

// Runs random edits on a room and keeps its own history next to the undoer's. states_ holds the
// saved text after each step, and states_[now_] is what the room has to save at the moment. Travel
// moves now_, and Step cuts and extends states_.
class EditSession : public Listener<MultiUndoer::UndoerNotifyState> {
 public:
  explicit EditSession(unsigned seed) : random_(seed) {
    room_.undoer.AddListener(this);
    // The text of the empty room is the first state, so undoing every step has something to be
    // compared with.
    states_.push_back(room_.Save());
  }

  void HandleMessage(MultiUndoer::UndoerNotifyState state) override {
    if (state == MultiUndoer::kAdded) ++added_;
  }

  // Of twelve choices, 0 to 3 travel (even ones back, odd ones forward) and 4 to 11 are the edit
  // kinds 0 to 7. So choice 6 is Edit(2), a drag.
  void Step() {
    added_ = 0;
    const int choice = Pick(12);
    if (choice < 4) {
      Travel(choice % 2 == 0);
      return;
    }
    Edit(choice - 4);
    ASSERT_LE(added_, 1) << "kind " << choice;
    if (added_ == 1) {
      // A new step discards what could be redone. With five states and now_ at 2, three are kept,
      // the new text becomes the fourth and now_ is 3.
      states_.resize(now_ + 1);
      states_.push_back(room_.Save());
      ++now_;
      ++edits[choice - 4];
    } else {
      ASSERT_EQ(room_.Save(), states_[now_]) << "kind " << choice << " is not recorded";
    }
    // now_ is also the number of steps that can be undone. Beyond the undoer's limit the oldest
    // state is out of reach, so it goes and the index moves along.
    if (now_ > MultiUndoer::kMostSteps) {
      states_.pop_front();
      --now_;
    }
  }

  // Reloading starts a new history.
  void Reload() {
    const std::string text = room_.Save();
    ASSERT_EQ(room_.Load(text), Document::kRead);
    ASSERT_EQ(room_.Save(), text);
    states_.assign(1, text);
    now_ = 0;
  }

  std::array<int, 8> edits{};  // that made a step, by kind

 private:
  // The standard fixes the output of mt19937, so a seed from a failure message repeats the same
  // session.
  int Pick(int count) { return static_cast<int>(random_() % count); }
  double Between(double low, double high) { return low + (high - low) * Pick(10000) / 10000; }

  Surface* PickSurface() {
    const std::vector<Surface*> all = room_.planes.GetSurfaces();
    return all.empty() ? nullptr : all[Pick(static_cast<int>(all.size()))];
  }

  void Travel(bool back) {
    for (int steps = 1 + Pick(back ? 6 : 4); steps > 0; --steps) {
      // Asked before now_ changes. Steps past either end are made all the same and must leave the
      // text as it is.
      const bool possible = back ? now_ > 0 : now_ + 1 < states_.size();
      if (back) {
        room_.undoer.Undo();
      } else {
        room_.undoer.Redo();
      }
      if (possible) now_ += back ? -1 : 1;
      ASSERT_EQ(room_.Save(), states_[now_]) << (back ? "undo" : "redo");
    }
  }

  void Edit(int kind) {
    Surface* surface = PickSurface();
    // In an empty room each kind adds a plane, which Step counts under the kind it chose.
    if (kind == 0 || !surface) {
      const double size = Between(1, 4);
      room_.Add({{Between(-2, 2), Between(0, 2), 0},
                 {size, 0, 0},
                 kVanishPoint0,
                 {0, size, 0},
                 kVanishPoint1});
      return;
    }
    room_.planes.SetSelection({surface});
    switch (kind) {
      case 1:
        TearOff(surface);
        break;
      case 2:
        Drag(surface);
        break;
      case 3:
        if (Pick(3) == 0) Remove(surface);
        break;
      case 4: {
        if (Pick(2)) room_.planes.SelectAll();
        const double size = Between(1, 200);
        // Three calls make one change: the first flag is set only on the first call, the second
        // only on the last. Step accepts one undo step at most for all of them.
        room_.planes.ChangeGridSize(size / 2, true, false);
        room_.planes.ChangeGridSize(size / 3, false, false);
        room_.planes.ChangeGridSize(size, false, true);
        break;
      }
      case 5:
        room_.planes.ChangeLinkMeasureWithGridSize(Pick(2) == 0);
        break;
      case 6:
        room_.planes.ChangePlaneAngle(Between(0, 360), true, false);
        room_.planes.ChangePlaneAngle(Between(0, 360), false, true);
        break;
      case 7:
        room_.planes.MakeRoot(surface);
        break;
    }
  }

  void TearOff(Surface* parent) {
    static const std::array kRectangles{EditedRoom::kFloor, EditedRoom::kBackWall,
                                        EditedRoom::kSideWall, EditedRoom::kLedge};
    const EditedRoom::Rectangle& r = kRectangles[Pick(4)];
    const SurfaceBox& box = parent->GetBox();
    if (box.HasVP(r.vpA) == box.HasVP(r.vpB)) return;  // the two have to share one direction
    room_.Add(r, parent);
  }

  void Drag(Surface* surface) {
    const auto network = surface->GetRelations();
    SurfaceBoxSnapshot before = network->GetBoxSnapshot();
    for (int move = 0; move < 3; ++move) {
      // Each move starts from the boxes before the drag, so the three moves don't add up.
      const SurfaceBoxList restored = network->ApplyBoxes(before);
      const SurfaceBox box = surface->GetBox();
      VanishRay a = box.GetVanishRay(1), b = box.GetVanishRay(5);
      DragRayOrigin(a, b, box.GetVanishRay(3), box, {Between(-20, 20), Between(-20, 20)});
      VanishRay side7 = box.GetVanishRay(7);
      // Sides 1 and 7 start at the same corner, so side 7 has to follow the dragged origin or the
      // outline would come apart.
      side7.origin = a.origin;
      const SurfaceBox proposed(box.GetAngle(), box.GetCachedVP(),
                                box.GetVPLocationCache(box.GetCachedVP(), true), a, b, side7,
                                box.GetVanishRay(3));
      room_.planes.SetSurfaceBox(surface, proposed, restored);
    }
    // One deed covers all moves. It takes the snapshot over, so this has to come after the last
    // ApplyBoxes.
    room_.undoer.AddDeed(
        std::make_shared<EditSurfaceDeed>(room_.document, std::move(before), network));
  }

  void Remove(Surface* surface) {
    std::vector<Surface*> removed = surface->GetDescendants();
    removed.push_back(surface);
    room_.undoer.AddDeed(std::make_shared<RemoveSurfaceDeed>(room_.document, removed));
  }

  std::mt19937 random_;
  EditedRoom room_;
  std::deque<std::string> states_;
  std::size_t now_ = 0;
  int added_ = 0;
};

TEST(EditSession, UndoAndRedoLeadBackToTheSameText) {
  std::array<int, 8> edits{};
  for (unsigned seed = 1; seed <= 20; ++seed) {
    EditSession session(seed);
    for (int step = 0; step < 200; ++step) {
      SCOPED_TRACE(testing::Message() << "seed " << seed << " step " << step);
      ASSERT_NO_FATAL_FAILURE(session.Step());
      // True at steps 66 and 133, so a session is reloaded twice.
      if (step % 67 == 66) {
        ASSERT_NO_FATAL_FAILURE(session.Reload());
      }
    }
    for (std::size_t i = 0; i < edits.size(); ++i) edits[i] += session.edits[i];
  }
  for (const int count : edits) EXPECT_GT(count, 20);  // no kind was merely refused
}

}  // namespace
}  // namespace Calvora
