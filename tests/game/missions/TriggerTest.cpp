#include "game/missions/EndOfMission.h"
#include "game/missions/MissionController.h"
#include "game/missions/TriggerGame.h"
#include "game/missions/TriggerReset.h"
#include "game/missions/TriggerSave.h"
#include "game/shell/hud/HideIndicatorZone.h"
#include "game/shell/windows/ResultsWindow.h"
#include "game/world/weapons/ExplosiveObject.h"
#include "platform/physics/Walker.h"
#include "tests/game/world/vehicles/VehiclesTest.h"

namespace Game {
namespace {

class TriggerTest : public VehiclesTest {
protected:
    template <class T>
    T& MakeZone(const std::string& name, const Vector3& place) {
        auto object = Make(name, place);
        auto zone = object->Add<Collider>();
        zone->isZone = true;
        zone->size = {4, 4, 4};
        auto trigger = object->Add<T>();
        trigger->layerMask = Layers::All;
        return *trigger;
    }
    void Visit(SceneObject& who, const Vector3& place) {
        who.SetPosition(place);
        app.Advance(60ms);
        who.SetPosition({0, 0.1f, -60});
        app.Advance(60ms);
    }
};

TEST_F(TriggerTest, CountsThePlayerOnFootAndInACarButNoBot) {
    auto& car = MakeCar(1, {0, 0.1f, -60});
    auto& bot = MakePerson("Bot", false, {0, 0, -50});
    bot.Owner().Add<Collider>()->center = {0, 1, 0};
    auto& trigger = MakeZone<TriggerGame>("Goal", {0, 1, 30});
    auto shown = Make("Shown", {});
    trigger.isPlayer = true;
    trigger.changeCar = true;
    trigger.saveNameObject = &trigger.Owner();
    trigger.OnTriggerEnterEvent.calls.push_back({shown, {}, "SetActive", {true}});
    trigger.Owner().SetActive(true);
    Visit(bot.Owner(), {0, 0, 30});
    Visit(car.Owner(), {0, 0.1f, 30});
    EXPECT_FALSE(trigger.called);
    auto& player = MakePerson("Player", true);
    GetIn(car, player);
    Visit(car.Owner(), {0, 0.1f, 30});
    EXPECT_TRUE(trigger.called);
    EXPECT_TRUE(shown->IsActive());
    EXPECT_EQ(car.Find<CarController>()->maxSpeedKMH, 150);
    EXPECT_EQ(MissionController::MissionSave.Get(), "Goal");

    shown->SetActive(false);
    Visit(car.Owner(), {0, 0.1f, 30});
    EXPECT_FALSE(shown->IsActive()) << "only once";
}

/// Only the machine's bucket gets into the zone.
TEST_F(TriggerTest, CountsThePlayerInAMachine) {
    auto& machine = MakeMachine("Excavator", {0, 0.5f, -60});
    auto bucket = Make("Bucket", {0, 0, 5}, &machine.Owner());
    bucket->Add<Collider>();
    bucket->SetActive(true);
    auto& trigger = MakeZone<TriggerGame>("Goal", {0, 1, 30});
    trigger.isPlayer = true;
    trigger.Owner().SetActive(true);
    Visit(machine.Owner(), {0, 0.5f, 25});
    EXPECT_FALSE(trigger.called) << "nobody sits in it";
    MakePerson("Player", true).GetInVehicle(&machine);
    Visit(machine.Owner(), {0, 0.5f, 25});
    EXPECT_TRUE(trigger.called);
}

TEST_F(TriggerTest, GetsThePlayerOutAndLocksTheCar) {
    auto& car = MakeCar(1, {0, 0.1f, -60});
    auto& player = MakePerson("Player", true);
    player.player()->playerInteraction = &player;
    auto& trigger = MakeZone<TriggerGame>("End", {0, 1, 30});
    trigger.checkIfPlayerInVehicle = trigger.getOutCarAndLock = true;
    trigger.Owner().SetActive(true);
    Visit(car.Owner(), {0, 0.1f, 30});
    EXPECT_FALSE(trigger.called) << "nobody sits in it";
    GetIn(car, player);
    Visit(car.Owner(), {0, 0.1f, 30});
    EXPECT_TRUE(car.isLocked);
    app.Advance(3s);
    EXPECT_FALSE(player.inVehicle());
}

TEST_F(TriggerTest, OnlyThePlayerReachesASavePoint) {
    auto& car = MakeCar(1, {0, 0.1f, -60});
    MakeZone<TriggerSave>("Bridge", {0, 1, 30}).Owner().SetActive(true);
    Visit(car.Owner(), {0, 0.1f, 30});
    EXPECT_NE(MissionController::MissionSave.Get(), "Bridge");
    GetIn(car, MakePerson("Player", true));
    Visit(car.Owner(), {0, 0.1f, 30});
    EXPECT_EQ(MissionController::MissionSave.Get(), "Bridge");
}

TEST_F(TriggerTest, RunsTheCallsOfEachWayInAndOut) {
    auto counter = [&] { return World::Current().Create("Counter")->Add<ExplosiveObject>(); };
    auto entered = counter(), left = counter(), enteredLater = counter(), leftLater = counter();
    auto count = [](AuthoredCalls& calls, ExplosiveObject* by) {
        calls.calls.push_back({&by->Owner(), by, "TakeDamage", {1}});
    };
    auto& trigger = MakeZone<TriggerGame>("Gate", {0, 1, 30});
    trigger.isPlayer = true;
    trigger.onlyOnce = false;
    count(trigger.OnTriggerEnterEvent, entered);
    count(trigger.OnTriggerExitEvent, left);
    count(trigger.OnTriggerEnterEventWithDelay, enteredLater);
    count(trigger.OnTriggerExitEventWithDelay, leftLater);
    trigger.Owner().SetActive(true);
    auto& car = MakeCar(1, {0, 0.1f, -60});
    GetIn(car, MakePerson("Player", true));
    auto counts = [&] {
        std::vector<int> done;
        for (auto by : {entered, left, enteredLater, leftLater}) done.push_back(100 - by->currentHealth);
        return done;
    };
    Visit(car.Owner(), {0, 0.1f, 30});
    EXPECT_EQ(counts(), (std::vector{1, 1, 0, 0}));
    Visit(car.Owner(), {0, 0.1f, 30});
    trigger.Owner().SetActive(false);  // events that are already under way still arrive
    app.Advance(1s);
    EXPECT_EQ(counts(), (std::vector{2, 2, 2, 2}));
}

TEST_F(TriggerTest, WhoIsTwiceInDeepWaterFailsOnce) {
    MakeWindow<ResultsWindow>("Results");
    auto& water = MakeZone<TriggerReset>("Water", {0, 1, 30});
    water.Owner().SetActive(true);
    auto& car = MakeCar(1, {0, 0.1f, -60});
    GetIn(car, MakePerson("Player", true));
    int ends = 0, pages = 0;
    ScopedConnection ended = EndOfMission::OnEnded.Add([&](bool) { ++ends; });
    ScopedConnection connection = ResultsWindow::OnShowResultsWindowEvent.Add([&] { ++pages; });
    Visit(car.Owner(), {0, 0.1f, 30});
    Visit(car.Owner(), {0, 0.1f, 30});
    EXPECT_EQ(pages, 0);
    app.Advance(3s);
    EXPECT_EQ(pages, 2) << "asked for once, then shown";
    EXPECT_EQ(ends, 1);
    Visit(car.Owner(), {0, 0.1f, 30});
    app.Advance(3s);
    EXPECT_EQ(ends, 2) << "in the next attempt";
}

TEST_F(TriggerTest, TheArrowHidesWhereThePlayerSearchesButForNoPasserBy) {
    auto search = Make("Search", {0, 1, 30});
    auto zone = search->Add<Collider>();
    zone->isZone = true;
    zone->size = {4, 4, 4};
    search->Add<HideIndicatorZone>();
    search->SetActive(true);
    auto hidesFor = [&](SceneObject& who) {
        who.SetPosition({0, 0.1f, 30});
        app.Advance(60ms);
        auto isHidden = *HideIndicatorZone::IsInHideZone;
        who.SetPosition({0, 0.1f, -60});
        app.Advance(60ms);
        EXPECT_FALSE(HideIndicatorZone::IsInHideZone);
        return isHidden;
    };
    auto& passerBy = MakePerson("Passer-by", false, {0, 0, -50}).Owner();
    passerBy.Add<Collider>()->center = {0, 1, 0};
    passerBy.Add<Body>();
    EXPECT_FALSE(hidesFor(passerBy));
    auto& player = MakePerson("Player", true);
    player.Owner().Add<Walker>();
    EXPECT_TRUE(hidesFor(player.Owner()));
    auto& car = MakeCar(1, {0, 0.1f, -60});
    EXPECT_FALSE(hidesFor(car.Owner()));
    player.Owner().SetPosition({0, 0.1f, 30});
    app.Advance(60ms);
    EXPECT_TRUE(HideIndicatorZone::IsInHideZone);
    GetIn(car, player);  // gets in beside the zone
    app.Advance(60ms);
    EXPECT_FALSE(HideIndicatorZone::IsInHideZone);
    EXPECT_TRUE(hidesFor(car.Owner()));
}

}  // namespace
}  // namespace Game
