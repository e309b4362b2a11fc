#include "game/base/FindWindow.h"
#include "game/base/LayerMasks.h"
#include "game/missions/MissionController.h"
#include "game/missions/MissionGenericFight.h"
#include "game/missions/MissionGenericRacing.h"
#include "game/missions/TriggerReset.h"
#include "game/shell/windows/MissionWindow.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/CarAI.h"
#include "game/world/bots/CombatZone.h"
#include "game/world/city/CityMap.h"
#include "game/world/vehicles/CarController.h"
#include "game/world/vehicles/TowTruck.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/physics/Collider.h"
#include "tests/game/town/NeedsTest.h"

namespace Game {
namespace {

/// Checks the places that missions use: starting points, fields for fights and courses for races.
class StagesTest : public NeedsTest {
protected:
    static MissionController& Controller() { return *MissionController::Ins->Get(); }
    static bool Calls(const AuthoredCalls& event, const char* operation) {
        return std::ranges::any_of(event.calls, [&](auto& call) { return call.operation == operation; });
    }
    static bool Notices(const CombatZone& zone, const char* layer) {
        return (zone.layerMask & MaskOf(layer)) != 0;
    }

    void CheckSaves() {
        auto& points = Controller().missionsPointSavesParent;
        auto& zones = Controller().missionsTriggerSavesParent;
        for (auto& parent : {points, zones}) {
            for (auto save : parent->Children())
                Need(IsOnGround(save->Position()) && HasRoom(save->Position()),
                     "Nobody can stand at " + save->Name() + ".");
        }
        for (auto save : points->Children()) Need(!save->IsActive(), save->Name() + " is on at the start.");
    }
    void CheckFight(const MissionGenericFight& fight) {
        auto& name = fight.Owner().Name();
        auto zone = fight.combatZone.Get();
        for (auto& waypoint : fight.waypoints)
            Need(!waypoint->nextWaypoints.empty(),
                 "The way ends at " + waypoint->Owner().Name() + " of " + name + ".");
        Need(!fight.waypoints.empty() && !fight.enemyTemplates.empty(), "Nobody comes to " + name + ".");
        Need(zone && zone->Owner().IsBelow(fight.Owner()) && Notices(*zone, "Player") &&
                 Notices(*zone, "Vehicles") && Calls(zone->OnCombatZoneCleaned, "MissionCompleted"),
             name + " never ends.");
        for (auto& enemy : fight.enemyTemplates)
            Need(zone && !enemy->Owner().IsBelow(zone->Owner()), "One of " + name + " never falls.");
    }
    void CheckRace(const MissionGenericRacing& race) {
        auto& name = race.Owner().Name();
        auto& start = race.playerCar->Owner().Find<VehicleSync>()->OnPlayerEntered;
        Need(Calls(start, "StartRace"), name + " never begins.");
        Need(!race.rivals.empty(), "Nobody else drives in " + name + ".");
        for (auto& rival : race.rivals) {
            auto& car = rival->Owner();
            auto& drivers = car.Find<VehicleSync>()->_aiPlayers;
            Need(!drivers.empty() && drivers[0] && car.Find<CarAI>()->currentWaypoint &&
                     car.Find<MissionRacingVehicle>(),
                 car.Name() + " stays at the start of " + name + ".");
        }
    }
    void CheckEndless(const MissionGenericBase& mission) {
        auto& name = mission.Owner().Name();
        Need(!mission.Owner().IsActive(), name + " is on at the start.");
        for (auto& save : mission.saveNameObject) Need(!!save, name + " begins anew nowhere.");
        if (auto fight = dynamic_cast<const MissionGenericFight*>(&mission)) CheckFight(*fight);
        if (auto race = dynamic_cast<const MissionGenericRacing*>(&mission)) CheckRace(*race);
    }
    /// Each place needs a zone that ends a fall: otherwise the bed of the sea would hold the player
    /// for ever.
    void CheckFall() {
        auto& map = CityMap::Current();
        auto ends = [](const Collider* zone) {
            return zone->Owner().Find<TriggerReset>() || zone->Owner().Find<DeepWater>();
        };
        for (auto kind : {"car", "cash_machine", "garage", "save"}) {
            for (auto place : map.Places(kind)) {
                auto around = Physics::Current().Within({place->at.x, map.bed + 0.3f, place->at.z}, 0.3f,
                                                        Layers::All, Zones::Count);
                Need(std::ranges::any_of(around, ends),
                     "Who falls through the ground at " + place->name + " never comes back.");
            }
        }
    }
};

class StagesOfScenesTest : public StagesTest, public testing::WithParamInterface<const char*> {};

TEST_P(StagesOfScenesTest, HoldWhatTheirMissionsNeed) {
    ASSERT_TRUE(app.Start(GetParam()));
    Pass(20ms);
    CheckSaves();
    for (auto& mission : Controller().genericMissions) CheckEndless(*mission);
    for (auto& mission : Controller().bonusMissions) CheckEndless(*mission);
    CheckFall();
    auto skips = [](auto details) { return details->skipPhone; };
    Need(std::ranges::none_of(Controller().GetAllMissionsDetails(), skips) || FindWindow<MissionWindow>(),
         "Nobody describes a mission that begins without a call.");
    EXPECT_THAT(missing, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(, StagesOfScenesTest, testing::Values("Town", "Police"));

}  // namespace
}  // namespace Game
