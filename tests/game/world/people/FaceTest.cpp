#include "game/world/people/Face.h"
#include "platform/models/ModelView.h"
#include "platform/render/Camera.h"
#include "platform/render/SkinnedView.h"
#include "tests/game/world/people/PeopleTest.h"

namespace Game {
namespace {

class FaceTest : public PeopleTest {
protected:
    FaceTest() { World::Current().Create("Camera")->Add<Camera>(); }

    /// The widest opening of the eyes within a second, which is longer than any blink.
    float Eyes(const Health& who) {
        float widest = 0;
        for (int i = 0; i < 10; ++i) {
            app.Advance(100ms);
            widest = std::max(widest, who.Find<ModelView>()->Part("eyes")->LocalScale().y);
        }
        return widest;
    }
    static Face::Mood Mood(const Health& who) { return who.Find<Face>()->Feeling(); }
};

TEST_F(FaceTest, TellsWhatHappensToSomebody) {
    auto& bot = MakeBot();
    EXPECT_EQ(Mood(bot), Face::Mood::Calm);
    EXPECT_NEAR(Eyes(bot), 1, 0.01f);

    bot.TakeDamage(10, AttackType::Gun, {}, false);
    app.Advance(400ms);
    EXPECT_EQ(Mood(bot), Face::Mood::Hurt);
    app.Advance(3s);
    EXPECT_EQ(Mood(bot), Face::Mood::Afraid);  // he is afraid and runs away
    EXPECT_GT(Eyes(bot), 1.1f);

    bot.TakeDamage(1000, AttackType::Gun, {}, false);
    EXPECT_EQ(Mood(bot), Face::Mood::Unconscious);
    app.Advance(1s);
    EXPECT_LT(Eyes(bot), 0.2f);

    auto& driver = MakeBot({9, 0, 0});
    driver.TakeDamage(1000, AttackType::CarExploded, {}, false);
    EXPECT_EQ(Mood(driver), Face::Mood::Unconscious);
}

TEST_F(FaceTest, ShowsAngerInAFight) {
    auto& player = MakePlayer();
    auto& bot = MakeBot({0, 0, 1.2f});
    auto& mind = *bot.Find<PlayerAI>();
    mind.ChangeBotType(PlayerAI::BotTypeEnum::Boxer);
    mind.SetEnemyTarget(&player.Owner());
    EXPECT_EQ(Mood(bot), Face::Mood::Angry);
    player.Find<Animator>()->Play("Punch");
    EXPECT_EQ(Mood(player), Face::Mood::Angry);
}

TEST_F(FaceTest, WhoHidesThePlayerMakesRoom) {
    auto& player = MakePlayer({0, 0, 5});
    auto& before = MakeBot({0, 0, 4.6f});
    auto& beside = MakeBot({1.5f, 0, 4});
    auto& behind = MakeBot({0, 0, 6.2f});
    app.Advance(2s);
    auto room = [](const Component& who) { return who.Owner().FindBelow<SkinnedView>()->hiddenWithin; };
    auto distance = [](const Component& who) { return who.Owner().Position().Length(); };
    // People are fully visible only beyond 1.7 times this distance.
    EXPECT_GT(room(before), distance(before) * 0.7f);
    EXPECT_LT(room(beside), distance(beside) / 1.7f);
    EXPECT_EQ(room(behind), room(player));
}

/// The player holds a rifle.
TEST_F(FaceTest, WhoAimsHidesNobodyFromACameraThatHasComeClose) {
    auto& player = MakePlayer({0, 0, 1.2f});
    auto thinsOut = [&](float away, bool aims) {
        player.Owner().SetPosition({0, 0, away});
        input->ChangelAimInput(aims);
        app.Advance(500ms);
        auto looks = player.Owner().FindAllBelow<MeshView>(true);
        auto count = std::ranges::count_if(looks, [](auto look) { return look->isInTheWay; });
        EXPECT_TRUE(count == 0 || count == std::ssize(looks));
        return count > 0;
    };
    EXPECT_TRUE(thinsOut(1.2f, true));
    EXPECT_FALSE(thinsOut(1.2f, false));
    EXPECT_FALSE(thinsOut(2, true));
}

TEST_F(FaceTest, RestsWhereNobodyCanReadIt) {
    auto& bot = MakeBot({0, 0, 40});
    bot.TakeDamage(1000, AttackType::Gun, {}, false);
    app.Advance(2s);
    EXPECT_EQ(Eyes(bot), 1);
}

}  // namespace
}  // namespace Game
