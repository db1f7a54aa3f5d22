/*
 * Checks the layout language from single expressions up to solved layouts, without creating real
 * views. Generate runs the whole path: it defines the constants, parses the text into a tree of
 * views, solves the positions and emits the tree into a Recorder, which keeps a line per view and
 * the last "value" property. GetError runs the same path and turns a logic error into its text, so
 * that tests can compare strings. Other tests use an expression scope by itself, some with
 * functions of the embedding program or with a listener that hears which pieces of text were read.
 */
#include "imaging/resources/resource_loader.h"
#include "layout/build/layout_constants.h"
#include "layout/ulm/descriptions.h"
#include "layout/ulm/layout_parser.h"
#include "layout/ulm/mistake.h"
#include "layout/ulm/solver.h"

#include <gmock/gmock.h>

#include <map>
#include <set>
#include <sstream>

using namespace Velmar;

namespace {

// Writes down what it is given, as "Name left,top width*height" for each view.
class Recorder : public CGenerator {
public:
    void BeginView(const std::string&, CExpressionScope&) override {}
    // Called once the layout is solved, so left, top, width and height are final. A parent comes
    // before its children, hence the last view is one without children. The result is null because
    // no real view is made.
    CView* EmitView(const std::string& className, CExpressionScope& properties, CView*) override
    {
        const auto get = [&](const char* name) { return properties.GetIntegerValue(name); };
        std::ostringstream line;
        line << className << ' ' << get("left") << ',' << get("top") << ' ' << get("width") << '*'
             << get("height");
        if (get("label_width"))
            line << " label " << get("label_width");
        views.push_back(line.str());
        // -1 and "none" mark a view without that property, as distinct from one whose value is
        // kUndefined.
        last = properties.FindVariable("value") ? *properties.FindVariable("value") : UlmValue{-1, "none"};
        return nullptr;
    }

    std::vector<std::string> views;
    UlmValue last;  // the property "value" of the view that came last
};

// The order matters: the constants must be there before parsing, which evaluates expressions as it
// reads, and LayOut must run before Emit, because the Recorder reads its results. A mistake in the
// text leaves as an exception.
Recorder Generate(std::string_view text)
{
    Recorder recorder;
    CExpressionScope scope;
    DefineLayoutConstants(scope);
    scope.SetIntegerValue("kZoomCombo_DefaultWidth", 120);  // a class's own
    const auto root = CLayoutParser(text, recorder, scope).ParseLayout();
    LayOut(*root);
    root->Emit(recorder, nullptr);
    return recorder;
}

// An empty string means success. Exceptions other than logic errors aren't caught and fail the
// test.
std::string GetError(std::string_view text)
{
    try {
        Generate(text);
    } catch (const std::logic_error& error) {
        return error.what();
    }
    return "";
}

constexpr char kSyntaxError[] = "Warning! (*definition == 0)";
constexpr char kNoVariable[] = "Warning! (variable != NULL)";
constexpr char kNotOneView[] = "Warning! (viewProxyList.list->size() == 1)";

}  // namespace

TEST(LayoutLanguage, Expressions)
{
    // Division cuts toward zero, so -7 / 2 is -3 and -7 % 2 is -1. Sums wrap around: 2147483647 +
    // 2 is -2147483647. An unknown name in a sum gives kUndefined, and it makes a condition fail
    // even in (1 || unknown). max(unknown, -7) is -7 but min(4, unknown) is kUndefined, as if that
    // were below the numbers.
    const struct {
        const char* expression;
        // (1 != 2 < 3) tells the two ways of binding apart: (1 != 2) < 3 is 1, while 1 != (2 < 3)
        // would be 0. dim gives the difference, or 0 if it is negative, here 5 + 0. in(40, 40) is
        // expected to be 0 although the two are equal.
        int32_t value;
    } cases[] = {
        {"1 + 2 * 3 - 4", 3},
        {"7 / 2", 3},
        {"-7 / 2", -3},
        {"-7 % 2", -1},
        {"- -5", 5},
        {"2147483647 + 2", -2147483647},
        {"1 / 0", kUndefined},
        {"1 % (3 - 3)", kUndefined},
        {"(1 < 2)", 1},
        {"(2 <= 1)", 0},
        {"(1 != 2 < 3)", 1},  // equality binds first
        {"(1 == 1 && 2 > 1 || 0)", 1},
        {"!0 + !5", 1},
        {"unknown + 0", kUndefined},
        {"!unknown", 0},
        {"(unknown)", kUndefined},
        {"(1 || unknown)", 0},
        {"(unknown == unknown)", 0},
        {"min(4, 2, 3)", 2},
        {"min(4, unknown)", kUndefined},
        {"max (unknown, -7)", -7},
        {"dim(9, 4) + dim(4, 9)", 5},
        {"in(3, 1, 3, 40)", 1},
        {"in(40, 40)", 0},
        {"in(3)", 0},
        {"minimum * 2", 14},
    };
    for (const auto& c : cases) {
        // The variable's name begins like the function min and must still be read as a name.
        const auto text = std::string("minimum = 7; CView(value: ") + c.expression + ");";
        EXPECT_EQ(Generate(text).last.integer, c.value) << c.expression;
    }
}

