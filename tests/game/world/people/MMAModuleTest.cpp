#include "game/world/bots/CombatZone.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/MMAModule.h"
#include "game/world/vehicles/VehicleSync.h"
#include "tests/game/world/people/PeopleTest.h"

namespace Game {
namespace {

class MMAModuleTest : public PeopleTest {
protected:
    Health& player = MakePlayer();
    MMAModule& fists = *player.Find<MMAModule>();
};

TEST_F(MMAModuleTest, TheBeatButtonHitsWhoeverStandsInReach) {
    auto& bot = MakeBot({0, 0, 1.2f});
    input->BeatButtonDown();
    app.Advance(1.5s);
    EXPECT_LE(bot.currentHealth, 90);
    auto before = bot.currentHealth;
    input->BeatButtonUp();
    app.Advance(1s);
    EXPECT_NEAR(bot.currentHealth, before, 10);  // at most one more blow, which had already begun
    EXPECT_FALSE(fists.isHitting);
}

/// In a crowd, the player hits the person who fights him; if there is none, the person in front of him.
/// He turns only towards the former.
TEST_F(MMAModuleTest, FistsMeanWhomThePlayerFightsOrFaces) {
    struct Case {
        const char* name;
        Vector3 fighter, other;
        float turnsBy;  ///< degrees by which the player turns
        bool hitsFighter, hitsOther;
        bool isThief = false;  ///< a thief only runs away, but is the mission's target
    };
    constexpr Vector3 Nowhere{50, 0, 0}, Ahead{0, 0, 1.2f}, Right{1, 0, 0}, Behind{0, 0, -1.2f};
    for (auto& [name, fighter, other, turnsBy, hitsFighter, hitsOther, isThief] :
         {Case{"passer-by ahead", Nowhere, Ahead, 0, false, true},
          Case{"passer-by aside", Nowhere, Right, 0, false, false},
          Case{"enemy aside", Right, Nowhere, 90, true, false},
          Case{"thief aside, a passer-by ahead", Right, Ahead, 90, true, false, true},
          Case{"enemy behind a nearer passer-by", {0, 0, 1.4f}, {0.4f, 0, 0.8f}, 0, true, false},
          Case{"enemy behind him, a passer-by ahead", Behind, Ahead, 180, true, false}}) {
        SCOPED_TRACE(name);
        player.Owner().SetPosition({});
        player.Owner().SetRotation({});
        auto &enemy = MakeBot(fighter), &passerBy = MakeBot(other);
        if (isThief) {
            enemy.playerInteraction->HandcuffedEvent.calls.emplace_back();
        } else {
            enemy.playerAI->enemyTarget = &player.Owner();
        }
        app.Advance(200ms);
        EXPECT_EQ(player.Owner().Rotation(), Quaternion()) << "by itself";
        input->BeatButtonDown();
        app.Advance(60ms);
        input->BeatButtonUp();
        app.Advance(1s);
        EXPECT_EQ(enemy.currentHealth < 100, hitsFighter);
        EXPECT_EQ(passerBy.currentHealth < 100, hitsOther);
        auto forward = player.Owner().Rotation() * Vector3{0, 0, 1};
        EXPECT_NEAR(std::acos(std::clamp(forward.z, -1.0f, 1.0f)) * 57.3f, turnsBy, 15);
        enemy.Owner().Destroy();
        passerBy.Owner().Destroy();
        app.Advance(1s);
    }
}

TEST_F(MMAModuleTest, ASwingAtTheAirHarmsNobodyWhoComesLater) {
    fists.ThrowSinglePunch();
    ASSERT_TRUE(fists.isHitting);
    auto& bot = MakeBot({0, 0, 1.2f});
    fists.SetEnemy(&bot.Owner());
    fists.AnimEvent("Hit");
    EXPECT_EQ(bot.currentHealth, 100);
    EXPECT_FALSE(fists.isHitting);
}

TEST_F(MMAModuleTest, WhoHasLeftIsNotHitWhoeverCameInstead) {
    auto& bot = MakeBot({0, 0, 1.2f});
    fists.ThrowSinglePunch();
    ASSERT_EQ(fists.enemyToHit, &bot);
    bot.Owner().SetPosition({0, 0, 5});
    fists.SetEnemy(&MakeBot({0, 0, 1.2f}).Owner());
    fists.AnimEvent("Hit");
    EXPECT_EQ(bot.currentHealth, 100);
}

TEST_F(MMAModuleTest, WhoWasSwitchedOffIsNotHit) {
    auto& bot = MakeBot({0, 0, 1.2f});
    fists.ThrowSinglePunch();
    ASSERT_EQ(fists.enemyToHit, &bot);
    bot.Owner().SetActive(false);
    fists.AnimEvent("Hit");
    EXPECT_EQ(bot.currentHealth, 100);
}

TEST_F(MMAModuleTest, NoBlowGoesThroughAWall) {
    struct Case {
        const char* what;
        float width, height;
        bool isHit;
        float aside = 0;
    };
    for (auto& [what, width, height, isHit, aside] :
         {Case{"wall", 4, 2, false}, Case{"fence", 4, 1, true}, Case{"post", 0.2f, 4, true},
          Case{"post before the right shoulder", 0.2f, 4, true, 0.25f},
          Case{"post before the left shoulder", 0.2f, 4, true, -0.25f}}) {
        auto obstacle = World::Current().CreateInactive(what);
        obstacle->SetPosition({aside, height / 2, 0.7f});
        obstacle->Add<Collider>()->size = {width, height, 0.1f};
        obstacle->SetActive(true);
        auto& bot = MakeBot({0, 0, 1.4f});
        fists.ThrowSinglePunch();
        app.Advance(1s);
        EXPECT_EQ(bot.currentHealth < 100, isHit) << what;
        bot.Owner().Destroy();
        obstacle->Destroy();
        app.Advance(20ms);
    }
}

TEST_F(MMAModuleTest, ASwingThatIsCutOffEnds) {
    auto animator = player.Find<Animator>();
    fists.ThrowSinglePunch();
    app.Advance(60ms);
    animator->Play("EnterVehicle0");
    app.Advance(60ms);
    EXPECT_FALSE(fists.isHitting);
    EXPECT_EQ(animator->State(), "EnterVehicle0");

    animator->Play("Idle Walk Run Blend");
    app.Advance(500ms);
    fists.ThrowSinglePunch();
    EXPECT_TRUE(fists.isHitting);
}

TEST_F(MMAModuleTest, WhoLeavesAFightAtARunCanStrikeAgain) {
    auto zone = World::Current().Create("Zone")->Add<CombatZone>();
    zone->guards = {MakeBot({0, 0, 30}).Find<PlayerAI>()};
    CombatZone::CurrentZone = zone;
    player.Owner().SetPosition({0, 0, 5});  // he runs away from the fight
    app.Advance(20ms);
    ASSERT_TRUE(fists.isMoving);
    CombatZone::CurrentZone = nullptr;
    app.Advance(1s);
    fists.ThrowSinglePunch();
    EXPECT_TRUE(fists.isHitting);
}

TEST_F(MMAModuleTest, TheDeadArrestNobody) {
    auto& bot = MakeBot({0, 0, 1.2f});
    player.TakeDamage(1000, AttackType::Gun, {}, false);
    input->ChangeHandcuffInput(true);
    app.Advance(100ms);
    EXPECT_FALSE(bot.playerInteraction->isHandcuffed);
}

TEST_F(MMAModuleTest, NeitherTheHandcuffedNorTheFallenFight) {
    player.playerInteraction->isHandcuffed = true;
    fists.ThrowSinglePunch();
    EXPECT_FALSE(fists.isHitting);
    player.playerInteraction->isHandcuffed = false;
    player.FallFromVehicle(0, {});
    fists.ThrowSinglePunch();
    EXPECT_FALSE(fists.isHitting);
}

/// While the player puts the handcuffs on, the prisoner is still his `enemy`, but no longer an opponent.
TEST_F(MMAModuleTest, APrisonerIsNoOpponent) {
    auto& thief = MakeBot({0, 0, 1.2f});
    thief.playerInteraction->HandcuffedEvent.calls.emplace_back();
    app.Advance(200ms);
    EXPECT_TRUE(fists.HasOpponent());
    player.playerInteraction->Handcuff(thief.playerInteraction);
    EXPECT_FALSE(fists.HasOpponent());
    EXPECT_EQ(player.Find<Animator>()->State(), "Handcuff");
}

TEST_F(MMAModuleTest, OneTurnsBeforeOneStrikes) {
    auto& bot = MakeBot({1.2f, 0, 0});
    bot.playerAI->enemyTarget = &player.Owner();
    fists.ChangeModuleState(true);
    fists.SetEnemy(&bot.Owner());
    fists.StartPunch();
    EXPECT_FALSE(fists.isHitting);  // the enemy stands beside him, not in front
    for (int i = 0; i < 60; ++i) {
        fists.RotateTowardsEnemy(1);
        app.Advance(20ms);
    }
    fists.StartPunch();
    EXPECT_TRUE(fists.isHitting);
}

TEST_F(MMAModuleTest, TheDeadAndPrisonersAtOnesFeetHideNobodyElse) {
    for (auto isArrested : {false, true}) {
        auto& first = MakeBot({0, 0, 1});
        app.Advance(200ms);
        ASSERT_EQ(fists.enemy, &first);
        if (isArrested) {
            first.playerInteraction->isHandcuffed = true;
        } else {
            first.TakeDamage(1000, AttackType::Gun, {}, false);
        }
        auto& next = MakeBot({0, 0, 1.4f});
        app.Advance(200ms);
        EXPECT_EQ(fists.enemy, &next) << isArrested;
        next.Owner().Destroy();
        app.Advance(20ms);
    }
}

TEST_F(MMAModuleTest, WhoSitsInACarStrikesNobodyBesideIt) {
    auto& bot = MakeBot({0, 0, 1.2f});
    auto zone = World::Current().Create("Zone")->Add<CombatZone>();
    zone->guards = {bot.Find<PlayerAI>()};
    auto stayInside = [&] {
        for (int i = 0; i < 50; ++i) {
            CombatZone::CurrentZone = zone;
            app.Advance(40ms);
        }
    };
    auto car = World::Current().Create("Car")->Add<VehicleSync>();
    car->_seats.resize(1);
    car->SeatAtOnce(*player.playerInteraction);
    stayInside();
    EXPECT_EQ(bot.currentHealth, 100);
    player.playerInteraction->InstantExitVehicle();
    stayInside();
    EXPECT_NE(bot.currentHealth, 100);
}

}  // namespace
}  // namespace Game
