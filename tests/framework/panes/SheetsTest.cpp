// Sheets of cells and of rows: where things lie, what the user selects, and editing in place.
#include <ctime>

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/menus/CMenu.h"
#include "framework/panes/CCellSheet.h"
#include "framework/panes/CListSheet.h"
#include "platform/Desktop.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

// Supplies the cells, the sheet and the ten-cell geometry that the tests on cells build on. The
// sheets are mostly placed at (10, 10), so a point in a script is 10 more in each direction than
// the same point in the sheet.
class SheetsTest : public ControlsTest {
 protected:
  struct Cell : CCellSheetItem {
    // A height matters only in sheets whose cells vary in size; elsewhere the geometry gives the
    // size and 0 will do.
    explicit Cell(std::int32_t height = 0) : height(height) {}
    CPoint GetSize() const override { return {40, height}; }
    void Draw(CCellSheet& sheet, std::int32_t index, const CRect& cell, const CRect& frame,
              CCellDamage& damage) override {
      // The sheet draws its part first, through a virtual method that a subclass can override. The
      // selection is then filled over the whole cell, so the number has to come last to stay
      // visible.
      sheet.DrawCell(index, cell, frame, damage);
      CDrawTools& tools = *CDrawTools::Get();
      if (IsSelected()) sheet.GetPort()->FillRect(cell, *tools.GetSelectionBrush());
      sheet.GetPort()->DrawTextInRect(FormatInteger(index), cell, *tools.GetUIFont(), kAlign_Center,
                                      kAlign_Center);
    }
    std::int32_t height;
  };

  struct Cells : CCellSheet {
    Cells(CView* parent, const CRect& frame, const Geometry& geometry, std::int32_t variable = 0)
        : Cells(parent, CViewParams(), frame, geometry, variable) {}
    // The other constructor passes a temporary. Bound to this parameter it has a name, and so can
    // be handed on to the base class like the local `params` in other tests.
    Cells(CView* parent, CViewParams&& params, const CRect& frame, const Geometry& geometry,
          std::int32_t variable)
        : CCellSheet(parent, params, frame, kView_TabStop,
                     kBind_Sizeable | kBind_Scrollable | kBind_LimitTopLeft, CObjID("cells"),
                     geometry) {
      for (std::int32_t i = 0; i < geometry.count; ++i) {
        GetItems().push_back(std::make_unique<Cell>(variable * (i + 1)));
      }
      // The base class got the geometry when there were no items yet. Setting it again after the
      // loop lets the layout take the items' own sizes into account, such as 10, 20, 30 for a
      // `variable` of 10.
      SetGeometry(geometry, false, false, true);
    }
    // Disposing here, and not in a base destructor, means that virtual calls made on the way still
    // reach the overrides of this class. Those of a class derived from it are out of reach by
    // then.
    ~Cells() override { Dispose(); }
    void FinishCreate() override {}
    bool PassUpCommand(const CCommandMessage& message) override {  // nobody answers an Enter
      return message.GetID() != kSheetEditField && CCellSheet::PassUpCommand(message);
    }

    // Lists the indexes in rising order with a space after each, "3 7 " for two cells and an empty
    // string for none. It looks into the item of each cell, so use it only on sheets where no cell
    // lacks one.
    std::string GetSelected() const {
      std::string result;
      for (std::int32_t i = 0; i < GetCellCount(); ++i) {
        if (GetItem(i)->IsSelected()) result += std::to_string(i) + " ";
      }
      return result;
    }
  };

  // One step is 20 + 4 = 24 pixels. A sheet 100 wide holds four columns, 4 * 20 + 3 * 4 = 92, so
  // ten cells make three rows, 3 * 20 + 2 * 4 = 68 high. Cell 5 is in column 1 of row 1, at (24,
  // 24). Many numbers in the tests follow from this, so a change here moves the points in their
  // scripts, too.
  static CCellSheet::Geometry Grid(std::uint32_t options = 0) {
    CCellSheet::Geometry geometry;
    geometry.count = 10;
    geometry.cellSize = {20, 20};
    geometry.spacing = {4, 4};
    geometry.options = options;
    return geometry;
  }
};

TEST_F(SheetsTest, FillTheViewWithCells) {
  Play("", "", [](Window& window) {
    Cells grid(&window, {10, 10, 110, 90}, Grid());
    EXPECT_EQ(grid.GetContent(), (CRect{0, 0, 92, 68}));
    EXPECT_EQ(grid.GetCellRect(grid.CellFromIndex(5)).GetTopLeft(), (CPoint{24, 24}));
    // The gap runs from 20 to 24 and is split in the middle: 21 still counts for cell 0 and 22 for
    // cell 1. Below the last row, at 68, there is no cell to hit.
    EXPECT_EQ(grid.HitTest({21, 5}), 0);  // a gap is shared
    EXPECT_EQ(grid.HitTest({22, 5}), 1);
    EXPECT_EQ(grid.HitTest({5, 75}), -1);
    // All ten cells fit side by side in 400 pixels, which leaves one row of 20. Back at 100 the
    // four columns return.
    grid.SetSize(400, 80);
    EXPECT_EQ(grid.GetContent().GetHeight(), 20);
    grid.SetSize(100, 80);
    EXPECT_EQ(grid.GetContent().GetWidth(), 92);

    Cells filled(&window, {10, 10, 110, 90}, Grid(kCellSheet_FillEmpty));
    // The gaps keep their width and the cells share the rest: (100 - 3 * 4) / 4 = 22.
    EXPECT_EQ(filled.GetCellSize().x, 22);
    filled.SetSize(400, 80);  // more columns, not wider ones
    EXPECT_EQ(filled.GetCellRect({9, 0}).top, 0);

    CCellSheet::Geometry odd = Grid();
    // Taken as it is, this spacing would make the step 20 - 20 = 0 and pile up the cells in one
    // place. The second column at 20 shows that they lie edge to edge instead.
    odd.spacing = {-20, -20};
    Cells sound(&window, {10, 10, 110, 90}, odd);
    EXPECT_EQ(sound.GetCellRect({1, 0}).left, 20);

    // Rows of 10, 20, 30 ... pixels.
    Cells list(&window, {10, 10, 110, 90}, Grid(kCellSheet_OneDimension | kCellSheet_SizeVariable),
               10);
    // The heights 10 to 100 add up to 550, with nine gaps between them. Cell 2 starts after the
    // first two and their gaps, 10 + 4 + 20 + 4 = 38, and is as wide as the sheet.
    EXPECT_EQ(list.GetContent().GetHeight(), 550 + 9 * 4);
    EXPECT_EQ(list.GetCellRect({0, 2}), (CRect{0, 38, 100, 68}));
    EXPECT_EQ(list.HitTest({50, 39}), 1);  // here it belongs to the one before it
    EXPECT_EQ(list.HitTest({50, 45}), 2);
    CCellSheet::CellRange range;
    // Cell 1 covers 14 to 34 and cell 2 starts at 38, so the rectangle from 18 to 39 touches just
    // these two. The last cell of a range is part of it.
    ASSERT_TRUE(list.GetCellsInRect({0, 18, 10, 39}, range));
    EXPECT_EQ(range.first.y, 1);
    EXPECT_EQ(range.last.y, 2);
  });
}

