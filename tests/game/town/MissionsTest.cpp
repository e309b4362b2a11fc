#include "game/base/FindWindow.h"
#include "game/demolition/CompactorVehicleController.h"
#include "game/demolition/ConstructionBuildingController.h"
#include "game/demolition/DemolitionBuilding.h"
#include "game/demolition/DemolitionRigidbodyController.h"
#include "game/demolition/ProgressGoal.h"
#include "game/missions/Countdown.h"
#include "game/missions/EndOfMission.h"
#include "game/missions/Mission.h"
#include "game/missions/MissionController.h"
#include "game/missions/MissionGenericRacing.h"
#include "game/missions/MissionPart.h"
#include "game/missions/MissionPath.h"
#include "game/missions/MissionTarget.h"
#include "game/missions/TriggerEvent.h"
#include "game/missions/TriggerGame.h"
#include "game/money/Balances.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/hud/HideIndicatorZone.h"
#include "game/shell/hud/IndicatorHintArrow.h"
#include "game/shell/hud/TutorialManager.h"
#include "game/shell/stores/CharactersWindow.h"
#include "game/shell/windows/GameManager.h"
#include "game/shell/windows/MainMenuWindow.h"
#include "game/shell/windows/MissionWindow.h"
#include "game/shell/windows/MissionsWindow.h"
#include "game/shell/windows/PhoneHUD.h"
#include "game/shell/windows/ResultsWindow.h"
#include "game/world/bots/CarAI.h"
#include "game/world/bots/CombatZone.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/bots/SpawnNPC.h"
#include "game/world/bots/TrafficController.h"
#include "game/world/city/ChangingPart.h"
#include "game/world/city/Daylight.h"
#include "game/world/city/DrivingWay.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/controls/UIVirtualJoystick.h"
#include "game/world/loot/DroppedMoney.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/CarController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/input/Input.h"
#include "platform/physics/Body.h"
#include "platform/render/MeshView.h"
#include "platform/render/Scenery.h"
#include "sdk/ui/IUIService.h"
#include "tests/game/town/Hands.h"
#include "tests/game/town/TownTest.h"
#include "tests/support/Ear.h"

namespace Game {
namespace {

/// A player who gets to every place at once and always hits.
class MissionsTest : public TownTest {
protected:
    static Player& player() { return *Player::Instance->Get(); }
    static Mission& Current() {
        return *MissionController::Ins->Get()
                    ->missions[static_cast<size_t>(int(MissionController::CurrentMission))];
    }

    void Walk(const Vector3& place) {
        if (auto car = player().playerInteraction->_myVehicle(); car)
            player().playerInteraction->InstantExitVehicle();
        player().Teleport(place);
    }
    void Drive(const Vector3& place) {
        auto car = player().playerInteraction->_myVehicle();
        ASSERT_TRUE(car) << "nothing to drive with";
        Put(car->Owner(), place);
    }
    static void Put(SceneObject& car, const Vector3& place) {
        car.Find<Body>()->SetVelocity({});
        car.SetPosition(place + Vector3{0, 0.4f, 0});
    }
    void GetIn(VehicleSync& car) {
        player().Teleport(car._seats[0].EnterPoint->Position());
        Pass(1s);  // gives rivals, who arrive with him, time to take their seats
        car.RequestEntering(0, *player().playerInteraction, false, false, false);
        Pass(2500ms);  // he may have to drag a driver out first
    }

    /// Waits until the window can be used, then returns it.
    template <class T>
    T& Await() {
        for (int i = 0; i < 300 && !(FindWindow<T>() && FindWindow<T>()->IsVisible()); ++i) Pass(100ms);
        EXPECT_TRUE(FindWindow<T>()->IsVisible()) << FindWindow<T>()->Key();
        Pass(1s);  // a player looks at the window before he touches it
        return *FindWindow<T>();
    }

