#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "game/base/FindWindow.h"
#include "game/missions/Mission.h"
#include "game/missions/MissionController.h"
#include "game/missions/MissionGenericRacing.h"
#include "game/missions/MissionPart.h"
#include "game/missions/RivalPace.h"
#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/hud/TutorialManager.h"
#include "game/shell/stores/CharactersWindow.h"
#include "game/shell/stores/GunStoreWindow.h"
#include "game/shell/stores/UIWeaponItem.h"
#include "game/shell/windows/MissionWindow.h"
#include "game/shell/windows/PhoneHUD.h"
#include "game/shell/windows/RateMeWindow.h"
#include "game/shell/windows/ResultsWindow.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/CarAI.h"
#include "game/world/people/Health.h"
#include "platform/core/Random.h"
#include "platform/scene/World.h"
#include "tests/game/town/Logbook.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

/// Plays missions from start to finish, using only the controls on the screen. For everybody who changes
/// missions:
///
///     AUTOPILOT=5 build/dev/tests/game/town/game_town_tests --gtest_filter='*WinsTheMission'
///
/// From 21 on, it plays the endless missions, each harder than the last; 999999 is the bonus mission.
/// AUTOPILOT_SEED=2 changes the random numbers. Logbook.h describes more options. AUTOPILOT_REACTION=0.3
/// simulates somebody who plays for the first time (see Hands): he has three tries, and owns what the
/// earlier missions have paid for.
class AutopilotTest : public TownTest {
protected:
    static constexpr int Authored = 21;

    template <class T>
    T& Await() {
        for (int i = 0; i < 300 && !(FindWindow<T>() && FindWindow<T>()->IsVisible()); ++i) Pass(100ms);
        EXPECT_TRUE(FindWindow<T>()->IsVisible()) << FindWindow<T>()->Key();
        Pass(1s);
        return *FindWindow<T>();
    }

    /// Spends the rewards of all earlier missions on the cheapest upgrade, again and again, or on
    /// the turbo that a race offers. Weapons are bought only when a mission sends the player into
    /// the shop.
    static void SpendPrizes(int mission, bool isRace) {
        auto& upgrades = *UpgradeController::Instance->Get();
        float money = 0;
        for (int won = 0; won < mission; ++won) {
            money += 20 + 10 * static_cast<float>(won) + ResultsWindow::GetMissionReward(1);
            for (;;) {
                auto names = isRace ? std::vector{"turbo"} : std::vector{"health", "power", "earnings"};
                auto price = [&](auto name) { return upgrades.GetCost(name); };
                auto next = *std::ranges::min_element(names, {}, price);
                if (price(next) > money) break;
                money -= price(next);
                upgrades.GetUpgrade(next)->IncreaseUpgrade(1);
            }
        }
        Balances::MoneyAmount = static_cast<int32_t>(money);
    }

    /// Gives the player what he would own by this mission if he spent his money as it came.
    static void Equip(int mission, bool isRace = false) {
        auto& upgrades = *UpgradeController::Instance->Get();
        if (Hands::IsClumsy()) {
            SpendPrizes(mission, isRace);
            if (mission > 4) Take("pistol");
            return;
        }
        for (auto name : {"health", "power", "engine"})
            upgrades.GetUpgrade(name)->IncreaseUpgrade(mission / 3);
        upgrades.GetUpgrade("turbo")->IncreaseUpgrade(mission * 2 / 3);
        if (mission > 2) Take("bat");
        if (mission > 4) Take("pistol");
        if (mission > 20) Take("knife");
    }

    static void Take(std::string_view weapon) {
        for (auto& item : GunStoreWindow::Instance->Get()->items) {
            if (item.name != weapon) continue;
            item.SetBought(true);
            item.SetEquipped(true);
            (item.isGun ? GunStoreWindow::EquipedGunName : GunStoreWindow::EquipedMeleeWeaponName) =
                item.name;
        }
    }

    /// Marks all missions before this endless one as won.
    static void PassOver(int endless) {
        auto& controller = *MissionController::Ins->Get();
        MissionController::CurrentMission = Authored;
        MissionController::CurrentGenericMission = endless;
        auto isRace = [&](int turn) {
            auto& all = controller.genericMissions;
            return dynamic_cast<MissionGenericRacing*>(all[static_cast<size_t>(turn) % all.size()].Get());
        };
        for (int turn = 0; turn < endless; ++turn) {
            if (isRace(turn))
                MissionGenericRacing::ComplatedRacesCount = MissionGenericRacing::ComplatedRacesCount + 1;
        }
    }