TEST_F(SheetsTest, SelectCells) {
  // Plays a script on a new sheet and reads the selection in the second callback, after the
  // script, while the window and its sheet are still there.
  const auto choose = [](const std::string& script, std::uint32_t options) {
    std::string selected;
    Cells* sheet = nullptr;
    Play(
        "", script,
        [&](Window& window) {
          sheet = new Cells(&window, {10, 10, 110, 90}, Grid(options));
        },
        [&](Window&) { selected = sheet->GetSelected(); });
    return selected;
  };
  // Cells 3 and 7 lie at (92, 20) and (92, 44), cell 1 at (44, 20).
  const struct {
    const char* script;
    std::uint32_t options;
    // With Shift still held, a click on cell 1 extends 3 to 7 downwards and drops nothing. The
    // point (106, 85) is (96, 75) in the sheet, beyond the 92 x 68 of the cells. The first arrow
    // key selects cell 0, each further Down adds four, and at 8 there is no row left to go to.
    // End, Up and Left lead from 9 to 5 to 4.
    const char* selected;
  } cases[] = {
      {"click 92 20\nhold Shift\nclick 92 44", kCellSheet_MultiSelect, "3 4 5 6 7 "},
      {"click 92 20\nhold Shift\nclick 92 44\nclick 44 20", kCellSheet_MultiSelect,
       "1 2 3 4 5 6 7 "},
      {"click 92 20\nhold Shift\nclick 92 44", 0, "7 "},
      {"click 92 20\nhold Ctrl\nclick 92 44", kCellSheet_MultiSelect, "3 7 "},
      {"click 92 20\nhold Ctrl\nclick 92 44\nclick 92 20", kCellSheet_MultiSelect, "7 "},
      {"click 92 20\nhold Ctrl\nclick 92 44", kCellSheet_MultiSelect | kCellSheet_ContiguousSelect,
       "7 "},
      {"click 92 20\nclick 106 85", 0, "3 "},
      {"click 92 20\nclick 106 85", kCellSheet_DeselectOutside, ""},
      {"click 92 20 right", 0, "3 "},
      {"key Down", 0, "0 "},
      {"key End\nkey Up\nkey Left", 0, "4 "},
      {"key Down\nkey Down\nkey Shift+Right", kCellSheet_MultiSelect, "4 5 "},
      {"key Down\nkey Down\nkey Down\nkey Down", 0, "8 "},
  };
  for (const auto& [script, options, selected] : cases) {
    EXPECT_EQ(choose(script, options), selected) << script;
  }
}

// The item of a cell is asked first, then the sheet. The last cell has none.
TEST_F(SheetsTest, AnswerForTheirCells) {
  struct Choice : Cell {
    explicit Choice(std::string& log) : log(log) {}
    bool MultiClick(CCellSheet&, const CMouseButtonEvent&, std::uint32_t, std::int32_t index,
                    CPoint) override {
      log += "double " + std::to_string(index) + " ";
      return true;
    }
    bool HandleCommand(const CCommandMessage&) override {
      // The word tells whether the cell was selected when the command came. A right click on cell
      // 2 while 3 is selected gives "cell ", as opening the menu does not select it.
      log += IsSelected() ? "selected " : "cell ";
      return true;
    }
    std::string& log;
  };
  struct Choices : Cells {
    Choices(CView* parent, std::string& log)
        : Cells(parent, {10, 10, 110, 90}, Grid(kCellSheet_DeselectOutside)), log(log) {
      for (auto& item : GetItems()) item = std::make_unique<Choice>(log);
      // This shortens the list of items but not the geometry, so cell 9 remains and can be
      // clicked. A double click on it logs nothing, and a command from its menu goes to the sheet.
      GetItems().pop_back();
    }
    bool OnSheetCommand(const CCommandMessage&) override {
      log += "sheet ";
      return true;
    }
    std::string& log;
  };
  const struct {
    const char* script;
    const char* log;
  } cases[] = {
      {"doubleclick 92 20", "double 3 "},
      {"click 68 20\nclick 92 20", ""},
      {"doubleclick 44 68", ""},
      {"click 92 20\nclick 92 20 right\nkey Down\nkey Enter", "selected "},
      {"click 92 20\nclick 68 20 right\nkey Down\nkey Enter", "cell "},
      {"click 44 68 right\nkey Down\nkey Enter", "sheet "},
      {"click 106 85 right\nkey Down\nkey Enter", "sheet "},
      {"click 106 85 right\nkey Escape", ""},
  };
  for (const auto& [script, expected] : cases) {
    std::string log;
    // The sheet is only given a pointer to the menu, which therefore has to be there for the whole
    // script.
    CMenu menu(CMenuID("test/menu"), kMenuItem_EnabledByDefault);
    new CCommandItem(&menu, "Delete", kCommandClear, kMenuItem_EnabledByDefault);
    Play("", script, [&](Window& window) {
      auto* sheet = new Choices(&window, log);
      sheet->SetContextClick(true);
      sheet->SetContextMenu(&menu);
    });
    EXPECT_EQ(log, expected) << script;
  }
}

