#include <algorithm>
#include <cstdlib>
#include <random>
#include <sstream>

#include "game/base/GameState.h"
#include "game/world/weapons/Weapon.h"
#include "game/world/weapons/WeaponsController.h"
#include "platform/core/Random.h"
#include "tests/game/world/people/PeopleTest.h"

namespace Game {
namespace {

int Setting(const char* name, int usual) {
    auto text = std::getenv(name);
    return text ? std::atoi(text) : usual;
}

/// The player acts at random among passers-by, boxers and a guard: with fists, guns and handcuffs, while
/// cars hit the others. A simple model of a fight checks every frame.
///
///     FIGHTS=100 FIGHT_SEED=7 BOXERS=20 build/dev/tests/game/world/people/game_people_tests
///     --gtest_filter='RandomFightTest.*'
class RandomFightTest : public PeopleTest {
protected:
    struct Fighter {
        Ref<SceneObject> object;
        Health* health = nullptr;
        std::string name;
        float before = 0;  ///< health in the last frame
        bool wasDead = false, wasBoxer = false, wasArrested = false;
        float swinging = 0, deadFor = 0;  ///< seconds
        Vector3 arrestedAt;
        WeakRef<Health> victim;  ///< the person that the current swing is aimed at
    };

    static constexpr float Frame = 0.02f;

    bool Chance(unsigned of) { return chance() % of == 0; }
    float Between(float from, float to) { return std::uniform_real_distribution<float>(from, to)(chance); }
    Health& Me() { return *fighters.front().health; }
    void Add(const std::string& path);
    void Fight();
    void Act();
    void Watch(Fighter& who);
    void WatchBlow(Fighter& who);
    std::string Told(const Fighter& who) const;