    void Begin(int id) {
        ASSERT_TRUE(app.Start("Town"));
        Await<ChooseCharacterWindow>().ChooseCharacterButton(1);
        Await<GameplayWindow>();
        TutorialManager::Instance->Get()->HideStep("Tutorial Use Joystick");
        auto isBonus = id >= MissionDetails::FirstBonusId;
        if (isBonus) MissionController::CurrentMission = 3;
        Equip(isBonus ? 3 : id, isBonus);
        if (!isBonus && id >= Authored) PassOver(id - Authored);
        if (auto seed = std::getenv("AUTOPILOT_SEED"))
            Random::Current().Seed(std::strtoul(seed, nullptr, 10));
        auto& controller = *MissionController::Ins->Get();
        controller.ActivateMission(id);
        controller.OnStartTryLoadMissionSave();
        FindWindow<GameplayWindow>()->Show();
        Pass(1s);
    }

    /// Buys the pistol for which a mission sends the player into the shop.
    void BuyPistol() {
        auto shop = FindWindow<GunStoreWindow>();
        if (!shop->IsVisible()) return;
        for (auto& item : shop->uiItems) {
            if (item->WeaponParameters.name == "pistol") item->BuyButton();
        }
        Pass(1s);
        shop->Hide();
        Pass(1s);
    }

    /// The current step of an authored mission. Null during an endless one.
    static MissionPart* CurrentPart() {
        auto& controller = *MissionController::Ins->Get();
        if (controller.currentGenericMission || controller.AllNormalMissionsCompleted()) return nullptr;
        auto& mission = *controller.missions[static_cast<size_t>(int(MissionController::CurrentMission))];
        for (auto& part : mission.missionParts) {
            if (part && part->Owner().IsActive()) return part.Get();
        }
        return nullptr;
    }

    /// Whether the player is still reading the hint of a step that has just begun. Drivers don't
    /// stop to read.
    static bool IsReading(double seconds) {
        constexpr double Slowness = 8;
        return !Hands::Car() && seconds < Slowness * Hands::Reaction();
    }

    /// Seconds until the first rival finishes at his present speed. Empty when there is no race.
    static std::optional<float> RivalsTime() {
        std::optional<float> least;
        for (auto driver : World::Current().FindAll<CarAI>()) {
            if (!driver->Find<RivalPace>() || !driver->canDrive) continue;
            float metres = 0;
            auto from = driver->Owner().Position();
            for (auto next = driver->currentWaypoint.Get(); next;) {
                metres += (next->Position() - from).Length();
                from = next->Position();
                auto& following = next->Find<AIWaypointSystem>()->nextWaypoints;
                next = following.empty() ? nullptr : &following.front()->Owner();
                if (next == driver->currentWaypoint.Get()) return {};  // the course is a loop without an end
            }
            auto seconds = metres / std::max(driver->desiredSpeed * driver->pace, 1.0f) * 3.6f;
            least = std::min(least.value_or(seconds), seconds);
        }
        return least;
    }

    /// Plays the mission to its end. Returns whether the player has won.
    bool PlayAll(int id, double most) {
        auto& results = *FindWindow<ResultsWindow>();
        auto begin = Clock::Current().Time(), partBegin = begin;
        auto money = int32_t{Balances::MoneyAmount};
        int before = -1;
        auto elapsed = [&] { return Clock::Current().Time() - begin; };
        std::optional<float> rival;
        auto least = Player::Instance->Get()->healthModule->currentHealth;
        while (!results.IsVisible() && elapsed() < most) {
            BuyPistol();
            auto part = CurrentPart();
            auto index = part ? part->partIndex : -1;
            if (part && index != before) {
                if (before >= 0)
                    std::printf("   part %d took %.0f s\n", before, Clock::Current().Time() - partBegin);
                partBegin = Clock::Current().Time();
                before = index;
            }
            auto endless = MissionController::Ins->Get()->currentGenericMission.Get();
            if (IsReading(Clock::Current().Time() - partBegin)) {
                pilot.hands.LetGo();
            } else {
                part ? pilot.Play(*part) : endless ? pilot.Play(*endless) : pilot.hands.LetGo();
            }
            if (auto seconds = part || endless ? RivalsTime() : std::nullopt) rival = seconds;
            least = std::min(least, Player::Instance->Get()->healthModule->currentHealth);
            logbook.Look("mission_" + std::to_string(id), elapsed(), index, pilot);
            Pass(100ms);
        }
        auto hasWon = results.IsVisible() && results.isWin;
        auto& health = *Player::Instance->Get()->healthModule;
        std::printf(
            "mission %d %s after %.0f s, least health %.0f of %.0f, %s stuck %d times, last at %.0f %.0f, %d "
            "money "
            "found%s\n",
            id, hasWon ? "WON" : "LOST", elapsed(), least, health.maxHealth,
            rival ? ("rival " + std::to_string(std::lrint(*rival)) + " s from the end,").c_str() : "",
            pilot.hands.timesStuck, pilot.hands.lastStuck.x, pilot.hands.lastStuck.z,
            int32_t{Balances::MoneyAmount} - money,
            health.isDeath         ? ", knocked out"
            : !results.IsVisible() ? ", too late"
                                   : "");
        return hasWon;
    }