// Two columns on a coloured ground, however wide the sheet is.
TEST_F(SheetsTest, LetSubclassesArrangeTheCells) {
  static constexpr std::uint32_t kLines = 0x3060A0, kGround = 0xD0E0F0;
  struct Table : Cells {
    using Cells::Cells;
    // Two columns need an even number of cells, since half of an odd one is rounded down and would
    // leave the last cell without a row.
    CPoint ComputeGrid() const override { return {2, GetCellCount() / 2}; }
    void DrawCell(std::int32_t index, const CRect& cell, const CRect& frame,
                  CCellDamage& damage) override {
      Cells::DrawCell(index, cell, frame, damage);
      // Adds the whole frame of the first cell to the marks. They are painted in red, over the
      // lines, which the pixel at (32, 20) shows.
      if (index == 0) damage.marks.Union(frame, damage.marks);
    }
    void PaintSpacing(const CRegion& region) override {
      GetPort()->FillRegion(region, CBrush(CColor(kLines)));
    }
    void EraseBackground(const CRegion& region) override {
      GetPort()->FillRegion(region, CBrush(CColor(kGround)));
    }
    void AdjustCursorOutside(const CEventInfo&) override { ++pointedOutside; }
    void MoveRight(bool) override { MoveEnd(); }
    // Each change appends the selection of that moment. With two columns, Down selects 0 and then
    // 2, and Right is overridden to go to the end, 9, which makes "0 2 9 ".
    void NotifySelectionChange(std::uint32_t) override { selected += GetSelected(); }
    std::string selected;
    int pointedOutside = 0;
  };
  Table* table = nullptr;
  Play(
      "", "key Down\nkey Down\nkey Right\nmove 100 20",
      [&](Window& window) {
        table = new Table(&window, {10, 10, 110, 90}, Grid());
        // While the constructor of `Cells` ran, virtual calls could not reach this class yet, so
        // its grid was not asked for. Only this second call lays out the cells in two columns.
        table->SetGeometry(Grid(), false, false, true);
      },
      [&](Window& window) {
        EXPECT_EQ(table->selected, "0 2 9 ");
        EXPECT_GT(table->pointedOutside, 0);
        // Going to the last cell may have scrolled the sheet, as five rows take 5 * 24 - 4 = 116
        // of 80 pixels. The points below hold for the top: (32, 20) is in the gap beside cell 0,
        // (32, 45) in the one beside cell 2, and (70, 20) lies right of both columns.
        table->ScrollTo({0, 0}, true);
        window.RedrawContent();
        const Platform::Raster picture = Platform::ClientPicture(window.GetHandle());
        EXPECT_EQ(picture.Row(20)[32] & 0xFFFFFF, 0xFF0000U);
        EXPECT_EQ(picture.Row(45)[32] & 0xFFFFFF, kLines);
        EXPECT_EQ(picture.Row(20)[70] & 0xFFFFFF, kGround);
      });
}

// A field over a cell. Enter goes on to the next one, out of the message that ends the first.
TEST_F(SheetsTest, EditInPlace) {
  Cells* sheet = nullptr;
  // Captures the pointer by reference, because the sheet is made only later, in the callbacks. The
  // field starts with the number of its cell as text.
  const auto edit = [&sheet](std::int32_t index) {
    return sheet->StartEdit(sheet->GetCellRect(sheet->CellFromIndex(index)),
                            *CDrawTools::Get()->GetUIFont(), FormatInteger(index), kAlign_Left,
                            true);
  };
  std::string texts;
  std::int32_t index = 0;
  const auto prepare = [&](Window& window) {
    sheet = new Cells(&window, {10, 10, 110, 90}, Grid(kCellSheet_OneDimension));
    window.answer = [&](const std::string&) {
      if (window.log.ends_with(":2")) edit(0);
      // The field can still be read at this entry. Starting the next edit from here replaces the
      // field whose message is being answered. After index 2 no edit follows, and that field
      // reports twice, hence the two 2s at the end of the texts.
      if (!window.log.ends_with(":5")) return;
      texts += std::string(sheet->GetActiveEditField()->GetText().GetUTF8()) + " ";
      if (index < 2) edit(++index);
    };
  };
  Play("", "click 50 20\ntype a\nkey Enter\ntype b\nkey Enter\nkey Enter", prepare,
       [&](Window&) { EXPECT_FALSE(sheet->IsEditing()); });
  EXPECT_EQ(texts, "a b 2 2 ");  // by Enter, and by the end of it

  Play("", "", [&](Window& window) {
    window.Open();
    sheet = new Cells(&window, {10, 10, 110, 90}, Grid(kCellSheet_OneDimension));
    edit(1);
    // A second edit takes the place of the first, so there is one field and not two. Each step
    // after that starts an edit and then ends it in another way: scrolling, a new size, hiding,
    // disabling, and deleting the field itself. The last line makes sure that the sheet is ready
    // for another.
    edit(2);
    EXPECT_EQ(sheet->CountSubviews(), 1U);
    EXPECT_TRUE(sheet->IsEditing());
    sheet->ScrollBy(0, 10, true);
    EXPECT_FALSE(sheet->IsEditing());
    edit(2);
    sheet->SetSize(90, 80);
    EXPECT_FALSE(sheet->IsEditing());
    edit(2);
    sheet->Hide();
    sheet->Show();
    EXPECT_FALSE(sheet->IsEditing());
    edit(2);
    window.Disable();
    window.Enable();
    EXPECT_FALSE(sheet->IsEditing());
    delete edit(2);
    EXPECT_FALSE(sheet->IsEditing());
    EXPECT_TRUE(edit(1));
  });
}

