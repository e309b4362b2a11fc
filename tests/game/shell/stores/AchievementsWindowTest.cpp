#include "game/base/AchievementTally.h"
#include "game/missions/MissionProgress.h"
#include "game/money/Balances.h"
#include "game/shell/stores/NotificationsWindow.h"
#include "platform/canvas/Canvas.h"
#include "platform/canvas/Rectangle.h"
#include "platform/device/Screen.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

class AchievementsWindowTest : public GameTest {
protected:
    AchievementsWindowTest() : window(MakeWindow<AchievementsWindow>("Achievements")) {
        window.achievements.resize(2);
        walker().nameLocKey = "walker";
        walker().descriptionLocKey = "Walk {X} m, then {X} more";
        walker().targetValues = {10, 50};
        window.achievements[1].nameLocKey = "unfinished";
    }
    AchievementsWindow::AchievementParameters& walker() { return window.achievements[0]; }
    AchievementsWindow& window;
};

TEST_F(AchievementsWindowTest, ReachesATierOnceAndBeginsTheNextFromZero) {
    EXPECT_FALSE(window.IncreaseAchievement("walker", 9.5f));
    EXPECT_TRUE(window.IncreaseAchievement("walker", 0.5f));
    EXPECT_FALSE(window.IncreaseAchievement("walker", 3));
    EXPECT_TRUE(AchievementsWindow::ShowAttentionIcons);
    window.ClaimAchievement("walker");
    EXPECT_EQ(Balances::RedDiamondsAmount, 1);
    EXPECT_EQ(walker().CurrentValue(), 0);
    EXPECT_EQ(walker().GetTargetValue(), 50);
    EXPECT_FALSE(window.IncreaseAchievement("unfinished", 1e9f));
    EXPECT_FALSE(window.IncreaseAchievement("unknown", 1));
    window.blockAchievements = true;
    window.IncreaseAchievement("walker", 1);
    EXPECT_EQ(walker().CurrentValue(), 0);
}

TEST_F(AchievementsWindowTest, TheLastTargetGoesOnAndPaysSeven) {
    for (auto [tier, reward] : {std::pair{0, 1}, {5, 6}, {6, 7}, {100, 7}}) {
        walker().SetTargetIndex(tier);
        EXPECT_EQ(walker().GetReward(), reward);
        EXPECT_EQ(walker().GetTargetValue(), tier == 0 ? 10 : 50);
    }
}

TEST_F(AchievementsWindowTest, ARowShowsHowFarOneIs) {
    auto object = World::Current().Create("Row");
    auto row = object->Add<UIAchievementEntry>();
    row->descriptionLabel = World::Current().Create("Text", object)->Add<TextBox>();
    row->progressLabel = World::Current().Create("Progress", object)->Add<TextBox>();
    walker().SetCurrentValue(1999);
    walker().targetValues = {5000};
    walker().km = true;
    row->SetData(walker());
    EXPECT_EQ(row->progressLabel->Text(), "1/5");
    EXPECT_EQ(row->descriptionLabel->Text(), "Walk 5 m, then 5 more");
    walker().minutes = true;
    walker().SetCurrentValue(59);
    EXPECT_EQ(walker().GetCurrentValueFormatted(), "0");
}

TEST_F(AchievementsWindowTest, TheListShowsWhatCanBeReached) {
    auto object = World::Current().CreateInactive("List");
    Rectangle::Of(*object);
    object->Add<ElementGroup>();
    auto list = object->Add<AchievementsWindow>();
    list->key = "List";
    list->achievements = window.achievements;
    list->content = World::Current().Create("Content", object);
    list->uiAchievementEntryTemplate =
        World::Current().CreateInactive("Entry", object)->Add<UIAchievementEntry>();
    list->attentionIcons = {World::Current().Create("Dot")};
    object->SetActive(true);
    Core::UI->RegisterWindow(*list);
    ASSERT_EQ(list->uiAchievements.size(), 1u) << "the other one has no target";

    auto& dot = *list->attentionIcons[0];
    EXPECT_FALSE(dot.IsActive());
    list->IncreaseAchievement("walker", 10);
    EXPECT_TRUE(dot.IsActive());
    list->Show();
    app.Advance(1s);
    EXPECT_FALSE(dot.IsActive());
    for (int press = 0; press < 2; ++press) list->uiAchievements[0]->ClaimButton();
    EXPECT_EQ(Balances::RedDiamondsAmount, 1);
}

TEST_F(AchievementsWindowTest, NewsReplaceOlderNews) {
    auto& news = MakeWindow<NotificationsWindow>("Notifications");
    auto entry = World::Current().CreateInactive("Entry", &news.Owner())->Add<UIAchievementEntry>();
    news.achievementNotification = entry;
    news.ShowNotification(walker());
    EXPECT_TRUE(entry->Owner().IsActive());
    app.Advance(3s);
    news.ShowNotification(window.achievements[1]);
    app.Advance(4500ms);
    EXPECT_TRUE(entry->Owner().IsActive());
    EXPECT_EQ(entry->achievementParameters.nameLocKey, "unfinished");
    app.Advance(1s);
    EXPECT_FALSE(entry->Owner().IsActiveSelf());
    EXPECT_TRUE(news.IsHidden());
}

// Without a mission the phone rings at the side. During a mission, the arrow and the bar are in the
// middle.
TEST_F(AchievementsWindowTest, NewsLeaveTheMiddleToAMission) {
    auto canvas = World::Current().Create("Canvas");
    canvas->Add<Canvas>();
    auto& news = MakeWindow<NotificationsWindow>("Notifications");
    news.Owner().SetParent(canvas);
    news.achievementNotification =
        World::Current().CreateInactive("Entry", &news.Owner())->Add<UIAchievementEntry>();
    for (auto isOnMission : {true, false}) {
        MissionProgress::IsMissionInitialized = isOnMission;
        news.ShowNotification(walker());
        app.Advance(40ms);
        auto middle = float(Screen::Current().Size().x) / 2;
        auto corners = Rectangle::Of(news.Owner()).Corners();
        EXPECT_EQ(corners[0].x < middle && middle < corners[2].x, !isOnMission);
    }
}

TEST_F(AchievementsWindowTest, WhatGrowsInEveryFrameIsToldInSteps) {
    AchievementTally way("walker", 5);
    for (float told : {0, 0, 6, 6}) {
        way.Add(2);
        EXPECT_EQ(walker().CurrentValue(), told);
    }
}

}  // namespace
}  // namespace Game
