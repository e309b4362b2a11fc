#include <gtest/gtest.h>

#include "platform/render/MeshView.h"
#include "platform/render/Scenery.h"
#include "platform/scene/World.h"
#include "tests/support/TestApp.h"

namespace platform {
namespace {

TEST(MeshViewTest, HidesWhatLiesBehindItFromBothSides) {
    struct Case {
        Vector3 a, b;
        bool isBetween;
    };
    TestApp app;
    auto box = World::Current().Create("Box");
    box->SetPosition({5, 0, 0});
    box->SetLocalScale({2, 2, 2});
    auto look = box->Add<MeshView>();
    for (auto& [a, b, isBetween] :
         {Case{{5.4f, 0.2f, -6}, {5.4f, 0.2f, 6}, true}, Case{{5.4f, 0.2f, 0}, {5.4f, 0.2f, 6}, true},
          Case{{5.4f, 0.2f, -6}, {5.4f, 0.2f, -2}, false}, Case{{6.2f, 0.2f, -6}, {6.2f, 0.2f, 6}, false},
          Case{{9, 0, 0}, {5, 0, 4}, false}, Case{{6.8f, 0, 0}, {5, 0, 1.8f}, true}}) {
        EXPECT_EQ(look->IsBetween(a, b), isBetween) << a.x << ' ' << b.z;
        EXPECT_EQ(look->IsBetween(b, a), isBetween) << a.x << ' ' << b.z;
    }
}

TEST(MeshViewTest, BelongsToThePlayerWhileItHangsOnHimOrHisCar) {
    TestApp app;
    auto& world = World::Current();
    auto player = world.Create("Player"), car = world.Create("Car");
    auto& followed = Scenery::Current().followed;
    followed = {player, car};
    auto gun = world.Create("Gun", world.Create("Hand", player))->Add<MeshView>();
    EXPECT_TRUE(gun->IsFollowed());
    gun->Owner().SetParent(nullptr);
    EXPECT_FALSE(gun->IsFollowed()) << "he has dropped it";
    gun->Owner().SetParent(car);
    EXPECT_TRUE(gun->IsFollowed());
    followed = {player};
    EXPECT_FALSE(gun->IsFollowed()) << "he has left the car";
}

TEST(MeshViewTest, StaysFadedWhileItsLevelOfDetailChanges) {
    TestApp app;
    auto view = World::Current().Create("House")->Add<MeshView>();
    view->farMesh = Mesh::Of(Shape::Sphere);
    view->isInTheWay = true;
    view->fadedShare = 0.25f;
    constexpr int Faded = 20, Farther = 30, End = 60;  // numbers of frames
    for (int frame = 0; frame < End; ++frame) {
        Frustum camera[] = {{Matrix4(), {0, 0, frame < Farther ? -30.0f : -60.0f}}};
        std::vector<SeenView> seen;
        Scenery::Current().FindSeen(camera, seen);
        app.Advance(std::chrono::milliseconds(20));
        if (frame < Faded) continue;
        ASSERT_EQ(seen.size(), 1u) << frame;
        EXPECT_EQ(seen[0].share, 0.25f) << frame;
        EXPECT_EQ(*seen[0].mesh, frame < Farther ? view->Shown() : view->farMesh) << frame;
    }
}

}  // namespace
}  // namespace platform
