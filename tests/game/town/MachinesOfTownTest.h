#pragma once

#include "game/base/FindWindow.h"
#include "game/demolition/DemolitionBuilding.h"
#include "game/demolition/Pace.h"
#include "game/demolition/TransportingVehicleController.h"
#include "game/missions/Mission.h"
#include "game/missions/MissionController.h"
#include "game/money/Balances.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/stores/CharactersWindow.h"
#include "game/shell/windows/ResultsWindow.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleController.h"
#include "game/world/vehicles/VehicleStats.h"
#include "game/world/vehicles/VehiclesController.h"
#include "platform/input/Input.h"
#include "tests/game/town/Logbook.h"
#include "tests/game/town/TownTest.h"

namespace Game {

/// A player who gets into machines by their pads and drives them by the keys.
class MachinesOfTownTest : public TownTest {
protected:
    void Enter(const std::string& scene) {
        ASSERT_TRUE(app.Start(scene));
        Pass(4s);
        if (auto choice = FindWindow<ChooseCharacterWindow>(); choice && choice->IsVisible())
            choice->ChooseCharacterButton(1);
        Pass(2s);
        FindWindow<GameplayWindow>()->Show();
        Pass(1s);
    }

    /// AUTOPILOT_PICTURES=FOLDER saves a picture of what the player sees every four seconds.
    void Pass(std::chrono::duration<double> duration) {
        TownTest::Pass(duration);
        auto now = World::Current().Time().Time();
        if (logbook.HasCamera() && camera.IsDue(now, 4))
            logbook.Photograph(World::Current().ActiveScene()->Name(), now,
                               MissionController::CurrentMission);
    }

    /// Gets in as if the player had walked to the machine's pad. Buys the machine if necessary.
    void GetInto(const std::string& machine) {
        auto& player = *Player::Instance->Get();
        if (player.playerInteraction->inVehicle()) {
            Stop();
            player.playerInteraction->GetOutVehicle();
        }
        Pass(1s);
        auto driver = VehiclesController::Instance->Get()->GetVehicleDriver(machine);
        auto& stats = *driver->Find<VehicleStats>();
        if (!stats.IsUnlocked()) player.Teleport(stats.buyButton->Position());
        for (int i = 0; i < 120 && !stats.IsUnlocked(); ++i) Pass(100ms);
        player.Teleport(driver->Owner().ToWorld().Apply({0, 0.1f, 5.6f}));
        for (int i = 0; i < 150 && !driver->isDriverInside(); ++i) Pass(100ms);
        ASSERT_TRUE(driver->isDriverInside()) << machine;
        Pass(500ms);
    }

    SceneObject& Machine() { return VehiclesController::Instance->Get()->GetCurrentVehicle()->Owner(); }

    void Hold(bool ahead, bool back, int steering) {
        auto& keys = Input::Current();
        auto set = [&](Key key, bool isDown) { isDown ? keys.Press(key) : keys.Release(key); };
        set(Key::W, ahead);
        set(Key::S, back);
        set(Key::A, steering < 0);
        set(Key::D, steering > 0);
    }

