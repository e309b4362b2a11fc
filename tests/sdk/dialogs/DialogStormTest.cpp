#include <random>

#include "tests/sdk/dialogs/MessageDialogFixture.h"

namespace Veltrane::UI {
namespace {

/// Players, answers and the game ask, press and hide at random, also in the middle of each other.
class DialogStorm {
public:
    DialogStorm(MessageDialogWindow& dialog, TestApp& app, IUIService& ui, int seed)
        : dialog(dialog), app(app), ui(ui), random(seed) {}

    void Rage() {
        for (int i = 0; i < 25; ++i) {
            Act();
            if (Chance(2)) app.Advance(std::chrono::milliseconds(20 * Below(20)));
        }
    }

    /// Presses the first button of the visible dialog until none is visible.
    void AnswerAll() {
        isOver = true;
        app.Advance(15s);
        for (auto isSomethingSeen = true; isSomethingSeen;) {
            isSomethingSeen = false;
            for (auto& key : std::vector(keys)) {
                auto shown = ui.GetWindow<MessageDialogWindow>(key);
                if (!shown || !shown->IsVisible()) continue;
                isSomethingSeen = true;
                shown->ButtonPressed(0);
            }
            app.Advance(600ms);
        }
    }

    /// How often each question was answered.
    const std::vector<int>& Answers() const { return answers; }

private:
    int Below(int limit) { return static_cast<int>(random() % limit); }
    bool Chance(int oneIn) { return Below(oneIn) == 0; }

    void Ask() {
        auto id = answers.size();
        answers.push_back(0);
        MessageDialogContent content;
        content.textContent = LocalizedText(LocalizedEntry("Question " + std::to_string(id), false));
        keys.push_back(dialog.Show(content, [this, id](int32_t) {
            ++answers[id];
            if (isOver || depth > 3) return;
            ++depth;
            if (Chance(2)) Act();
            if (Chance(3)) Act();
            --depth;
        }));
    }

    void Act() {
        auto any = keys.empty() ? nullptr : ui.GetWindow<MessageDialogWindow>(keys[Below(keys.size())]);
        switch (Below(any ? 8 : 4)) {
            case 0:
            case 1:
            case 2:
                return Ask();
            case 3:
                return PressNewest();
            case 4:
                return any->ButtonPressed(Below(4) - 1);
            case 5:
                return any->Hide();
            case 6:
                return any->HideWithoutTransition();
            case 7:
                ui.HideWindow(any->key);
        }
    }

    void PressNewest() {
        try {
            dialog.ButtonPressed(0);
        } catch (const ArgumentError&) {  // the pool has no open dialog
        }
    }

    MessageDialogWindow& dialog;
    TestApp& app;
    IUIService& ui;
    std::mt19937 random;
    std::vector<std::string> keys;
    std::vector<int> answers;
    int depth = 0;
    bool isOver = false;
};

class DialogStormTest : public MessageDialogTest, public ::testing::WithParamInterface<int> {
protected:
    void Run(bool isPooled) {
        dialog.useWindowPool = isPooled;
        DialogStorm storm(dialog, app, *ui, GetParam());
        storm.Rage();
        storm.AnswerAll();
        for (auto times : storm.Answers()) {
            EXPECT_LE(times, 1);
            EXPECT_GE(times, isPooled ? 1 : 0);  // a single dialog's new question replaces the old one
        }

        auto key = dialog.Show(Question("Still there?"), Note());
        Finish();
        auto shown = ui->GetWindow<MessageDialogWindow>(key);
        ASSERT_TRUE(shown);
        EXPECT_TRUE(shown->IsVisible());
        shown->ButtonPressed(1);
        Finish();
        EXPECT_EQ(answers, Buttons{1});
        EXPECT_TRUE(dialog.IsHidden());
    }
};

TEST_P(DialogStormTest, APoolAnswersEachQuestionOnce) { Run(true); }
TEST_P(DialogStormTest, OneDialogIsLeftReady) { Run(false); }
INSTANTIATE_TEST_SUITE_P(Seeds, DialogStormTest, ::testing::Range(0, 40));

}  // namespace
}  // namespace Veltrane::UI