TEST(LayoutLanguage, TextsAndNumbers)
{
    // A text of four letters is a number too, with the first letter in the highest byte: 'abcd' is
    // 0x61626364, while 'ab' is kUndefined. In a sum such as label + 0 the text is lost.
    const struct {
        const char* expression;
        int32_t integer;
        const char* text;
    } cases[] = {
        {"'two words'", kUndefined, "two words"},
        {"''", kUndefined, ""},
        {"'ab'", kUndefined, "ab"},
        {"'abcd'", 0x61626364, "abcd"},
        {"label", kUndefined, "A\nB"},  // a name alone passes all on
        {"label + 0", kUndefined, ""},
        {"5", 5, ""},
    };
    for (const auto& c : cases) {
        // The inner view is emitted last, so its value is the one found here; label reaches it
        // from the outer view's body.
        const auto value =
            Generate("CView() { label = 'A\nB'; CView(value: " + std::string(c.expression) + "); }").last;
        EXPECT_EQ(value.integer, c.integer) << c.expression;
        EXPECT_EQ(value.text, c.text) << c.expression;
    }
}

TEST(LayoutLanguage, ScopesAndStatements)
{
    // A value set in a body reaches the views that follow and those inside them, and ends with the
    // body, while arguments in a header don't reach the children. Arguments are evaluated from
    // left to right: a + 1 sees a as 1 and not as the later 5. Of two equal names the last one
    // counts.
    const struct {
        const char* body;
        // step counts from 10 by 5, so a, b and c are 10, 15 and 20, and the sum is 100000 + 1500
        // + 20. align_centers sets heights of 10 and 16 on one centre line, starting at 2: the
        // lower view goes to 2 + (16 - 10) / 2 = 5, the higher one to 2, read as 52.
        int32_t value;
    } cases[] = {
        {"value = 3; CView();", 3},
        {"value = 3; CView(value: value + 1);", 4},
        {"value = 3; CView() { CView(); }", 3},
        {"CView() { value = 3; } CView();", -1},  // its body has ended
        {"CView(value: 3) { CView(); }", -1},     // the header's arguments are the view's own
        {"CView(a: 1, value: a + 1, a: 5);", 2},
        {"CView(value: 1, value: 2);", 2},
        {"step(10, 5, &a, &b, &c); CView(value: a * 10000 + b * 100 + c);", 101520},
        {"align_centers(2, 10, 16, &a, &b); CView(value: a * 10 + b);", 52},
        {"stepSize = 3; CView(value: stepSize);", 3},
        {"true = 8; CView(value: true);", 8},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Generate("CView() { " + std::string(c.body) + " }").last.integer, c.value) << c.body;
}

