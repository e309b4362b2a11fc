#include "platform/canvas/Canvas.h"
#include "platform/core/Text.h"
#include "platform/render/MeshView.h"
#include "platform/scene/AuthoredCalls.h"
#include "sdk/localization/Label.h"
#include "sdk/localization/LocalizedTextComponent.h"
#include "sdk/localization/LocalizedTextMesh.h"
#include "sdk/localization/RichText.h"
#include "tests/sdk/localization/LocalizationTest.h"

namespace Veltrane::Localization {
namespace {

using UI::Label;

class LabelTest : public LocalizationTest {
protected:
    /// Creates a label whose letters are 10 wide and whose lines are 24 high.
    static Label& Make(float width = 1000, float height = 1000) {
        auto object = World::Current().Create("Label");
        Rectangle::Of(*object).SetSize({width, height});
        auto label = object->Add<Label>();
        label->SetDefaultFontSize(20);
        return *label;
    }
};

TEST_F(LabelTest, FollowsTheLanguage) {
    Start();
    auto& label = Make();
    label.SetText("won", {"1", "8"});
    EXPECT_EQ(label.Text(), "Place 1 of 8");
    service->SetActiveLanguage("German");
    EXPECT_EQ(label.Text(), "Platz 1 von 8");
    label.SetText("play");
    service->SetActiveLanguage("Hebrew");
    EXPECT_EQ(label.Text(), "בא");
    EXPECT_TRUE(Screen::Current().IsMirrored());

    label.SetTextDirectly("{0}");
    label.SetLocalizedStringKey("play");
    EXPECT_EQ(label.Text(), "1") << "only SetText() leaves the literal text";
}

TEST_F(LabelTest, WaitsForTheSdk) {
    Provide(Texts);
    auto &literal = Make(), &translated = Make();
    static_cast<TextBox&>(literal).SetText("Now");
    translated.SetText("play");
    EXPECT_EQ(literal.Text(), "Now");
    EXPECT_EQ(translated.Text(), "");
    Start();
    EXPECT_EQ(translated.Text(), "Play");
}

TEST_F(LabelTest, OutlivesTheSdk) {
    Start();
    auto& label = Make();
    label.SetText("play");
    Core::Deinitialize();
    EXPECT_FALSE(label.RegisteredInLocalizationService());
    Device::Current().facts.language = "de";
    Start();
    EXPECT_EQ(label.Text(), "Spielen");
    service->SetActiveLanguage("English");
    EXPECT_EQ(label.Text(), "Play");
}

TEST_F(LabelTest, RendersWhenItIsThereToBeSeen) {
    Start();
    auto& label = Make();
    label.SetText("play");
    label.SetEnabled(false);
    service->SetActiveLanguage("German");
    EXPECT_EQ(label.Text(), "Play");
    label.SetEnabled(true);
    EXPECT_EQ(label.Text(), "Spielen");
}

struct FitCase {
    const char* what;
    Vector2 box;
    const char* text;
    const char* expected;
    int size;
    int maxLines = 0;
};

TEST_F(LabelTest, FitsTextsIntoItsBox) {
    Start();
    for (auto& [what, box, text, expected, size, maxLines] : std::initializer_list<FitCase>{
             {"finds room", {100, 24}, "ab cd", "ab cd", 20},
             {"is shrunk", {30, 24}, "abcdef", "abcdef", 10},
             {"is wrapped rather than shrunk", {50, 48}, "abcd efgh", "abcd\nefgh", 20},
             {"is wrapped and shrunk", {40, 36}, "abcd efgh", "abcd\nefgh", 15},
             {"keeps its own lines", {100, 100}, "a\r\n\nb", "a\n\nb", 20},
             {"not too many lines", {40, 96}, "abcd efgh ijkl mnop", "abcd efgh\nijkl mnop", 8, 2},
             {"Chinese texts break behind a comma", {60, 48}, "一，二三，四五", "一，二三，\n四五", 20},
             {"no room at all", {0, 24}, "ab", "ab", 0},
         }) {
        auto& label = Make(box.x, box.y);
        label.SetWrapping(WrapMode::Allowed);
        label.SetMaxWrapLines(maxLines);
        label.SetTextDirectly(text);
        EXPECT_EQ(label.Text(), expected) << what;
        EXPECT_EQ(label.FontSize(), size) << what;
    }
}

TEST_F(LabelTest, LeavesOutTheEndOfWhatItAbridges) {
    Start();
    for (auto [text, expected] : {std::pair("one two three four five", "one two\nthree..."),
                                  {"one two three", "one two\nthree"},
                                  {"אבגד הוזח טיכל", "חזוה דגבא\nלכיט"},
                                  {"אבגד הוזח טיכל מנסע פצקר", "חזוה דגבא\n...לכיט"}}) {
        auto& label = Make(100, 20);
        label.SetFitToTransform(false);
        label.SetFitsSize(true);
        label.SetFitToTransform(true);  // now the label chooses the font size, not the text box
        label.SetMaxWrapLines(2);
        label.SetAbridges(true);
        label.SetTextDirectly(text);
        EXPECT_EQ(label.Text(), expected);
        EXPECT_EQ(label.FontSize(), 20);
        EXPECT_EQ(label.Layout().lineHeight, 24);
    }
}

TEST_F(LabelTest, BreaksLinesBeforeItOrdersThem) {
    Start();
    auto& label = Make(50, 48);
    label.SetWrapping(WrapMode::Allowed);
    label.SetTextDirectly("אבגד הוזח");
    EXPECT_EQ(label.Text(), "דגבא\nחזוה");
    label.SetTextDirectly("אבגד ab ה");  // the second line goes on from right to left
    EXPECT_EQ(label.Text(), "דגבא\nה ab");
    label.SetTextDirectly("abcd הו a");  // and this one from left to right
    EXPECT_EQ(label.Text(), "abcd\nוה a");

    auto& wide = Make(50, 10);  // without fitting, lines are as long as the box is wide
    wide.SetFitToTransform(false);
    wide.SetTextDirectly("אבגד הוזח");
    EXPECT_EQ(wide.Text(), "דגבא\nחזוה");
    EXPECT_EQ(wide.FontSize(), 20);
}

TEST_F(LabelTest, KeepsTagsAroundTheirLetters) {
    Start();
    auto& label = Make(60, 24);
    label.SetSupportRichText(true);
    label.SetTextDirectly("א<b>ב</b>ג");
    EXPECT_EQ(label.Text(), "ג<b>ב</b>א");
    EXPECT_EQ(label.FontSize(), 20) << "tags take no room";
    label.SetTextDirectly("<size=9>אב <b>1</size>2");
    EXPECT_EQ(label.Text(), "<size=9><b>1</b></size><b>2</b><size=9> בא</size>");
    label.SetTextDirectly("<B>ab</b>c");
    EXPECT_EQ(label.Text(), "<B>ab</b>c");
    EXPECT_EQ(label.FontSize(), 20) << "tags in any letter case";
    label.SetTextDirectly("א <b c>");
    EXPECT_EQ(label.Text(), "<b c> א") << "no tag";
}

TEST_F(LabelTest, KnowsColoursByName) {
    for (std::string name : {"red", "orange", "yellow", "blue", "grey", "cyan", "\"Red\"", "#47FF00"})
        EXPECT_EQ(RichText::WithoutTags("<color=" + name + ">a</color>"), "a") << name;
    for (auto text : {"<color=loud>", "<team=red>"}) EXPECT_EQ(RichText::WithoutTags(text), text);
}

TEST_F(LabelTest, ColouredLettersHaveRims) {
    Start();
    auto canvas = World::Current().Create("Canvas")->Add<Canvas>();
    auto& label = *World::Current().Create("Label", &canvas->Owner())->Add<Label>();
    label.SetSupportRichText(true);
    *static_cast<float*>(TypeOf<Label>().FindField("rim")->In(&label)) = 2;
    label.SetTextDirectly("a<color=#aaa>b</color>");
    DrawList drawn;
    Canvases::Current().Draw(drawn);
    EXPECT_EQ(drawn.vertices.size(), 2u * 2 * 4);
}

TEST_F(LabelTest, TakesParametersOneByOne) {
    Start();
    auto& label = Make();
    label.SetParameters({"a", "b", "c"});
    label.SetParameters({"x"});
    EXPECT_THAT(label.Parameters(), testing::ElementsAre("x", "b", "c"));
    label.ReplaceParameters({});
    label.SetParameter(3, "v");
    EXPECT_THAT(label.Parameters(), testing::ElementsAre("", "", "", "v"));
    EXPECT_THROW(label.SetParameter(-1, "v"), ArgumentError);
}

TEST_F(LabelTest, CallsByNameGiveParametersOneByOne) {
    Start();
    auto& label = Make();
    auto call = [&](const char* operation, std::vector<Value> arguments) {
        EXPECT_TRUE(label.CallByName(operation, std::span<const Value>(arguments)))
            << operation << " with " << arguments.size();
        return label.Text();
    };
    EXPECT_EQ(call("SetText", {"won", "1", "8"}), "Place 1 of 8");
    EXPECT_EQ(call("SetParameters", {"2"}), "Place 2 of 8");
    EXPECT_EQ(call("SetTextDirectly", {"{2}{1}{0}", "a", "b", "c"}), "cba");
    EXPECT_EQ(call("SetParameters", {"x", "y", "z"}), "zyx");
    label.ReplaceParameters({"7", "8", "9"});
    EXPECT_EQ(label.Text(), "987");
    label.SetParameter(0, "1");
    EXPECT_EQ(label.Text(), "981");
}

TEST_F(LabelTest, ScenesSetItsProperties) {
    Start();
    auto& label = Make();
    label.SetTextDirectly("Now");
    label.SetLocalizedStringKey("play");
    auto font = Font::MakeTestFont();
    AuthoredCalls calls;
    auto call = [&](const char* operation, Value argument) {
        calls.calls.push_back({&label.Owner(), &label, operation, {std::move(argument)}});
    };
    call("SetUseNonLocalizedTextInput", false);
    call("SetDefaultFontSize", 12);
    call("SetFont", font);
    calls.Run();
    EXPECT_EQ(label.Text(), "Play");
    EXPECT_EQ(label.FontSize(), 12);
    EXPECT_EQ(label.ShownFont(), font);
    EXPECT_TRUE(log.Texts(LogLevel::Error).empty());
}

TEST_F(LabelTest, ReplacesAFontThatLacksLetters) {
    Start();
    auto& label = Make();
    auto own = Font::MakeTestFont();
    label.SetFont(own);
    label.SetTextDirectly("\uE000");
    EXPECT_EQ(label.ShownFont(), Font::Default());
    EXPECT_TRUE(label.UsingReplacementFont());
    label.SetFont(own);
    EXPECT_EQ(label.ShownFont(), Font::Default()) << "its own font still lacks the letter";
    label.SetTextDirectly("a");
    EXPECT_EQ(label.ShownFont(), own);
}

TEST_F(LabelTest, ShowsValues) {
    Start();
    auto& label = Make();
    IContentContainer<int32_t>& whole = label;
    IContentContainer<float>& real = label;
    whole.SetContent(-12);
    EXPECT_EQ(whole.Content(), -12);
    real.SetContent(0.5f);
    EXPECT_EQ(label.Text(), "0.5");
    EXPECT_EQ(whole.Content(), 0);
    label.SetTextDirectly("-100,000.5");
    EXPECT_EQ(real.Content(), -100'000.5f);
    label.SetTextDirectly("12a");
    EXPECT_EQ(real.Content(), 0);
}

TEST_F(LabelTest, StandsInTheWorld) {
    Start();
    auto object = World::Current().Create("Title");
    auto mesh = object->Add<TextMesh>();
    mesh->fontSize = 20;
    mesh->characterSize = 0.5f;
    auto& title = *object->Add<LocalizedTextMesh>();
    title.SetMaxWidth(1);
    title.SetMaxHeight(1);
    title.SetText("play");  // 40 pixels by 0.1 by 0.5: 2 metres
    EXPECT_EQ(mesh->characterSize, 0.25f);
    auto [left, right] = std::ranges::minmax(object->Find<MeshView>()->Shown()->vertices, {},
                                             [](const MeshVertex& vertex) { return vertex.position.x; });
    EXPECT_NEAR(left.position.x, -0.5f, 1e-6);
    EXPECT_NEAR(right.position.x, 0.5f, 1e-6);

    mesh->fontSize = 0;
    title.SetText("play");
    EXPECT_EQ(mesh->characterSize, 0.3125f) << "the font's own size is 16 pixels";
    mesh->fontSize = 20;
    title.SetTextDirectly("ab<color=red>cd</color>");
    EXPECT_EQ(mesh->characterSize, 0.25f) << "tags take no room";
    auto& shown = *object->Find<MeshView>()->Shown();
    for (auto& vertex : shown.vertices) {
        auto x = vertex.position.x;
        if (x == 0) continue;  // the point where both halves meet
        EXPECT_EQ(shown.materials[vertex.material]->color, x < 0 ? Color() : Color(1, 0, 0, 1));
    }
}

struct Sign : LocalizedTextComponent {
    std::vector<std::string> shown;
    using LocalizedTextComponent::localizedText;
    void TextUpdated() override { shown.push_back(localizedText.Value()); }
};

TEST_F(LabelTest, ATextComponentTellsOfItsText) {
    Provide(Texts);
    auto object = World::Current().Create("Sign");
    auto &sign = *object->Add<Sign>(), &literal = *object->Add<Sign>();
    sign.localizedText = LocalizedText("won", {LocalizedEntry("1", false), LocalizedEntry("play")});
    literal.localizedText = LocalizedText(LocalizedEntry("Now", false));
    app.Advance(std::chrono::seconds(0));
    EXPECT_THAT(sign.shown, testing::IsEmpty());
    EXPECT_EQ(literal.shown.back(), "Now");
    Start();
    EXPECT_EQ(sign.shown.back(), "Place 1 of Play");
    service->SetActiveLanguage("German");
    EXPECT_EQ(sign.shown.back(), "Platz 1 von Spielen");
}

TEST_F(LabelTest, ALocalizedTextResolvesABatchOnce) {
    Start();
    LocalizedText text;
    int dirty = 0, updated = 0;
    text.BecameDirty.Add([&] { ++dirty; });
    text.ValueUpdated.Add([&] { ++updated; });
    text.BeginBatchEdit();
    text.SetLocalizedStringKey("won");
    text.SetRawStringParameter(1, "8");
    text.SetLocalizedStringParameter(0, "play");
    text.EndBatchEdit();
    EXPECT_EQ(dirty, 3);
    EXPECT_EQ(updated, 1);
    EXPECT_EQ(text.ToString(), "Place Play of 8");
    EXPECT_THROW(text.SetParameterValue(-1, "", true), ArgumentError);
}

}  // namespace
}  // namespace Veltrane::Localization
