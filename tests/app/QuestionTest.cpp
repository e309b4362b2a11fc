#include "platform/canvas/Stack.h"
#include "sdk/dialogs/MessageDialogWindow.h"
#include "tests/app/AppFixture.h"
#include "tests/support/Ear.h"

using namespace platform;
using namespace std::chrono_literals;

namespace {

/// The dialog for questions, as it ships.
class QuestionTest : public AppFixture {
protected:
    QuestionTest() {
        Font::SetDefault(Font::MakeTestFont());
        app.Start("Waiting");
        app.Advance(2s);
    }
    ~QuestionTest() override { Font::SetDefault(nullptr); }

    void Ask(std::chrono::duration<double> duration = 1s) {
        answer = {};
        Core::UI->GetWindow<Veltrane::UI::IMessageDialogWindow>()->Show(
            "window/already_open", "", {"window/go", "window/later", "window/done"},
            [this](int32_t button) { answer = button; });
        app.Advance(duration);
        Find("Keys").Find<Stack>()->Arrange();  // by hand, because nothing is drawn in this test
    }
    void Strike(std::initializer_list<Key> keys) {
        for (auto key : keys) {
            Input::Current().Tap(key);
            app.Advance(1s);
        }
    }
    static SceneObject& Find(const char* name) { return *World::Current().FindByName(name); }

    std::optional<int32_t> answer;
};

TEST_F(QuestionTest, TakesTouchesAsSoonAsItIsSeen) {
    constexpr auto Moment = 60ms;  // a quarter of the time in which the dialog fades in
    Ask(2 * Moment);
    Touch(Find("Second"), Moment);
    EXPECT_EQ(answer, 1);
}

TEST_F(QuestionTest, EachKeyClicksOnce) {
    Ask();
    Ear ear;
    Touch(Find("First"));
    EXPECT_EQ(answer, 0);
    EXPECT_EQ(ear.Count("sounds/click"), 1);
}

TEST_F(QuestionTest, TheBackKeyGivesTheMainAnswer) {
    Ask();
    Strike({Key::Back});
    EXPECT_EQ(answer, 0);
}

/// The arrows are struck in every order before Enter.
TEST_F(QuestionTest, TheMarkedAnswerIsGiven) {
    constexpr Key Arrows[] = {Key::Left, Key::Right, Key::Up, Key::Down};
    std::set<int32_t> answers;
    for (int order = 0; order < 4 * 4 * 4; ++order) {
        Input::Current().PointerDown({1, 1});  // after a click, the first key only shows the mark
        Input::Current().PointerUp({1, 1});
        Ask();
        Strike({Arrows[order % 4], Arrows[order / 4 % 4], Arrows[order / 16]});
        auto mark = World::Current().FindByName("Key mark(Clone)");
        ASSERT_TRUE(mark);
        auto marked = mark->Parent()->Name();
        Strike({Key::Enter});
        EXPECT_EQ(answer, marked == "First" ? 0 : marked == "Second" ? 1 : 2) << "order " << order;
        answers.insert(answer.value_or(-1));
    }
    EXPECT_EQ(answers.size(), 3u);
}

}  // namespace
