#include "game/base/Stored.h"
#include "game/world/city/City.h"
#include "game/world/sounds/Footsteps.h"
#include "platform/sounds/SoundSource.h"
#include "tests/game/GameTest.h"

namespace Game {

TEST_F(GameTest, StepsAreHeardWhenTheClipIsSeenAndSoundIsOn) {
    struct {
        const char* what;
        float weight, away;
        int stored;
        bool hasSteps;
        int steps, landings;
    } constexpr Cases[] = {
        {"a step", 0.51f, 0, 1, true, 1, 1},          {"half blended", 0.5f, 0, 1, true, 0, 0},
        {"sound off", 1, 0, 0, true, 0, 0},           {"another stored number", 1, 0, 5, true, 0, 0},
        {"no clips for steps", 1, 0, 1, false, 0, 1}, {"out of hearing", 1, 21, 1, true, 0, 0},
    };
    auto clip = std::make_shared<Clip>(std::vector<int16_t>(800), 1, 8000);  // 0.1 s
    for (auto& test : Cases) {
        SCOPED_TRACE(test.what);
        Storage::Current().SetInt("AudioEnabled", test.stored);
        auto object = World::Current().Create("Walker");
        object->SetPosition({test.away, 0, 0});
        auto feet = object->Add<Footsteps>();
        feet->LandingAudioClip = clip;
        if (test.hasSteps) feet->FootstepAudioClips = {clip, clip};
        feet->OnFootstep({"", test.weight});
        EXPECT_EQ(object->Children().size(), size_t(test.steps));
        feet->OnLand({"", test.weight});
        EXPECT_EQ(object->Children().size(), size_t(test.steps + test.landings));
        app.Advance(200ms);
        EXPECT_TRUE(object->Children().empty());
    }
}

TEST_F(GameTest, OnlyStepsInWaterSoundWet) {
    auto dry = std::make_shared<Clip>(std::vector<int16_t>(800), 1, 8000), wet = std::make_shared<Clip>(*dry);
    auto object = World::Current().Create("Walker");
    auto feet = object->Add<Footsteps>();
    feet->FootstepAudioClips = {dry};
    feet->wetFootstepClip = wet;
    for (auto above : {-0.1f, 0.1f}) {
        object->SetPosition({0, City::WaterAt({}) + above, 0});
        feet->OnFootstep({"", 1});
        EXPECT_EQ(object->Children().back()->Find<SoundSource>()->clip, above < 0 ? wet : dry);
    }
}

}  // namespace Game
