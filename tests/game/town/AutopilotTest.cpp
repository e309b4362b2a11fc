#include <cstdio>
#include <cstdlib>

#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/hud/TutorialManager.h"
#include "game/shell/missions/Mission.h"
#include "game/shell/missions/MissionController.h"
#include "game/shell/missions/MissionPart.h"
#include "game/shell/missions/MissionPath.h"
#include "game/shell/missions/MissionTarget.h"
#include "game/shell/missions/TriggerEvent.h"
#include "game/shell/missions/TriggerGame.h"
#include "game/shell/stores/CharactersWindow.h"
#include "game/shell/stores/GunStoreWindow.h"
#include "game/shell/values/FindWindow.h"
#include "game/shell/values/UpgradeController.h"
#include "game/world/bots/CombatZone.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/bots/TrafficCar.h"
#include "game/world/people/Health.h"
#include "game/world/people/MMAModule.h"
#include "game/world/props/DroppedMoney.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleEnter.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/animation/Animator.h"
#include "platform/core/Random.h"
#include "platform/physics/Body.h"
#include "tests/game/town/Hands.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

/// Plays missions from start to finish, with nothing but the controls. For whoever changes missions:
///
///     AUTOPILOT=5 build/dev/tests/game/town/game_town_tests --gtest_filter='*Autopilot*'
///
/// AUTOPILOT_SEED=2 has other luck, AUTOPILOT_TRACE=1 tells where he is.
class AutopilotTest : public TownTest {
protected:
    static Mission& Current() {
        return *MissionController::Ins->Get()
                    ->missions[static_cast<size_t>(int(MissionController::CurrentMission))];
    }

    template <class T>
    T& Await() {
        for (int i = 0; i < 300 && !(FindWindow<T>() && FindWindow<T>()->IsVisible()); ++i) Pass(100ms);
        EXPECT_TRUE(FindWindow<T>()->IsVisible()) << FindWindow<T>()->Key();
        Pass(1s);
        return *FindWindow<T>();
    }

    /// What a player has bought by then who spends his money as it comes.
    static void Equip(int mission) {
        auto& upgrades = *UpgradeController::Instance->Get();
        for (auto name : {"health", "power", "engine"})
            upgrades.GetUpgrade(name)->IncreaseUpgrade(mission / 3);
        upgrades.GetUpgrade("turbo")->IncreaseUpgrade(mission * 2 / 3);
        for (auto& item : GunStoreWindow::Instance->Get()->items) {
            auto isOwned = (mission > 2 && item.name == "bat") || (mission > 3 && item.name == "pistol");
            if (!isOwned) continue;
            item.SetBought(true);
            item.SetEquipped(true);
            (item.isGun ? GunStoreWindow::EquipedGunName : GunStoreWindow::EquipedMeleeWeaponName) =
                item.name;
        }
    }

    void Begin(int id) {
        ASSERT_TRUE(app.Start("Town"));
        Await<ChooseCharacterWindow>().ChooseCharacterButton(1);
        Await<GameplayWindow>();
        TutorialManager::Instance->Get()->HideStep("Tutorial Use Joystick");
        Equip(id);
        if (auto seed = std::getenv("AUTOPILOT_SEED"))
            Random::Current().Seed(std::strtoul(seed, nullptr, 10));
        auto& controller = *MissionController::Ins->Get();
        controller.ActivateMission(id);
        controller.OnStartTryLoadMissionSave();
        FindWindow<GameplayWindow>()->Show();
        Pass(1s);
    }

    static bool Reports(const AuthoredCalls& calls, const SceneObject& end) {
        return std::ranges::any_of(calls.calls, [&](auto& call) { return call.target.Get() == &end; });
    }

    static bool IsSeated() { return PlayerInteraction::PlayerInVehicle() && Hands::Car(); }

    /// On the way to somewhere: takes a car when it is far.
    void GoTo(const Vector3& goal, bool staysInside, bool isOnFoot) {
        constexpr float Far = 70, There = 14;
        auto metres = (goal - Hands::Place()).Length();
        if (IsSeated()) {
            auto isThere = isOnFoot && (metres < There || (metres < 40 && hands.timesStuck > stuckBefore));
            return isThere ? hands.GetOut() : hands.DriveTo(goal, isOnFoot);
        }
        stuckBefore = hands.timesStuck;
        auto car = metres > Far || staysInside ? NearestCar() : nullptr;
        car ? hands.GetIn(*car) : hands.WalkTo(goal);
    }

    void Ram(const VehicleSync& car) {
        IsSeated() ? hands.DriveTo(car.Owner().Position(), false, true)
                   : GoTo(car.Owner().Position(), true, false);
    }