TEST(LayoutLanguage, Errors)
{
    // Comparisons as arguments need parentheses, and == can't be chained. align_centers refuses
    // one height for two references, and step needs an increment besides its start. An unknown
    // name standing alone is reported apart from bad syntax.
    const struct {
        std::string text;
        const char* error;
    } cases[] = {
        {"", kNotOneView},
        {"CView(); CView();", kNotOneView},
        {"CView()", kSyntaxError},
        {"CView() { CView(); ", kSyntaxError},
        {"CView(a 1);", kSyntaxError},
        {"CView(a: );", kSyntaxError},
        {"CView(a: 1,);", kSyntaxError},
        {"CView(a: 1 < 2);", kSyntaxError},
        {"CView(a: 0.5);", kSyntaxError},
        {"CView(a: 'open);", kSyntaxError},
        {"CView(a: (1 == 1 == 1));", kSyntaxError},
        {"CView(a: dim(1));", kSyntaxError},
        {"CView(a: unknown);", kNoVariable},
        {"a = unknown; CView();", kNoVariable},
        {"CView() { align_centers(2, 10, &a, &b); }", kSyntaxError},
        {"CView() { step(2, &a); }", kSyntaxError},
        {"CView(a: " + std::string(100000, '(') + "1);", kSyntaxError},
        {"CView(a: " + std::string(100000, '-') + "1);", kSyntaxError},
    };
    for (const auto& c : cases)
        EXPECT_EQ(GetError(c.text), c.error) << c.text.substr(0, 60);

    // Nested bodies are limited just as parentheses and signs are: 100000 levels must end in an
    // error and not exhaust the stack.
    std::string nested;
    for (int i = 0; i < 100000; ++i)
        nested += "CView(){";
    EXPECT_EQ(GetError(nested), kSyntaxError);
}

TEST(LayoutLanguage, ErrorsTellWhereTheyAre)
{
    const struct {
        const char* text;
        const char* place;
    } cases[] = {
        {"CView() {\n  CView()\n}", "Line 3, near \"}\": "},
        {"CView(a: 1,\n  b 2);", "Line 2, near \"2);\": "},
        {"CView() {\n  CView();\n", "Line 2, near \"CView();\": "},
        {"\n\nCView(a: 1,\n  b: unknown);", "Line 4, near \"unknown\": "},
    };
    for (const auto& c : cases) {
        try {
            Generate(c.text);
            ADD_FAILURE() << c.text;
        } catch (const CLayoutMistake& mistake) {
            EXPECT_EQ(std::string(mistake.GetReportExplanation().GetBytes()),
                      std::string(c.place) + mistake.what());
        }
    }
}

TEST(LayoutLanguage, SingleTexts)
{
    CExpressionScope scope;
    // size is 4 * 3 = 12, and step gives a = 12 and b = 17, so b - 1 is 16.
    scope.ParseStatementList("size = 4 * (2 + 1); name = 'A name'; step(size, 5, &a, &b);\n");
    EXPECT_EQ(scope.EvaluateInteger(" b - 1 "), 16);

    // EvaluateCondition is content with the beginning of a text, while CheckCondition wants all of
    // it: "size rest" holds, as 12 isn't 0, but is no condition. An unknown name is a condition
    // that doesn't hold.
    const struct {
        const char* text;
        bool holds, isCondition;
    } conditions[] = {
        {"size == 12 && !0 ", true, true}, {"size > 12", false, true}, {"unknown", false, true},
        {"size rest", true, false},        {"", false, false},
    };
    for (const auto& c : conditions) {
        EXPECT_EQ(scope.EvaluateCondition(c.text), c.holds) << c.text;
        EXPECT_EQ(scope.CheckCondition(c.text), c.isCondition) << c.text;
    }

    // A name without a variable comes back as the text itself, while a variable that is just a
    // number gives an empty text.
    const struct {
        const char *text, *value;
    } strings[] = {{" ", ""}, {"name", "A name"}, {"size", ""}, {"unknown ", "unknown"}, {"'a b'", "a b"}};
    for (const auto& c : strings)
        EXPECT_EQ(scope.EvaluateString(c.text), c.value) << c.text;

    // Conditions are refused here even in parentheses, where an argument of a view would accept
    // them.
    for (const char* text : {"", "unknown", "1 2", "(1 < 2)", "!1"})
        EXPECT_THROW(scope.EvaluateInteger(text), std::logic_error) << text;
    for (const char* text : {"name 2", "5", "'open"})
        EXPECT_THROW(scope.EvaluateString(text), std::logic_error) << text;
    // A list of statements takes neither views nor conditions, and its last semicolon can't be
    // left out.
    for (const char* text : {"a = 1", "a = (1 < 2);", "CView();"})
        EXPECT_THROW(scope.ParseStatementList(text), std::logic_error) << text;
}

