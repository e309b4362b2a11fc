#include "game/world/people/Extensions.h"
#include "game/world/spare/ExperienceManager.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

using ExtensionsTest = GameTest;

TEST_F(ExtensionsTest, ShortensLargeNumbers) {
    for (auto& [number, text] : std::vector<std::pair<int32_t, std::string>>{{0, "0"},
                                                                             {999, "999"},
                                                                             {9999, "9,999"},
                                                                             {-1'234'567, "-1,234,567"},
                                                                             {10'000, "10K"},
                                                                             {12'340, "12.34K"},
                                                                             {123'456, "123.5K"},
                                                                             {1'234'567, "1.23M"},
                                                                             {123'456'789, "123.5M"}})
        EXPECT_EQ(Extensions::KiloFormat(number), text);
    EXPECT_EQ(Extensions::ToFileName(app.Time().UtcNow()), "2024-01-01-000000");
}

TEST_F(ExtensionsTest, FindsChildrenInHierarchyOrder) {
    auto& world = World::Current();
    auto root = world.Create("Root");
    auto first = world.Create("First", root);
    auto inner = world.Create("X", first);
    world.Create("X", root);
    EXPECT_EQ(Extensions::FindChildRecursively(*root, "X"), inner);
    EXPECT_EQ(Extensions::FindChildRecursively(*root, "Root"), nullptr);
    EXPECT_EQ(Extensions::FindChildRecursively(*root, "Root", true), root);
}

TEST_F(ExtensionsTest, MakesCurvesStraight) {
    Curve curve;
    curve.keys = {{0, 0, 7, 7}, {1, 2, 7, 7}, {3, 0, 7, 7}};
    Extensions::MakeLinear(curve);
    EXPECT_FLOAT_EQ(curve.At(0.25f), 0.5f);
    EXPECT_FLOAT_EQ(curve.At(2), 1);
    EXPECT_EQ(Extensions::RoundZeroValues({-2, 0.5f, 0}), (Vector3{0, 0.5f, 0}));
}

TEST_F(ExtensionsTest, ExperienceFillsLevels) {
    auto experience = World::Current().Create("Experience")->Add<ExperienceManager>();
    for (auto [level, needed] :
         {std::pair(0, 0), {1, 83}, {2, 174}, {3, 276}, {10, 1358}, {200, 2147483647}}) {
        experience->currentLevel = level;
        EXPECT_EQ(experience->CalculateRequiredXp(), needed);
    }
    experience->currentLevel = 1;
    app.Advance(20ms);
    experience->GainExperienceScalable(83, 3);
    app.Advance(20ms);
    EXPECT_EQ(experience->currentLevel, 1);
    experience->GainExperienceFlatRate(17.5f);
    app.Advance(20ms);
    EXPECT_EQ(experience->currentLevel, 2);
    EXPECT_EQ(experience->currentXP, 18);  // a half is rounded to the even neighbour
    EXPECT_EQ(experience->targetXP, 174);
}

}  // namespace
}  // namespace Game
