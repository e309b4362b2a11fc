#include "game/monetisation/ZQPluginsBinding.h"
#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"
#include "game/shell/stores/AchievementsWindow.h"
#include "game/shell/stores/UIUpgradeButton.h"
#include "game/shell/stores/UIUpgradeButtonsController.h"
#include "game/shell/stores/UIVideoRewardButton.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

using BonusType = ZQPluginsBinding::BonusType;
using VideoEnd = ZQPluginsBinding::VideoEnd;

class UpgradeButtonsTest : public GameTest {
protected:
    UpgradeButtonsTest() { World::Current().Create("Binding")->Add<ZQPluginsBinding>(); }

    void MakeUpgrades(float cost) {
        auto upgrades = World::Current().Create("Upgrades")->Add<UpgradeController>();
        upgrades->upgradeCostCurve = {{{0, cost}}};
        for (auto name : {"health", "power", "earnings"}) upgrades->upgrades.push_back({name, 1, {}});
    }
    void MakeRow() {
        auto object = World::Current().CreateInactive("Row");
        row = object->Add<UIUpgradeButtonsController>();
        for (auto name : {"health", "power", "earnings"}) {
            auto button = World::Current().Create(name, object)->Add<UIUpgradeButton>();
            button->upgradeName = name;
            row->upgradeButtons.push_back(button);
        }
        object->SetActive(true);
    }
    std::vector<UIUpgradeButton*> ForVideo() const {
        std::vector<UIUpgradeButton*> found;
        for (auto& button : row->upgradeButtons) {
            if (button->isForVideo) found.push_back(button);
        }
        return found;
    }
    static int32_t Level(const std::string& name) { return Storage::Current().GetInt("upgrade_" + name); }
    static void PlayVideos(bool watched) {
        ZQPluginsBinding::videoPlayer = ZQPluginsBinding::VideoPlayer(
            [watched](BonusType, auto ended) { ended(watched ? VideoEnd::Watched : VideoEnd::Failed); });
    }

    Ref<UIUpgradeButtonsController> row;
};

TEST_F(UpgradeButtonsTest, AVideoHelpsWhoCanAffordNothing) {
    MakeUpgrades(100);
    MakeRow();
    app.Advance(40ms);
    EXPECT_TRUE(ForVideo().empty());  // no videos are offered while the app is in review
    ZQPluginsBinding::EndReview();
    app.Advance(40ms);
    ASSERT_EQ(ForVideo().size(), 1u);
    auto button = ForVideo()[0];
    button->OnButtonClicked();  // no video is available
    EXPECT_EQ(Level(button->upgradeName), 0);
    EXPECT_TRUE(button->isForVideo);
    PlayVideos(true);
    button->OnButtonClicked();
    EXPECT_EQ(Level(button->upgradeName), 1);
    EXPECT_EQ(Level("health") + Level("power") + Level("earnings"), 1) << "one video, one level";
    EXPECT_FALSE(button->isForVideo);
    app.Advance(40ms);
    EXPECT_EQ(ForVideo().size(), 1u);
    Balances::MoneyAmount = 100;
    app.Advance(40ms);
    EXPECT_TRUE(ForVideo().empty());
}

TEST_F(UpgradeButtonsTest, TheLastLevelCostsNothing) {
    MakeUpgrades(100);
    MakeRow();
    auto& button = *row->upgradeButtons[0];
    Balances::MoneyAmount = 250;
    Storage::Current().SetInt("upgrade_health", 199);
    button.OnButtonClicked();
    EXPECT_EQ(Balances::MoneyAmount, 150);
    button.OnButtonClicked();
    EXPECT_EQ(Balances::MoneyAmount, 150);
    EXPECT_EQ(Level("health"), 200);
}

TEST_F(UpgradeButtonsTest, TheTutorialGivesMoneyForAFirstUpgrade) {
    MakeUpgrades(50);
    for (auto [before, after] : {std::pair{40, 50}, {80, 80}}) {
        Balances::MoneyAmount = before;
        MakeRow();
        row->upgradeButtonsTutorial = {World::Current().CreateInactive("Hand")};
        app.Advance(600ms);
        EXPECT_EQ(Balances::MoneyAmount, after);
        EXPECT_TRUE(row->upgradeButtonsTutorial[0]->IsActiveSelf());
    }
    row->NextTutorial();
    EXPECT_TRUE(UIUpgradeButtonsController::IsTutorialCompleted);
    EXPECT_FALSE(row->upgradeButtonsTutorial[0]->IsActiveSelf());
}