// Whoever answers the end of each edit with another one always gets it.
TEST_F(SheetsTest, EditOnHoweverAnEditEnds) {
  for (const char* end : {"key Enter", "key Shift+Tab", "click 50 68", "move 50 50\nwheel -1"}) {
    Cells* sheet = nullptr;
    std::int32_t index = 0;
    Play(
        "", std::string("click 50 20\n") + end,
        [&](Window& window) {
          sheet = new Cells(&window, {10, 10, 110, 90}, Grid(kCellSheet_OneDimension));
          window.answer = [&](const std::string&) {
            // The first click begins the chain. Without the test for 0, a click that ends an edit
            // could start one here as well, apart from the answer to that end.
            const bool begins = index == 0 && window.log.ends_with(":2");
            if (!begins && !window.log.ends_with(":5")) return;
            // The increment comes before the remainder, so the edits go through rows 1, 2, 0, 1
            // and so on, and each one opens in another row than the one before.
            sheet->StartEdit(sheet->GetCellRect({0, ++index % 3}), *CDrawTools::Get()->GetUIFont(),
                             "", kAlign_Left, true);
          };
        },
        [&](Window&) {
          // Has to stop the callback on failure, since the next line uses the field without asking
          // whether there is one.
          ASSERT_TRUE(sheet->IsEditing()) << end;
          EXPECT_TRUE(sheet->GetActiveEditField()->IsTarget()) << end;
        });
  }
}

TEST_F(SheetsTest, StayInPlaceWhenReloaded) {
  struct Model : Cells {
    using Cells::Cells;
    std::int32_t GetModelCount() override { return count; }
    std::int32_t count = 10;
  };
  Play("", "", [](Window& window) {
    Model list(&window, {10, 10, 110, 90}, Grid(kCellSheet_OneDimension));
    // Ten rows are 236 high and 80 are shown, so 60 is well within reach and survives a reload.
    // With five rows the content shrinks to 116 and the furthest position is 116 - 80 = 36, to
    // which the sheet has to come back.
    list.ScrollTo({0, 60}, false);
    list.Reload(true);
    EXPECT_EQ(list.GetScrollPosition().y, 60);
    list.count = 5;
    list.Reload(true);
    EXPECT_EQ(list.GetScrollPosition().y, 5 * 24 - 4 - 80);
  });
}

// A row whose height is also its label, which tells rows apart in a picture. The list of heights
// gives it children of the same kind, so a `Row` may cast its children to `Row`.
struct Row : CListSheetNode {
  explicit Row(std::int32_t height, std::vector<std::int32_t> below = {}) : height(height) {
    for (const std::int32_t child : below) AppendChild(std::make_unique<Row>(child), false, false);
  }
  CPoint MeasureRow() override { return {60, height}; }
  void DrawContent(CListSheet& sheet, const CRect& row, std::int32_t level) override {
    // Erasing goes through the sheet, where a subclass can choose the colour. The text is then
    // indented by level, 4 pixels for the outermost rows and 14 for those below them.
    sheet.EraseRowRect(*this, row, level);
    CRect text = row;
    text.left += 10 * level + 4;
    sheet.GetPort()->DrawTextInRect(FormatInteger(height), text, *CDrawTools::Get()->GetUIFont(),
                                    kAlign_Left, kAlign_Center);
  }
  bool HandleCommand(const CCommandMessage& message) override {
    if (message.GetID().GetValue() != kCommandClear.GetValue()) return false;
    // The parent destroys this row in the call, so nothing after it may touch a member.
    GetParent()->RemoveChild(this, true, false);  // and so this row
    return true;
  }
  std::int32_t height;
};

TEST_F(SheetsTest, ShowATreeOfRows) {
  CListSheet* sheet = nullptr;
  CListSheetNode* node = nullptr;
  std::unique_ptr<CMenu> menu;
  const auto prepare = [&](Window& window) {
    CViewParams params;
    sheet = new CListSheet(&window, params, {10, 10, 110, 70}, kView_TabStop | kView_ContextClick,
                           kBind_Scrollable | kBind_LimitTopLeft, 0, 0, CObjID());
    CListSheetRoot* root = sheet->GetRoot();
    root->AppendChild(std::make_unique<Row>(18), false, false);
    root->AppendChild(std::make_unique<Row>(18, std::vector{16, 16}), false, false);
    root->AppendChild(std::make_unique<Row>(18), false, false);
    node = root->GetChild(1)->AsNode();
    // Comes after the rows, which are appended without a layout of their own, and puts them at 0,
    // 18 and 36.
    sheet->FinishCreate();
  };
  // Gives -1 without a focus row, which no real row can have as its top.
  const auto getFocus = [&] {
    std::int32_t top = -1;
    if (sheet->GetFocusRow()) sheet->GetFocusRow()->GetTop(top);
    return top;
  };
  const struct {
    const char* script;
    // Expanding the second row puts its children at 36 and 52 and moves the third row from 36 to
    // 68, with a total of 54 + 2 * 16 = 86. From 18, two steps down reach 52, and a fourth one
    // stays at 68. Without a focus row, Up starts at the last one. A click at 67 is 57 in the
    // sheet, below 54, and clears the focus.
    std::int32_t focus;  // where the focus row lies
    std::int32_t height;
  } cases[] = {
      {"", -1, 54},
      {"click 50 33", 18, 54},
      {"doubleclick 50 33", 18, 86},
      {"doubleclick 50 33\nkey Down\nkey Down", 52 - 16 + 16, 86},
      {"doubleclick 50 33\nkey Down\nkey Down\nkey Down\nkey Down", 68, 86},
      {"key Down\nkey Down\nkey Ctrl+Right\nkey Down\nkey Up", 18, 86},
      {"click 50 33\nkey Ctrl+Right\nkey Ctrl+Left", 18, 54},
      {"key Up", 36, 54},
      {"click 50 20 right", 0, 54},
      {"click 50 33\nclick 50 67", -1, 54},
      {"click 50 33\nclick 50 67 right", -1, 54},
  };
  for (const auto& [script, focus, height] : cases) {
    // The bindings are captured under names of their own, as not every compiler lets a lambda
    // capture structured bindings directly.
    Play("", script, prepare, [&, focus = focus, height = height, script = script](Window&) {
      EXPECT_EQ(getFocus(), focus) << script;
      EXPECT_EQ(sheet->GetContent().GetHeight(), height) << script;
    });
  }

  const auto addMenu = [&](Window& window) {
    prepare(window);
    menu = std::make_unique<CMenu>(CMenuID("test/menu"), kMenuItem_EnabledByDefault);
    new CCommandItem(menu.get(), "Delete", kCommandClear, kMenuItem_EnabledByDefault);
    sheet->SetContextMenu(menu.get());
  };
  // The deleted row was expanded, so its children go with it: 86 - 18 - 32 = 36.
  Play("", "doubleclick 50 33\nclick 50 33 right\nkey Down\nkey Enter", addMenu, [&](Window&) {
    EXPECT_EQ(sheet->GetContent().GetHeight(), 36);
    EXPECT_EQ(sheet->GetFocusRow(), nullptr);
    menu.reset();
  });
}