    /// Starts in streets without traffic and passers-by, which takes a third of the time.
    void Begin() {
        ASSERT_TRUE(app.Start("Town"));
        Pass(1s);
        World::Current().FindAny<SpawnNPC>()->Owner().SetActive(false);
        TrafficController::Instance->Get()->Owner().SetActive(false);
        Await<ChooseCharacterWindow>().ChooseCharacterButton(0);
        Await<GameplayWindow>();
    }
    /// Starts the mission and shows the gameplay window: in other windows the mission stands still.
    void BeginMission(int32_t id) {
        MissionController::Ins->Get()->ActivateMission(id);
        MissionController::Ins->Get()->OnStartTryLoadMissionSave();
        FindWindow<GameplayWindow>()->Show();
        Pass(500ms);
    }

    /// Whether the event activates the object `end`, which ends the part.
    static bool Reports(const AuthoredCalls& calls, const SceneObject& end) {
        return std::ranges::any_of(calls.calls, [&](auto& call) { return call.target.Get() == &end; });
    }

    void KnockOut(CombatZone& zone) {
        // Almost invulnerable: other tests check who wins.
        Player::Instance->Get()->healthModule->currentHealth = 1e5f;
        Walk(zone.Owner().Position());
        Pass(500ms);
        for (auto& guard : zone.guards) guard->Find<Health>()->TakeDamage(1000, AttackType::MMA, {}, true);
        Pass(1s);
    }

    /// Drives round the course, bend by bend.
    void DriveRound(SceneObject& race) {
        for (int i = 0;; ++i) {
            auto bend = race.FindChild("Way " + std::to_string(i));
            if (!bend || !bend->Find<TriggerGame>()) return;
            Drive(bend->Position());
            Pass(100ms);
        }
    }

    /// Does what the part waits for.
    void Play(MissionPart& part) {
        auto& end = *part.Owner().FindChild("Done");
        DriveRound(part.Owner());
        for (auto zone : part.Owner().FindAllBelow<TriggerGame>(false)) {
            if (!Reports(zone->OnTriggerEnterEvent, end)) continue;
            zone->checkIfPlayerInVehicle ? Drive(zone->Owner().Position()) : Walk(zone->Owner().Position());
            Pass(300ms);
        }
        for (auto zone : part.Owner().FindAllBelow<TriggerEvent>(false)) {
            if (!Reports(zone->OnTriggerEnterEvent, end)) continue;
            // Moves the person for whom the zone waits into it.
            Put(*zone->OnTriggerEnterEvent.calls.front().target, zone->Owner().Position());
            Pass(300ms);
        }
        auto& stage = *part.Owner().Parent();
        for (auto zone : stage.FindAllBelow<CombatZone>(false)) {
            if (!Reports(zone->OnCombatZoneCleaned, end)) continue;
            KnockOut(*zone);
        }
        for (auto money : stage.FindAllBelow<DroppedMoney>(false)) {
            if (!Reports(money->OnTakeEvent, end)) continue;
            Walk(money->Owner().Position());
            Pass(2s);
        }
        for (auto someone : stage.FindAllBelow<PlayerInteraction>(false)) {
            if (!Reports(someone->HandcuffedEvent, end)) continue;
            Walk(someone->Owner().Position());
            someone->Handcuffed(player().Owner());
        }
        for (auto board : stage.FindAllBelow<Health>(false)) {
            if (Reports(board->OnHitByBullet, end)) board->TakeDamage(20, AttackType::Gun, {}, true);
        }
        for (auto fence : stage.FindAllBelow<DemolitionRigidbodyController>(false)) {
            if (Reports(fence->OnActivationRigidbodyEvent, end)) fence->ActivateRigidBody(1, true, false);
        }
        for (auto car : World::Current().FindAll<VehicleSync>()) {
            if (Reports(car->OnPlayerEntered, end)) return GetIn(*car);
        }
    }