    static VehicleSync* NearestCar() {
        constexpr float Reach = 90, Parked = 0.5f;
        VehicleSync* nearest = nullptr;
        auto least = Reach;
        for (auto zone : World::Current().FindAll<VehicleEnter>()) {
            auto car = zone->VehicleSync.Get();
            auto body = car ? car->Owner().Find<Body>() : nullptr;
            if (!body || !zone->CanPlayerEnter() || body->Velocity().Length() > Parked) continue;
            auto away = (car->Owner().Position() - Hands::Place()).Length();
            if (away >= least) continue;
            least = away;
            nearest = car;
        }
        return nearest;
    }

    void Fight(CombatZone& zone) {
        Health* nearest = nullptr;
        auto away = [](auto& who) { return (who.Owner().Position() - Hands::Place()).Length(); };
        auto isArmed = false;
        for (auto& guard : zone.guards) {
            auto health = guard ? guard->Find<Health>() : nullptr;
            if (!health || health->IsUnconscious() || !guard->Owner().IsActive()) continue;
            if (!nearest || away(*health) < away(*nearest)) {
                nearest = health;
                isArmed = guard->botType == PlayerAI::BotTypeEnum::PatrolShooter;
            }
        }
        if (!nearest) return hands.LetGo();
        enemy = nearest->Owner().Position();
        standing = std::ranges::count_if(zone.guards, [](auto& guard) {
            return guard && !guard->template Find<Health>()->IsUnconscious();
        });
        if (IsSeated() || away(*nearest) > 90) return GoTo(nearest->Owner().Position(), false, true);
        isArmed ? hands.Shoot(nearest->Owner(), 1.1f) : hands.Box(*nearest);
    }

    /// What the texts tell the player to do now.
    void Play(MissionPart& part) {
        auto& end = *part.Owner().FindChild("Done");
        auto& stage = *part.Owner().Parent();
        for (auto zone : stage.FindAllBelow<CombatZone>(false)) {
            if (Reports(zone->OnCombatZoneCleaned, end)) return Fight(*zone);
        }
        for (auto money : stage.FindAllBelow<DroppedMoney>(false)) {
            if (Reports(money->OnTakeEvent, end)) return GoTo(money->Owner().Position(), false, true);
        }
        for (auto thief : stage.FindAllBelow<PlayerInteraction>(false)) {
            if (Reports(thief->HandcuffedEvent, end)) return hands.Handcuff(thief->Owner());
        }
        for (auto board : stage.FindAllBelow<Health>(false)) {
            if (Reports(board->OnHitByBullet, end)) return hands.Shoot(board->Owner(), 1.2f);
        }
        for (auto car : World::Current().FindAll<VehicleSync>()) {
            if (!Reports(car->OnPlayerEntered, end)) continue;
            if (!car->_aiPlayers.empty()) return Ram(*car);
            return IsSeated() && Hands::Car() != car ? hands.GetOut() : hands.GetIn(*car);
        }
        for (auto name : {"Gate", "Finish"}) {
            auto line = part.Owner().FindChild(name);
            auto zone = line && line->IsActive() ? line->Find<TriggerGame>() : nullptr;
            if (zone && !zone->called) return GoTo(line->Position(), true, false);
        }
        for (auto zone : part.Owner().FindAllBelow<TriggerGame>(false)) {
            if (!Reports(zone->OnTriggerEnterEvent, end)) continue;
            auto isOnFoot = zone->layerMask == LayerMask(1) << Layers::ByName("Player");
            return GoTo(zone->Owner().Position(), zone->checkIfPlayerInVehicle, isOnFoot);
        }
        hands.LetGo();  // waits
    }

    void Trace(double seconds, int part) {
        auto place = Hands::Place();
        auto car = Hands::Car();
        std::printf("   %5.1f part %d at %.0f %.1f %.0f %s %.0f km/h health %.0f stuck %d", seconds, part,
                    place.x, place.y, place.z, car ? car->Owner().Name().c_str() : "on foot",
                    car ? car->Owner().Find<Body>()->Velocity().Length() * 3.6f : 0,
                    Player::Instance->Get()->healthModule->currentHealth, hands.timesStuck);
        if (standing > 0) std::printf(" against %td, at %.1f %.1f %.1f", standing, enemy.x, enemy.y, enemy.z);
        if (car) std::printf(" (car %d)", car->Find<VehicleHealth>()->currentHealth);
        auto goal = *MissionPath::missionPosition;
        std::printf(" arrow %.0f %.0f %s\n", goal.x, goal.z, std::exchange(hands.obstacle, {}).c_str());
    }

