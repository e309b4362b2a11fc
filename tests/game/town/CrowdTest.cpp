#include <map>

#include "game/base/Alarm.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/bots/SpawnNPC.h"
#include "game/world/bots/TrafficCar.h"
#include "game/world/people/CharactersController.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "platform/models/ModelView.h"
#include "platform/physics/Physics.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

/// Metres between a person's feet and the ground. At a kerb, one foot may be beside it.
float HeightAboveGround(const SceneObject& person) {
    constexpr float Foot = 0.1f;  // metres from his middle
    float height = 5;
    for (auto aside : {Vector3{}, {Foot, 0, 0}, {-Foot, 0, 0}, {0, 0, Foot}, {0, 0, -Foot}}) {
        auto place = person.Position() + aside;
        auto ground = Physics::Current().Cast({place + Vector3{0, 0.5f, 0}, {0, -1, 0}, 5}, 1);
        if (ground && std::abs(place.y - ground->point.y) < std::abs(height))
            height = place.y - ground->point.y;
    }
    return height;
}

TEST_F(TownTest, PeopleGetOnAndComeAlong) {
    ASSERT_TRUE(app.Start("Town"));
    Pass(2s);
    auto spawner = World::Current().FindAny<SpawnNPC>();
    auto& people = spawner->npcSpawned;
    EXPECT_GT(spawner->activePedestrians(), 25);
    auto fight = World::Current().CreateInactive("Waypoint of a fight");  // passers-by must ignore it
    fight->SetPosition(people[0]->Owner().Position());
    auto zone = fight->Add<Collider>();
    zone->isZone = true;
    zone->size = {60, 10, 60};
    auto ofFight = fight->Add<AIWaypointSystem>();
    ofFight->isCarWaypoint = false;
    fight->SetActive(true);
    std::vector<std::pair<Ref<PlayerAI>, Vector3>> before;
    for (auto& each : people) before.emplace_back(each, each->Owner().Position());
    Pass(15s);
    for (auto& each : people) EXPECT_NE(each->currentWaypoint, ofFight);
    fight->Destroy();
    int remaining = 0, moved = 0, hovering = 0;
    for (auto& [who, place] : before) {
        if (!who) continue;
        ++remaining;
        moved += (who->Owner().Position() - place).Length() > 3;
        hovering += who->moveSpeedTarget == 0 && std::abs(HeightAboveGround(who->Owner())) > 0.08f;
    }
    EXPECT_GT(moved, remaining / 2);  // the others stand for a while or turn back
    EXPECT_EQ(hovering, 0);           // people who stand must touch the ground

    auto& player = *Player::Instance->Get();
    player.Teleport({0, 1, 8});
    Pass(200ms);  // passers-by appear soon enough that the player never sees an empty street
    auto isNear = [&](auto& who) {
        return who && (who->Owner().Position() - player.Owner().Position()).Length() < 70;
    };
    EXPECT_GT(std::ranges::count_if(people, isNear), 20);
    EXPECT_GT(std::ranges::count_if(World::Current().FindAll<TrafficCar>(), isNear), 1);
    Pass(3s);
    EXPECT_GT(spawner->activePedestrians(), 20);
    for (auto& each : people) EXPECT_LT((each->Owner().Position() - player.Owner().Position()).Length(), 80);

    player.Teleport({-332, 7, 330});  // below the lighthouse, where there are few footpaths
    Pass(5s);
    for (auto& one : people) {
        auto isBeside = [&](auto& other) {
            return (one->Owner().Position() - other->Owner().Position()).Length() < 4;
        };
        EXPECT_LT(std::ranges::count_if(people, isBeside), 9);
    }
}

TEST_F(TownTest, NoPasserByIsThePlayersDouble) {
    ASSERT_TRUE(app.Start("Town"));
    Pass(2s);
    auto& characters = *CharactersController::Ins->Get();
    for (auto character : {1, 0, 1, 2, 3, 0, 1, 2, 3}) {
        characters.SelectCharacter(character);
        Pass(1s);
        auto& people = World::Current().FindAny<SpawnNPC>()->npcSpawned;
        ASSERT_GT(people.size(), 20u);
        for (auto& each : people) EXPECT_FALSE(SpawnNPC::IsPlayersDouble(each->Owner())) << character;
        characters.SetPlayerPosAndRot({-332, 7, 330});  // below the lighthouse, where there are few footpaths
    }
}