TEST_F(UpgradeButtonsTest, TheTutorialComesOnceAndNotToWhoHasBought) {
    MakeUpgrades(50);
    auto begin = [&](int32_t level) {
        Storage::Current().SetInt("upgrade_power", level);
        UIUpgradeButtonsController::UpgradeButtonTutorialIndex = 0;
        MakeRow();
        row->upgradeButtonsTutorial = {World::Current().CreateInactive("Hand")};
        app.Advance(600ms);
    };
    auto isShown = [&] { return row->upgradeButtonsTutorial[0]->IsActiveSelf(); };
    begin(3);  // while the player is in the street
    EXPECT_FALSE(isShown());
    EXPECT_EQ(Balances::MoneyAmount, 0);

    begin(0);
    EXPECT_TRUE(isShown());
    row->upgradeButtons[1]->OnButtonClicked();  // not the button that the hand points at
    app.Advance(40ms);
    EXPECT_FALSE(isShown());

    begin(0);
    for (auto isOpen : {false, true}) {
        row->Owner().SetActive(isOpen);
        app.Advance(600ms);
        EXPECT_FALSE(isShown());
    }
}

// Rewards for videos

class VideoRewardTest : public UpgradeButtonsTest {
protected:
    UIVideoRewardButton& MakeButton(const std::string& name) {
        auto object = World::Current().CreateInactive(name);
        auto button = object->Add<UIVideoRewardButton>();
        button->moneyVideoRewardAmount = 100;
        button->redDiamondsVideoRewardAmount = 2;
        button->ticketsVideoRewardAmount = 0;
        button->moreMoneyPerVideo = 50;
        button->moreDiamondsPerVideo = 1;
        object->SetActive(true);
        app.Advance(20ms);
        return *button;
    }
};

TEST_F(VideoRewardTest, GrowsWithEachVideo) {
    auto& button = MakeButton("Gift");
    PlayVideos(true);
    button.TryWatchVideoButton();
    EXPECT_EQ(Balances::MoneyAmount, 100);
    EXPECT_EQ(Balances::RedDiamondsAmount, 2);
    button.TryWatchVideoButton();
    EXPECT_EQ(Balances::MoneyAmount, 250);
    EXPECT_EQ(Balances::RedDiamondsAmount, 5);
    EXPECT_EQ(Storage::Current().GetInt("VideoWatchedGift"), 2);
}

TEST_F(VideoRewardTest, ItsAchievementCountsRefusedVideosToo) {
    auto& achievements = MakeWindow<AchievementsWindow>("Achievements").achievements;
    achievements.emplace_back().nameLocKey = "ad-dict";
    auto& button = MakeButton("Gift");
    for (auto watched : {false, true}) {
        PlayVideos(watched);
        button.TryWatchVideoButton();
    }
    EXPECT_EQ(achievements[0].CurrentValue(), 2);
}

TEST_F(VideoRewardTest, ATicketStandsInForAVideo) {
    auto& button = MakeButton("Gift");
    Balances::TicketsAmount = 1;
    button.TryWatchVideoButton();
    button.TryWatchVideoButton();
    EXPECT_EQ(Balances::TicketsAmount, 0);
    EXPECT_EQ(Balances::MoneyAmount, 100);

    button.ticketsVideoRewardAmount = 1;
    PlayVideos(true);
    for (auto tickets : {1, 2}) {
        button.TryWatchVideoButton();
        EXPECT_EQ(Balances::TicketsAmount, tickets) << "a ticket was spent for a ticket";
    }
}

TEST_F(VideoRewardTest, OnlyTheButtonWhoseVideoWasWatchedPays) {
    auto &refused = MakeButton("Refused"), &served = MakeButton("Served");
    refused.TryWatchVideoButton();
    PlayVideos(true);
    served.TryWatchVideoButton();
    EXPECT_EQ(Balances::MoneyAmount, 100);
    EXPECT_EQ(Storage::Current().GetInt("VideoWatchedRefused"), 0);
}

TEST_F(VideoRewardTest, TimeStandsStillWhileItPlaysAndOthersAreIgnored) {
    auto &first = MakeButton("First"), &second = MakeButton("Second");
    std::function<void(VideoEnd)> end;
    ZQPluginsBinding::videoPlayer =
        ZQPluginsBinding::VideoPlayer([&](BonusType, auto ended) { end = ended; });
    first.TryWatchVideoButton();
    second.TryWatchVideoButton();
    EXPECT_EQ(Clock::Current().Scale(), 0);
    end(VideoEnd::Watched);
    end(VideoEnd::Watched);
    EXPECT_EQ(Clock::Current().Scale(), 1);
    EXPECT_EQ(Balances::MoneyAmount, 100);
    EXPECT_EQ(Storage::Current().GetInt("VideoWatchedFirst"), 1);
    auto again = end;
    second.TryWatchVideoButton();
    again(VideoEnd::Watched);  // doesn't affect the second reward
    EXPECT_EQ(Balances::MoneyAmount, 100);
}

TEST_F(VideoRewardTest, FollowsTheUpgradeCostsWhereItIsShown) {
    for (auto [cost, reward] : {std::pair{60.0f, 100}, {65.0f, 150}}) {
        MakeUpgrades(cost);
        auto& button = MakeButton("Gift");
        EXPECT_EQ(button.moneyReward, 100);
        button.moneyAmountLabel = World::Current().Create("Amount")->Add<TextBox>();
        button.UpdateView();
        EXPECT_EQ(button.moneyAmountLabel->Text(), std::to_string(reward));
    }
}

}  // namespace
}  // namespace Game
