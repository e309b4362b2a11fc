#include "game/world/people/Face.h"
#include "game/world/weapons/Weapon.h"
#include "platform/models/ModelView.h"
#include "platform/render/Camera.h"
#include "platform/render/Scenery.h"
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
    static void TakeInHand(const Health& who, std::string_view weapon) {
        for (auto& each : who.Find<Player>()->weapons)
            each->Owner().SetActive(each->Owner().Name() == weapon);
    }
    /// Looks at the person for a moment. Returns the share of his pixels that is drawn at the end. What he
    /// carries must have the same share in each frame.
    float LookAt(const Health& who) {
        auto eye = Scenery::Current().CurrentCamera()->Owner().Position();
        Frustum camera[] = {{Matrix4::FromPose({}, {}, {0.01f, 0.01f, 0.01f}), eye}};
        float share = 0;
        for (int frame = 0; frame < 40; ++frame) {
            app.Advance(20ms);
            std::vector<SeenView> seen;
            Scenery::Current().FindSeen(camera, seen);
            auto shareOf = [&](const MeshView* look) {
                auto found = std::ranges::find(seen, look, &SeenView::view);
                return found == seen.end() ? 0 : found->share;
            };
            share = shareOf(who.Owner().FindBelow<SkinnedView>());
            for (auto look : who.Owner().FindAllBelow<MeshView>())
                EXPECT_EQ(shareOf(look), share) << look->Owner().Name() << " in frame " << frame;
        }
        return share;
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

TEST_F(FaceTest, WhoAimsHidesNobodyFromACameraThatHasComeClose) {
    auto& player = MakePlayer({0, 0, 1.2f});
    TakeInHand(player, "rifle");
    auto thinsOut = [&](float away, bool aims) {
        player.Owner().SetPosition({0, 0, away});
        input->ChangelAimInput(aims);
        return LookAt(player) < 1;
    };
    EXPECT_TRUE(thinsOut(1.2f, true));
    EXPECT_FALSE(thinsOut(1.2f, false));
    EXPECT_FALSE(thinsOut(2, true));
}

/// The camera looks down from above his head. It is farther from his weapon than from his body.
TEST_F(FaceTest, WhatSomebodyTakesInHandFadesWithHim) {
    auto& player = MakePlayer();
    auto& camera = Scenery::Current().CurrentCamera()->Owner();
    auto body = player.Owner().FindBelow<SkinnedView>()->Around().center;
    for (auto weapon : {"pistol", "bat"}) {
        for (auto [away, share] : {std::pair(0.8f, 0.0f), {1.1f, 0.35f}, {3.0f, 1.0f}}) {
            camera.SetPosition(body + Vector3{0, away, 0});
            TakeInHand(player, "fists");
            LookAt(player);
            TakeInHand(player, weapon);
            EXPECT_NEAR(LookAt(player), share, 0.01f) << weapon << ' ' << away;
        }
    }
}

TEST_F(FaceTest, RestsWhereNobodyCanReadIt) {
    auto& bot = MakeBot({0, 0, 40});
    bot.TakeDamage(1000, AttackType::Gun, {}, false);
    app.Advance(2s);
    EXPECT_EQ(Eyes(bot), 1);
}

}  // namespace
}  // namespace Game