    std::mt19937 chance;
    std::vector<Fighter> fighters;
    std::string deeds;
    float now = 0;
};

void RandomFightTest::Add(const std::string& path) {
    constexpr float Field = 6;
    auto object = World::Current().Copy(*assets.LoadTemplate(path));
    object->SetPosition({Between(-Field, Field), 0, Between(-Field, Field)});
    object->SetActive(true);
    Fighter who;
    who.object = object;
    who.health = object->Find<Health>();
    who.name = path.substr(path.find('/') + 1) + std::to_string(fighters.size());
    who.before = who.health->currentHealth;
    // Each fighter has a different damage, so a blow tells who struck it.
    object->Find<MMAModule>()->defaultDmg += 0.1f * static_cast<float>(fighters.size());
    auto mind = object->Find<PlayerAI>();
    if (path == "People/Boxer") {
        mind->botType = PlayerAI::BotTypeEnum::Boxer;
        mind->SetEnemyTarget(&Me().Owner());
        who.wasBoxer = true;
    } else if (path == "People/Guard") {
        mind->protectedObject = World::Current().Create("Post");
        mind->protectedObject->SetPosition(object->Position());
    }
    fighters.push_back(who);
}

std::string RandomFightTest::Told(const Fighter& who) const {
    std::ostringstream text;
    text << who.name << " after " << now << " s, in " << who.health->Find<Animator>()->State()
         << "; done: " << deeds;
    return text.str();
}

void RandomFightTest::Act() {
    constexpr const char* Guns[]{"pistol", "rifle", "shotgun", "rocket"};
    constexpr const char* Melees[]{"fists", "bat", "knife"};
    if (!Chance(25)) return;
    auto& other = fighters[1 + chance() % (fighters.size() - 1)];
    auto deed = chance() % 9;
    deeds += std::to_string(deed) + ' ';
    if (deed == 0) input->ChangelMoveInput({Between(-1, 1), Between(-1, 1)});
    if (deed == 1) input->ChangelMoveInput({});
    if (deed == 2) input->ChangeBeatInput(!input->isBeatButtonHold);
    if (deed == 3) input->ChangelAimInput(!input->aim);
    if (deed == 4) GameState::EquipedGunName = Guns[chance() % std::size(Guns)];
    if (deed == 5) GameState::EquipedMeleeWeaponName = Melees[chance() % std::size(Melees)];
    if (deed == 6 && Chance(3)) input->ChangeHandcuffInput(true);
    if (deed == 7) other.health->TakeDamage(Between(11, 60), AttackType::Car, {}, true);
    if (deed == 8 && !Me().isDeath)
        Me().player->Teleport(other.object->Position() +
                              Vector3{Between(-1.5f, 1.5f), 0, Between(-1.5f, 1.5f)});
}

/// Checks that a blow only hits people within reach.
void RandomFightTest::WatchBlow(Fighter& who) {
    constexpr float Farthest = 2.3f;
    auto& fists = *who.health->Find<MMAModule>();
    if (who.victim && !fists.isHitting && fists.dmg > 0) {
        auto& victim = *std::ranges::find(fighters, who.victim.Get(), &Fighter::health);
        auto isHit = std::abs(victim.before - victim.health->currentHealth - fists.dmg) < 0.01f;
        auto away = (victim.object->Position() - who.object->Position()).Length();
        EXPECT_TRUE(!isHit || away < Farthest)
            << "hits " << victim.name << ", " << away << " m away: " << Told(who);
    }
    who.victim = fists.isHitting ? fists.enemyToHit.Get() : nullptr;
    who.swinging = fists.isHitting ? who.swinging + Frame : 0;
    EXPECT_LT(who.swinging, 2) << "a swing that doesn't end: " << Told(who);
}

void RandomFightTest::Watch(Fighter& who) {
    auto& health = *who.health;
    auto isHitting = health.Find<MMAModule>()->isHitting;
    auto isBoxer = health.playerAI->botType == PlayerAI::BotTypeEnum::Boxer;
    auto hasTurnedBoxer = isBoxer && !std::exchange(who.wasBoxer, isBoxer);
    auto gain = health.regenerateHealth ? Frame * 1.01f : 0;
    EXPECT_TRUE(hasTurnedBoxer || health.currentHealth <= who.before + gain) << "healed: " << Told(who);
    WatchBlow(who);

    auto hips = health.ragdollMainRigidbody->Position().y;
    EXPECT_GT(hips, -0.1f) << "in the ground: " << Told(who);
    if (who.wasDead) {
        constexpr float Falling = 4, Lying = 0.6f;
        who.deadFor += Frame;
        EXPECT_TRUE(health.isDeath) << "rose from the dead: " << Told(who);
        EXPECT_EQ(health.currentHealth, who.before) << "dead, and hurt: " << Told(who);
        EXPECT_FALSE(isHitting) << "dead, and hits: " << Told(who);
        EXPECT_TRUE(who.deadFor < Falling || hips < Lying) << "dead, and doesn't lie: " << Told(who);
    }
    who.wasDead = health.isDeath;

    if (!health.playerInteraction->isHandcuffed || health.isDeath) return;
    if (!std::exchange(who.wasArrested, true) || health.IsLying()) who.arrestedAt = who.object->Position();
    EXPECT_FALSE(isHitting) << "arrested, and hits: " << Told(who);
    EXPECT_LT((who.object->Position() - who.arrestedAt).Length(), 1.5f)
        << "arrested, and leaves: " << Told(who);
}

void RandomFightTest::Fight() {
    constexpr float Longest = 40, AfterDeath = 8;
    for (now = 0; now < Longest && fighters.front().deadFor < AfterDeath && !HasFailure(); now += Frame) {
        Act();
        app.Advance(20ms);
        for (auto& who : fighters) Watch(who);
        for (auto& who : fighters) who.before = who.health->currentHealth;
    }
}

TEST_F(RandomFightTest, KeepsToThePlainRules) {
    GameState::gunStore = World::Current().Create("Store")->Add<Component>();
    auto seed = Setting("FIGHT_SEED", 1);
    for (int fight = 0; fight < Setting("FIGHTS", 10) && !HasFailure(); ++fight) {
        SCOPED_TRACE("FIGHT_SEED=" + std::to_string(seed + fight));
        chance.seed(static_cast<unsigned>(seed + fight));
        Random::Current().Seed(static_cast<uint64_t>(seed + fight));
        deeds.clear();
        for (auto path : {"People/Hero", "People/Pedestrian", "People/Pedestrian", "People/Guard"}) Add(path);
        for (int i = 0; i < Setting("BOXERS", 2); ++i) Add("People/Boxer");
        Fight();
        for (auto& who : fighters) who.object->Destroy();
        fighters.clear();
        input->ChangelAimInput(false);
        input->ChangeBeatInput(false);
        input->ChangelMoveInput({});
        app.Advance(6s);  // until no bullet is in the air
    }
}

}  // namespace
}  // namespace Game