    /// Drives to a place, forwards or backwards, as near as he can get.
    void DriveTo(float x, float z, bool isBackwards = false, float near = 3, float seconds = 40) {
        auto turnsOnTheSpot = Machine().Find<VehicleController>()->turnsOnTheSpot;
        int setsBack = 0, stuck = 0;
        Vector3 before;
        for (int i = 0; i < static_cast<int>(seconds * 10); ++i) {
            auto way = Machine().Rotation().Inverse() * (Vector3{x, 0, z} - Machine().Position());
            if (std::hypot(way.x, way.z) < near || FindWindow<ResultsWindow>()->IsVisible()) break;
            if (isBackwards) way = way * -1;
            auto bearing = std::atan2(way.x, way.z) / DegreesToRadians;
            auto side = std::abs(bearing) < 4 ? 0 : bearing > 0 ? 1 : -1;
            // A place within his turning circle can only be reached from further back.
            if (!turnsOnTheSpot && !isBackwards && std::abs(bearing) > 40 && std::hypot(way.x, way.z) < 15)
                setsBack = 8;
            constexpr int Patience = 15;
            auto moved = (Machine().Position() - std::exchange(before, Machine().Position())).Length();
            stuck = moved < 0.05f ? stuck + 1 : 0;
            if (stuck == Patience && !turnsOnTheSpot) setsBack = isBackwards ? 0 : 18;
            auto back = isBackwards || --setsBack > 0;
            Hold(!back, back, back ? -side : side);
            Pass(100ms);
        }
        Hold(false, false, 0);
        Trace();
    }
    void TakeDown(const DemolitionBuilding& house) {
        constexpr int Patience = 3;
        int inVain = 0;
        for (int i = 0; i < 200 && !house.isDemolished; ++i) {
            auto before = Progress();
            auto stone = NearestStanding(house);
            DriveTo(stone.x, stone.z, false, 0.8f, 2);
            inVain = Progress() > before ? 0 : inVain + 1;
            if (inVain == 0) continue;  // the house gives way
            auto middle = house.Owner().Position();
            auto out = Normalized(Machine().Position() - middle) * 9;
            auto isOtherSide = inVain % Patience == 0;
            if (isOtherSide) out = Quaternion::AngleAxis(70, {0, 1, 0}) * out;
            DriveTo(middle.x + out.x, middle.z + out.z, !isOtherSide, 2, isOtherSide ? 6 : 1.5f);
        }
    }
    void Trace() {
        if (!std::getenv("QUARTER_TRACE")) return;
        auto at = Machine().Position();
        std::printf("%4.0f s  %.1f %.1f %.1f  progress %.2f\n", World::Current().Time().Time(), at.x, at.y,
                    at.z, Progress());
    }
    Vector3 NearestStanding(const DemolitionBuilding& house) {
        constexpr float Reach = 2;  // metres above the ground that a blade reaches
        Vector3 nearest = house.Owner().Position();
        auto least = 100.0f;
        for (auto& part : house.demolitionParts) {
            auto place = part ? part->Owner().Position() : Vector3{0, Reach, 0};
            auto away = (place - Machine().Position()).Length();
            if (place.y >= Reach || away >= least || !part->IsStanding()) continue;
            least = away;
            nearest = place;
        }
        return nearest;
    }
    void Stop() {
        for (int i = 0; i < 50 && Machine().Find<Body>()->Velocity().Length() > 0.5f; ++i) {
            auto ahead = (Machine().Rotation().Inverse() * Machine().Find<Body>()->Velocity()).z;
            Hold(ahead < 0, ahead > 0, 0);
            Pass(40ms);
        }
        Hold(false, false, 0);
    }

    void Begin(int mission) {
        MissionController::Ins->Get()->ActivateMission(mission);
        FindWindow<GameplayWindow>()->Show();
        Pass(1s);
    }
    bool HasWon() {
        auto& results = *FindWindow<ResultsWindow>();
        for (int i = 0; i < 120 && !results.IsVisible(); ++i) Pass(100ms);
        auto hasWon = results.IsVisible() && results.isWin;
        if (results.IsVisible()) results.ButtonNormal();
        Pass(3s);
        return hasWon;
    }
    /// Whether the results are shown. Waits a moment, because the house, the rubble or the site may
    /// report late.
    bool IsOver() {
        for (int i = 0; i < 40 && !FindWindow<ResultsWindow>()->IsVisible(); ++i) Pass(100ms);
        return FindWindow<ResultsWindow>()->IsVisible();
    }
    static float Progress() {
        return MissionController::Ins->Get()->GetCurrentMissionDetails()->GetProgress();
    }

private:
    Pace camera;
    Logbook logbook{app};
};

}  // namespace Game
