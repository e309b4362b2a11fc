#include "platform/canvas/TextBox.h"
#include "tests/platform/canvas/CanvasFixture.h"

namespace platform {
namespace {

/// Letters are 10 wide, lines 24 high, with 20 above the baseline.
class TextBoxTest : public CanvasFixture {
protected:
    TextBoxTest() { box->SetFontSize(20); }

    std::vector<std::string> Lines() {
        std::vector<std::string> lines;
        for (auto& line : box->Layout().lines) {
            auto& letters = box->Layout().letters;
            // Lines count letters but the text is cut by bytes, and an umlaut has two. An index
            // past the last letter, as in the empty line after a final break, means the end of the
            // text.
            auto from = line.first < letters.size() ? letters[line.first].offset : box->Text().size();
            auto to = line.end < letters.size() ? letters[line.end].offset : box->Text().size();
            lines.push_back(box->Text().substr(from, to - from));
        }
        return lines;
    }

    /// Sets a field as a scene file does.
    template <class Value>
    void Set(std::string_view field, const Value& value) {
        Author(*box, field, value);
        // This has to be a copy, because the next call empties the box.
        auto text = box->Text();
        box->SetText("");
        box->SetText(text);  // setting the text lays it out again
    }

    TextBox* box = Make<TextBox>("Text", root, {0, 0, 100, 100});
};

TEST_F(TextBoxTest, BreaksLinesWhereTheyAreTooWide) {
    struct Case {
        std::string text;
        std::vector<std::string> lines;
    };
    // Ten letters fit into 100. Blanks may hang over the edge, a word moves to the next line as a
    // whole, and one longer than a line is broken after its tenth letter.
    for (auto& each : std::vector<Case>{{"", {""}},
                                        {"0123456789", {"0123456789"}},
                                        {"0123 567 9ab", {"0123 567 ", "9ab"}},
                                        {"0123456789   b", {"0123456789   ", "b"}},
                                        {"0123456789abc", {"0123456789", "abc"}},
                                        {"ab 0123456789abc", {"ab ", "0123456789", "abc"}},
                                        {"a\n\nb\n", {"a\n", "\n", "b\n", ""}},
                                        {"äöü äöü äöü", {"äöü äöü ", "äöü"}}}) {
        box->SetText(each.text);
        EXPECT_EQ(Lines(), each.lines);
    }
    box->SetText("0123 567 9ab\nc");
    // The preferred width is that of the longest line before wrapping, 12 letters, while the
    // height counts the three lines after it.
    EXPECT_EQ(box->PreferredWidth(), 120);
    EXPECT_EQ(box->PreferredHeight(), 3 * 24);
    EXPECT_EQ(Lines(), (std::vector<std::string>{"0123 567 ", "9ab\n", "c"}));
    box->SetWraps(false);
    EXPECT_EQ(Lines(), (std::vector<std::string>{"0123 567 9ab\n", "c"}));
}

TEST_F(TextBoxTest, StandsWhereItIsAligned) {
    box->SetText("0123456 abcde");  // the blank at the line break adds no width
    struct Case {
        TextAlign align;
        TextLevel level;
        Vector2 first, second;  ///< the lower left corners of the lines' first letters
    };
    // The lines are 70 and 50 wide, so centred they begin at 15 and 25. In the middle, 48 of
    // height leave 26 above, which puts the first baseline at 100 - 26 - 20 = 54.
    for (auto& each : {Case{TextAlign::Left, TextLevel::Top, {0, 80}, {0, 56}},
                       Case{TextAlign::Center, TextLevel::Middle, {15, 54}, {25, 30}},
                       Case{TextAlign::Right, TextLevel::Bottom, {30, 28}, {50, 4}}}) {
        Set("align", each.align);
        Set("level", each.level);
        Draw();
        EXPECT_EQ(list.vertices[0].position, each.first);
        EXPECT_EQ(list.vertices[7 * 4].position, each.second) << "blanks are not drawn";
    }
    Set("align", TextAlign::Left);
    Set("level", TextLevel::Top);
    Set("lineSpacing", 2.0f);
    Draw();
    EXPECT_EQ(list.vertices[7 * 4].position, (Vector2{0, 32}));
}

TEST_F(TextBoxTest, ShrinksToFindRoomOrLeavesLinesOut) {
    box->SetText("a\nb\nc\nd\ne\nf");
    Set("cutsOff", true);
    // Four whole lines of 24 fit into 100, but the preferred height still counts all six.
    EXPECT_EQ(Lines().size(), 4u);
    EXPECT_EQ(box->PreferredHeight(), 6 * 24);
    box->Place().SetSize({100, 5});
    EXPECT_EQ(Lines().size(), 1u) << "never nothing at all";

    box->Place().SetSize({100, 100});
    box->SetFitsSize(true, 5);
    Draw();
    // At 14 the six lines would need 6 * 16.8 = 100.8.
    EXPECT_EQ(Quad(0).height, 13);  // 6 lines of 15.6
    box->SetText("0123456789abcdef");
    Draw();
    // Sixteen letters of 6 are 96 wide; at size 13 they would take 104.
    EXPECT_EQ(Quad(0).height, 12) << "a word is not broken to be larger";
    // Shrinking ends at the given least size, though the word is still too wide there.
    box->SetFitsSize(true, 18);
    Draw();
    EXPECT_EQ(Quad(0).height, 18);
}

TEST_F(TextBoxTest, IsDrawnInPixelsOfTheScreen) {
    CanvasScaling scaling;
    scaling.factor = 1.5f;
    canvas->SetScaling(scaling);
    box->SetText("ab");
    box->Place().SetAnchoredPosition({250.5f, 250});
    Draw();
    // The left edge is (250.5 - 50) * 1.5 = 300.75 and goes to 301; the baseline is (300 - 20) *
    // 1.5 = 420.
    EXPECT_EQ(Quad(0), (Rect{301, 420, 15, 30})) << "on whole pixels";
    box->Owner().SetLocalScale({2, 2, 1});
    Draw();
    EXPECT_EQ(Quad(0).height, 60);
}

TEST_F(TextBoxTest, KeepsItsMarginsAndDrawsRimsBelowAllLetters) {
    Set("margins", Vector4{20, 0, 30, 0});
    box->SetText("ab cde");
    // The margins leave 100 - 20 - 30 = 50, too little for six letters.
    EXPECT_EQ(Lines(), (std::vector<std::string>{"ab ", "cde"}));
    EXPECT_EQ(box->Layout().lines[0].x + 50, 20);
    Set("rim", 2.0f);
    Set("rimColor", Color{1, 0, 0, 1});
    Draw();
    ASSERT_EQ(list.vertices.size(), 2u * 5 * 4);
    // Each of the five visible letters has two quads. Quad 0 is the rim of the first, larger by 2
    // on each side, and quad 2 is that letter itself.
    EXPECT_EQ(Quad(0), (Rect{18, 78, 14, 24}));
    EXPECT_EQ(Quad(2), (Rect{20, 80, 10, 20}));

    Screen::Current().SetMirrored(true);
    Draw();
    EXPECT_EQ(Quad(3).Right(), 1280 - 20) << "it begins at the right";
}

}  // namespace
}  // namespace platform