// The rows of a sheet that has not been expanded yet.
TEST_F(SheetsTest, GoToTheFirstOrLastRowByKey) {
  CListSheet* sheet = nullptr;
  // Nothing has the focus at first, so Down means the first row and Up the last. `FinishCreate` is
  // left out here, and the key itself has to bring about the layout, with 18 + 19 + 20 = 57.
  for (const auto& [key, index] : {std::pair{"Down", 0U}, {"Up", 2U}}) {
    Play(
        "", std::string("key ") + key,
        [&](Window& window) {
          CViewParams params;
          sheet = new CListSheet(&window, params, {10, 10, 110, 70}, kView_TabStop,
                                 kBind_Scrollable | kBind_LimitTopLeft, 0, 0, CObjID());
          for (const std::int32_t height : {18, 19, 20}) {
            sheet->GetRoot()->AppendChild(std::make_unique<Row>(height), false, false);
          }
        },
        [&, index = index](Window&) {
          EXPECT_EQ(sheet->GetFocusRow(), sheet->GetRoot()->GetChild(index));
          EXPECT_EQ(sheet->GetContent().GetHeight(), 57);
        });
  }
}

// A double click edits a cell or row, until the user goes on elsewhere in the sheet.
TEST_F(SheetsTest, EndTheEditWhereItLosesTheKeyboard) {
  struct Table : Cells {
    using Cells::Cells;
    bool MultiClickCell(const CMouseButtonEvent&, std::uint32_t, std::int32_t index,
                        CPoint) override {
      return StartEdit(GetCellRect(CellFromIndex(index)), *CDrawTools::Get()->GetUIFont(), "",
                       kAlign_Left, true);
    }
    std::string GetChoice() const { return GetSelected(); }
  };
  struct List : CListSheet {
    using CListSheet::CListSheet;
    bool MultiClickRow(CListSheetSlot& row, const CMouseButtonEvent&, std::uint32_t,
                       CPoint) override {
      CRect rect;
      // The field needs the place of the row, so there is no edit if the row can't tell it.
      return row.GetRowRect(*this, rect) &&
             StartEdit(rect, *CDrawTools::Get()->GetUIFont(), "", kAlign_Left, true);
    }
    std::string GetChoice() const {
      const CListSheetSlot* row = GetFocusRow();
      return row ? std::to_string(row->GetParent()->IndexOfChild(row)) + " " : "";
    }
  };
  const auto makeTable = [](Window& window, std::uint32_t options) {
    auto* table = new Table(&window, {10, 10, 110, 130}, Grid(kCellSheet_OneDimension));
    // The constructor of `Cells` has fixed the options, so the way in which the sheet gets the
    // keyboard is set afterwards. The list below takes them directly.
    table->SetTargetLevels(true, options & kView_Bullseye, options & kView_TabStop);
    return table;
  };
  const auto makeList = [](Window& window, std::uint32_t options) {
    CViewParams params;
    auto* list = new List(&window, params, {10, 10, 110, 130}, options,
                          kBind_Scrollable | kBind_LimitTopLeft, 0, 0, CObjID());
    for (int i = 0; i < 4; ++i) {
      // A height of 24 matches the step of the cells, 20 + 4, so the same points hit the same
      // index in both sheets: 46 is row 1 and 70 is row 2.
      list->GetRoot()->AppendChild(std::make_unique<Row>(24), false, false);
    }
    list->FinishCreate();
    return list;
  };
  const struct {
    const char* script;  // once the second row is being edited
    std::uint32_t options;
    const char* choice;
  } cases[] = {
      {"click 50 70", kView_TabStop, "2 "},
      {"click 50 70\nkey Down", kView_TabStop, "3 "},
      {"click 50 70\nkey Down", kView_Bullseye, "3 "},
      {"click 50 70", kView_Target, "2 "},  // the sheet itself can't have the keyboard
      {"key Shift+Tab\nkey Up", kView_TabStop, "0 "},
  };
  const auto play = [&](const auto& make) {
    for (const auto& [script, options, choice] : cases) {
      // Takes the type from what `make` returns, a table or a list, without calling it. Both offer
      // `GetChoice` in the same form, so one set of cases serves for the two.
      decltype(make(std::declval<Window&>(), 0)) sheet = nullptr;
      std::string text;
      Play(
          "", std::string("doubleclick 50 46\ntype x\n") + script,
          [&, options = options](Window& window) {
            sheet = make(window, options);
            window.answer = [&](const std::string&) {
              if (window.log.ends_with(":5"))
                text += sheet->GetActiveEditField()->GetText().GetUTF8();
            };
          },
          [&, script = script, choice = choice](Window&) {
            EXPECT_FALSE(sheet->IsEditing()) << script;
            EXPECT_EQ(sheet->GetChoice(), choice) << script;
          });
      // An edit can report its end more than once, as seen above, so only the first character
      // counts.
      EXPECT_EQ(text.substr(0, 1), "x") << script;
    }
  };
  play(makeTable);
  play(makeList);
}