TEST_F(TownTest, WhoLooksAlikeCriesAlike) {
    ASSERT_TRUE(app.Start("Town"));
    std::map<const Model*, const Health*> known;
    for (auto root : World::Current().ActiveScene()->Roots()) {
        for (auto person : root->FindAllBelow<Health>(true)) {
            auto view = person->Find<ModelView>();
            if (!view || !view->model) continue;
            auto other = known.emplace(view->model.get(), person).first->second;
            EXPECT_EQ(person->isMen, other->isMen) << person->Owner().Name() << ", " << other->Owner().Name();
        }
    }
    EXPECT_GT(known.size(), 10);
}

TEST_F(TownTest, WhoWalksHasHisFeetOnTheGround) {
    ASSERT_TRUE(app.Start("Town"));
    Pass(5s);
    std::vector<float> heights;
    for (auto i = 0; i < 100; ++i) {
        Pass(200ms);
        for (auto& who : World::Current().FindAny<SpawnNPC>()->npcSpawned) {
            auto body = who ? who->Find<Body>() : nullptr;
            if (body && body->IsGuided()) heights.push_back(HeightAboveGround(who->Owner()));
        }
    }
    ASSERT_GT(heights.size(), 1000u);
    std::ranges::sort(heights);
    auto above = [&](double share) {
        return heights[static_cast<size_t>(share * double(heights.size() - 1))];
    };
    EXPECT_NEAR(above(0.02), 0, 0.03);
    EXPECT_NEAR(above(0.98), 0, 0.03);
    EXPECT_NEAR(above(0), 0, 0.2);
    EXPECT_NEAR(above(1), 0, 0.2);
}

TEST_F(TownTest, WhoLandsBendsHisKneesAndDoesNotLeap) {
    ASSERT_TRUE(app.Start("Workbench/Drive"));
    Pass(2s);
    auto& player = *Player::Instance->Get();
    auto hips = [&] { return player.healthModule->ragdollMainRigidbody->Position().y; };
    auto ground = player.Owner().Position().y, standing = hips();
    player.Teleport(player.Owner().Position() + Vector3{0, 8, 0});
    for (int i = 0; i < 200 && player.Owner().Position().y > ground + 0.01f; ++i) Pass(20ms);
    Pass(100ms);
    auto low = hips(), high = low;
    for (int i = 0; i < 50; ++i) {
        Pass(20ms);
        low = std::min(low, hips());
        high = std::max(high, hips());
    }
    EXPECT_LT(low, standing - 0.15f);
    EXPECT_LT(high, standing + 0.05f);
}

TEST_F(TownTest, PassersByRunFromViolenceForAWhile) {
    ASSERT_TRUE(app.Start("Town"));
    Pass(4s);
    auto& crowd = *World::Current().FindAny<SpawnNPC>();
    auto danger = crowd.npcSpawned[0]->Owner().Position() + Vector3{1, 0, 1};
    auto distance = [&](PlayerAI& who) { return (who.Owner().Position() - danger).Length(); };
    std::vector<std::pair<Ref<PlayerAI>, float>> near, far;
    for (auto& each : crowd.npcSpawned)
        (distance(*each) < 18 ? near : far).emplace_back(each.Get(), distance(*each));
    ASSERT_FALSE(near.empty());

    Alarm::OnRaisedEvent.Raise(danger);
    Pass(5s);
    size_t fled = 0;  // some have to run round a corner first
    for (auto& [who, before] : near) fled += !who || distance(*who) > before + 5;
    EXPECT_GT(2 * fled, near.size());
    for (auto& [who, before] : far) EXPECT_TRUE(!who || !who->forceRunning) << before;

    Pass(17s);
    for (auto& each : crowd.npcSpawned) EXPECT_FALSE(each->forceRunning || each->isfearful);
    EXPECT_GT(crowd.activePedestrians(), 20);
}

}  // namespace
}  // namespace Game
