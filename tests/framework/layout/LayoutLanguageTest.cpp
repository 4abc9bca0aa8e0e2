// What the reader of layouts makes of expressions, statements and damaged texts.
#include <map>

#include "tests/framework/layout/LayoutFixture.h"

namespace Vantor {
namespace {

constexpr std::int32_t kNone = -777;  // what a view asks for when the layout has no number

// Every box built runs the hook and overwrites x, and an outer box is built before those inside
// it, so Read returns what the last box sees. Without a box it returns 0, not kNone.
class LayoutLanguageTest : public LayoutFixture {
 protected:
  // The number x of a box.
  std::int32_t Read(const std::string& body, const std::string& before = {}) {
    std::int32_t x = 0;
    build_ = [&x](const CViewParams& params) { x = params.GetInt("x", kNone); };
    Build(body, before);
    return x;
  }
};

TEST_F(LayoutLanguageTest, Calculates) {
  // Numbers wrap at 32 bits: 2147483647 + 2 gives -2147483647, and 4294967297, which is 2^32 + 1,
  // reads as 1. Division by zero, or one that overflows, gives no number. An unknown name leaves
  // arithmetic and min without a number, but comparisons and logic with it give 0, and max passes
  // over it.
  const struct {
    const char* expression;
    std::int32_t value;
  } cases[] = {
      {"1 + 2 * 3 - 4", 3},
      {"7 / 2 * 2 + -7 % 4", 3},
      {"(1 + 2) * -+-3", 9},
      {"(3 < 2 == 0)", 0},  // equality binds tighter than order
      {"(1 <= 1 && 2 != 3 || 0)", 1},
      {"(2 > 1) + (2 >= 3) + !0 + !5", 2},
      {"2147483647 + 2", -2147483647},
      {"4294967297", 1},
      {"min(5, 3, 4) * 10 + max(2 - 3, 0 - 4)", 29},
      {"dim(7, 5) * 10 + dim(5, 7)", 20},
      {"in(3, 1, 3, 5) + in(40, 40) + in(0 - 1, 0 - 1) + in(2)", 1},
      {"min ( minimum , 5 )", 5 - 1},  // a longer name is no function
      {"1 / 0", kNone},
      {"0 - 2147483648 / -1", kNone},
      {"unknown", kNone},  // as a part of something larger
      {"-unknown * 2", kNone},
      {"(unknown || 1) + (unknown == unknown)", 0},
      {"!unknown", 0},
      {"max(5, unknown)", 5},
      {"min(5, unknown)", kNone},
      {"kBind_FixedLeft + kBind_YSizeable", 0x12},
      {"kAlign_Right * 10 + align_right", 35},
  };
  for (const auto& [expression, value] : cases) {
    // The added 0 makes each expression part of a larger one. An unknown name alone as a parameter
    // throws, while unknown + 0 just has no number, and GetInt falls back to kNone.
    EXPECT_EQ(Read("minimum = 4; Box(x: " + std::string(expression) + " + 0);"), value)
        << expression;
  }
}

TEST_F(LayoutLanguageTest, DefinesNamesWhereTheyStand) {
  // step counts on from its first number by its second: 5, 3, 1 make 531. align_centers puts
  // lengths of 20 and 40 on one centre, starting from 10: a is 20 and b is 10, both with their
  // middle at 30. 'Size' packs four characters into an integer, the first one highest. Five don't
  // fit, which gives kNotGiven and not kNone, because the parameter is there.
  const struct {
    const char* body;
    std::int32_t value;
  } cases[] = {
      {"step(5, 0 - 2, &a, &b, &c); Box(x: a * 100 + b * 10 + c);", 531},
      {"step (0,1,&a); Box(x: a);", 0},
      {"stepSize = 3; step = 4; Box(x: stepSize + step);", 7},
      {"align_centers(10, 20, 40, &a, &b); Box(x: a * 100 + b);", 2010},
      {"k = 1; Box(x: k); k = 2;", 1},
      {"k = 1; Box() { k = 2; } Box(x: k);", 1},
      {"x = 1; Box() { Box(); }", 1},  // what a body says holds for all in it
      {"x = 1; Box() { x = 2; Box(); }", 2},
      {"Box(y: 2, x: y + 1);", 3},
      {"x = 1; Box(x: 2) { Box(); }", 1},  // but a view's own parameters don't
      {"x = 1; Box(x: mispelt + 1);", 1},  // nor what is no number
      {"kFont_UIMicro = 3; Box(x: kFont_UIMicro);", 3},
      {"Box(x: 'Size');", 0x53697A65},
      {"Box(x: 'Sizes');", kNotGiven},
  };
  for (const auto& [body, value] : cases) EXPECT_EQ(Read(body), value) << body;
  EXPECT_EQ(Read("Box();", "x = 1;"), kNone);  // the top level is for expressions only
  EXPECT_EQ(Read("Box(x: x);", "x = 1;"), 1);
}

// A text of four characters is one like any other.
TEST_F(LayoutLanguageTest, HandsTextsToTheViews) {
  // An empty text and a number both read as empty, not as the outer text or the fallback, because
  // the parameter is given. The last literals are split since the e would otherwise count as
  // another hex digit of the escape before it.
  const std::map<std::string, std::string> texts = {
      {"'Size'", "Size"},
      {"'main'", "main"},
      {"''", ""},
      {"'two\nlines'", "two\nlines"},
      {"label", "Long"},
      {"1 + 2", ""},
      {"'// no'", "// no"},
      {"'Gr\xc3\xb6\xc3\x9f"
       "e'",
       "Gr\xc3\xb6\xc3\x9f"
       "e"},
  };
  for (const auto& [value, expected] : texts) {
    CString text;
    CObjID id;
    build_ = [&](const CViewParams& params) {
      text = params.GetText("none");
      id = params.GetViewID(CObjID());
    };
    Build("label = 'Long'; text = 'outer'; Box(view_id: 'main', text: " + value + ");");
    EXPECT_EQ(text.GetUTF8(), expected) << value;
    // This name has four characters too, yet must not turn into a packed number.
    EXPECT_TRUE(id.IsNamed("main"));
  }
}

TEST_F(LayoutLanguageTest, NamesTheLineOfWhatIsWrong) {
  // Syntax is for a text that can't be read, count for one without exactly one root view, variable
  // for a name used alone that has no value.
  const std::string syntax = "Warning! (*definition == 0), line ";
  const std::string count = "Warning! (viewProxyList->size() == 1), line ";
  const std::string variable = "Warning! (variable != NULL), line ";
  const auto repeat = [](const std::string& text, int times) {
    std::string all;
    for (int i = 0; i < times; ++i) all += text;
    return all;
  };
  // The line is that of the last piece read, not of the end of the text: blank lines after Box();
  // don't count, and an unclosed text is reported where it opens. A comment is a syntax error as
  // well. Nesting 200 deep must work and 100000 must be refused, so the reader's limit has to lie
  // between them.
  const struct {
    std::string layout;
    std::string error;
  } cases[] = {
      {"CWindow();", ""},
      {"a = 1;\nstep(0, 1, &b);\nCWindow() {\n}\n \t\r\n", ""},
      {"", count + "1"},
      {" \n\n", count + "1"},
      {"CWindow();\nCWindow();", count + "2"},
      {"CWindow() {\n  Box(x: 1,\n  y 2);\n}", syntax + "3"},
      {"CWindow() {\n  Box() {\n    Box(width: 12px);\n  }\n}", syntax + "3"},
      {"CWindow() {\n  Box(x: 1,);\n}", syntax + "2"},
      {"CWindow() {\n  // a comment\n}", syntax + "1"},
      {"CWindow() {\n  Box(text: 'open\n);\n}\n", syntax + "2"},
      {"CWindow() {\n  Box();\n\n", syntax + "2"},
      {"CWindow()\n", syntax + "1"},
      {"CWindow();\n}", syntax + "1"},
      {"CWindow() {\n  a = ;\n}", syntax + "2"},
      {"CWindow() {\n  Box(x: (1 + 2);\n}", syntax + "2"},
      {"CWindow() {\n  Box(x: 1 +);\n}", syntax + "2"},
      {"CWindow() {\n  Box(x: min(1));\n}", syntax + "2"},
      {"align_centers(1, 2, 3, &a, &b, &c);\nCWindow();", syntax + "1"},
      {"align_centers(1, &a);\nCWindow();", syntax + "1"},
      {"step(1, 2);\nCWindow();", syntax + "1"},
      {"\nCWindow(x: 1 == 2);", syntax + "2"},  // comparisons need parentheses
      {"CWindow() {\n  Box() {\n    Box(x: unknown);\n  }\n}", variable + "3"},
      {"\x80\xff", syntax + "1"},
      // Whatever nests, to a depth that no stack bears.
      {"\nCWindow(x: " + repeat("(", 100000) + "1" + repeat(")", 100000) + ");", syntax + "2"},
      {"\nCWindow(x: " + repeat("-", 100000) + "1);", syntax + "2"},
      {"\nCWindow(x: " + repeat("min(1, ", 100000) + "1" + repeat(")", 100000) + ");",
       syntax + "2"},
      {"\nCWindow() " + repeat("{ Box() ", 100000) + "{}" + repeat("}", 100000), syntax + "2"},
      {"CWindow(x: " + repeat("(", 200) + "1" + repeat(")", 200) + ");", ""},
      {"CWindow() " + repeat("{ Box() ", 200) + "{}" + repeat("}", 200), ""},
  };
  for (const auto& [layout, error] : cases)
    EXPECT_EQ(GetError(layout), error) << layout.substr(0, 80);
}

// Any piece of a sound layout is an error or sound itself, and takes no time.
TEST_F(LayoutLanguageTest, SurvivesEveryDamage) {
  const std::string sound =
      "a = 1; step(0, 1, &b, &c); align_centers(0, 2, 4, &d, &e);\n"
      "CWindow(width: 10 + (a < 2 || !b) * min(3, d)) {\n"
      "  s = 'text'; Box(name: s, spacing: -1 % 3) { Box(); }\n}";
  // If the undamaged text failed, the count of errors below would prove nothing.
  ASSERT_EQ(GetError(sound), "");
  int errors = 0;
  for (std::size_t i = 0; i < sound.size(); ++i) {
    errors += !GetError(sound.substr(0, i)).empty();
    for (const char wrong : {'(', '}', '\'', ','}) {
      std::string damaged = sound;
      damaged[i] = wrong;
      errors += !GetError(damaged).empty();
    }
  }
  // Five variants for each of 164 characters make 820 layouts. Some stay sound, as when a quote
  // replaces a quote. GetError catches logic_error only, so another kind of exception fails the
  // test.
  EXPECT_GT(errors, 500);
}

}  // namespace
}  // namespace Vantor
