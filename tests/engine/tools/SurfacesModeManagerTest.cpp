/*
 * Checks the messages, the undo steps and the order of planes that come from the plane manager
 * when planes are added, removed, selected, resized or turned. A listener notes each message as a
 * word with the number of its plane, and tests compare the collected string, so count and order
 * both matter. Undo is checked by saving the room as text before a change and comparing after
 * going back. Drags are calls with two flags, one for the beginning and one for the end, and tests
 * leave out either to see which step results.
 */
#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

#include "EditedRoom.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Calvora {
namespace {

using Planes = std::vector<Surface*>;

// Writes down every message about planes. Planes are named by their place in the order of their
// making.
struct Journalist : Listener<AddSurfaceMessage const&>,
                    Listener<RemoveSurfaceMessage const&>,
                    Listener<ChangeSurfaceMessage const&>,
                    Listener<SurfaceSelectionMessage const&>,
                    Listener<SurfaceBornMessage const&>,
                    Listener<SurfaceDiedMessage const&>,
                    Listener<SurfaceEnableMessage const&>,
                    Listener<MultiUndoer::UndoerNotifyState> {
  // This object is several kinds of listener at once, and each cast picks the one to register with
  // the manager; the plain pointer would fit more than one.
  explicit Journalist(EditedRoom& room) : room(room) {
    room.planes.AddListener(static_cast<Listener<AddSurfaceMessage const&>*>(this));
    room.planes.AddListener(static_cast<Listener<RemoveSurfaceMessage const&>*>(this));
    room.planes.AddListener(static_cast<Listener<ChangeSurfaceMessage const&>*>(this));
    room.planes.AddListener(static_cast<Listener<SurfaceSelectionMessage const&>*>(this));
    room.planes.AddListener(static_cast<Listener<SurfaceBornMessage const&>*>(this));
    room.planes.AddListener(static_cast<Listener<SurfaceDiedMessage const&>*>(this));
    room.planes.AddListener(static_cast<Listener<SurfaceEnableMessage const&>*>(this));
    room.undoer.AddListener(this);
  }
  // With first at 0 the whole serial number is written. With first one below the floor's serial,
  // the floor becomes 1 and planes made after it count on from there.
  void Note(const std::string& what, const Surface* surface) {
    events += what + std::to_string(surface->GetSerial() - first) + " ";
  }
  void HandleMessage(AddSurfaceMessage const& message) override {
    // The exclamation mark stands for a message that says the projection has changed too.
    Note(message.projectionChanged ? "add!" : "add", message.surface);
    // Throws only after noting, so the event is in the string even when the caller is interrupted.
    if (fails) throw std::runtime_error("listener");
  }
  void HandleMessage(RemoveSurfaceMessage const& message) override {
    Note(message.projectionChanged ? "remove!" : "remove", message.surface);
    if (fails) throw std::runtime_error("listener");
  }
  void HandleMessage(ChangeSurfaceMessage const& message) override {
    events += "change:";
    for (const SurfaceBoxChange& change : *message.changes) Note("", change.surface);
  }
  void HandleMessage(SurfaceSelectionMessage const& message) override {
    events += "select:";
    for (const Surface* surface : *message.surfaces) Note("", surface);
    // An empty selection has no number that would bring the space with it, so it is added here to
    // keep the words apart.
    if (message.surfaces->empty()) events += " ";
  }
  void HandleMessage(SurfaceBornMessage const& message) override { Note("born", message.surface); }
  void HandleMessage(SurfaceDiedMessage const& message) override {
    Note("died", message.surface);
    // The manager must be able to answer while a plane is dying, so it is asked in the middle of
    // the message.
    room.planes.GetSurfaces();
    if (fails) throw std::runtime_error("listener");
  }
  void HandleMessage(SurfaceEnableMessage const& message) override {
    Note(message.surface->IsEnabled() ? "on" : "off", message.surface);
  }
  void HandleMessage(MultiUndoer::UndoerNotifyState state) override {
    // The state is written as a plain number. In the strings below, 0 follows a new deed, 1 an
    // undo and 3 a cleared undoer.
    events += "undoer" + std::to_string(state) + " ";
  }
  // Empties the string as well, so each call gives only what has happened since the last one.
  std::string Take() { return std::exchange(events, {}); }

  EditedRoom& room;
  std::string events;
  std::uint64_t first = 0;
  // Makes the handlers for added, removed and dying planes throw; the others go on as usual.
  bool fails = false;
};

// The planes are numbered 1 floor, 2 back wall, 3 side wall, 4 ledge.
struct JournaledRoom : EditedRoom {
  // The room is a base class and so is complete before the journalist registers with it. The four
  // planes are made after that, and their messages are thrown away, so tests begin with an empty
  // string.
  JournaledRoom() : journalist(*this) {
    AddAll();
    journalist.first = floor->GetSerial() - 1;
    journalist.events.clear();
  }
  std::string Take() { return journalist.Take(); }
  Journalist journalist;
};

TEST(SurfacesModeManager, AnnouncesEveryChangeOnceAndInOrder) {
  EditedRoom empty;
  Journalist first(empty);
  first.first = 0;
  Surface* root = empty.Add(EditedRoom::kFloor);
  const std::string number = std::to_string(root->GetSerial());
  // A new plane is born, switched on and added before the undoer speaks, so a listener of the
  // undoer finds it in place.
  EXPECT_EQ(first.Take(), "born" + number + " on" + number + " add" + number + " undoer0 ");

  JournaledRoom room;
  room.undoer.Undo();
  // Undoing an addition switches the plane off and removes it, but it doesn't die, as Redo needs
  // it again.
  EXPECT_EQ(room.Take(), "off4 remove4 undoer1 ");
  room.undoer.Undo();
  EXPECT_EQ(room.Take(), "off3 remove3 undoer1 ");
  room.undoer.Redo();
  room.undoer.Redo();
  room.Take();

  room.planes.SetSelection({room.ledge});
  // The message names the planes whose state changed, not those selected: all four were selected
  // before, and 3, 2 and 1 no longer are. Deselecting then names 4, and deselecting once more
  // sends an empty list.
  EXPECT_EQ(room.Take(), "select:3 2 1 ");
  room.planes.DeselectAll();
  room.planes.DeselectAll();
  EXPECT_EQ(room.Take(), "select:4 select: ");

  // The ledge is given twice and before the wall it hangs from. Still each plane goes once, the
  // wall first, and Undo brings the wall back first too, so the ledge finds its parent.
  room.undoer.AddDeed(std::make_shared<RemoveSurfaceDeed>(
      room.document, Planes{room.ledge, room.backWall, room.ledge}));
  EXPECT_EQ(room.Take(), "off2 remove2 off4 remove4 undoer0 ");
  room.undoer.Undo();
  EXPECT_EQ(room.Take(), "on2 add2 on4 add4 undoer1 ");

  // The grid size is 30 already, so nothing is sent. Changing it to 31 concerns all four planes of
  // the network, and this call makes no undo step of its own.
  room.planes.SetGroupGridSize(30, room.floor->GetRelations().get());
  EXPECT_EQ(room.Take(), "");
  room.planes.SetGroupGridSize(31, room.floor->GetRelations().get());
  EXPECT_EQ(room.Take(), "change:1 2 3 4 ");
  // The floor is the root already, so there is neither a message nor an undo step.
  room.planes.MakeRoot(room.floor);
  EXPECT_EQ(room.Take(), "");
  room.planes.MakeRoot(room.ledge);
  EXPECT_EQ(room.Take(), "change:1 2 3 4 undoer0 ");
  room.undoer.Undo();
  EXPECT_EQ(room.Take(), "change:1 2 3 4 undoer1 ");

  room.undoer.Clear();
  room.planes.RemoveAllSurfaces();
  // The undoer is emptied first. Then each plane dies right after its removal, and children go
  // before the planes they hang from.
  EXPECT_EQ(room.Take(), "undoer3 remove4 died4 remove2 died2 remove3 died3 remove1 died1 ");
  EXPECT_TRUE(room.planes.GetSurfaceGroups(true).empty());
}

// A floor whose vanishing points don't suit the middle of the picture: only a wall tells the scene.
TEST(SurfacesModeManager, SaysWhenTheProjectionChanges) {
  EditedRoom room;
  // A picture of this size has its middle at (5000, 400).
  room.document.GetData().SetSourceImage(std::make_unique<SourceImage>(
      std::make_unique<ImageVariant>(
          std::make_unique<TiledImage<ImagePixel>>(IntSize{10000, 800}, false), nullptr),
      u""));
  room.floor = room.Add(EditedRoom::kFloor);
  Journalist journalist(room);
  journalist.first = room.floor->GetSerial() - 1;
  room.Add(EditedRoom::kBackWall, room.floor);
  room.undoer.Undo();
  // The journalist came after the floor, so only the wall is noted. It changes the projection when
  // it comes and again when it is taken back.
  EXPECT_EQ(journalist.Take(), "born2 on2 add!2 undoer0 off2 remove!2 undoer1 ");
}

TEST(SurfacesModeManager, TwentyStepsLeadBackToTheSameText) {
  EditedRoom room;
  // Holds the text after each number of steps: texts[0] is the empty room, and texts[20] follows
  // the fifth step of the fourth round.
  std::vector<std::string> texts{room.Save()};
  const auto keep = [&] { texts.push_back(room.Save()); };
  for (int i = 0; i < 4; ++i) {
    room.floor = room.Add(EditedRoom::kFloor);
    keep();
    room.backWall = room.Add(EditedRoom::kBackWall, room.floor);
    keep();
    room.planes.SetSelection({room.floor});
    // Both flags are set, so this is one whole step. The size differs from round to round, 40 to
    // 43, which leaves the call something to change.
    room.planes.ChangeGridSize(40 + i, true, true);
    keep();
    room.planes.MakeRoot(room.backWall);
    keep();
    room.undoer.AddDeed(
        std::make_shared<RemoveSurfaceDeed>(room.document, Planes{room.floor, room.backWall}));
    keep();
  }
  for (int i = 19; i >= 0; --i) {
    room.undoer.Undo();
    // ASSERT stops at the first text that differs, since the ones after it would differ as well.
    ASSERT_EQ(room.Save(), texts[i]);
  }
  EXPECT_FALSE(room.undoer.CanUndo());
  for (int i = 1; i <= 20; ++i) {
    room.undoer.Redo();
    ASSERT_EQ(room.Save(), texts[i]);
  }
}

// Else the network would be left with a root that is not in the document, and nothing of it saved.
TEST(SurfacesModeManager, ANewRootDoesNotLoseThePlanes) {
  EditedRoom room;
  room.floor = room.Add(EditedRoom::kFloor);
  const std::string before = room.Save();
  room.backWall = room.Add(EditedRoom::kBackWall, room.floor);
  room.planes.MakeRoot(room.backWall);
  EXPECT_EQ(room.floor->GetParent(), room.backWall);
  room.undoer.Undo();
  // Making the wall the root was a step of its own. It has to be taken back before the wall goes,
  // or the floor would hang from a plane that is no longer there.
  EXPECT_EQ(room.backWall->GetParent(), room.floor);
  room.undoer.Undo();
  EXPECT_EQ(room.Save(), before);
}

TEST(SurfacesModeManager, FindsJoinedPlanesFirst) {
  EditedRoom room;
  room.AddAll();
  Surface* other = room.Add(EditedRoom::kFloor);  // in a network of its own
  // The order depends on the selection: first the selected planes, then those joined to them as
  // parent or child, then the rest. With nothing selected it is the order of making.
  const auto select = [&](const SelectionManager::Items& items) {
    room.planes.SetSelection(items);
    return room.planes.GetSurfaces();
  };
  auto* const floor = room.floor;
  auto* const wall = room.backWall;
  auto* const side = room.sideWall;
  auto* const ledge = room.ledge;
  EXPECT_EQ(select({}), (Planes{floor, wall, side, ledge, other}));
  // The back wall hangs from the floor and so comes next; the ledge is joined only to that wall
  // and belongs to the rest.
  EXPECT_EQ(select({floor, side}), (Planes{side, floor, wall, ledge, other}));
  // The floor is the parent and the ledge the child of this wall. The side wall hangs from the
  // floor and is not joined to it.
  EXPECT_EQ(select({wall}), (Planes{wall, floor, ledge, side, other}));
}

TEST(SurfacesModeManager, ADragOfTheGridSizeIsOneStep) {
  EditedRoom room;
  room.planes.ChangeGridSize(44, true, true);  // nothing selected: for new planes only
  EXPECT_FALSE(room.undoer.CanUndo());
  SurfaceRelations& a = *room.Add(EditedRoom::kFloor)->GetRelations();
  SurfaceRelations& b = *room.Add(EditedRoom::kFloor)->GetRelations();
  EXPECT_EQ(a.GetGridSize(), 44);
  room.planes.ChangeLinkMeasureWithGridSize(true);
  const std::string before = room.Save();
  // Undoes until the text from before is back or nothing is left to undo, and returns how many
  // steps that took.
  const auto steps = [&] {
    int count = 0;
    for (; room.undoer.CanUndo() && room.Save() != before; ++count) room.undoer.Undo();
    return count;
  };

  room.planes.ChangeGridSize(50, true, false);
  room.planes.ChangeGridSize(60, false, false);
  EXPECT_EQ(b.GetGridSize(), 60);
  room.planes.ChangeGridSize(70, false, true);
  EXPECT_EQ(a.GetGridSize(), 70);
  EXPECT_EQ(a.GetMeasureLength(), 44);  // no longer linked
  // Three calls on two networks make one step, since only the first has the flag for the
  // beginning.
  EXPECT_EQ(steps(), 1);

  // Drags that never ended, or never began.
  room.planes.ChangeGridSize(50, true, false);
  room.planes.ChangeGridSize(60, false, true);
  EXPECT_EQ(steps(), 1);
  // An end without a beginning is a whole drag and makes one step.
  room.planes.ChangeGridSize(80, false, true);
  EXPECT_EQ(steps(), 1);
  room.planes.ChangeGridSize(90, true, false);
  // Reading replaces the planes and ends the open drag, so the 95 below is a step that Undo takes
  // back to 90. The references a and b must not be used after this line.
  room.Load(room.Save());
  room.planes.ChangeGridSize(95, false, true);
  room.undoer.Undo();
  EXPECT_EQ(room.planes.GetSurfaceGroups(true).front()->GetGridSize(), 90);

  // Zero, negative, not a number and infinite: none is taken, and the size stays at 90.
  for (const double useless : {0.0, -5.0, std::nan(""), HUGE_VAL}) {
    room.planes.ChangeGridSize(useless, true, true);
    room.planes.SetGroupMeasureLength(useless, room.planes.GetSurfaceGroups(true).front());
  }
  EXPECT_EQ(room.planes.GetGridSize(), 90);
}

TEST(SurfacesModeManager, LinksMeasureAndGrid) {
  EditedRoom room;
  const auto network = room.Add(EditedRoom::kFloor)->GetRelations();
  room.planes.SetGroupMeasureLength(12, network.get());
  room.planes.ChangeLinkMeasureWithGridSize(true);
  // Linking gives the grid the measure length, not the other way round: the 30 becomes 12.
  EXPECT_EQ(network->GetGridSize(), 12);
  EXPECT_TRUE(room.planes.GetLinkMeasureWithGridSize());
  room.undoer.Undo();
  EXPECT_EQ(network->GetGridSize(), 30);
  // The one step taken back was the link; the measure length set before it stays.
  EXPECT_EQ(network->GetMeasureLength(), 12);
  EXPECT_FALSE(network->GetLinkMeasureWithGridSize());
  room.undoer.Redo();
  room.planes.SetGroupGridSize(40, network.get());
  room.planes.ChangeLinkMeasureWithGridSize(false);
  // While linked, the measure length follows the grid to 40, and it keeps that value when the link
  // is cut.
  EXPECT_EQ(network->GetMeasureLength(), 40);
}

TEST(SurfacesModeManager, TurnsAPlaneAboutItsHinge) {
  EditedRoom room;
  room.floor = room.Add(EditedRoom::kFloor);
  room.backWall = room.Add(EditedRoom::kBackWall, room.floor);
  const auto canTurn = [&](const SelectionManager::Items& items) {
    room.planes.SetSelection(items);
    return room.planes.CanEditPlaneAngle();
  };
  // Only a single plane with a parent can be turned: two at once can't, and the floor as root has
  // nothing to turn about.
  EXPECT_FALSE(canTurn({room.floor, room.backWall}));
  EXPECT_FALSE(canTurn({room.floor}));
  EXPECT_TRUE(canTurn({room.backWall}));
  const double upright = room.planes.GetPlaneAngle();
  EXPECT_TRUE(upright == 90 || upright == 270) << upright;

  const std::string before = room.Save();
  room.planes.ChangePlaneAngle(upright + 30, true, true);
  EXPECT_NEAR(room.planes.GetPlaneAngle(), upright + 30, 1e-6);
  const std::string direct = room.Save();
  room.undoer.Undo();
  EXPECT_EQ(room.Save(), before);

  // The way there leaves no trace, also over an angle at which the plane can't be drawn.
  room.planes.ChangePlaneAngle(upright + 10, false, false);
  // Passes through 24 angles from 0 to 345. The text must then equal that of the single turn, and
  // one Undo must lead back to the start.
  for (int angle = 0; angle < 360; angle += 15) room.planes.ChangePlaneAngle(angle, false, false);
  room.planes.ChangePlaneAngle(upright + 30, false, true);
  EXPECT_EQ(room.Save(), direct);
  room.undoer.Undo();
  EXPECT_EQ(room.Save(), before);

  // Nor does a drag that is abandoned, whatever is selected by then.
  room.planes.ChangePlaneAngle(upright + 10, true, false);
  room.planes.ChangeGridSize(55, true, false);
  EXPECT_NE(room.Save(), before);
  room.planes.DeselectAll();
  // Takes back both open drags, the turn and the grid size, although the wall is no longer
  // selected.
  room.planes.AbandonGesture();
  EXPECT_EQ(room.Save(), before);
  room.planes.SetSelection({room.backWall});

  // A drag without an end says nothing about another plane.
  room.planes.ChangePlaneAngle(upright + 10, true, false);
  room.planes.DeselectAll();
  Surface* floor = room.Add(EditedRoom::kFloor);
  Surface* wall = room.Add(EditedRoom::kBackWall, floor);
  room.planes.SetSelection({wall});
  const std::string untouched = room.Save();
  // The open drag belongs to the first wall, so this end makes a step for the new one alone, and
  // the first keeps the angle it had in the saved text.
  room.planes.ChangePlaneAngle(upright + 30, false, true);
  room.undoer.Undo();
  EXPECT_EQ(room.Save(), untouched);
}

TEST(SurfacesModeManager, SaysWhetherAPlaneGotItsShape) {
  JournaledRoom room;
  const SurfaceBox box = room.floor->GetBox();
  const SurfaceBoxList earlier{{room.ledge, room.ledge->GetBox()}};
  // The floor has this shape already, which counts as success but sends no message.
  EXPECT_TRUE(room.planes.SetSurfaceBox(room.floor, box));
  EXPECT_EQ(room.Take(), "");
  EXPECT_TRUE(room.planes.SetSurfaceBox(
      room.floor, room.scene.MakeBox({1, 0, 0}, {4, 0, 0}, kVanishPoint0, {0, 3, 0}, kVanishPoint1),
      earlier));
  // The earlier changes are sent in the same message, ahead of the plane's own.
  EXPECT_EQ(room.Take(), "change:4 1 ");
  VanishRay side = box.GetVanishRay(1);
  // A side that ends where it begins has no length, so no plane can have this box.
  side.origin = side.end;
  const SurfaceBox impossible(side, box.GetVanishRay(5), box.GetVanishRay(7), box.GetVanishRay(3));
  EXPECT_FALSE(room.planes.SetSurfaceBox(room.floor, impossible, earlier));
  // The floor is refused and not named, but the earlier change of the ledge has happened and is
  // still announced.
  EXPECT_EQ(room.Take(), "change:4 ");
}

// Whatever a listener's error interrupts, each plane still has one owner.
TEST(SurfacesModeManager, ListenersThatThrowLoseNoPlane) {
  JournaledRoom room;
  room.journalist.fails = true;
  EXPECT_THROW(room.undoer.Undo(), std::runtime_error);
  EXPECT_THROW(room.undoer.AddDeed(std::make_shared<RemoveSurfaceDeed>(
                   room.document, Planes{room.floor, room.backWall})),
               std::runtime_error);
  EXPECT_THROW(room.Add(EditedRoom::kFloor), std::runtime_error);
  room.journalist.fails = false;
  // With the listener quiet again, the undoer must still work after three interrupted calls. A
  // Redo that fails after that can be followed by another, and the floor is switched on at the
  // end.
  for (int i = 0; i < 4; ++i) room.undoer.Undo();
  room.journalist.fails = true;
  EXPECT_THROW(room.undoer.Redo(), std::runtime_error);
  room.journalist.fails = false;
  room.undoer.Redo();
  EXPECT_TRUE(room.floor->IsEnabled());
  room.journalist.fails = true;  // from here on planes die
}

}  // namespace
}  // namespace Calvora
