/*
 * Tests the document's core: tool switching, settings, transactions, undo steps, selection deeds
 * and the selection manager. Small managers and listeners write what reaches them into one shared
 * journal, and each test compares that text with the expected sequence. Because the journal is
 * global, a test has to empty it before the part it measures; creating a Journalist does so, and
 * taking the journal empties it again.
 */
#include <gtest/gtest.h>

#include <stdexcept>
#include <string>
#include <vector>

#include "engine/document/Document.h"
#include "engine/document/SelectionDeed.h"
#include "engine/document/Transaction.h"

namespace Calvora {

// Stand-ins for the managers of the folders above, under the names by which the document knows
// them. They write down what they are asked to do.
class SurfaceSelection {
 public:
  std::string name;
};

namespace {
std::string journal;
}

class MarqueeModeManager final : public MarqueeService {
 public:
  void Connect() override { journal += "connect-marquee "; }
  bool GetMultiSurface() const override { return multiSurface; }
  void SetMultiSurface(bool value) override { multiSurface = value; }
  bool GetClipToSurface() const override { return clip; }
  void SetClipToSurface(bool value) override { clip = value; }
  SelectionCopy CopySelection() const override { return Copy(current); }
  SelectionCopy CopySavedSelection() const override { return Copy(saved); }
  void PutSelection(const SurfaceSelection& selection, bool) override { current = selection.name; }
  void ClearSelection() override { current.clear(); }
  // A null copy and an empty name both mean no selection; Copy turns the empty name back into
  // null.
  void RestoreSavedSelection(SelectionCopy selection) override {
    saved = selection ? selection->name : "";
  }
  // Each suspension needs its resumption, so the count has to be back at 0 after a deed.
  void SuspendMatte() override { ++suspensions; }
  void ResumeMatte() override { --suspensions; }
  void Deselect(bool) override {}
  void FinishOpenGesture() override {}
  void ChangeUnits(const std::function<void()>& change) override { change(); }
  void NotifyModifyArea(const IntRect&, const IntRect&, bool) override {}
  void AddListener(Listener<ModifyAreaMessage const&>*) override {}

  static SelectionCopy Copy(const std::string& name) {
    return name.empty() ? nullptr : std::make_shared<SurfaceSelection>(SurfaceSelection{name});
  }

