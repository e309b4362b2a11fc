#include "tests/sdk/dialogs/MessageDialogFixture.h"

namespace Veltrane::UI {
namespace {

TEST_F(MessageDialogTest, ShowsWhatThereIsAndAnswersOnce) {
    dialog.Show(Question("Leave?"), Note());
    Finish();
    EXPECT_TRUE(dialog.IsVisible());
    EXPECT_FALSE(dialog.title->Owner().IsActive());
    EXPECT_EQ(dialog.message->Text(), "Leave?");
    EXPECT_TRUE(dialog.buttons[1].button->Owner().IsActive());
    EXPECT_FALSE(dialog.buttons[2].button->Owner().IsActive());
    dialog.ButtonPressed(1);
    dialog.ButtonPressed(0);
    Finish();
    EXPECT_TRUE(dialog.IsHidden());
    EXPECT_EQ(answers, Buttons{1});
    EXPECT_EQ(pressed, Buttons{1});
}

TEST_F(MessageDialogTest, AQuestionHasOnlyItsOwnParameters) {
    auto content = Question("{0} for {1}?");
    content.textContent = LocalizedText(LocalizedEntry("{0} for {1}?", false),
                                        {LocalizedEntry("A car", false), LocalizedEntry("5 coins", false)});
    dialog.Show(content, Note());
    Finish();
    EXPECT_EQ(dialog.message->Text(), "A car for 5 coins?");
    dialog.Hide();
    Finish();
    dialog.Show(Question("Write {0}?"), Note());
    Finish();
    EXPECT_EQ(dialog.message->Text(), "Write {0}?");
}

TEST_F(MessageDialogTest, AHideAnswersToo) {
    dialog.Show(Question("?", 3, 2), Note());
    Finish();
    ui->HideWindow("Dialog");
    Finish();
    EXPECT_EQ(answers, Buttons{2});

    dialog.Show(Question("?", 3, 7), Note());
    Finish();
    dialog.Hide();
    Finish();
    EXPECT_EQ(answers, (Buttons{2, -1}));
    EXPECT_EQ(pressed, (Buttons{2, 7}));
    EXPECT_FALSE(log.Texts(LogLevel::Error).empty());
}

TEST_F(MessageDialogTest, AQuestionAskedByAnAnswerIsSeen) {
    for (auto isPressed : {true, false}) {
        answers.clear();
        dialog.Show(Question("First"), [&](int32_t) { dialog.Show(Question("Second"), Note()); });
        Finish();
        if (isPressed) {
            dialog.ButtonPressed(0);
        } else {
            dialog.Hide();
        }
        Finish();
        EXPECT_TRUE(answers.empty());
        EXPECT_TRUE(dialog.IsVisible());
        EXPECT_EQ(dialog.message->Text(), "Second");
        dialog.ButtonPressed(1);
        Finish();
        EXPECT_EQ(answers, Buttons{1});
        EXPECT_TRUE(dialog.IsHidden());
    }
}

/// The answer comes when the dialog has gone already.
TEST_F(MessageDialogTest, AQuestionAfterAnImmediateHideIsSeen) {
    for (auto isPooled : {false, true}) {
        answers.clear();
        dialog.useWindowPool = isPooled;
        std::string key;
        auto shown =
            dialog.Show(Question("First"), [&](int32_t) { key = dialog.Show(Question("Second"), Note()); });
        Finish();
        ui->GetWindow<MessageDialogWindow>(shown)->HideWithoutTransition();
        Finish();
        EXPECT_TRUE(answers.empty());
        auto second = ui->GetWindow<MessageDialogWindow>(key);
        ASSERT_TRUE(second);
        EXPECT_TRUE(second->IsVisible());
        EXPECT_EQ(second->message->Text(), "Second");
        second->ButtonPressed(1);
        Finish();
        EXPECT_EQ(answers, Buttons{1});
    }
}

TEST_F(MessageDialogTest, AnAnswerMayHideTheDialogAndAskAgain) {
    dialog.Show(Question("First"), [&](int32_t) {
        dialog.HideWithoutTransition();
        dialog.Show(Question("Second"), Note());
    });
    Finish();
    dialog.ButtonPressed(0);
    Finish();
    EXPECT_TRUE(answers.empty());
    EXPECT_TRUE(dialog.IsVisible());
    EXPECT_EQ(dialog.message->Text(), "Second");
}

TEST_F(MessageDialogTest, EachQuestionOfAPoolHasItsOwnDialog) {
    dialog.useWindowPool = true;
    EXPECT_THROW(dialog.ButtonPressed(0), ArgumentError);
    IMessageDialogWindow* found = ui->GetWindow<IMessageDialogWindow>();
    auto first = ui->GetWindow<MessageDialogWindow>(found->Show(Question("First"), Note()));
    EXPECT_EQ(ui->GetWindow<IMessageDialogWindow>(), found);
    found->Show("", "second", {"yes", "no"}, [this](int32_t button) { answers.push_back(10 + button); });
    Finish();
    auto second = ui->GetWindow<MessageDialogWindow>("Dialog2");
    ASSERT_TRUE(first && second);
    first->ButtonPressed(1);  // the dialog below the other one
    Finish();
    EXPECT_TRUE(second->IsVisible());
    EXPECT_EQ(answers, Buttons{1});
    dialog.ButtonPressed(0);  // answers the newest question
    Finish();
    EXPECT_EQ(answers, (Buttons{1, 10}));
}

TEST_F(MessageDialogTest, OlderContentMovesToTheTexts) {
    MessageDialogContent content;
    content.title = "title";
    content.buttons = {"yes", "pay"};
    content.buttonParams = {{}, {"5", "coins"}};
    content.MigrateLegacyContent();
    EXPECT_EQ(content.titleContent.Entry().localizedStringKey, "title");
    ASSERT_EQ(content.buttonsContent->size(), 2u);
    EXPECT_EQ((*content.buttonsContent)[0].Parameters().size(), 0u);
    EXPECT_EQ((*content.buttonsContent)[1].Entry().localizedStringKey, "pay");
    EXPECT_EQ((*content.buttonsContent)[1].Parameters(), (std::vector<std::string>{"5", "coins"}));
    EXPECT_TRUE(content.title.empty() && content.buttons.empty() && content.buttonParams.empty());
}

}  // namespace
}  // namespace Veltrane::UI