    /// Plays the mission until it is won. After a defeat the scene is loaded again, as for players.
    bool PlayUntilWon(int id, double most, int tries = 4) {
        for (int i = 1; !PlayAll(id, most); ++i) {
            if (i == tries || !FindWindow<ResultsWindow>()->IsVisible()) return false;
            pilot = {};
            FindWindow<ResultsWindow>()->ButtonNormal();
            Pass(5s);
            FindWindow<GameplayWindow>()->Show();  // leaves the menu
            Pass(1s);
        }
        return true;
    }

    /// Leaves the results, waits for the next call and answers it on the spot.
    void GoOn() {
        pilot = {};
        FindWindow<ResultsWindow>()->ButtonNormal();
        Pass(5s);
        if (auto question = FindWindow<RateMeWindow>(); question && question->IsVisible()) question->Hide();
        FindWindow<GameplayWindow>()->Show();
        Await<PhoneHUD>().ReceivedCall();
        Await<MissionWindow>().Hide();  // closing the window starts the mission
        Pass(1s);
    }

    Pilot pilot;
    Logbook logbook{app};
};

TEST_F(AutopilotTest, WinsTheMission) {
    auto mission = std::getenv("AUTOPILOT");
    if (!mission) GTEST_SKIP() << "set AUTOPILOT to a mission's number";
    ASSERT_NO_FATAL_FAILURE(Begin(std::atoi(mission)));
    auto isClumsy = Hands::IsClumsy();  // a beginner needs more tries, and up to 11 minutes for a long race
    EXPECT_TRUE(PlayUntilWon(std::atoi(mission), isClumsy ? 900 : 600, isClumsy ? 3 : 1));
}

/// The machines must be ready wherever in town the player accepts the mission.
TEST_F(AutopilotTest, FlattensTheFences) {
    constexpr int Machines = 3;
    ASSERT_NO_FATAL_FAILURE(Begin(Machines));
    auto& player = *Player::Instance->Get();
    auto start = player.Owner().Position();
    player.Teleport({114.3f, 0.15f, -49.7f});
    Pass(3s);
    player.Teleport(start);
    EXPECT_TRUE(PlayAll(Machines, 120));
}

TEST_F(AutopilotTest, RollsTheRoad) {
    constexpr int Roller = 13;
    ASSERT_NO_FATAL_FAILURE(Begin(Roller));
    EXPECT_TRUE(PlayAll(Roller, 200));
    EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
}

/// Plays the missions in a row without moving the player to a start. AUTOPILOT_CHAIN=4 plays from the
/// fourth mission to the last.
TEST_F(AutopilotTest, WinsOneAfterTheOther) {
    auto first = std::getenv("AUTOPILOT_CHAIN");
    if (!first) GTEST_SKIP() << "set AUTOPILOT_CHAIN to the first mission's number";
    ASSERT_NO_FATAL_FAILURE(Begin(std::atoi(first)));
    for (int id = std::atoi(first); id < Authored; ++id) {
        Equip(id);
        ASSERT_TRUE(PlayUntilWon(id, 600)) << id;
        if (id + 1 < Authored) GoOn();
    }
}

TEST_F(AutopilotTest, WinsAnEndlessFight) {
    ASSERT_NO_FATAL_FAILURE(Begin(Authored));
    EXPECT_TRUE(PlayUntilWon(Authored, 120));
    EXPECT_EQ(MissionController::CurrentGenericMission, 1);
}

/// The bonus mission is a race. After it the player is paid, and the mission that it interrupted comes
/// next.
TEST_F(AutopilotTest, WinsTheBonusRace) {
    constexpr int Bonus = MissionDetails::FirstBonusId;
    ASSERT_NO_FATAL_FAILURE(Begin(Bonus));
    ASSERT_TRUE(PlayUntilWon(Bonus, 150));
    EXPECT_EQ(MissionController::BonusMissionCounter, 1);
    EXPECT_EQ(MissionController::CurrentMission, 4);
    EXPECT_FALSE(MissionController::IsBonusMissionActive);
    EXPECT_EQ(MissionGenericRacing::ComplatedRacesCount, 1);
    Pass(3s);
    auto money = int32_t{Balances::MoneyAmount};
    FindWindow<ResultsWindow>()->ButtonNormal();
    EXPECT_GT(Balances::MoneyAmount, money);
    EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
}

}  // namespace
}  // namespace Game