    /// Gets into the machine and works, or completes the work at once.
    void Work(const ProgressGoal& goal) {
        if (!goal.machines.empty()) {
            player().playerInteraction->GetInVehicle(goal.machines[0].Get());
        } else if (auto road = goal.progressOf->Find<CompactorVehicleController>()) {
            road->IsCompleted() = true;
        } else if (auto site = goal.progressOf->Find<ConstructionBuildingController>()) {
            site->CompleteBuilding();
        } else if (auto house = goal.progressOf->Find<DemolitionBuilding>()) {
            house->DestroyAll();
            if (goal.missionType == "transport_rubble") house->DestroyingRubble(house->totalRubbleSize);
        }
        Pass(500ms);
    }

    /// Plays all steps of the current mission.
    void PlayAll() {
        auto& mission = Current();
        for (size_t step = 0; step < mission.missionParts.size() && !HasFailure(); ++step) {
            SCOPED_TRACE("step " + std::to_string(step));
            Ref<MissionPart> part = mission.missionParts[step];
            if (!part->Owner().IsActive()) continue;  // the step is done: the player already stood there
            auto goal = part->Find<ProgressGoal>();
            goal ? Work(*goal) : Play(*part);
            Pass(300ms);
            ASSERT_FALSE(part->Owner().IsActive());
        }
    }

