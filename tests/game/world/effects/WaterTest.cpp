#include "game/world/city/CityMap.h"
#include "game/world/effects/PoolWater.h"
#include "game/world/effects/Wading.h"
#include "platform/render/MeshView.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

using WaterTest = GameTest;

TEST_F(WaterTest, RipplesDriftAndBeginAgain) {
    auto object = World::Current().Create("Pool");
    auto view = object->Add<MeshView>();
    auto shared = std::make_shared<Material>();
    view->materials = {shared};
    auto pool = object->Add<PoolWater>();
    pool->TextureLayers = {{"_MainTex", {1, 1}, {-2, -2}, {}}};
    pool->yVal = 0.25f;
    app.Advance(400ms);
    auto& offset = view->materials[0]->drift[0];
    EXPECT_NEAR(offset.x, -0.8f, 0.05f);
    EXPECT_NEAR(offset.y, 0.4f, 0.05f);
    EXPECT_EQ(shared->drift[0], Vector2());  // other objects with this material keep still
    app.Advance(700ms);
    EXPECT_NEAR(offset.y, 0.33f, 0.05f);
}

TEST_F(WaterTest, SpreadsRingsOnTheSeaWhileSomebodyStandsInIt) {
    auto sea = CityMap::Current().water;
    auto who = World::Current().Create("Bather");
    who->SetPosition({3, sea + 1, 4});
    auto wake = World::Current().Create("Wake", who);
    auto ring = wake->Add<PictureView>();
    wake->Add<Wading>();
    app.Advance(100ms);
    EXPECT_FALSE(ring->IsEnabled());
    who->SetPosition({5, sea - 0.5f, 6});
    app.Advance(100ms);
    EXPECT_TRUE(ring->IsEnabled());
    EXPECT_NEAR(wake->Position().y, sea, 0.1f);
    auto width = ring->size.x;
    app.Advance(100ms);
    EXPECT_GT(ring->size.x, width);
    who->SetPosition({5, sea, 6});
    app.Advance(100ms);
    EXPECT_FALSE(ring->IsEnabled());
}

}  // namespace
}  // namespace Game