TEST(LayoutLanguage, FunctionsOfTheEmbeddingProgram)
{
    // text_width(text: 'Amount', bold: 1) in a font whose letters are as wide as the caller says.
    class TextFunctions : public CClientFunctions {
    public:
        // The scope of the arguments continues in that of the caller, so "letter" is found there
        // unless the call passes its own. A name that isn't handled is answered with kUndefined.
        int32_t Call(const std::string& name, const CExpressionScope& arguments) override
        {
            if (name != "text_width")
                return kUndefined;
            const auto length = static_cast<int32_t>(arguments.FindVariable("text")->text.size());
            return length * arguments.GetIntegerValue("letter") + arguments.GetIntegerValue("bold", 0);
        }
    } functions;
    CExpressionScope scope(nullptr, &functions);
    scope.SetIntegerValue("letter", 7);

    // Six letters of 7, then 1 for bold, as the condition holds, and 1 more: 42 + 1 + 1.
    EXPECT_EQ(scope.EvaluateInteger("text_width(text: 'Amount', bold: (1 < 2)) + 1"), 44);
    // The inner call gives 1 * 7, which becomes the letter width of the outer one, so that is 7 as
    // well.
    EXPECT_EQ(scope.EvaluateInteger("max(letter, text_width(text: 'a', letter: text_width(text: 'b')))"), 7);
    // An unknown function makes the condition fail without an exception. In the next line the
    // argument has no name, which is no valid condition at all.
    EXPECT_FALSE(scope.EvaluateCondition("text_height(text: 'Amount')"));
    EXPECT_FALSE(scope.CheckCondition("text_width('Amount')"));

    Recorder recorder;
    const auto root =
        CLayoutParser("CView() { letter = 5; CLabel(width: text_width(text: 'Amount')); }", recorder, scope)
            .ParseLayout();
    // letter = 5 in the body hides the 7 of the outer scope: 6 * 5 = 30. The width is known after
    // parsing, without LayOut.
    EXPECT_EQ(root->children.front()->width, 30);
}

// Writes down each range with the numbers of all that it was read as.
class Reader : public CExpressionListener {
public:
    // The range is copied, so the keys don't depend on the text that was read. One range may be
    // read as several things, hence the set; repeated reports of one kind count once.
    void Notify(UlmToken kind, std::string_view range) override
    {
        readings[std::string(range)].insert(static_cast<int>(kind));
    }
    bool WantsValues() override { return wantsValues; }

    std::map<std::string, std::set<int>> readings;
    bool wantsValues = true;
};

TEST(LayoutListener, HearsWhatALayoutConsistsOf)
{
    Reader reader;
    CExpressionScope scope(nullptr, nullptr, &reader);
    Recorder recorder;
    CLayoutParser("step(1, 2, &a) ; CRow( width : max(a, 3) + -7, title: 'Hello' ) { b = a; CLeaf(); }",
                  recorder, scope)
        .ParseLayout();

    using Kinds = std::set<int>;
    // Ranges keep the spaces inside but not those around them, and a statement includes its
    // semicolon. Equal texts at different places share one entry: the numbers of "a" come from the
    // call of max as well as from b = a.
    const std::pair<const char*, Kinds> expected[] = {
        {"step", {47}},
        {"step(1, 2, &a) ;", {2, 3, 4}},
        {"+", {16}},
        {"-", {17}},
        {"-7", {27, 31, 36}},
        {"7", {31, 32, 46}},
        {"max(a, 3)", {27, 31, 32, 38, 43}},
        {"max(a, 3) + -7", {9, 15}},
        {"width : max(a, 3) + -7", {40}},
        {"width : max(a, 3) + -7, title: 'Hello'", {41}},
        {"'Hello'", {11, 14}},
        {"b = a;", {2, 12}},
        {"a", {9, 13, 27, 31, 33, 45}},
        {"CLeaf()", {52}},
        {"CLeaf();", {50, 51}},
        {"b = a; CLeaf();", {49}},
        {"{ b = a; CLeaf(); }", {53}},
    };
    // A range that was never reported gets an empty set from the map and so fails the comparison.
    for (const auto& [range, kinds] : expected)
        EXPECT_EQ(reader.readings[range], kinds) << range;
}