// The menu opens below its row, and the rows of each level have a colour.
TEST_F(SheetsTest, LetSubclassesDressTheRows) {
  // Indexed by level, so a tree in this test can't go deeper than two.
  static constexpr std::uint32_t kColors[] = {0xD0E0F0, 0xF0E0D0};
  struct Outline : CListSheet {
    using CListSheet::CListSheet;
    void EraseRowRect(CListSheetSlot&, const CRect& rect, std::int32_t level) override {
      GetPort()->FillRect(rect, CBrush(CColor(kColors[level])));
    }
    CPoint PlaceRowMenu(CListSheetSlot& row, CPoint) override {
      CRect rect;
      row.GetRowRect(*this, rect);
      // Puts the menu at (10, 28) in the window for the first row, wherever the pointer is. The
      // script counts on that when it clicks at (40, 42), which is left of the right click at 50.
      return {rect.left, rect.bottom};
    }
    void AdjustCursorOutsideRows(const CEventInfo&) override { ++pointedOutside; }
    int pointedOutside = 0;
  };
  Outline* sheet = nullptr;
  CMenu menu(CMenuID("test/menu"), kMenuItem_EnabledByDefault);
  new CCommandItem(&menu, "Delete", kCommandClear, kMenuItem_EnabledByDefault);
  Play(
      "", "click 50 20 right\nclick 40 42\nmove 50 100",
      [&](Window& window) {
        CViewParams params;
        sheet = new Outline(&window, params, {10, 10, 110, 110}, kView_ContextClick,
                            kBind_Scrollable | kBind_LimitTopLeft, 0, 0, CObjID());
        sheet->GetRoot()->AppendChild(std::make_unique<Row>(18), false, false);
        sheet->GetRoot()->AppendChild(std::make_unique<Row>(18, std::vector{16, 16}), false, false);
        sheet->GetRoot()->GetChild(1)->AsNode()->SetExpanded(true);
        sheet->FinishCreate();
        sheet->SetContextMenu(&menu);
      },
      [&](Window& window) {
        EXPECT_GT(sheet->pointedOutside, 0);
        ASSERT_EQ(sheet->GetRoot()->CountChildren(), 1U);
        CRect below;
        ASSERT_TRUE(sheet->GetRoot()->GetChild(0)->AsNode()->GetChildrenRect(*sheet, below));
        // With the first row deleted by the menu, the expanded one moves up to 0. Its children
        // start at 18 and end at 18 + 2 * 16 = 50, so the pointer at 100, which is 90 in the
        // sheet, is outside the rows.
        EXPECT_EQ(below, (CRect{0, 18, 100, 50}));
        window.RedrawContent();
        const Platform::Raster picture = Platform::ClientPicture(window.GetHandle());
        EXPECT_EQ(picture.Row(20)[100] & 0xFFFFFF, kColors[0]);
        EXPECT_EQ(picture.Row(40)[100] & 0xFFFFFF, kColors[1]);
      });
}

// As they come from a layout, without items or rows of their own kind.
TEST_F(SheetsTest, ShowPlainCellsAndRows) {
  struct Leaf : CListSheetSlot {
    CPoint MeasureRow() override { return {60, 18}; }
  };
  Play(
      "CCellSheet(view_id: 'cells', width: 100, height: 80, cell_size: 20, cell_spacing: 4, "
      "frame_size_left: 6, view_binding: kBind_Scrollable);"
      "CListSheet(view_id: 'rows', width: 100, height: 80);",
      "", {}, [](Window& window) {
        auto& cells = *window.Find<CCellSheet>("cells");
        EXPECT_EQ(cells.GetCellCount(), 0);
        // Gives the sheet cells but no items, so there is nothing that could hold a selection and
        // selecting all of them has no effect.
        cells.SetCellCount(10, 0, true);
        cells.SelectAll(2, true);
        EXPECT_FALSE(cells.HasSelection());
        // The frame shifts the columns by 6, so column 1 starts at 6 + 24 = 30. Four columns end
        // at 6 + 92 = 98 and still fit into 100.
        EXPECT_EQ(cells.GetCellRect({1, 1}), (CRect{30, 24, 50, 44}));
        EXPECT_EQ(cells.GetCellArea(), (CRect{6, 0, 98, 68}));

        auto& rows = *window.Find<CListSheet>("rows");
        for (int i = 0; i < 3; ++i) {
          rows.GetRoot()->AppendChild(std::make_unique<Leaf>(), false, false);
        }
        rows.SetExpanded(rows.GetRoot(), true, true);
        EXPECT_EQ(rows.GetContent().GetHeight(), 54);

        // Only where a menu would open does the cursor say so.
        CMenu menu(CMenuID("test/menu"), kMenuItem_EnabledByDefault);
        for (CSheet* sheet : std::initializer_list<CSheet*>{&cells, &rows}) {
          // The first point is on a cell or row, the second below both, as the cells end at 68 and
          // the rows at 54.
          for (const CPoint p : {CPoint{15, 10}, CPoint{15, 75}}) {
            CEventInfo event;
            event.location = p;
            // Without a menu the cursor is the plain one, which gives the value to compare with.
            // Then the menu is set and only the context cursor may differ.
            sheet->SetContextMenu(nullptr);
            sheet->AdjustContextCursor(event);
            const HCURSOR plain = GetCursor();
            sheet->SetContextMenu(&menu);
            sheet->AdjustContextCursor(event);
            EXPECT_NE(GetCursor(), plain);
            sheet->AdjustCursor(event);
            EXPECT_EQ(GetCursor(), plain);
          }
          // The menu is local to this callback and the sheets are not, so they must let go of it
          // first.
          sheet->SetContextMenu(nullptr);
        }
        window.RedrawContent();
        const Platform::Raster picture = Platform::ClientPicture(window.GetHandle());
        EXPECT_EQ(picture.Row(20)[26] & 0xFFFFFF, 0xFFFFFFU);
        EXPECT_EQ(picture.Row(20)[38] & 0xFFFFFF, 0U);  // between two cells
        SavePicture("plain-sheets", picture);
      });
}