    void TraceCrash(double seconds) {
        constexpr int Hard = 8;
        auto car = Hands::Car();
        auto health = car ? car->Find<VehicleHealth>()->currentHealth : 0;
        if (car && carHealth - health > Hard)
            std::printf("   %5.1f crash from %d to %d: %s\n", seconds, carHealth, health,
                        Hands::Around().c_str());
        carHealth = health;
        auto& self = *Player::Instance->Get()->healthModule;
        if (own - self.currentHealth > 3 * Hard)
            std::printf("   %5.1f hurt from %.0f to %.0f: %s\n", seconds, own, self.currentHealth,
                        Hands::Around().c_str());
        own = self.currentHealth;
    }

    void TraceOthers() {
        for (auto car : World::Current().FindAll<VehicleSync>()) {
            if (car->_aiPlayers.empty()) continue;
            auto place = car->Owner().Position();
            auto health = car->Find<VehicleHealth>();
            std::printf("      %s at %.0f %.0f, health %d, %d bullets\n", car->Owner().Name().c_str(),
                        place.x, place.z, health->currentHealth, health->bulletsHit);
        }
        auto& fists = *Player::Instance->Get()->mmaModule;
        if (standing > 0 && !IsSeated())
            std::printf("      fists: hitting %d, enabled %d, against %s, %s\n", fists.isHitting,
                        fists.moduleEnabled, fists.enemy ? fists.enemy->Owner().Name().c_str() : "nobody",
                        std::string(Player::Instance->Get()->animator->State()).c_str());
    }

    static void TraceTraffic() {
        for (auto car : World::Current().FindAll<TrafficCar>()) {
            auto place = car->Owner().Position();
            auto speed = car->Owner().Find<Body>() ? car->Owner().Find<Body>()->Velocity().Length() : 0;
            if ((place - Hands::Place()).Length() < 100)
                std::printf("      %s %.1f %.1f heading %.0f, %.0f km/h\n", car->Owner().Name().c_str(),
                            place.x, place.z, car->Owner().Rotation().ToEuler().y, speed * 3.6f);
        }
    }

    /// True when he has won.
    bool PlayAll(double most) {
        auto& mission = Current();
        auto target = mission.Owner().FindBelow<MissionTarget>();
        auto isTraced = std::getenv("AUTOPILOT_TRACE") != nullptr;
        auto begin = Clock::Current().Time(), partBegin = begin;
        int before = -1, look = 0;
        auto elapsed = [&] { return Clock::Current().Time() - begin; };
        auto isDown = [] { return Player::Instance->Get()->healthModule->isDeath; };
        while (!target->isCompleted && !isDown() && elapsed() < most) {
            MissionPart* part = nullptr;
            for (auto& each : mission.missionParts) {
                if (each->Owner().IsActive()) part = each;
            }
            auto index = part ? part->partIndex : -1;
            if (part && index != before) {
                if (before >= 0)
                    std::printf("   part %d took %.0f s\n", before, Clock::Current().Time() - partBegin);
                partBegin = Clock::Current().Time();
                before = index;
            }
            if (isTraced && look++ % 20 == 0) Trace(elapsed(), index);
            if (isTraced && look % 20 == 1) TraceOthers();
            if (isTraced && look % 200 == 0) TraceTraffic();
            part ? Play(*part) : hands.LetGo();
            if (isTraced) TraceCrash(elapsed());
            Pass(100ms);
        }
        std::printf("   part %d took %.0f s\n", before, Clock::Current().Time() - partBegin);
        std::printf("mission %d %s after %.0f s, health %.0f of %.0f, stuck %d times, last at %.0f %.0f%s\n",
                    int(MissionController::CurrentMission), mission.isCompleted ? "WON" : "LOST", elapsed(),
                    Player::Instance->Get()->healthModule->currentHealth,
                    Player::Instance->Get()->healthModule->maxHealth, hands.timesStuck, hands.lastStuck.x,
                    hands.lastStuck.z,
                    isDown()            ? ", knocked out"
                    : elapsed() >= most ? ", too late"
                                        : "");
        return mission.isCompleted;
    }

    Hands hands;
    int stuckBefore = 0, carHealth = 0;
    float own = 0;  ///< health
    Vector3 enemy;
    std::ptrdiff_t standing = 0;  ///< whom he fights
};

TEST_F(AutopilotTest, WinsTheMission) {
    auto mission = std::getenv("AUTOPILOT");
    if (!mission) GTEST_SKIP() << "set AUTOPILOT to a mission's number";
    ASSERT_NO_FATAL_FAILURE(Begin(std::atoi(mission)));
    EXPECT_TRUE(PlayAll(420));
}

}  // namespace
}  // namespace Game