  std::string current;
  std::string saved;
  int suspensions = 0;
  bool multiSurface = false;
  bool clip = false;
};

// The letter tells the brushes apart in the journal. The second parameter lets the paint brush
// implement its wider service with the same body.
template <char kName, class Service = BrushService>
class TestBrush : public Service {
 public:
  void Connect() override { journal += std::string("connect-") + kName + " "; }
  bool GetMultiSurface() const override { return multiSurface; }
  void SetMultiSurface(bool value) override { multiSurface = value; }
  bool GetClipToSurface() const override { return false; }
  void SetClipToSurface(bool) override {}
  void CommitBrush(bool broadcastClear, bool drop) override {
    // A tool switch is expected to commit with the clear announced and without a drop; other
    // arguments fail the test from here.
    EXPECT_TRUE(broadcastClear && !drop);
    journal += std::string("commit-") + kName + " ";
  }
  bool multiSurface = false;
};
class CloneBrushModeManager final : public TestBrush<'c'> {};
class PaintBrushModeManager final : public TestBrush<'p', PaintBrushService> {
  void SetColor(const Color&) override {}
};

namespace {

// The order here differs from the order of connecting: the document connects clone, paint and then
// marquee.
void MakeManagers(Document& document) {
  document.GetData().SetManager(std::make_unique<MarqueeModeManager>());
  document.GetData().SetManager(std::make_unique<PaintBrushModeManager>());
  document.GetData().SetManager(std::make_unique<CloneBrushModeManager>());
}

// Declare it after its document, so that it is destroyed first and the document never calls a
// listener that is gone.
struct Journalist : Listener<ToolID const>,
                    Listener<EditingMode const>,
                    Listener<DocumentMessage const&>,
                    Listener<DocumentSettingMessage const&>,
                    Listener<MultiUndoer::UndoerNotifyState> {
  explicit Journalist(Document& document) {
    // Drops the entries that connecting the managers left behind.
    journal.clear();
    document.GetData().AddToolListener(this);
    document.GetData().AddEditingModeListener(this);
    document.GetData().AddDocumentListener(this);
    document.GetData().AddSettingListener(this);
    document.GetData().GetUndoer().AddListener(this);
  }
  void Note(const char* what, int value) { journal += what + std::to_string(value) + " "; }
  void HandleMessage(ToolID tool) override { Note("tool", static_cast<int>(tool)); }
  void HandleMessage(EditingMode mode) override { Note("mode", static_cast<int>(mode)); }
  void HandleMessage(DocumentMessage const& message) override {
    // Noted before the throw, so a message that fails still shows up in the journal.
    Note("edit", message.kind);
    if (fails) throw std::runtime_error("listener");
  }
  void HandleMessage(DocumentSettingMessage const& message) override {
    Note("setting", message.kind);
  }
  void HandleMessage(MultiUndoer::UndoerNotifyState state) override { Note("undoer", state); }
  bool fails = false;
};

std::string TakeJournal() { return std::exchange(journal, {}); }

TEST(Document, SwitchesTools) {
  journal.clear();
  Document document(MakeManagers);
  EXPECT_EQ(TakeJournal(), "connect-c connect-p connect-marquee ");
  Journalist journalist(document);
  DocumentData& data = document.GetData();
  // The mode is announced before the tool, and choosing the current tool again is silent. The hand
  // keeps the mode but commits the clone stroke, hence commit-c tool6 without a mode. Marquee to
  // transform repeats mode3, although the mode stays the same.
  const std::vector<std::pair<ToolID, const char*>> switches{
      {ToolID::kEditPlane, "mode0 tool1 "},        {ToolID::kEditPlane, ""},
      {ToolID::kCloneStamp, "mode1 tool4 "},       {ToolID::kHand, "commit-c tool6 "},
      {ToolID::kEditPlane, "mode0 tool1 "},        {ToolID::kMarquee, "mode3 tool3 "},
      {ToolID::kTransform, "mode3 tool5 "},        {ToolID::kPaintBrush, "mode2 tool9 "},
      {ToolID::kMeasure, "commit-p mode4 tool10 "}};
  for (const auto& [tool, expected] : switches) {
    data.SetTool(tool);
    EXPECT_EQ(TakeJournal(), expected) << static_cast<int>(tool);
  }
}

TEST(Document, AnnouncesSettings) {
  Document document(MakeManagers);
  Journalist journalist(document);
  DocumentData& data = document.GetData();
  data.SetShowEdges(true);
  data.SetShowEdges(false);
  data.SetShowMeasurements(false);
  data.SetCalcProjection(false);
  data.SetRenderGrids(true);
  data.SetRenderMeasurements(true);
  data.SetReturn3DLayer(true);
  data.NotifySettingsChanged();
  EXPECT_EQ(TakeJournal(), "setting0 setting1 setting4 setting5 setting5 setting5 setting5 ");

  data.SetTool(ToolID::kEyedropper);
  // The eyedropper has no such option: the value is not taken and no setting message follows.
  data.SetMultiSurfaceOperations(true);
  EXPECT_FALSE(data.GetMultiSurfaceOperations());
  EXPECT_EQ(TakeJournal(), "tool8 ");
  data.SetTool(ToolID::kPaintBrush);
  // Both brushes share the option, so one call reaches the two of them and is announced once,
  // while the marquee keeps its own.
  data.SetMultiSurfaceOperations(true);
  EXPECT_TRUE(data.GetPaintBrushModeManager()->multiSurface);
  EXPECT_TRUE(data.GetCloneBrushModeManager()->multiSurface);
  EXPECT_FALSE(data.GetMarqueeModeManager()->multiSurface);
  EXPECT_TRUE(data.GetMultiSurfaceOperations());
  EXPECT_EQ(TakeJournal(), "mode2 tool9 setting2 ");
  data.SetTool(ToolID::kTransform);
  // For the transform tool this option belongs to the marquee.
  data.SetClipToSurfaceEdges(true);
  EXPECT_TRUE(data.GetMarqueeModeManager()->clip);
}

TEST(Document, KnowsItsCentre) {
  Document document;  // without any manager
  // Without an image the centre is that of a 500 by 500 area. With one it is exact: 1001 wide
  // gives 500.5, not a whole number.
  EXPECT_EQ(document.GetViewCenter(), (Point<double>{250, 250}));
  auto pixels = std::make_unique<TiledImage<ImagePixel>>(IntSize{1001, 500}, false);
  document.GetData().SetSourceImage(std::make_unique<SourceImage>(
      std::make_unique<ImageVariant>(std::move(pixels), nullptr), u""));
  EXPECT_EQ(document.GetViewCenter(), (Point<double>{500.5, 250}));
  // From here on nothing is compared: a document without managers has to get through a tool
  // switch, its settings and a deed.
  document.GetData().SetTool(ToolID::kCloneStamp);
  document.GetData().SetMultiSurfaceOperations(true);
  document.GetData().SetCalcProjection(false);
  SelectionDeed(document, 0, false).Do();
}

TEST(Transaction, OnlyTheOutermostIsAnnounced) {
  Document document;
  Journalist journalist(document);
  {
    // The outer one sends 0 on opening and sends 1 and 2 on closing; the inner one adds nothing.
    const Transaction outer(document);
    const Transaction inner(document);
  }
  EXPECT_EQ(TakeJournal(), "edit0 edit1 edit2 ");

  // A listener's error stops the edit that begins, never the end of one that was made.
  journalist.fails = true;
  // The failed start must also take back its nesting, or the next transaction would count as an
  // inner one and announce nothing.
  EXPECT_THROW(Transaction{document}, std::runtime_error);
  journalist.fails = false;
  {
    const Transaction transaction(document);
    // Both closing messages now throw, yet 2 still follows 1 and no error leaves the destructor.
    journalist.fails = true;
  }
  EXPECT_EQ(TakeJournal(), "edit0 edit0 edit1 edit2 ");
}

// Adds a letter to a text.
struct Letter : Deed {
  // Passing done says that the text already has the letter, so adding the deed must not apply it a
  // second time.
  Letter(std::string& text, char letter, bool done = false)
      : Deed(done), text(text), letter(letter) {}
  void Apply() override {
    if (letter == '!') throw std::runtime_error("step");
    text += letter;
  }
  // Takes off whatever letter is last, which is right only while steps are undone in reverse
  // order.
  void Revert() override { text.pop_back(); }
  void ForgetPredecessors() override { journal += std::string("forget-") + letter + " "; }
  std::string& text;
  char letter;
};

TEST(MultiUndoer, UndoesAndRedoes) {
  Document document;
  Journalist journalist(document);
  MultiUndoer& undoer = document.GetData().GetUndoer();
  std::string text;
  const auto add = [&](char letter) { undoer.AddDeed(std::make_shared<Letter>(text, letter)); };

  // Neither call finds a step, so both stay silent; the first entry, undoer3, comes from Clear.
  undoer.Undo();
  undoer.Redo();
  EXPECT_FALSE(undoer.CanUndo());
  undoer.Clear();
  for (const char letter : {'a', 'b', 'c'}) add(letter);
  undoer.Undo();
  undoer.Undo();
  EXPECT_THROW(add('!'), std::runtime_error);  // not recorded, and nothing is forgotten for it
  // c can still be redone after the failed step, giving undoer2. Adding d later discards b and c,
  // so the Redo after it does nothing and the text is ad.
  undoer.Redo();
  undoer.Undo();
  add('d');
  undoer.Redo();
  EXPECT_EQ(text, "ad");
  text += 'e';
  undoer.AddDeed(std::make_shared<Letter>(text, 'e', true));
  EXPECT_EQ(text, "ade");
  // Only three steps exist, a, d and e; the fourth Undo changes and announces nothing.
  for (int i = 0; i < 4; ++i) undoer.Undo();
  EXPECT_EQ(text, "");
  EXPECT_EQ(TakeJournal(),
            "undoer3 undoer0 undoer0 undoer0 undoer1 undoer1 undoer2 undoer1 undoer0 undoer0 "
            "undoer1 undoer1 undoer1 ");
}

TEST(MultiUndoer, RemembersThatOldStepsChangedTheDocument) {
  MultiUndoer undoer;
  std::string text;
  const auto edit = [&](char letter) { undoer.AddDeed(std::make_shared<Letter>(text, letter)); };
  journal.clear();
  edit('a');
  undoer.Undo();
  EXPECT_FALSE(undoer.HasChanges());
  // Adds a to y, 25 steps. The history holds 20, so the first five are forgotten one by one as the
  // last five come in.
  for (char letter = 'a'; letter < 'a' + 25; ++letter) edit(letter);
  EXPECT_EQ(TakeJournal(), "forget-a forget-b forget-c forget-d forget-e ");
  for (int i = 0; i < 21; ++i) undoer.Undo();
  EXPECT_EQ(text, "abcde");
  EXPECT_FALSE(undoer.CanUndo());
  // The letters abcde can no longer be undone, so the document still counts as changed with the
  // history used up. Undoing a single remembered step, as above, does not leave that mark.
  EXPECT_TRUE(undoer.HasChanges());
  undoer.Clear();
  EXPECT_FALSE(undoer.HasChanges());
}

TEST(SelectionDeed, BringsTheSelectionBack) {
  Document document(MakeManagers);
  MarqueeModeManager& marquee = *document.GetData().GetMarqueeModeManager();
  marquee.saved = "old";  // the edit has just dropped it
  // The deed takes its copy of the saved selection on construction, which is why later changes to
  // saved do not affect what Undo brings back.
  SelectionDeed deed(document, 3, true);
  deed.Undo();
  EXPECT_EQ(marquee.current, "old");
  deed.Do();
  EXPECT_EQ(marquee.current, "");
  marquee.saved.clear();
  marquee.current = "new";
  // In this mode Undo fills the saved selection and leaves the current one alone.
  deed.SetRevertsSavedOnly(true);
  deed.Undo();
  EXPECT_EQ(marquee.saved, "old");
  EXPECT_EQ(marquee.current, "new");
  EXPECT_EQ(marquee.suspensions, 0);
}

struct Stamp : DetachableStep {
  void ApplyAlone() override { journal += "stamp "; }
  void RevertAlone() override { journal += "unstamp "; }
};

TEST(DeleteAreaDeed, TakesTheStampAlong) {
  Document document(MakeManagers);
  MarqueeModeManager& marquee = *document.GetData().GetMarqueeModeManager();
  marquee.saved = "floating";
  DeleteAreaDeed deed(document, std::make_shared<Stamp>());
  // Only what Do and Undo cause is to be compared, not what the construction wrote.
  journal.clear();
  // The stamp counts as made already, so Do takes it back and Undo makes it again.
  deed.Do();
  deed.Undo();
  EXPECT_EQ(TakeJournal(), "unstamp stamp ");
  EXPECT_EQ(marquee.current, "floating");
  // A deletion without a stamp is allowed.
  DeleteAreaDeed(document, nullptr).Do();
}

struct Things : SelectionManager {
  struct Thing : Selectable {};
  Items GetItems() const override { return {&items[0], &items[1], &items[2]}; }
  // Notes how many items a request toggles, so a change made by another way than this method would
  // be missing from the journal.
  void ToggleItems(const Items& changes) override {
    SelectionManager::ToggleItems(changes);
    journal += std::to_string(changes.size());
  }
  // Mutable because the const GetItems hands out pointers through which items can be changed.
  mutable std::array<Thing, 3> items;
};

TEST(SelectionManager, EveryChangeIsOneToggle) {
  Things things;
  auto& [a, b, c] = things.items;
  journal.clear();
  things.DeselectAll();
  things.SelectAll();
  things.SelectAll();
  things.SetSelection({&b});
  EXPECT_EQ(things.GetSelected(), SelectionManager::Items{&b});
  things.SetSelection({&c, &b});
  EXPECT_EQ(things.GetSelected(), (SelectionManager::Items{&b, &c}));
  things.ToggleItems({&a, &a});
  things.SetSelection({});
  // One digit a call: 0 with nothing selected, 3 for all, 0 again, 2 for dropping a and c, 1 for
  // adding c, 2 for a toggled twice, which cancels out, and 2 for dropping b and c.
  EXPECT_EQ(TakeJournal(), "0302122");
  EXPECT_TRUE(things.GetSelected().empty());
}

}  // namespace
}  // namespace Calvora