// A command may close the window that its row is shown in, and still not be the row's.
TEST_F(SheetsTest, LetARowDeleteTheSheet) {
  struct Closing : Row {
    Closing() : Row(18) {}
    bool HandleCommand(const CCommandMessage&) override {
      // Destroys the sheet and, with it, this row, so only a constant may be returned after it.
      // The sheet has to be on the heap for this.
      delete GetSheet();
      return false;
    }
  };
  Play("", "", [](Window& window) {
    CViewParams params;
    auto* sheet = new CListSheet(&window, params, {10, 10, 110, 70}, 0, kBind_Fixed, 0, 0, {});
    sheet->GetRoot()->AppendChild(std::make_unique<Closing>(), false, false);
    sheet->SetFocusRow(sheet->GetRoot()->GetChild(0), false);
    // True although the row said no: the sheet is gone by now, and the command must not be passed
    // on from it.
    EXPECT_TRUE(sheet->HandleCommand(CCommandMessage(&window, kCommandCopy)));
    EXPECT_EQ(window.CountSubviews(), 0U);
  });
}

// A row that is added first joins those that are loaded by that.
TEST_F(SheetsTest, LoadRowsBeforeAddingOne) {
  struct Loaded : Row {
    Loaded() : Row(18) {}
    void LoadChildren(Children& rows) override {
      for (const std::int32_t height : {1, 2, 3}) rows.push_back(std::make_unique<Row>(height));
    }
  } node;
  // The node is still empty when the place 2 is named. Loading comes first and gives 1, 2, 3, and
  // the new row then goes in between: 1, 2, 4, 3.
  node.InsertChild(std::make_unique<Row>(4), 2, false, false);
  ASSERT_EQ(node.CountChildren(), 4U);
  EXPECT_EQ(node.GetChild(2)->GetSize().y, 4);
  EXPECT_EQ(node.GetChild(3)->GetSize().y, 3);
}

TEST_F(SheetsTest, FollowChangesOfTheTree) {
  Play("", "", [](Window& window) {
    CViewParams params;
    CListSheet sheet(&window, params, {10, 10, 110, 70}, 0, kBind_Scrollable | kBind_LimitTopLeft,
                     0, 0, CObjID());
    CListSheetRoot& root = *sheet.GetRoot();
    for (const std::int32_t height : {10, 20, 30}) {
      root.AppendChild(std::make_unique<Row>(height), false, false);
    }
    root.PrependChild(std::make_unique<Row>(40, std::vector{5, 6}), false, false);
    sheet.FinishCreate();
    CListSheetNode* node = root.GetChild(0)->AsNode();
    // Lists the tops of the outer rows, then the height of the content. Children show up only as
    // the room they take between two tops.
    const auto getTops = [&] {
      std::string tops;
      for (std::uint32_t i = 0; i < root.CountChildren(); ++i) {
        std::int32_t top = -1;
        root.GetChild(i)->GetTop(top);
        tops += std::to_string(top) + " ";
      }
      return tops + std::to_string(sheet.GetContent().GetHeight());
    };
    EXPECT_EQ(getTops(), "0 40 50 70 100");
    // The index is the place that the row has after the move. The heights 40, 10, 20, 30 become
    // 10, 20, 40, 30, with tops at 0, 10, 30 and 70.
    root.MoveChild(node, 2, true, false);
    EXPECT_EQ(getTops(), "0 10 30 70 100");
    root.MoveChild(node, 1, true, false);
    EXPECT_EQ(getTops(), "0 10 50 70 100");
    root.MoveChild(node, 4, true, false);  // there is no such place
    EXPECT_EQ(getTops(), "0 10 50 70 100");
    // Expands the parent to show the row, which then lies at 55 to 61. Its middle is 58 and half
    // of the view is 30, hence the position 28.
    sheet.GoToRow(node->GetChild(1), true, true, false, false);
    EXPECT_EQ(getTops(), "0 10 61 81 111");
    EXPECT_EQ(sheet.GetScrollPosition().y, 28);  // the middle of the row in the middle
    sheet.SetChildrenExpanded(&root, false, false);
    EXPECT_EQ(getTops(), "0 10 50 70 100");
    sheet.SetChildrenExpanded(&root, true, false);
    EXPECT_EQ(getTops(), "0 10 61 81 111");
    static_cast<Row*>(node->GetChild(0))->height = 15;
    // A row's size is kept until it is declared out of date; the layout then measures it again,
    // and the rows below move down by 15 - 5 = 10.
    node->GetChild(0)->InvalidateSize();
    sheet.RelayoutRows(false);
    EXPECT_EQ(getTops(), "0 10 71 91 121");

    sheet.SetFocusRow(node->GetChild(1), false);
    // A plain `Row` loads nothing, so its children are gone afterwards. The focus was on one of
    // them and must not point to a deleted row.
    sheet.ReloadNode(node, false);  // there is nothing to load
    EXPECT_EQ(sheet.GetFocusRow(), nullptr);
    EXPECT_EQ(getTops(), "0 10 50 70 100");
    sheet.SetFocusRow(node, false);
    root.DeleteAllChildren(true, false);
    EXPECT_EQ(sheet.GetFocusRow(), nullptr);
    EXPECT_EQ(getTops(), "0");
  });
}

