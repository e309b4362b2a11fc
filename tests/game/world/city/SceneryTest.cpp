#include "game/world/city/City.h"
#include "game/world/city/Daylight.h"
#include "game/world/motion/FerrisWheel.h"
#include "platform/navigation/Navigation.h"
#include "platform/render/Light.h"
#include "platform/render/Sky.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

class CitySceneryTest : public GameTest {};

TEST_F(CitySceneryTest, CabinsGoRoundAndStayUpright) {
    auto hub = World::Current().Create("Wheel"), object = World::Current().Create("Cabin");
    hub->SetPosition({10, 17, 0});
    object->SetPosition({10, 30, 0});
    object->SetParent(hub);
    hub->Add<FerrisWheel>();
    auto lowest = 30.0f;
    for (int second = 0; second < 80; ++second) {
        app.Advance(1s);
        lowest = std::min(lowest, object->Position().y);
        EXPECT_NEAR((object->Position() - hub->Position()).Length(), 13, 0.01f);
        EXPECT_NEAR((object->Rotation() * Vector3{0, 1, 0}).y, 1, 1e-5f);
    }
    EXPECT_NEAR(lowest, 4, 0.1f);
}

TEST_F(CitySceneryTest, ADamagedMapCostsOnlyItself) {
    auto provide = [](const char* path, size_t size) {
        auto file = *Resources("assets").LoadBytes(path);
        size = std::min(size, file.size());
        Resources::Current().Provide(path, std::string(reinterpret_cast<const char*>(file.data()), size));
    };
    provide("city/walk_map", 9999);
    provide("city/drive_ground", ~size_t(0));
    World::Current().Create("City")->Add<City>();
    EXPECT_FALSE(Navigation::Current().map);
    EXPECT_TRUE(DriveGround::Current->lock());
    EXPECT_TRUE(log.Has(LogLevel::Error, "The map 'city/walk_map' is damaged. The city does without it."));
}

TEST_F(CitySceneryTest, TheEveningComesSlowlyAndOnlyOneThatThereIs) {
    auto object = World::Current().CreateInactive("Sun");
    auto light = object->Add<Light>();
    auto sky = object->Add<Sky>();
    auto daylight = object->Add<Daylight>();
    daylight->hours = {{.name = "day", .strength = 2}, {.name = "evening", .strength = 1, .lamps = 1}};
    object->SetActive(true);
    EXPECT_EQ(light->strength, 2);
    daylight->ShowHour("noon");
    app.Advance(10s);
    EXPECT_EQ(light->strength, 2);
    daylight->ShowHour("evening");
    app.Advance(1s);
    EXPECT_GT(sky->lamps, 0);
    EXPECT_LT(sky->lamps, 0.5f);
    app.Advance(5s);
    EXPECT_EQ(light->strength, 1);
    EXPECT_EQ(sky->lamps, 1);
}

}  // namespace
}  // namespace Game