TEST(LayoutListener, HearsSingleTextsAndDoesWithoutValues)
{
    Reader reader;
    CExpressionScope scope(nullptr, nullptr, &reader);
    EXPECT_TRUE(scope.CheckCondition(" !(x >= 1) || y "));
    EXPECT_EQ(reader.readings["!(x >= 1) || y"], (std::set<int>{0, 10}));
    EXPECT_EQ(reader.readings["(x >= 1)"], (std::set<int>{31, 34}));
    EXPECT_EQ(reader.readings[">="], std::set<int>{21});
    EXPECT_EQ(scope.EvaluateString("word"), "word");
    EXPECT_EQ(reader.readings["word"], (std::set<int>{6, 45}));

    // While values are wanted, an unknown name is an error. Without them the same statement is
    // accepted.
    EXPECT_THROW(scope.ParseStatementList("title = unknown;"), std::logic_error);
    reader.wantsValues = false;
    scope.ParseStatementList("title = unknown;");
    // The reader isn't cleared between the two calls, so this set holds what either of them
    // reported.
    EXPECT_EQ(reader.readings["title = unknown;"], (std::set<int>{1, 2, 12}));
}

TEST(LayoutDescriptions, Variables)
{
    CExpressionScope outer;
    outer.SetIntegerValue("outer", 1);
    CExpressionScope scope(&outer);
    scope.ParseStatementList("x = 5; s = 'abc'; c = 'abcd'; u = 1 / 0;");

    // The result is sorted by name and not by assignment, and it leaves out the variable of the
    // outer scope. The text of four letters, which is a number as well, has the kind None and
    // comes without a value; the undefined number counts as Text.
    const struct {
        const char* name;
        UlmKind kind;
        UlmValue value;
    } expected[] = {
        {"c", UlmKind::None, {}},
        {"s", UlmKind::Text, {kUndefined, "abc"}},
        {"u", UlmKind::Text, {}},
        {"x", UlmKind::Integer, {5, {}}},
    };
    const auto variables = scope.ExportVariables();
    // Must hold before the loop, which uses one index for both lists.
    ASSERT_EQ(variables.size(), std::size(expected));
    for (size_t i = 0; i < variables.size(); ++i) {
        EXPECT_EQ(variables[i].name, expected[i].name);
        EXPECT_EQ(variables[i].kind, expected[i].kind) << expected[i].name;
        EXPECT_EQ(variables[i].value.integer, expected[i].value.integer) << expected[i].name;
        EXPECT_EQ(variables[i].value.text, expected[i].value.text) << expected[i].name;
    }
}

// As a tool may list the values that it offers for a view's properties.
TEST(LayoutDescriptions, PropertiesAndTheirValues)
{
    // Gives a line for each property that has an enum. The others are passed over, but not before
    // their kind is checked.
    const auto list = [](bool isContainer) {
        std::string lines;
        for (const auto& property : GetViewPropertyDescriptions(isContainer)) {
            EXPECT_EQ(property.kind, UlmKind::Integer) << property.name;
            if (property.enumName.empty())
                continue;
            lines += property.name + ":";
            for (const auto& value : GetEnumValues(property.enumName))
                lines += " " + value.name + " " + std::to_string(value.value.integer);
            lines += "\n";
        }
        return lines;
    };
    const std::string across =
        ": align_fill 1 align_center 2 align_proportional 3 align_left 4 align_right 5\n";
    const std::string down =
        ": align_fill 1 align_center 2 align_proportional 3 align_top 4 align_bottom 5\n";
    EXPECT_EQ(list(false), "horizontal" + across + "vertical" + down);
    EXPECT_EQ(list(true), "placement: place_column 0 place_row 1 place_offscreen 2\nhorizontal" + across +
                              "vertical" + down + "child_horizontal" + across + "child_vertical" + down);
    // These counts include the properties without an enum, so they change with each property that
    // is added.
    EXPECT_EQ(GetViewPropertyDescriptions(false).size(), 11u);
    EXPECT_EQ(GetViewPropertyDescriptions(true).size(), 22u);
    // A name that belongs to no enum is an error and doesn't give an empty list.
    EXPECT_THROW(GetEnumValues("Horizontal"), std::invalid_argument);
}