// A folder whose rows come from elsewhere, and are selected with it.
TEST_F(SheetsTest, TreatAFolderAsOne) {
  struct Folder : Row {
    Folder() : Row(18) {}
    bool SelectsChildren() const override { return true; }
    void LoadChildren(Children& rows) override {
      for (int i = 0; i < count; ++i) rows.push_back(std::make_unique<Row>(16));
    }
    bool HandleValue(const CValueMessage& message) override { return message.GetCode() == 7; }
    int count = 2;
  };
  Play("", "", [](Window& window) {
    window.Open();
    CViewParams params;
    CListSheet sheet(&window, params, {10, 10, 110, 110}, 0, kBind_Scrollable | kBind_LimitTopLeft,
                     0, 0, CObjID());
    // The sheet owns the folder from the next line on; this pointer is kept only to change and ask
    // it later.
    auto* folder = new Folder;
    sheet.GetRoot()->AppendChild(std::unique_ptr<Row>(folder), false, false);
    sheet.FinishCreate();
    sheet.SetExpanded(folder, true, true);
    EXPECT_EQ(sheet.GetContent().GetHeight(), 50);
    sheet.LoadNode(folder, true);  // is there already
    folder->count = 3;
    // Loading is skipped for a node that is loaded, so the new count takes effect only after a
    // reset: 18 + 3 * 16 = 66.
    folder->ResetChildren();
    sheet.LoadNode(folder, true);
    EXPECT_EQ(sheet.GetContent().GetHeight(), 66);

    const CValueMessage known(&window, CObjID("test/value"), 7);
    // Values go to the focus row. There is none yet, so even the code that the folder knows is not
    // answered.
    EXPECT_FALSE(sheet.HandleValue(known));
    // Clears what is still to be painted, so that the update rectangle below comes from the change
    // of focus alone. It must cover the folder and its three rows, all 66 pixels.
    ValidateRgn(window.GetHandle(), nullptr);
    sheet.SetFocusRow(folder, false);
    EXPECT_TRUE(folder->GetChild(2)->IsSelected());
    RECT damage;
    GetUpdateRect(window.GetHandle(), &damage, FALSE);
    EXPECT_EQ(damage.bottom - damage.top, 66);
    EXPECT_TRUE(sheet.HandleValue(known));
    EXPECT_FALSE(sheet.HandleValue(CValueMessage(&window, CObjID("test/value"), 8)));
  });
}

TEST_F(SheetsTest, LoadWholeTreesWhenAsked) {
  struct Deep : Row {
    explicit Deep(int levels) : Row(18), levels(levels) {}
    void LoadChildren(Children& rows) override {
      if (levels > 0) rows.push_back(std::make_unique<Deep>(levels - 1));
    }
    int levels;
  } node(3);
  // The result tells whether anything was loaded. A collapsed node shows no children, and so
  // nothing is loaded for it.
  EXPECT_FALSE(node.EnsureShownChildren());
  node.SetExpanded(true);
  CListSheetNode* child = node.GetChild(0)->AsNode();
  EXPECT_FALSE(node.EnsureShownChildren());
  EXPECT_FALSE(child->AreChildrenLoaded());
  EXPECT_TRUE(node.EnsureAllChildren());
  // Three steps down is the node with 0 levels. It has no children but counts as loaded, because
  // it has been asked, and so the next call finds nothing to do.
  EXPECT_TRUE(child->GetChild(0)->AsNode()->GetChild(0)->AsNode()->AreChildrenLoaded());
  EXPECT_FALSE(node.EnsureAllChildren());
  child->SetExpanded(true);
  // The node is expanded but has lost its children, so loading what is shown has work again.
  child->ResetChildren();
  EXPECT_TRUE(node.EnsureShownChildren());
}

// 100,000 rows, and 60 frames in a second.
TEST_F(SheetsTest, ScrollLongLists) {
  Play("", "", [](Window& window) {
    window.Open();
    CCellSheet::Geometry geometry = Grid(kCellSheet_OneDimension);
    geometry.count = 100000;
    Cells cells(&window, {0, 0, 200, 300}, geometry);
    CViewParams params;
    CListSheet rows(&window, params, {200, 0, 400, 300}, 0, kBind_Scrollable | kBind_LimitTopLeft,
                    0, 0, CObjID());
    for (int i = 0; i < 100000; ++i) {
      rows.GetRoot()->AppendChild(std::make_unique<Row>(18), false, false);
    }
    rows.FinishCreate();
    for (CSheet* sheet : std::initializer_list<CSheet*>{&cells, &rows}) {
      const std::clock_t start = std::clock();  // of this process: others may be busy
      // A step of 500 or more exceeds the 300 pixels shown, so no part of the old picture can be
      // kept and each frame draws all its rows. Together the steps make 31,770 pixels, far from
      // the end of either sheet.
      for (int frame = 0; frame < 60; ++frame) sheet->ScrollBy(0, 500 + frame, true);
      const std::clock_t taken = std::clock() - start;
      EXPECT_LT(taken, CLOCKS_PER_SEC);
    }
  });
}

TEST_F(SheetsTest, LeaveAPicture) {
  Play("", "click 100 44\nhold Shift\nclick 60 68\nlet Shift\ndoubleclick 250 40" + Shot("sheets"),
       [](Window& window) {
         CCellSheet::Geometry geometry = Grid(kCellSheet_MultiSelect);
         geometry.count = 47;
         geometry.spacing = {1, 1};
         geometry.frameSizes = {4, 4, 4, 4};
         new Cells(&window, {10, 10, 190, 150}, geometry);
         CViewParams params;
         auto* rows = new CListSheet(&window, params, {210, 10, 390, 150}, 0,
                                     kBind_Scrollable | kBind_LimitTopLeft, 0, 0, CObjID());
         rows->GetRoot()->AppendChild(std::make_unique<Row>(18), false, false);
         rows->GetRoot()->AppendChild(std::make_unique<Row>(20, std::vector{16, 17}), false, false);
         rows->GetRoot()->AppendChild(std::make_unique<Row>(19), false, false);
         rows->FinishCreate();
       });
  const SavedPicture picture("sheets");
  std::string selected;
  for (int i = 0; i < 47; ++i) {
    // The cells start at 10 + 4 = 14 and are 21 apart, so this looks 2 pixels into the corner of
    // each, away from its number. Eight columns fit, so the clicks hit 1 * 8 + 4 = 12 and 2 * 8 +
    // 2 = 18, and the range between them has seven cells.
    selected += picture.At(16 + i % 8 * 21, 16 + i / 8 * 21) == 0xFFFFFF ? '.' : '#';
  }
  EXPECT_EQ(selected, "............#######............................");
  Looks looks;
  // The double click has expanded the second row, so five rows fill 18 + 20 + 16 + 17 + 19 = 90
  // pixels. The five strips of 18 follow them roughly, and five different letters mean that no two
  // look the same.
  for (int y = 11; y < 100; y += 18) looks.Add(picture, CRect{211, y, 389, y + 18}, 0);
  EXPECT_EQ(looks.Take(), "abcde");
}

}  // namespace
}  // namespace Vantor