    /// Plays the first steps and then only watches. Each call needs a scene of its own: the page of
    /// a defeat comes late, and the player's rivals wait behind it.
    void PlayThenWatch(int mission, size_t steps, bool isWon, std::chrono::seconds soonest,
                       std::chrono::seconds latest) {
        ASSERT_NO_FATAL_FAILURE(Begin());
        BeginMission(mission);
        auto& played = Current();
        for (size_t step = 0; step < steps; ++step) {
            Play(*played.missionParts[step]);
            Pass(500ms);
        }
        Walk({-160, 0.15f, 100});
        auto target = played.Owner().FindBelow<MissionTarget>();
        auto passed = 0s;
        for (; !target->isCompleted && passed < latest; ++passed) Pass(1s);
        EXPECT_TRUE(target->isCompleted);
        EXPECT_GT(passed, soonest);
        EXPECT_EQ(played.isCompleted, isWon);
    }
};

TEST_F(MissionsTest, AHintWaitsUntilThePlayerSeesIt) {
    ASSERT_TRUE(app.Start("Town"));
    Pass(1s);
    auto& choice = Await<ChooseCharacterWindow>();
    MissionController::Ins->Get()->ActivateMission(0);
    Pass(20s);
    auto& hud = *FindWindow<GameplayWindow>();
    EXPECT_FALSE(hud.tutorialGirlPromptContainer->IsActive());
    choice.ChooseCharacterButton(1);
    Pass(2s);
    EXPECT_TRUE(hud.tutorialGirlPromptContainer->IsActive());
    EXPECT_EQ(hud.promptFace->Shown(), Current().missionDetails.iconResultWindowSprite);

    MissionController::Ins->Get()->ActivateMission(1);
    EXPECT_FALSE(hud.tutorialGirlPromptContainer->IsActive()) << "it was the last mission's";
    Pass(1s);
    EXPECT_TRUE(hud.tutorialGirlPromptContainer->IsActive());
}

TEST_F(MissionsTest, EachCanBeWon) {
    Begin();
    EndOfMission::OnEnded.Clear();  // the results must not be counted as a second end
    auto& controller = *MissionController::Ins->Get();
    ASSERT_EQ(controller.missions.size(), 21);
    for (auto& mission : controller.missions) {
        SCOPED_TRACE(mission->Owner().Name());
        BeginMission(mission->missionDetails.id);
        PlayAll();
        EXPECT_TRUE(mission->isCompleted);
        controller.MissionCompleted();
    }
    EXPECT_EQ(MissionController::CurrentMission, 21);
    EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
}

TEST_F(MissionsTest, TheEndlessOnesCanBeWon) {
    Begin();
    auto& controller = *MissionController::Ins->Get();
    MissionController::CurrentMission = 21;
    for (size_t i = 0; i < controller.genericMissions.size(); ++i) {
        controller.ActiveCurrentMissionAssets();
        WeakRef<MissionGenericBase> mission = controller.currentGenericMission;
        SCOPED_TRACE(mission->Owner().Name());
        controller.OnStartTryLoadMissionSave();
        Pass(500ms);
        auto& stage = mission->Owner();
        if (auto race = dynamic_cast<MissionGenericRacing*>(mission.Get())) {
            GetIn(*race->playerCar->vehicleSync);
            DriveRound(stage);
            // Crosses the line on the other side of the road.
            Drive(stage.FindChild("Line/Finish")->ToWorld().Apply({-8, 0, 0}));
            Pass(300ms);
        }
        for (auto zone : stage.FindAllBelow<CombatZone>(false)) KnockOut(*zone);
        for (auto money : stage.FindAllBelow<DroppedMoney>(false)) {
            if (money->collected) continue;
            Walk(money->Owner().Position());
            Pass(2s);
        }
        EXPECT_TRUE(mission->isCompleted);
        controller.MissionCompleted();
    }
    EXPECT_EQ(MissionController::CurrentGenericMission, int(controller.genericMissions.size()));
    EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
}

/// The player reaches these places without getting out of his car.
TEST_F(MissionsTest, PlacesNoticeADriver) {
    constexpr struct {
        int mission;
        size_t step;
        Vector3 place;
    } Places[] = {
        {0, 0, {-143, 0.15f, 58}},       // in front of the burger shop
        {6, 0, {-250, 0.15f, 33.5f}},    // beside the cake
        {11, 0, {12, 17.3f, 333}},       // 4 m from the dog's first place
        {11, 1, {343, 0.15f, 361.6f}},   // 4 m from his second place
        {11, 2, {-2.6f, 0.15f, 16.7f}},  // 4 m from his third place
        {14, 2, {438.9f, 0, 43.8f}},     // 40 m before the corner behind which the rivals wait
    };
    Begin();
    EndOfMission::OnEnded.Clear();
    for (auto& [mission, step, place] : Places) {
        SCOPED_TRACE("mission " + std::to_string(mission) + ", step " + std::to_string(step));
        BeginMission(mission);
        auto& played = Current();
        for (size_t done = 0; done < step; ++done) played.MissionPartCompleted(static_cast<int32_t>(done));
        GetIn(*World::Current().FindByName("Van at_square")->Find<VehicleSync>());
        EXPECT_TRUE(played.missionParts[step]->Owner().IsActive());
        Drive(place);
        Pass(300ms);
        EXPECT_FALSE(played.missionParts[step]->Owner().IsActive());
    }
}

/// After the jump at the docks, the quay ends in deep water. The railing must stand so close to the edge that
/// a swimmer can climb over it. Otherwise he would be stuck between the railing and the water.
TEST_F(MissionsTest, ARailingStopsCarsButNotSwimmers) {
    Begin();
    BeginMission(7);
    Play(*Current().missionParts[0]);
    auto& car = player().playerInteraction->_myVehicle()->Owner();
    constexpr struct {
        Vector3 place, way;
    } Ends[] = {{{-236, 0.15f, -428}, {0, 0, -1}},
                {{-250, 0.15f, -405}, {-1, 0, 0}}};  // 20 m before the water
    for (auto& [place, way] : Ends) {
        for (float speed : {90, 120}) {
            Put(car, place);
            car.SetRotation(Quaternion::LookAlong(way));
            car.Find<Body>()->SetVelocity(way * (speed / 3.6f));
            Pass(1500ms);
            EXPECT_GT(car.Position().y, -0.5f) << "in the water at " << speed << " km/h";
        }
    }
    constexpr float Behind = -270;  // metres from west to east
    // The height, in metres, at which he lets go of the key for a moment. He never gets as high as `Never`.
    constexpr float Never = 10, AtTheRailing = 0.3f;
    for (auto height : {Never, AtTheRailing}) {
        Walk({-275, -1.3f, -360});
        Hands hands;
        for (int looks = 0; looks < 100 && Hands::Place().x < Behind; ++looks) {
            hands.WalkTo({-260, 0.15f, -360});
            Pass(100ms);
            if (Hands::Place().y < height) continue;
            height = Never;
            hands.LetGo();
            Pass(500ms);
        }
        EXPECT_GT(Hands::Place().x, Behind);
    }
}

/// Plays from the choice of a character to the second mission, which is lost and begins again.
TEST_F(MissionsTest, OneLeadsToTheNext) {
    ASSERT_TRUE(app.Start("Town"));
    Await<ChooseCharacterWindow>().ChooseCharacterButton(1);
    Await<GameplayWindow>();
    Pass(1s);
    EXPECT_TRUE(TutorialManager::IsTutorialActive);
    Pass(10s);
    EXPECT_FALSE(FindWindow<PhoneHUD>()->IsVisible()) << "before he has learnt to walk";
    World::Current().FindAny<UIVirtualJoystick>()->Pull({0, 1});
    World::Current().FindAny<UIVirtualJoystick>()->Pull({});
    EXPECT_EQ(player().Owner().Name(), "Ida");

    Await<PhoneHUD>().ReceivedCall();
    ASSERT_TRUE(MissionController::IsMissionInitialized);
    FindWindow<GameplayWindow>()->Show();
    Pass(1s);
    PlayAll();
    auto& won = Await<ResultsWindow>();
    EXPECT_TRUE(won.isWin);
    auto money = int32_t{Balances::MoneyAmount};
    won.ButtonVideoAd();  // the first mission pays the larger reward without a video
    EXPECT_GT(Balances::MoneyAmount, money);
    Await<MainMenuWindow>().StartGameplayButton();
    Await<MissionsWindow>().ShowGameplayWindow();

    Await<PhoneHUD>().ReceivedCall();
    EXPECT_EQ(MissionController::CurrentMission, 1);
    FindWindow<GameplayWindow>()->Show();
    FindWindow<MissionWindow>()->Hide();
    Pass(1s);
    player().healthModule->TakeDamage(1e6f, AttackType::MMA, {}, false);
    auto& lost = Await<ResultsWindow>();
    EXPECT_FALSE(lost.isWin);
    Pass(3s);
    lost.ButtonNormal();
    Pass(15s);
    EXPECT_TRUE(MissionController::IsMissionInitialized);
    EXPECT_TRUE(Current().Owner().IsActive());
    EXPECT_FALSE(player().healthModule->isDeath);
    EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
}

/// Some missions take place in the evening, also when they begin again. The next mission or the end of
/// the results brings the day back.
TEST_F(MissionsTest, EveningsPassWithTheMission) {
    constexpr int InTheEvening = 17, ByDay = 1;
    Begin();
    auto hour = [] { return World::Current().FindAny<Daylight>()->hour; };
    auto begin = [](int id) { MissionController::Ins->Get()->ActivateMission(id); };
    begin(InTheEvening);
    EXPECT_EQ(hour(), "evening");
    begin(ByDay);
    EXPECT_EQ(hour(), "day");

    begin(InTheEvening);
    GameManager::Ins->Get()->ReloadLevel();
    Pass(6s);
    EXPECT_EQ(hour(), "evening");
    Current().MissionCompleted();
    auto& won = Await<ResultsWindow>();
    Pass(3s);
    EXPECT_EQ(hour(), "evening");
    won.ButtonNormal();
    Pass(3s);
    EXPECT_EQ(hour(), "day");
}

TEST_F(MissionsTest, ThePlayerSeesHimselfAgainAfterTheParty) {
    constexpr int Candles = 20;
    Begin();
    BeginMission(Candles);
    auto isSeen = [] {
        return Scenery::Current().CurrentCamera() == CameraManager::Ins->Get()->GetActiveCamera();
    };
    Current().MissionPartCompleted(3);
    auto& won = Await<ResultsWindow>();
    EXPECT_FALSE(isSeen());
    won.ButtonNormal();
    Pass(3s);
    EXPECT_TRUE(isSeen());
}

TEST_F(MissionsTest, TheJingleOfAWonMissionIsHeardOnce) {
    Begin();
    BeginMission(1);
    Ear ear;
    Current().MissionCompleted();
    Await<ResultsWindow>();
    Pass(3s);
    EXPECT_EQ(ear.Count("sounds/task"), 1);
    EXPECT_EQ(ear.Count("sounds/success"), 1);
}

TEST_F(MissionsTest, TheCityIsWhatItWasAfterAMission) {
    constexpr int Anchor = 17, Another = 1;
    Begin();
    auto isThere = [] {
        for (auto part : World::Current().FindAll<ChangingPart>(true)) {
            if (part->name == "anchor") return part->Find<MeshView>()->IsEnabled();
        }
        ADD_FAILURE() << "no anchor";
        return false;
    };
    EXPECT_TRUE(isThere());
    MissionController::Ins->Get()->ActivateMission(Anchor);
    Pass(500ms);
    EXPECT_FALSE(isThere());
    MissionController::Ins->Get()->ActivateMission(Another);
    Pass(500ms);
    EXPECT_TRUE(isThere());
}

TEST_F(MissionsTest, WhoIsBeatenIsMarkedNoMore) {
    constexpr int Cake = 6;
    Begin();
    BeginMission(Cake);
    Play(*Current().missionParts[0]);
    Pass(1s);
    auto zone = Current().Owner().FindBelow<CombatZone>();
    ASSERT_TRUE(zone);
    auto thief = zone->Owner().FindBelow<Health>();
    auto light = thief->Owner().FindChild("Goal");
    ASSERT_TRUE(light && light->IsActive());
    thief->TakeDamage(1e6f, AttackType::MMA, {}, true);
    EXPECT_FALSE(light->IsActive());
}

TEST_F(MissionsTest, ThePlayerIsLedToACarThatHeHasPushedAway) {
    constexpr int Fish = 5;
    constexpr Vector3 Aside{-140, 0, -90};
    Begin();
    BeginMission(Fish);
    auto& part = *Current().missionParts[0];
    auto car = part.Owner().Parent()->FindChild("fish_car");
    ASSERT_TRUE(car);
    Put(*car, Aside);
    Pass(500ms);
    EXPECT_LT((car->Position() - Aside).Length(), 3);
    EXPECT_LT((MissionPath::missionPosition - car->Position()).Length(), 0.1f);
    auto light = part.Owner().FindBelow<MeshView>();
    ASSERT_TRUE(light);
    EXPECT_LT((light->Owner().Position() - car->Position()).Length(), 1);
}

/// Pillars and barriers hide what lies on the ground until he stands before it.
TEST_F(MissionsTest, TheArrowLeadsAllTheWayToThingsToPickUp) {
    constexpr int Shopping = 4;
    Begin();
    BeginMission(Shopping);
    auto money = Current().missionParts[0]->Owner().Parent()->FindBelow<DroppedMoney>();
    ASSERT_TRUE(money);
    Walk(money->Owner().Position() + Vector3{5, 0, 0});
    Pass(500ms);
    ASSERT_TRUE(Current().missionParts[0]->Owner().IsActive());
    EXPECT_TRUE(player().Owner().FindBelow<IndicatorHintArrow>()->playerIndicator->IsActive());
}

TEST_F(MissionsTest, WhoHasSearchedLongEnoughIsLed) {
    constexpr int Search = 11;
    Begin();
    BeginMission(Search);
    auto& place = Current().missionParts[0]->Owner();
    Walk(place.FindChild("Search")->Position());
    Pass(30s);
    EXPECT_TRUE(HideIndicatorZone::IsInHideZone);
    Pass(15s);
    EXPECT_FALSE(HideIndicatorZone::IsInHideZone);
    EXPECT_EQ(MissionPath::missionPosition, place.FindChild("Dog")->Position());
}

/// The way must not lead through the hole at the fence's corner or over things on the ground.
TEST_F(MissionsTest, DriversAreLedThroughTheSitesGate) {
    constexpr Vector3 Gate{388, 0.2f, -56}, Roller{417, 0.2f, -72}, House{300, 0.2f, -159};
    constexpr float Wide = 6;
    Begin();
    DrivingWays ways(TrafficController::Instance->Get()->Lanes());
    auto isLedThere = [&](const Vector3& from, const Vector3& to) {
        auto way = ways.Find(from, to, DriveGround::Current->lock().get(), Normalized(to - from));
        return std::ranges::any_of(way, [&](auto& corner) { return (corner - Gate).Length() < Wide; });
    };
    EXPECT_TRUE(isLedThere({320, 0, -45}, Roller));
    EXPECT_TRUE(isLedThere(Roller, House));
}

TEST_F(MissionsTest, WhoLosesARaceReadsOfTheOthers) {
    constexpr int Race = 5;
    Begin();
    MissionController::Ins->Get()->ActivateMission(Race);
    Pass(500ms);
    Play(*Current().missionParts[0]);
    for (auto line : Current().Owner().FindAllBelow<TriggerEvent>(false)) {
        if (line->Owner().Name() == "Rivals' finish") line->OnTriggerEnterEvent.Run();
    }
    auto& lost = Await<ResultsWindow>();
    EXPECT_FALSE(lost.isWin);
    EXPECT_EQ(Current().missionDetails.failTextKey, "race_lost");
}

/// Covers two races along the harbour, one to the north and one to the south.
TEST_F(MissionsTest, WhoDrivesIntoTheSeaGoesOnWithTheRace) {
    Begin();
    constexpr int Bonus = MissionDetails::FirstBonusId, Ring = 14;
    for (auto [id, before, gates, way] : {std::tuple{Bonus, 3, 0, 1.0f}, {Ring, Ring, 5, -1.0f}}) {
        SCOPED_TRACE(id);
        MissionController::CurrentMission = before;
        BeginMission(id);
        auto race =
            dynamic_cast<MissionGenericRacing*>(MissionController::Ins->Get()->currentGenericMission.Get());
        race ? GetIn(*race->playerCar->vehicleSync) : Play(*Current().missionParts[0]);
        auto& stage = race ? race->Owner() : Current().missionParts[1]->Owner();
        for (int i = 0; i < gates; ++i) {
            Drive(stage.FindChild("Way " + std::to_string(i))->Position());
            Pass(100ms);
        }
        Drive({-300, CityMap::Current().bed, -190});
        Pass(3s);
        auto& car = player().playerInteraction->_myVehicle()->Owner();
        EXPECT_GT(car.Position().y, -0.5f);
        EXPECT_GT((car.Rotation() * Vector3{0, 0, 1}).z * way, 0.7f);
        Pass(2s);
        EXPECT_FALSE(FindWindow<ResultsWindow>()->IsVisible());
    }
}

TEST_F(MissionsTest, WhoLeavesTheCarGoesOnWithTheRace) {
    Begin();
    MissionController::CurrentMission = 3;
    BeginMission(MissionDetails::FirstBonusId);
    auto& race = dynamic_cast<MissionGenericRacing&>(*MissionController::Ins->Get()->currentGenericMission);
    auto gate = race.Owner().FindChild("Way 0"), next = race.Owner().FindChild("Way 1");
    GetIn(*race.playerCar->vehicleSync);
    EXPECT_TRUE(gate->IsActive());
    Drive(gate->Position());
    Pass(100ms);
    player().playerInteraction->InstantExitVehicle();
    GetIn(*race.playerCar->vehicleSync);
    EXPECT_FALSE(gate->IsActive());
    EXPECT_TRUE(next->IsActive());
}

/// A player who can't steer yet holds the accelerator from the beginning, or only when the rivals have left.
TEST_F(MissionsTest, WhoOnlySpeedsUpStandsUntilTheStartAndIsNotPushed) {
    Begin();
    Ear ear;
    Vector3 start;
    auto counting = Countdown::OnCount.Add([&](auto&) { start = Hands::Place(); });
    constexpr int Bonus = MissionDetails::FirstBonusId;
    for (auto [id, before] : {std::pair{14, 0}, {19, 0}, {Bonus, 3}}) {
        for (auto waits : {0s, 2s, 4s}) {
            SCOPED_TRACE(std::to_string(id) + " after " + std::to_string(waits.count()) + " s");
            if (before > 0) MissionController::CurrentMission = before;
            BeginMission(id);
            auto race = dynamic_cast<MissionGenericRacing*>(
                MissionController::Ins->Get()->currentGenericMission.Get());
            race ? GetIn(*race->playerCar->vehicleSync) : Play(*Current().missionParts[0]);
            Pass(waits);
            auto& car = player().playerInteraction->_myVehicle()->Owner();
            auto ahead = car.Rotation() * Vector3{0, 0, 1};
            float straight = 1;
            auto stood = start = car.Position();
            Input::Current().Press(Key::W);
            for (int i = 0; i < 50; ++i) {
                Pass(100ms);
                straight = std::min(straight, Dot(car.Rotation() * Vector3{0, 0, 1}, ahead));
            }
            EXPECT_GT(straight, 0.995f);
            EXPECT_LT((start - stood).Length(), 0.1f);
            Input::Current().Release(Key::W);
            EXPECT_GT(car.Find<Body>()->Velocity().Length(), 12);
            player().playerInteraction->InstantExitVehicle();
            car.Destroy();  // or it would stand in the way of the next one
        }
    }
    EXPECT_EQ(ear.Count("sounds/count"), 9 * 4) << "nine starts: three, two, one, go";
}

TEST_F(MissionsTest, WhoDiesAfterTheLastStepHasWon) {
    Begin();
    MissionController::Ins->Get()->ActivateMission(0);
    Pass(500ms);
    PlayAll();
    player().healthModule->TakeDamage(1e6f, AttackType::MMA, {}, false);
    auto& results = Await<ResultsWindow>();
    Pass(4s);  // by now, the page of a defeat would have been shown
    EXPECT_TRUE(results.isWin);
    results.ButtonVideoAd();
    Pass(8s);
    EXPECT_EQ(MissionController::CurrentMission, 1);
    EXPECT_FALSE(player().healthModule->isDeath);
}

/// If the player only watches, he loses to thieves and rivals, but people whom he should lead arrive by
/// themselves.
TEST_F(MissionsTest, ThievesReachTheCake) { PlayThenWatch(6, 1, false, 30s, 80s); }
TEST_F(MissionsTest, RivalsReachTheFinish) { PlayThenWatch(19, 1, false, 20s, 300s); }
TEST_F(MissionsTest, FastRivalsStayOnCourse) { PlayThenWatch(18, 3, false, 20s, 38s); }
TEST_F(MissionsTest, TheVanThatOneClearsTheWayForArrives) { PlayThenWatch(16, 3, true, 30s, 90s); }

/// A player who pushes the van into a yard must not have to wait for it for ever.
TEST_F(MissionsTest, AVanOffItsLaneFindsBack) {
    Begin();
    MissionController::Ins->Get()->ActivateMission(16);
    auto& mission = Current();
    for (size_t step = 0; step < 3; ++step) {
        Play(*mission.missionParts[step]);
        Pass(500ms);
    }
    Walk({-160, 0.15f, 100});
    auto target = mission.Owner().FindBelow<MissionTarget>();
    CarAI* van = nullptr;
    for (auto driver : World::Current().FindAll<CarAI>()) {
        if (driver->canDrive) van = driver;
    }
    ASSERT_TRUE(van);
    Pass(8s);
    // Behind a house.
    Put(van->Owner(), {-196, 0.15f, -288});
    for (int i = 0; i < 110 && !target->isCompleted; ++i) Pass(1s);
    EXPECT_TRUE(mission.isCompleted);
}

}  // namespace
}  // namespace Game