// As an editor may show what a function expects.
TEST(LayoutDescriptions, BuiltinFunctions)
{
    std::vector<std::string> lines;
    for (const auto& function : GetBuiltinFunctionDescriptions()) {
        std::string line = function.name + "(";
        for (const auto& parameter : function.parameters) {
            line += parameter.kind == UlmKind::Reference ? "&" : "n";
            line += parameter.isRepeated ? "* " : " ";
        }
        // Each parameter leaves a space behind it, and the last one is overwritten by the bracket:
        // "dim(n n " becomes "dim(n n)".
        line.back() = ')';
        lines.push_back(line + (function.IsStatement() ? ";" : ""));
    }
    // The order counts here too; it is by name. A semicolon marks the functions that are
    // statements.
    EXPECT_THAT(lines, testing::ElementsAre("align_centers(n n n* & &*);", "dim(n n)", "in(n n n*)",
                                            "max(n n n*)", "min(n n n*)", "step(n n & &*);"));
}

// Whatever is cut out of a text, it gives a layout or an error.
TEST(LayoutLanguage, DamagedTexts)
{
    // Large sums, a negative height and a division by zero are part of the text, so that a cut
    // which leaves it valid still gives the solver unusual numbers.
    const std::string text =
        "CView(placement: place_row, margin: 4 * (2 + 1), width: max(300, 1)) { a = 'text';"
        "step(2147483647, 2147483647, &height, &width); align_centers(1, 2, &top_inset);"
        "CView(horizontal: align_proportional) { CView(vertical: 3, height: -height); }"
        "CView(horizontal: align_fill, margin: width); CView(label_width: -1 / 0); }";
    ASSERT_EQ(GetError(text), "");
    int errorCount = 0;
    for (size_t start = 0; start < text.size(); ++start) {
        // Cuts 1, 3, 5, 7, 9 or 11 characters. Near the end erase takes what is left, which is
        // fine as start lies within the text.
        for (size_t length = 1; length < 12; length += 2) {
            auto damaged = text;
            damaged.erase(start, length);
            errorCount += GetError(damaged) != "";
        }
    }
    // Shows that the cuts do reach the parser's errors; the count would stay low if damaged texts
    // were mostly accepted.
    EXPECT_GT(errorCount, 1000);
}

