// The text in which planes outlive an edit, written and read with the real plane manager.
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <iomanip>
#include <iterator>
#include <locale>
#include <random>
#include <sstream>

#include "EditedRoom.h"

namespace Calvora {
namespace {

// Reads words up to the end of the text, which the default iterator marks. Blanks and newlines
// both separate, so a value's place in the result is its place in the text, counted from 0.
std::vector<std::string> Split(const std::string& text) {
  std::istringstream stream(text);
  return {std::istream_iterator<std::string>(stream), {}};
}

// Each value gets a line of its own, the last one included, as Save writes them, so joining what
// Split took apart gives the saved text again.
std::string Join(const std::vector<std::string>& values) {
  std::string text;
  for (const std::string& value : values) text += value + '\n';
  return text;
}

// Where the planes of a text with one network begin, and how long each is.
constexpr std::size_t kFirstPlane = 4;
constexpr std::size_t kPlaneLength = 34;

TEST(SavedPlanes, WritesWhatIsThere) {
  EditedRoom room;
  // Even without planes both parts are written: the first opens with the version 203 and the count
  // of networks, the second with 201.
  EXPECT_EQ(room.Save(), "203\n0\n201\n0\n");
  EXPECT_EQ(room.Load(room.Save()), Document::kRead);
  EXPECT_EQ(room.Load(""), Document::kRead);

  room.Add({{0, 0, 0}, {4, 0, 0}, kVanishPoint0, {0, 3, 0}, kVanishPoint1});
  room.planes.ChangeGridSize(30.7, true, true);
  room.document.GetData().GetMeasurementManager()->AddMeasuredSegment(
      room.planes.GetSurfaces().front(), {{1.5, 2}, {1234.5678, 1e-7}});
  const std::string text = room.Save();
  EXPECT_EQ(std::count(text.begin(), text.end(), '\n'), 4 + 5 + 43 + 5);
  // In order: the version, one network, its grid size, one plane, then the plane's number 1, the
  // parent 0 of a root and -1 in the place of the angle. The grid size of 30.7 is cut to 30 here.
  EXPECT_EQ(text.substr(0, 18), "203\n1\n30\n1\n1\n0\n-1\n");
  // The second part keeps the fraction of the grid size. Numbers have six significant digits, so
  // 1234.5678 comes out as 1234.57, and comparing texts can't show finer differences.
  EXPECT_TRUE(text.ends_with("\n201\n30.7\n1\n1\n1.5\n2\n1234.57\n1e-07\n30\n0\n"));
}

// Would write 1234.5 as 1.234,5, so a text in which it took part could not equal one saved without
// it.
struct GermanNumbers : std::numpunct<char> {
  char do_decimal_point() const override { return ','; }
  char do_thousands_sep() const override { return '.'; }
  std::string do_grouping() const override { return "\3"; }
};

TEST(SavedPlanes, ComeBackAsTheyWere) {
  EditedRoom room;
  room.AddAll();
  const Surface* box = room.Add({{0, 2, -2}, {0, 0, 1}, kVanishPoint2, {4, 0, 0}, kVanishPoint0},
                                room.ledge);  // the fourth level
  room.planes.SetSelection({room.floor});
  room.planes.ChangeLinkMeasureWithGridSize(true);
  room.Add({{5, 5, 0}, {1, 0, 0}, kVanishPoint0, {0, 1, 0}, kVanishPoint1});
  room.document.GetData().GetMeasurementManager()->AddMeasuredSegment(room.ledge, {{1, 2}, {3, 4}});
  const std::string text = room.Save();

  // A stream takes the global locale when it is made, so this reaches the two streams below. An
  // ASSERT before the old locale is back could return early and leave this one to later tests; an
  // EXPECT goes on.
  const std::locale old =
      std::locale::global(std::locale(std::locale::classic(), new GermanNumbers));
  EditedRoom other;
  // This plane has to be gone after reading, as the text saved next must not show it.
  other.Add({{0, 0, 0}, {4, 0, 0}, kVanishPoint0, {0, 3, 0}, kVanishPoint1});
  other.planes.DeselectAll();
  EXPECT_EQ(other.Load(text), Document::kRead);
  EXPECT_EQ(other.Save(), text);
  std::stringstream anyStream(text);
  // Such settings stay on a stream, so reading must not depend on them: in hex a 30 would be read
  // as 48, and with noskipws the newline before a number would stop it.
  anyStream << std::hex << std::boolalpha << std::noskipws << std::setprecision(2);
  anyStream >> std::hex >> std::boolalpha >> std::noskipws;
  other.document.ReadPlanes(anyStream);
  std::ostringstream anyOutput;
  // With these settings 1.5 would be written as +1.500000.
  anyOutput << std::hex << std::boolalpha << std::fixed << std::showpos;
  other.document.WritePlanes(anyOutput);
  std::locale::global(old);
  EXPECT_EQ(anyOutput.str(), text);
  EXPECT_FALSE(other.undoer.CanUndo());  // its steps spoke of planes that are gone

  // The text has been read twice by now, so two networks and not four show that reading replaces
  // what was there.
  const auto groups = other.planes.GetSurfaceGroups(false);
  ASSERT_EQ(groups.size(), 2u);
  EXPECT_TRUE(groups[0]->GetLinkMeasureWithGridSize());
  // Counts the parents above each plane, 0 for a root, which lets two rooms be compared by shape
  // although their pointers differ.
  const auto getDepths = [](const std::vector<Surface*>& surfaces) {
    std::vector<int> depths;
    for (const Surface* surface : surfaces) {
      depths.push_back(0);
      while ((surface = surface->GetParent())) ++depths.back();
    }
    return depths;
  };
  EXPECT_EQ(getDepths(groups[0]->GetSurfaces(true)),
            getDepths(room.floor->GetRelations()->GetSurfaces(true)));
  EXPECT_EQ(getDepths({const_cast<Surface*>(box)}), std::vector{3});
  // Reading leaves all planes selected: five in the floor's network and the one apart.
  EXPECT_EQ(other.planes.GetSelected().size(), 6u);
}

// Makes a text of version 101 by taking four values out of each plane, the angle being the first.
// Reading has to find the same angles without them, and saving then gives the full text of version
// 203.
TEST(SavedPlanes, ConvertsPlanesWithoutAngles) {
  EditedRoom room;
  room.AddAll();
  std::vector<std::string> values = Split(room.Save());
  values[0] = "101";
  std::vector<double> angles;
  for (int plane = 0; plane < 4; ++plane) {
    // The planes before this one have already lost four values each, so it begins that much
    // earlier than in the full text.
    const auto extra = values.begin() + kFirstPlane + plane * (kPlaneLength - 4) + 2;
    angles.push_back(std::stod(*extra));
    values.erase(extra, extra + 4);
  }
  EditedRoom other;
  EXPECT_EQ(other.Load(Join(values)), Document::kConverted);
  ASSERT_EQ(other.planes.GetSurfaces().size(), 4u);
  std::vector<double> converted;
  // The plane read last stands at the front of the list, so walking it backwards meets the planes
  // in the order of the text.
  for (auto surface = other.planes.SurfacesEnd(); surface != other.planes.SurfacesBegin();) {
    converted.push_back((*--surface)->GetBox().GetAngle());
  }
  EXPECT_EQ(converted, angles);
  EXPECT_EQ(other.Save(), room.Save());
}

TEST(SavedPlanes, KnowsItsVersions) {
  EditedRoom room;
  room.AddAll();
  std::vector<std::string> values = Split(room.Save());
  for (const auto& [version, expected] :
       std::vector<std::pair<const char*, Document::ReadResult>>{{"202", Document::kUnsupported},
                                                                 {"204", Document::kNewer},
                                                                 {"-203", Document::kRead},
                                                                 {"x", Document::kRead}}) {
    values[0] = version;
    EXPECT_EQ(room.Load(Join(values)), expected);
    // A text that is refused empties the room too: four planes stood in it before the first case.
    EXPECT_TRUE(room.planes.IsEmpty());
  }
  EXPECT_EQ(room.Load("101\n0\n"), Document::kRead);
}

// Each case damages one value of a floor with a wall, a second wall and a ledge on the first.
TEST(SavedPlanes, PassesOverPlanesThatCannotBe) {
  EditedRoom room;
  room.AddAll();
  room.document.GetData().GetMeasurementManager()->AddMeasuredSegment(room.ledge, {{1, 2}, {3, 4}});
  const std::vector<std::string> good = Split(room.Save());
  // Counts from 0, while the plane numbers in the text count from 1. The order is floor, side
  // wall, back wall, ledge: without plane 1 three are left, but plane 2 takes the ledge with it
  // and leaves two, and without the floor none is left.
  const auto plane = [](int number) { return kFirstPlane + number * kPlaneLength; };
  // Some values are chosen for their size: 4294967297 is 2^32 + 1 and would pass for 1 if it were
  // cut to 32 bits. Counts that are too high lose nothing, as the planes that are there still come
  // in.
  const struct {
    const char* what;
    std::size_t position;
    const char* value;
    std::size_t planesLeft;
  } cases[]{
      {"a negative grid size", 2, "-30", 4},
      {"a parent that isn't there", plane(1) + 1, "77", 3},
      {"a parent that comes later", plane(2) + 1, "4", 2},
      {"its own parent", plane(2) + 1, "3", 2},
      {"a second root", plane(2) + 1, "0", 2},
      {"no root", plane(0) + 1, "1", 0},
      {"a vanishing point that isn't there", plane(1) + 11, "3", 3},
      {"a huge vanishing point", plane(1) + 11, "4294967297", 3},
      {"a remembered vanishing point that isn't there", plane(1) + 3, "9", 3},
      {"opposite sides that run apart", plane(1) + 11, "0", 3},
      {"a side that is no side", plane(1) + 12, "4", 3},
      {"a side that is there twice", plane(1) + 12, "5", 3},
      {"a word where a number should be", plane(3), "four", 3},
      {"a number beyond all bounds", plane(3) + 6, "1e999", 3},
      {"a corner out of reach", plane(3) + 6, "1e9", 3},
      {"a flag that is none", plane(3) + 10, "2", 3},
      {"more networks than there are", 1, "4294967295", 4},
      {"more planes than there are", 3, "4000000000", 4},
  };
  for (const auto& [what, position, value, planesLeft] : cases) {
    SCOPED_TRACE(what);
    std::vector<std::string> values = good;
    values[position] = value;
    EditedRoom other;
    EXPECT_EQ(other.Load(Join(values)), Document::kRead);
    EXPECT_EQ(other.planes.GetSurfaces().size(), planesLeft);
    for (const SurfaceRelations* network : other.planes.GetSurfaceGroups(true)) {
      EXPECT_GT(network->GetGridSize(), 0);
    }
    // What is left after damage must be a sound text itself, one that reads back to the same text.
    const std::string text = other.Save();
    other.Load(text);
    EXPECT_EQ(other.Save(), text);
  }
}

TEST(SavedPlanes, BelongTogetherAlsoWhenOneNetworkIsUnusable) {
  EditedRoom room;
  room.Add(EditedRoom::kFloor);
  room.planes.ChangeGridSize(40, true, true);
  // Without this the first network would still be selected and get the 50 as well.
  room.planes.DeselectAll();
  room.Add(EditedRoom::kFloor);
  room.planes.ChangeGridSize(50, true, true);
  std::vector<std::string> values = Split(room.Save());
  // A root that names a parent makes the first network unusable, so the one left must be the
  // second, with its 50 and not the 40.
  values[kFirstPlane + 1] = "9";
  for (const char* unusable : {"0", "-1"}) {
    values[values.size() - 2] = unusable;  // the second network's measure length
    EditedRoom other;
    other.Load(Join(values));
    ASSERT_EQ(other.planes.GetSurfaceGroups(true).size(), 1u);
    EXPECT_EQ(other.planes.GetSurfaceGroups(true)[0]->GetGridSize(), 50);
    // A length of 0 or less is not taken, and the network has the 30 of a new one.
    EXPECT_EQ(other.planes.GetSurfaceGroups(true)[0]->GetMeasureLength(), 30);
  }
}

// Asks everything that drawing and editing would ask.
void UseAllPlanes(EditedRoom& room) {
  for (Surface* surface : room.planes.GetSurfaces()) {
    const auto network = surface->GetRelations();
    SurfaceProjectionData& data = network->GetRelationsProjectionData().GetProjectionData(surface);
    if (data.valid) data.GetGridLines();
    surface->GetImageToSurfaceMatrix(network->GetRootSurface());
    room.planes.SetSelection({surface});
    room.planes.GetPlaneAngle();
    // Begins and ends a turn in one call, for roots as well. No result is compared; the calls only
    // have to return.
    room.planes.ChangePlaneAngle(45, true, true);
  }
}

TEST(SavedPlanes, SurvivesAnyText) {
  EditedRoom room;
  room.AddAll();
  room.Add({{5, 5, 0}, {1, 0, 0}, kVanishPoint0, {0, 1, 0}, kVanishPoint1});
  room.document.GetData().GetMeasurementManager()->AddMeasuredSegment(room.ledge, {{1, 2}, {3, 4}});
  const std::string text = room.Save();
  const std::vector<std::string> good = Split(text);
  const std::vector<std::string> nasty{
      "0",      "1",      "2",   "3",   "-1", "4294967295",           "1e308",
      "-1e308", "1e-308", "nan", "inf", "",   "18446744073709551615", "0x10",
      "1e9"};
  // The fixed seed gives the same texts in each run, so a failing round can be repeated.
  std::mt19937 random(42);
  // The count must not be 0, as it divides; hence the check for an empty text where bytes are
  // replaced.
  const auto pick = [&](std::size_t count) { return random() % count; };
  std::size_t planesSeen = 0;
  for (int round = 0; round < 4000; ++round) {
    std::string damaged;
    if (round % 3 == 0) {  // bytes
      damaged = text.substr(0, pick(text.size()));
      for (std::size_t i = pick(4); i > 0 && !damaged.empty(); --i) {
        damaged[pick(damaged.size())] = static_cast<char>(random());
      }
    } else {  // values
      std::vector<std::string> values = good;
      for (std::size_t i = 1 + pick(6); i > 0; --i) {
        // The version in front is spared, or many texts would be refused before a plane is read.
        const auto value = values.begin() + 1 + pick(values.size() - 1);
        // In 134 of the 4000 rounds values are taken out instead, which shifts all that follow
        // into the wrong places.
        if (round % 30 == 1) {
          values.erase(value);
        } else {
          *value = pick(2) ? nasty[pick(nasty.size())] : good[pick(good.size())];
        }
      }
      damaged = Join(values);
    }
    SCOPED_TRACE(damaged);
    // The room is the same in all rounds, so each text also has to replace what the last one left
    // behind.
    room.Load(damaged);
    planesSeen += room.planes.GetSurfaces().size();
    UseAllPlanes(room);
    room.Save();
  }
  // Undamaged texts would give 5 planes a round, 20000 in all. The bound keeps a reader from
  // passing by dropping nearly everything.
  EXPECT_GT(planesSeen, 7000u);
}

// The network that crosses the limit keeps the planes that the others hang from.
TEST(SavedPlanes, SayWhenThereAreTooMany) {
  EditedRoom room;
  for (int i = 0; i < 334; ++i) {
    Surface* floor = room.Add(EditedRoom::kFloor);
    room.Add(EditedRoom::kLedge, room.Add(EditedRoom::kBackWall, floor));
    // Each round adds three planes. After i == 332 there are 999 and all can be written; one round
    // later there are 1002, and WritePlanes has to return false.
    if (i < 332) continue;
    std::ostringstream stream;
    EXPECT_EQ(room.document.WritePlanes(stream), i == 332);
  }
  const std::string text = room.Save();
  EditedRoom other;
  other.Load(text);
  // 333 whole networks make 999 planes, and the floor of the last one is the thousandth.
  EXPECT_EQ(other.planes.GetSurfaces().size(), 1000u);
  EXPECT_EQ(other.planes.GetSurfaceGroups(true).size(), 334u);
  EXPECT_EQ(other.Save(), text);
}

// A chain of planes as deep as the text is long, and one network after the other.
TEST(SavedPlanes, SurvivesEndlessText) {
  EditedRoom room;
  room.AddAll();
  const std::vector<std::string> good = Split(room.Save());
  const auto getPlane = [&](int number) {
    const auto first = good.begin() + kFirstPlane + number * kPlaneLength;
    return std::vector<std::string>(first, first + kPlaneLength);
  };
  std::string deep = "203\n2\n30\n1500\n";
  std::array planes{getPlane(0), getPlane(1)};
  planes[0][1] = "0";
  // Floor and wall take turns, and each plane names the one before it as its parent; plane 1 gets
  // parent 0 and so is the root.
  for (int i = 1; i <= 1500; ++i) {
    std::vector<std::string>& plane = planes[(i + 1) % 2];
    plane[0] = std::to_string(i);
    plane[1] = std::to_string(i - 1);
    deep += Join(plane);
  }
  // The first "30" is the grid size after the count of networks, so this copies one whole network,
  // the second of the two announced.
  const std::string once = deep.substr(deep.find("30"));
  deep += once;
  EXPECT_EQ(room.Load(deep), Document::kRead);
  EXPECT_GE(room.planes.GetSurfaces().size(), 500u);
  // The front of the list is the plane read last, so the way to its root leads through its whole
  // chain.
  const Surface* deepest = room.planes.SurfacesBegin()->get();
  deepest->GetImageToSurfaceMatrix(deepest->GetRelations()->GetRootSurface());
  room.Save();

  std::string wide = "203\n20000\n";
  // Each network has a grid size and no planes, so none of the 20000 may remain.
  for (int i = 0; i < 20000; ++i) wide += "30\n0\n";
  EXPECT_EQ(room.Load(wide), Document::kRead);
  EXPECT_TRUE(room.planes.GetSurfaceGroups(true).empty());
}

}  // namespace
}  // namespace Calvora