TEST(LayoutSolver, PlacesViews)
{
    using Lines = std::vector<std::string>;
    // In the first case C is bound to the end at 90, which after the spacing leaves 82. A and B
    // need 20 + 8 + 20, so 34 are free, 17 for each. B is filled and grows to 37; A keeps its 20
    // and moves to the middle of its 37, at 8.
    const struct {
        // The row of width 100 has 90 between its margins, and its views need 36 + 6 with three
        // spacings. The free 48 go to B and C: B grows by 24 to 34, and C stands in the middle of
        // the 34 that begin at 53, at 53 + 12 = 65.
        const char* text;
        // For labels the widest counts: A goes from 40 to 60 and its width from 100 to 120, D from
        // 20 to 60 and from 50 to 90. R reports 63, its margin included. Top insets are levelled
        // too, so B moves down by 12 - 5 = 7. Between uneven margins the middle is that of 20..96,
        // where a width of 10 starts at 53.
        Lines views;
    } cases[] = {
        // A column shares its height among those that aren't bound to an end.
        {"R(height: 100, width: 50, spacing: 8) { A(height: 20); B(height: 20, vertical: align_fill);"
         " C(height: 10, vertical: align_bottom); }",
         {"R 0,0 50*100", "A 0,8 0*20", "B 0,45 0*37", "C 0,90 0*10"}},
        // Bound to the bottom, but not at the end: it stays in the flow.
        {"R(height: 60, spacing: 5) { A(height: 10, vertical: align_bottom); B(height: 10, vertical: "
         "align_top); }",
         {"R 0,0 0*60", "A 0,0 0*10", "B 0,15 0*10"}},
        // A view that isn't aligned takes no share of a row.
        {"R(placement: place_row, width: 100, margin: 5, spacing: 2) { A(width: 10, height: 20);"
         " B(width: 10, height: 10, horizontal: align_fill); C(width: 10, height: 4, horizontal: "
         "align_center,"
         " vertical: align_top); D(width: 6, vertical: align_bottom, horizontal: align_right); }",
         {"R 0,0 100*30", "A 5,5 10*20", "B 17,10 34*10", "C 65,5 10*4", "D 89,25 6*0"}},
        {"R(placement: place_row, reverse: true) { A(width: 1); B(width: 2); }",
         {"R 0,0 3*0", "B 0,0 2*0", "A 2,0 1*0"}},
        // Labels of a column get one width, also those that begin a row.
        {"R(margin: 3) { A(width: 100, height: 10, label_width: 40); B(width: 90, height: 10, label_width: "
         "60);"
         " C(placement: place_row) { D(width: 50, height: 10, label_width: 20); E(width: 5, height: 10); }"
         " F(width: 10, height: 10, inset: 4); }",
         {"R 0,0 126*46 label 63", "A 3,3 120*10 label 60", "B 3,13 90*10 label 60", "C 3,23 95*10 label 60",
          "D 0,0 90*10 label 60", "E 90,0 5*10", "F 7,33 10*10"}},
        // Views of a row stand on one line.
        {"R(placement: place_row) { A(width: 9, height: 20, top_inset: 12, vertical: align_top);"
         " B(width: 9, height: 10, top_inset: 5, vertical: align_top); }",
         {"R 0,0 18*20", "A 0,0 9*20", "B 9,7 9*10"}},
        {"R(placement: place_offscreen, margin: 2) { A(width: 30, height: 5); B(width: 10, height: 9,"
         " horizontal: align_right); C(width: 10, max_height: 4, horizontal: align_center); }",
         {"R 0,0 34*13", "A 2,2 30*9", "B 22,2 10*9", "C 12,2 10*4"}},
        // Of uneven margins each counts on its own side.
        {"R(width: 100, margin_left: 20, margin_right: 4) { A(width: 10, horizontal: align_right);"
         " B(width: 10, horizontal: align_center); }",
         {"R 0,0 100*0", "A 86,0 10*0", "B 53,0 10*0"}},
        {"R(placement: place_offscreen, width: 100, margin_left: 20, margin_right: 4) {"
         " A(width: 10, horizontal: align_right); B(width: 10, horizontal: align_center); }",
         {"R 0,0 100*0", "A 86,0 10*0", "B 53,0 10*0"}},
        {"R(height: 100, child_horizontal: align_fill, width: 40) { A(height: 10, vertical: "
         "align_proportional);"
         " B(height: 10, vertical: align_proportional, left_offset: 3, top_offset: -1); }",
         {"R 0,0 40*100", "A 0,0 40*10", "B 3,89 40*10"}},
        {"R(height: 30) { A(height: 10, vertical: align_proportional); }", {"R 0,0 0*30", "A 0,10 0*10"}},
        // An outset reaches into the margins, and beyond them when it is larger.
        {"R(margin: 5) { A(width: 10, height: 10, outset: 8); }", {"R 0,0 20*20", "A 8,8 10*10"}},
        {"R(placement: place_row) { gSpace = 4; A(width: 3); B() { C(height: 1); C(height: 1); } }",
         {"R 0,0 3*6", "A 0,3 3*0", "B 3,0 0*6", "C 0,0 0*1", "C 0,5 0*1"}},
    };
    // The order of the lines counts as well: a parent stands before its children, and reverse:
    // true swaps the order of the views along with their places.
    for (const auto& c : cases)
        EXPECT_THAT(Generate(c.text).views, testing::ElementsAreArray(c.views)) << c.text;
}

TEST(LayoutTexts, OfTheModuleHaveNoErrors)
{
    const auto module = GetResourceModule();
    const uint32_t count = CountResourcesOfType(module, "ULMF");
    // Without this check a module that holds no texts would pass, as the loop would have nothing
    // to do.
    EXPECT_GT(count, 0u);
    for (uint32_t i = 0; i < count; ++i) {
        CMemoryBlock text;
        ASSERT_TRUE(LoadResourceByIndex(module, text, "ULMF", i));
        // Refers to the bytes in the block above, so it must not be kept beyond this round of the
        // loop.
        const std::string_view bytes(reinterpret_cast<const char*>(text.GetData()), text.GetSize());
        // The texts are read with the constants that Generate defines. One that uses a further
        // constant of some class needs it added there, or it fails as an unknown variable.
        EXPECT_EQ(GetError(bytes), "") << bytes.substr(0, 100);
    }
}
