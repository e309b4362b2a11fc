#include <numbers>
#include <set>

#include "game/base/Stored.h"
#include "game/multiplayer/BSystem.h"
#include "game/multiplayer/IslandPlayer.h"
#include "game/multiplayer/ItemShop.h"
#include "game/multiplayer/PlaceableObject.h"
#include "game/multiplayer/PropertyArea.h"
#include "game/multiplayer/TPCameraController.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/people/Player.h"
#include "platform/canvas/Rectangle.h"
#include "platform/core/Text.h"
#include "platform/device/Screen.h"
#include "platform/render/Camera.h"
#include "platform/render/MeshView.h"
#include "sdk/core/TesterContract.h"
#include "tests/game/town/TownTest.h"
#include "tests/support/Ear.h"

namespace Game {
namespace {

/// The island's scene as it ships, played by touch only.
class IslandSceneTest : public TownTest {
protected:
    static constexpr int Finger = 0;

    static Vector2 MiddleOf(const std::string& part) {
        auto hud = dynamic_cast<Component*>(Core::UI->GetWindow("Island"));
        auto object = hud ? hud->Owner().FindChild(part) : nullptr;
        EXPECT_TRUE(object && object->IsActive()) << part;
        if (!object) return {};
        auto corners = Rectangle::Of(*object).Corners();
        return {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
    }
    void Tap(const std::string& part) {
        auto place = MiddleOf(part);
        Input::Current().PointerDown(place, Finger);
        Pass(60ms);
        Input::Current().PointerUp(place, Finger);
        Pass(300ms);
    }
    void Pull(Vector2 from, Vector2 by, Ticks length) {
        Input::Current().PointerDown(from, Finger);
        Pass(60ms);
        Input::Current().PointerMove(from + by, Finger);
        Pass(length);
        Input::Current().PointerUp(from + by, Finger);
        Pass(100ms);
    }
    static SceneObject& Own() { return IslandPlayer::Local->Get()->Owner(); }
};

TEST_F(IslandSceneTest, FingersWalkLookAndBuild) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    Own().SetPosition({0, 0.1f, -36});  // a place where nothing lies
    auto from = Own().Position();
    Pull(MiddleOf("On foot/Stick"), {0, -90}, 1s);
    EXPECT_GT((Own().Position() - from).Length(), 3);
    auto view = [] { return Scenery::Current().CurrentCamera()->Owner().Rotation().ToEuler().y; };
    auto before = view();
    Pull({700, 400}, {120, 0}, 500ms);
    EXPECT_GT(std::abs(view() - before), 10);

    auto count = World::Current().FindAll<PlaceableObject>().size();
    Tap("On foot/Build");
    EXPECT_TRUE(Core::UI->GetWindow("Build")->IsVisible());
    Core::UI->HideWindow("Build");
    Pass(1s);
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Foundation"));
    Pass(300ms);
    Tap("Building/Turn");
    Tap("Building/Place");
    EXPECT_EQ(World::Current().FindAll<PlaceableObject>().size(), count + 1);
    Tap("Building/Let go");
    Tap("Interaction");  // takes the piece back
    EXPECT_EQ(World::Current().FindAll<PlaceableObject>().size(), count);
    EXPECT_EQ(*BSystem::currentPlaceableSO, PlaceableSO::GetPlaceableSO("Foundation"));

    Input::Current().Tap(Key::E);
    Pass(300ms);
    EXPECT_EQ(World::Current().FindAll<PlaceableObject>().size(), count + 1) << "the key does as the finger";
    BSystem::Choose(nullptr);
    Pass(300ms);
    Input::Current().Tap(Key::E);
    Pass(300ms);
    EXPECT_EQ(World::Current().FindAll<PlaceableObject>().size(), count) << "taken back, and not placed anew";
}

/// The player looks up by the mouse until he gets the place above the walls.
TEST_F(IslandSceneTest, AClosedHutIsRoofedFromInside) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    const Vector3 hut{0, 0.08f, -36};
    PlaceableObject::Place(0, "Foundation", hut, {});
    for (float turn : {0.0f, 90.0f, 180.0f, 270.0f}) {
        auto side = Quaternion::AngleAxis(turn, {0, 1, 0});
        PlaceableObject::Place(0, "Wall", hut + side * Vector3{0, 2.08f, 1.92f}, side);
    }
    Own().SetPosition(hut + Vector3{0, 0.1f, 0});
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Wall"));
    auto& eye = Scenery::Current().CurrentCamera()->Owner();
    eye.SetPosition(hut + Vector3{0, 2.2f, 1});
    eye.SetRotation({});
    BSystem::Instance->Get()->OnFrame();
    EXPECT_FALSE(*BSystem::canPlace) << "on top of the wall before him, where he doesn't see it";
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Stairs"));
    eye.SetRotation(Quaternion::FromEuler({60, 0, 0}));
    BSystem::Instance->Get()->OnFrame();
    EXPECT_FALSE(*BSystem::canPlace) << "outside, behind the wall";
    Own().SetPosition(hut + Vector3{1, 0, -3.4f});
    eye.SetPosition(hut + Vector3{1, 1.7f, -3.4f});
    eye.SetRotation(Quaternion::FromEuler({20, -67, 0}));
    BSystem::Instance->Get()->OnFrame();
    EXPECT_TRUE(*BSystem::canPlace) << "he looks past the corner";
    EXPECT_NEAR(BSystem::position->x, hut.x - 3.84f, 0.01f);
    Own().SetPosition(hut + Vector3{0, 0.1f, 0});
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Roof"));
    auto& input = Input::Current();
    auto isAbove = [] { return *BSystem::canPlace && BSystem::position->y > 4; };
    Pass(100ms);
    EXPECT_FALSE(isAbove());
    EXPECT_EQ(BSystem::Instance->Get()->hint, "friends/look_higher");
    for (int i = 0; i < 60 && !isAbove(); ++i) {
        input.PointerMove(input.MousePosition() + Vector2{0, 20});
        Pass(100ms);
    }
    EXPECT_TRUE(isAbove());
    for (float turn : {0.0f, 90.0f, 180.0f, 270.0f})  // floors outside
        PlaceableObject::Place(0, "Foundation",
                               hut + Quaternion::AngleAxis(turn, {0, 1, 0}) * Vector3{0, 0, 3.84f}, {});
    BSystem::Instance->Get()->Place();
    input.PointerMove(input.MousePosition() + Vector2{0, 400});
    Pass(100ms);
    EXPECT_FALSE(*BSystem::canPlace) << "who looks at his roof isn't offered a place outside";
}

TEST_F(IslandSceneTest, APieceIsShownWhereOnlyThePlayerIsInItsWay) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    const Vector3 floor{0, 0.08f, -36};
    PlaceableObject::Place(0, "Foundation", floor, {});
    Own().SetPosition(floor + Vector3{0.5f, 0.2f, -2.2f});
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Wall"));
    Pass(300ms);
    auto count = World::Current().FindAll<PlaceableObject>().size();
    BSystem::Instance->Get()->Place();
    Pass(300ms);
    EXPECT_EQ(World::Current().FindAll<PlaceableObject>().size(), count);
    EXPECT_EQ(BSystem::Instance->Get()->hint, "friends/in_own_way");
    auto preview = BSystemPreview::Instance->Get()->Owner().FindChild("Preview");
    EXPECT_TRUE(preview && preview->IsActive());
}

/// The player stands before a house and looks at the top of its wall. There is a zone for floors and roofs on
/// each side of the wall.
TEST_F(IslandSceneTest, ARoofSeenFromOutsideGoesOntoTheHouse) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    const Vector3 house{-11.5f, 0.08f, 22.5f}, beside{0, 0, -3.84f}, storey{0, 4.16f, 0};
    struct Case {
        int storeys;
        const char *outside, *piece;
        Vector3 expected;
        const char* ground = "Foundation";
    };
    auto system = BSystem::Instance->Get();
    auto& eye = Scenery::Current().CurrentCamera()->Owner();
    for (auto& each : {Case{1, "", "Roof", {}}, Case{1, "", "Roof", {}, "Lawn"},
                       Case{1, "", "Small tent", {}}, Case{2, "", "Roof", {}}, Case{1, "Lawn", "Roof", {}},
                       Case{1, "Tiled floor", "Roof", beside}, Case{1, "", "Wooden floor", beside}}) {
        SCOPED_TRACE(std::to_string(each.storeys) + ' ' + each.outside + ' ' + each.piece);
        std::vector<SceneObject*> built;
        auto put = [&](const char* name, const Vector3& place) {
            built.push_back(PlaceableObject::Place(0, name, house + place, {}));
        };
        if (*each.outside) put(each.outside, beside);
        for (int i = 0; i < each.storeys; ++i) {
            put(i == 0 ? each.ground : "Wooden floor", storey * i);
            put("Wall", storey * i + Vector3{0, 2.08f, -1.92f});
        }
        auto top = storey * each.storeys;
        auto look = [&](float below = 0, float away = 4.5f) {
            BSystem::Choose(PlaceableSO::GetPlaceableSO(each.piece));
            eye.SetPosition(house + Vector3{0, 1, -7});
            auto rise = std::atan2(top.y - below - 1, away) * 180 / std::numbers::pi_v<float>;
            eye.SetRotation(Quaternion::FromEuler({-rise, 0, 0}));
            system->OnFrame();
            return *BSystem::position - house - top;
        };
        for (auto below : {0.11f, 2.0f}) {  // at the wall's upper edge, and in its middle
            auto aside = look(below, 5);
            EXPECT_TRUE(*BSystem::canPlace) << below;
            EXPECT_NEAR(aside.y, 0, 0.01f) << "it would hang askew, " << below;
        }
        EXPECT_LT((look() - each.expected).Length(), 0.01f);
        EXPECT_TRUE(*BSystem::canPlace);
        put(each.piece, top + each.expected);
        look();
        EXPECT_FALSE(*BSystem::canPlace) << "no second roof hangs in the air, or where he can't see it";
        for (auto piece : built) piece->DestroyNow();
    }
}

TEST_F(IslandSceneTest, AWallThatIsTakenBackStaysTheWayRoundThatItWas) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    const Vector3 floor{0, 0.08f, -36}, outside{0, 0, 1};
    PlaceableObject::Place(0, "Foundation", floor, {});
    Own().SetPosition(floor - Vector3{0, 0, 5});
    auto& input = Input::Current();
    for (float turn : {0.0f, 180.0f}) {
        auto rotation = Quaternion::AngleAxis(turn, {0, 1, 0});
        PlaceableObject::Place(0, "Wall", floor + Vector3{0, 2.08f, -1.92f}, rotation);
        BSystem::Choose(nullptr);
        Pass(500ms);
        input.Tap(Key::E);
        Pass(300ms);
        ASSERT_TRUE(*BSystem::currentPlaceableSO);
        for (int i = 0; i < 10; ++i) {
            input.PointerMove(input.MousePosition() + Vector2{turn == 0 ? 5.0f : -5.0f, 0});
            Pass(100ms);
            EXPECT_GT(Dot(*BSystem::rotation * outside, rotation * outside), 0.9f) << turn << ' ' << i;
        }
    }
}

/// The player looks over a fence at a house.
TEST_F(IslandSceneTest, WhatIsTakenBackCanBePutBack) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    const Vector3 house{-11.5f, 0.08f, 5.5f}, wall = house + Vector3{0, 2.08f, -1.92f};
    PlaceableObject::Place(0, "Foundation", house, {});
    constexpr int32_t Friend = 7;
    PlaceableObject::Place(Friend, "Wall", wall, {});
    PlaceableObject::Place(0, "Lawn", house - Vector3{0, 0, 3.84f}, {});
    PlaceableObject::Place(0, "Fence", wall - Vector3{0, 0, 3.84f}, {});
    const auto before = house - Vector3{0, 0, 7.3f};
    Own().SetPosition(before);
    auto& input = Input::Current();
    auto turn = [&](float pixels) {
        input.PointerMove(input.MousePosition() + Vector2{pixels, 0});
        Pass(100ms);
    };
    input.PointerMove(input.MousePosition() + Vector2{0, 50});  // at the wall, not at the edge of the floor
    Pass(500ms);
    input.Tap(Key::E);
    Pass(300ms);
    turn(400);
    Own().SetPosition(before - Vector3{0, 0, 35});
    input.Tap(Key::Back);
    Pass(300ms);
    EXPECT_FALSE(*BSystem::currentPlaceableSO);
    Own().SetPosition(before);
    turn(-400);
    auto back = BSystem::_editTarget->Get();
    ASSERT_TRUE(back) << "Escape has lost it";
    EXPECT_LT((back->Owner().Position() - wall).Length(), 0.01f);
    EXPECT_EQ(back->ownerId, Friend);
    input.Tap(Key::E);
    Pass(300ms);
    for (auto times : {1, 2}) {
        EXPECT_TRUE(*BSystem::canPlace) << times;
        EXPECT_LT((*BSystem::position - wall).Length(), 0.01f) << times;
        for (auto name : {"Chair", "Wall"}) {
            BSystem::Choose(PlaceableSO::GetPlaceableSO(name));
            Pass(100ms);
        }
        EXPECT_LT((*BSystem::position - wall).Length(), 0.01f) << "it isn't where the chair was";
        turn(400);
        EXPECT_FALSE(*BSystem::canPlace);
        turn(-400);
    }
}

TEST_F(IslandSceneTest, WhatWouldBeTakenBackOrIsInTheWayIsColoured) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    const Vector3 house{-11.5f, 0.08f, 5.5f};
    PlaceableObject::Place(0, "Foundation", house, {});
    auto wall = PlaceableObject::Place(0, "Wall", house + Vector3{0, 2.08f, -1.92f}, {});
    Own().SetPosition(house - Vector3{0, 0, 5});
    auto color = [&] {
        Pass(100ms);
        return wall->FindBelow<MeshView>()->MaterialAt(0)->color;
    };
    auto marked = color();
    auto& input = Input::Current();
    input.Press(Key::A);
    auto own = color();
    EXPECT_NE(marked, own) << "nobody aims while he walks";
    input.Release(Key::A);
    EXPECT_EQ(color(), marked);
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Window"));
    EXPECT_EQ(color(), marked) << "it is in the window's way";
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Roof"));
    EXPECT_EQ(color(), own);
}

TEST_F(IslandSceneTest, WhoStandsOnAFloorBuildsTheWallBeforeHim) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    const Vector3 house{-11.5f, 0.08f, 5.5f};
    PlaceableObject::Place(0, "Foundation", house, {});
    PlaceableObject::Place(0, "Lawn", house + Vector3{0, 0, 3.839f}, {});  // as a guest's program knows it
    Own().SetPosition(house + Vector3{0, 0.1f, 0});
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Wall"));
    Pass(300ms);
    EXPECT_TRUE(*BSystem::canPlace);
    EXPECT_GT(BSystem::position->z, house.z);
    auto& eye = Scenery::Current().CurrentCamera()->Owner();
    for (int i = 0; i < 20; ++i) {
        eye.SetPosition(eye.Position() + Vector3{0, 0, 0.001f});
        BSystem::Instance->Get()->OnFrame();
        EXPECT_LT((*BSystem::rotation * Vector3{0, 0, 1}).z, 0) << "its outside faces the garden, " << i;
    }
}

TEST_F(IslandSceneTest, AWallStandsAtTheEdgeToWhichThePlayerPoints) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    const Vector3 floor{-11.5f, 0.08f, 5.5f}, stairs = floor + Vector3{0, 0, 11.52f};
    PlaceableObject::Place(0, "Foundation", floor, {});
    PlaceableObject::Place(0, "Stairs", stairs, {});
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Wall"));
    auto& eye = Scenery::Current().CurrentCamera()->Owner();
    auto point = [&](const Vector3& from, const Vector3& edge) {
        auto way = edge - from;
        auto down = std::atan2(-way.y, std::hypot(way.x, way.z)), aside = std::atan2(way.x, way.z);
        eye.SetPosition(from);
        eye.SetRotation(Quaternion::FromEuler({down / DegreesToRadians, aside / DegreesToRadians, 0}));
        BSystem::Instance->Get()->OnFrame();
        EXPECT_TRUE(*BSystem::canPlace);
        EXPECT_LT((*BSystem::position - edge - Vector3{0, 2.08f, 0}).Length(), 0.01f)
            << edge.x << ' ' << edge.z;
    };
    for (auto edge : {Vector3{0, 0, 1.92f}, {1.92f, 0, 0}, {0, 0, -1.92f}, {-1.92f, 0, 0}})
        point(floor + Vector3{1, 3, -8}, floor + edge);
    point(stairs + Vector3{8, 4, 1}, stairs - Vector3{0, 0, 1.92f});  // they hide the middle of this wall
}

/// The stairs hide the middle of the place above them.
TEST_F(IslandSceneTest, AStairwellIsOfferedFromBesideTheStairs) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    const Vector3 room{-11.5f, 0.08f, 5.5f}, storey{0, 4.16f, 0}, ahead{0, 0, 3.84f}, right{3.84f, 0, 0};
    for (auto& aside : {Vector3(), ahead, right}) {
        PlaceableObject::Place(0, "Foundation", room + aside, {});
        PlaceableObject::Place(0, "Wooden floor", room + aside + storey, {});
    }
    PlaceableObject::Place(0, "Stairs", room + ahead + right, Quaternion::AngleAxis(180, {0, 1, 0}));
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Stairwell"));
    auto& eye = Scenery::Current().CurrentCamera()->Owner();
    eye.SetPosition(room + Vector3{0, 1.7f, 0});
    eye.SetRotation(Quaternion::FromEuler({-24, 45, 0}));
    BSystem::Instance->Get()->OnFrame();
    EXPECT_TRUE(*BSystem::canPlace);
    EXPECT_LT((*BSystem::position - room - ahead - right - storey).Length(), 0.01f);
}

TEST_F(IslandSceneTest, ASmallTurnIsEnoughForTheNextChair) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    Own().SetPosition({0, 0.1f, -36});
    auto& input = Input::Current();
    auto turn = [&](Vector2 pixels) {
        input.PointerMove(input.MousePosition() + pixels);
        Pass(300ms);
    };
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Chair"));
    turn({0, -20});
    EXPECT_TRUE(*BSystem::canPlace);
    auto first = *BSystem::position;
    BSystem::Instance->Get()->Place();
    turn({5, 0});
    EXPECT_FALSE(*BSystem::canPlace) << "a hand trembles when it clicks";
    turn({15, 0});
    EXPECT_TRUE(*BSystem::canPlace);
    EXPECT_LT((*BSystem::position - first).Length(), 0.8f);
}

TEST_F(IslandSceneTest, NoRoofLiesOnAFence) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    const Vector3 lawn{-11.5f, 0.08f, 5.5f};
    PlaceableObject::Place(0, "Lawn", lawn, {});
    PlaceableObject::Place(0, "Fence", lawn + Vector3{0, 2.08f, -1.92f}, {});
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Roof"));
    auto& eye = Scenery::Current().CurrentCamera()->Owner();
    eye.SetPosition(lawn + Vector3{0, 1.4f, -11});
    eye.SetRotation(Quaternion::FromEuler({5, 0, 0}));
    BSystem::Instance->Get()->OnFrame();
    EXPECT_EQ(BSystem::Instance->Get()->hint, "friends/look_higher");
}

/// Each wall has a zone in the place of the roof.
TEST_F(IslandSceneTest, ARoofStaysAsThePlayerHasTurnedIt) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    const Vector3 house{-11.5f, 0.08f, 5.5f};
    PlaceableObject::Place(0, "Foundation", house, {});
    for (float turn : {0.0f, 90.0f}) {
        auto side = Quaternion::AngleAxis(turn, {0, 1, 0});
        PlaceableObject::Place(0, "Wall", house + side * Vector3{0, 2.08f, 1.92f}, side);
    }
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Roof"));
    auto& eye = Scenery::Current().CurrentCamera()->Owner();
    eye.SetPosition(house + Vector3{0, 1.9f, 0});
    auto look = [&](float yaw) {
        eye.SetRotation(Quaternion::FromEuler({-60, yaw, 0}));
        BSystem::Instance->Get()->OnFrame();
        EXPECT_TRUE(*BSystem::canPlace);
    };
    look(0);
    for (int i = 0; i < 2; ++i) BSystem::Rotate();
    look(90);
    EXPECT_NEAR((*BSystem::rotation * Vector3{0, 0, 1}).z, -1, 0.01f);
}

TEST_F(IslandSceneTest, WhoLooksAtTheEdgeOfAFloorBuildsTheNextOne) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    const Vector3 house{-11.5f, 0.08f, 5.5f};
    PlaceableObject::Place(0, "Foundation", house, {});
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Foundation"));
    auto& eye = Scenery::Current().CurrentCamera()->Owner();
    for (float yaw = 0; yaw < 360; yaw += 10) {
        eye.SetRotation(Quaternion::FromEuler({30, yaw, 0}));
        eye.SetPosition(house + Vector3{1.9f, 0.08f, 0} - eye.Rotation() * Vector3{0, 0, 7});
        BSystem::Instance->Get()->OnFrame();
        EXPECT_TRUE(*BSystem::canPlace) << yaw;
    }
    PlaceableObject::Place(0, "Wall", house + Vector3{-1.92f, 2.08f, 0},
                           Quaternion::AngleAxis(90, {0, 1, 0}));
    PlaceableObject::Place(0, "Foundation", house + Vector3{0, 4.16f, 0}, {});
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Wall"));
    eye.SetRotation(Quaternion::FromEuler({45, 270, 0}));
    eye.SetPosition(house + Vector3{-1.816f, 4.24f, 0} - eye.Rotation() * Vector3{0, 0, 7});
    BSystem::Instance->Get()->OnFrame();
    EXPECT_TRUE(*BSystem::canPlace);
    EXPECT_NEAR(BSystem::position->y - house.y, 4.16f + 2.08f, 0.01f)
        << "on the lower wall, it would reach through the floor";
}

TEST_F(IslandSceneTest, FurnitureStandsBesideAWallThatItWouldTouch) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    const Vector3 house{-11.5f, 0.08f, 5.5f};
    PlaceableObject::Place(0, "Foundation", house, {});
    PlaceableObject::Place(0, "Wall", house + Vector3{0, 2.08f, 1.92f}, {});
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Cupboard"));
    BSystem::rotation = Quaternion();
    auto& eye = Scenery::Current().CurrentCamera()->Owner();
    eye.SetRotation(Quaternion::FromEuler({90, 0, 0}));
    auto look = [&](float z) {  // metres from the room's middle
        eye.SetPosition(house + Vector3{0, 3, z});
        BSystem::Instance->Get()->OnFrame();
        return *BSystem::canPlace;
    };
    for (auto [seen, expected] : {std::pair(1.5f, 1.5f), {1.75f, 1.58f}}) {
        EXPECT_TRUE(look(seen));
        EXPECT_NEAR(BSystem::position->z - house.z, expected, 0.01f);
    }
    eye.SetRotation(Quaternion::FromEuler({35, 0, 0}));
    EXPECT_TRUE(look(-1)) << "at the foot of the wall at which he looks";
    EXPECT_NEAR(BSystem::position->z - house.z, 1.58f, 0.01f);
    eye.SetRotation(Quaternion::FromEuler({90, 0, 0}));
    PlaceableObject::Place(0, "Bed", house + Vector3{0, 0.39f, 0.6f}, {});
    EXPECT_FALSE(look(1.75f)) << "there is only room behind the wall";
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Bed"));
    eye.SetPosition({-24, 3, 52});
    BSystem::Instance->Get()->OnFrame();
    EXPECT_EQ(BSystem::Instance->Get()->hint, "friends/not_here") << "it would hang over the slope";
    eye.SetPosition({-20.5f, 3, 5.5f});
    BSystem::Instance->Get()->OnFrame();
    EXPECT_TRUE(*BSystem::canPlace) << "beside the low stones at the edge of a plot";
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Chair"));
    EXPECT_TRUE(look(-1.6f));
    for (auto clicks : {1, 2}) {
        BSystem::Instance->Get()->Place();
        EXPECT_FALSE(look(-1.5f)) << "who clicks several times wants one chair, " << clicks;
    }
    EXPECT_TRUE(look(-0.9f)) << "there is room for a second chair";
}

TEST_F(IslandSceneTest, WhoCantBuildIsToldTheRealReason) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    auto system = BSystem::Instance->Get();
    auto& eye = Scenery::Current().CurrentCamera()->Owner();
    for (float x : {0.0f, 3.84f}) PlaceableObject::Place(0, "Foundation", {x, 0.08f, -36}, {});
    PlaceableObject::Place(0, "Roof", {12, 4, -36}, {});
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Foundation"));
    struct Case {
        float x, z;
        const char* hint;
    };
    for (auto [x, z, hint] : {Case{-11.5f, 3.5f, ""},                    // in the middle of a plot
                              Case{-11.5f, -4.5f, "friends/plot_edge"},  // its edge
                              Case{0, -11, "friends/no_room"},           // beside a bench
                              Case{0, -36, "friends/floor_here"},        // one of two floors
                              Case{12, -36, "friends/look_higher"},      // a roof
                              Case{-57, 0, "friends/not_here"}}) {       // the beach
        eye.SetPosition({x, 10, z});
        eye.SetRotation(Quaternion::FromEuler({90, 0, 0}));
        system->OnFrame();
        EXPECT_EQ(system->hint, hint) << x << ' ' << z;
    }
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Stairs"));
    eye.SetPosition({0, 10, -36});
    system->OnFrame();
    EXPECT_EQ(system->hint, "friends/stairs_floor");
    PlaceableObject::Place(0, "Stairs", {-12, 0.08f, -36}, {});
    eye.SetPosition({-12, 10, -36});
    system->OnFrame();
    EXPECT_EQ(system->hint, "friends/floor_here") << "the stairs themselves";
    PlaceableObject::Place(0, "Wall", {0, 2.16f, -34.08f}, {});
    PlaceableObject::Place(0, "Roof", {0, 4.24f, -36}, {});
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Roof"));
    eye.SetPosition({0, 10, -36});
    system->OnFrame();
    EXPECT_EQ(system->hint, "friends/no_room") << "a roof is there already";
    // From outside, a house with two storeys and no roof
    for (float storey : {0.0f, 4.16f}) {
        PlaceableObject::Place(0, "Foundation", {24, 0.08f + storey, -36}, {});
        PlaceableObject::Place(0, "Wall", {24, 2.16f + storey, -34.08f}, {});
    }
    eye.SetRotation({});
    for (auto [height, hint] : {std::pair(3.0f, "friends/look_higher"), {7.5f, ""}}) {
        eye.SetPosition({24, height, -42});
        system->OnFrame();
        EXPECT_EQ(system->hint, hint) << height;
    }
}

/// Players on a touch screen use neither keys nor a mouse, so they see no letters.
TEST_F(IslandSceneTest, LettersOfKeysShowWhenAMouseMoves) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    auto& input = Input::Current();
    auto areShown = [] {
        auto hud = dynamic_cast<Component*>(Core::UI->GetWindow("Island"));
        return hud->Owner().FindChild("On foot/Build/Letter/Cap")->IsActive();
    };
    const Vector2 ground{700, 400};
    Pull(ground, {50, 0}, 100ms);
    EXPECT_FALSE(areShown());
    input.PointerDown(ground);  // some systems report a touch as a click of the mouse
    Pass(60ms);
    input.PointerUp(ground);
    Pass(60ms);
    EXPECT_FALSE(areShown());
    input.PointerMove(ground + Vector2{5, 0});
    Pass(60ms);
    EXPECT_TRUE(areShown());
    Pull(ground, {50, 0}, 100ms);
    EXPECT_FALSE(areShown());
}

/// Whichever way the door swings, it neither pushes the player aside nor holds him up.
TEST_F(IslandSceneTest, DoorsLetEverybodyThrough) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    const Vector3 hut{0, 0.08f, -36};
    PlaceableObject::Place(0, "Foundation", hut, {});
    for (float turn : {0.0f, 180.0f}) {
        auto door = PlaceableObject::Place(0, "Door", hut + Vector3{0, 2.08f, 1.92f},
                                           Quaternion::AngleAxis(turn, {0, 1, 0}));
        for (auto aside : {-0.3f, 0.0f, 0.3f}) {
            for (auto from : {-1.5f, 0.0f, 0.8f}) {
                Own().SetPosition(hut + Vector3{aside, 0.1f, from});
                TPCameraController::ResetAxis();
                Pass(1s);
                Pull(MiddleOf("On foot/Stick"), {0, 90}, 1s);
                EXPECT_GT(Own().Position().z, hut.z + 3) << turn << ' ' << aside << ' ' << from;
            }
        }
        door->DestroyNow();
    }
}

/// The player must not see his own figure instead of a roof, and must be able to aim at the floor of a small
/// room.
TEST_F(IslandSceneTest, WhoLooksUpOrDownSeesPastHimself) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    Own().SetPosition({0, 0.1f, -36});
    auto& input = Input::Current();
    auto& eye = Scenery::Current().CurrentCamera()->Owner();
    for (auto [pixels, expected] : {std::pair(600.0f, 0.8f), {-1200.0f, -0.7f}}) {
        input.PointerMove(input.MousePosition() + Vector2{0, pixels});
        Pass(1s);
        EXPECT_GT((eye.Rotation() * Vector3{0, 0, 1}).y / expected, 1);
        EXPECT_GT((eye.Position() - Own().Position()).Length(), 4);
        EXPECT_LT(eye.Position().y, 5.2f) << "the crowns of palms would hide him";
    }
}

/// A notch moves the HUD aside, but not the middle of the picture, where the player aims.
TEST_F(IslandSceneTest, TheSightStaysInTheMiddleBesideANotch) {
    auto size = Screen::Current().Size();
    Screen::Current().Resize(int(size.x), int(size.y), {100, 0, size.x - 100, size.y});
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    BSystem::Choose(PlaceableSO::GetPlaceableSO("Foundation"));
    Pass(100ms);
    EXPECT_NEAR(MiddleOf("Sight").x, size.x / 2, 1);
}

TEST_F(IslandSceneTest, TheCameraStaysAboveTheSea) {
    constexpr float Sea = -0.9f;  // metres
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    auto& input = Input::Current();
    for (auto place :
         {Vector3{0, 0.2f, -68}, {-66, -1.2f, 0}}) {  // on the jetty, and up to the knees in water
        Own().SetPosition(place);
        auto lowest = 0.0f;
        for (int i = 0; i < 60; ++i) {
            input.PointerMove(input.MousePosition() + Vector2{100, i % 4 ? 0.0f : 40.0f});
            Pass(200ms);
            lowest = std::min(lowest, Scenery::Current().CurrentCamera()->Owner().Position().y);
        }
        EXPECT_GT(lowest, Sea);
        TPCameraController::ResetAxis();
    }
}

TEST_F(IslandSceneTest, WhoEntersAShopSeesWhatItSells) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(1s);
    for (auto [shop, goods] : {std::pair("Food shop", 6u), {"Tools shop", 10u}}) {
        for (auto entrance : World::Current().FindAll<ItemShopInteraction>()) {
            auto& object = entrance->Owner();
            if (entrance->itemShopUI == shop)
                Own().SetPosition(object.Position() + object.Rotation() * Vector3{0, 0.1f, 2.9f});
        }
        Pass(1s);
        auto window = dynamic_cast<Component*>(Core::UI->GetWindow(shop));
        std::set<std::string> names;
        for (auto card : window->Owner().FindAllBelow<ShopItem>()) names.insert(card->itemNameText->Text());
        EXPECT_EQ(names.size(), goods) << shop;
    }
}

TEST_F(IslandSceneTest, TheSeaIsHeardEverywhere) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    auto hear = [this](const Vector3& place) {
        Own().SetPosition(place);
        Pass(100ms);
        Ear ear;  // also hears the sounds that are playing already
        Pass(100ms);
        return ear.Loudest("sounds/sea_loop");
    };
    auto inTheMiddle = hear({0, 0.1f, 0}), atTheShore = hear({0, 0.1f, -50});
    EXPECT_GT(inTheMiddle, 0.1f);
    EXPECT_LT(inTheMiddle, atTheShore);
}

/// The testers' overlay gets the mouse and the keys. The game's menus stay as they are beneath it.
TEST_F(IslandSceneTest, TheTestersOverlayGetsAllInput) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    EXPECT_TRUE(Input::Current().holdsMouse);
    auto& overlay = *Core::GetService<Veltrane::TesterGUI::ITesterGUIService>();
    auto press = [&](Key key) {
        Input::Current().Tap(key);
        Pass(500ms);
    };
    for (auto [key, name] : {std::pair(Key::X, "Build"), {Key::B, "Inventory"}}) {
        auto window = Core::UI->GetWindow(name);
        overlay.Show();
        press(key);
        EXPECT_FALSE(Input::Current().holdsMouse);
        EXPECT_FALSE(window->IsVisible()) << name;
        press(Key::Back);
        EXPECT_FALSE(overlay.IsVisible());
        press(key);
        EXPECT_TRUE(window->IsVisible()) << name;
        overlay.Show();
        press(key);
        EXPECT_TRUE(window->IsVisible()) << name;
        press(Key::Back);
        EXPECT_TRUE(window->IsVisible()) << "one Escape closes one thing";
        press(Key::Back);
        EXPECT_FALSE(window->IsVisible()) << name;
    }
}

TEST_F(IslandSceneTest, ABoatLeadsThereAndBack) {
    ASSERT_TRUE(app.Start("Town"));
    Pass(6s);
    auto boat = World::Current().FindByName("Island boat");
    ASSERT_TRUE(boat);
    Player::Instance->Get()->Owner().SetPosition(boat->FindChild("enter zone")->Position());
    Pass(500ms);
    auto button = boat->FindBelow<ButtonVehicle>();
    ASSERT_TRUE(button->CanGetIn());
    button->OnClick();
    Pass(6s);
    ASSERT_TRUE(IslandPlayer::Local->Get());
    Own().SetPosition(World::Current().FindByName("Boat to the city")->Position());
    Pass(300ms);
    auto loads = 0;
    ScopedConnection loaded =
        World::Current().SceneLoaded.Add([&](const SceneHandle&, LoadMode) { ++loads; });
    for (int i = 0; i < 2; ++i) {  // an impatient player taps twice
        Input::Current().Tap(Key::F);
        Pass(20ms);
    }
    Pass(6s);
    EXPECT_EQ(loads, 1);
    EXPECT_TRUE(World::Current().FindByName("Island boat"));
}

/// Describes all that a player can change on the island.
std::vector<std::string> Belongings() {
    std::vector<std::string> all;
    auto add = [&](const std::string& what, const SceneObject& object) {
        auto place = object.Position();
        auto turn = std::lround(object.Rotation().ToEuler().y) % 360;
        all.push_back(Format("{0} at {1} {2} {3}, {4}", what, place.x, place.y, place.z, turn));
    };
    for (auto piece : World::Current().FindAll<PlaceableObject>())
        add(Format("{0} of {1}", piece->placeableSOUniqueName, piece->ownerId), piece->Owner());
    for (auto drop : World::Current().FindAll<ItemDrop>()) add(drop->GetInfoText(), drop->Owner());
    for (auto& slot : IslandPlayer::Local->Get()->inventory->slots)
        all.push_back(slot.itemSO() ? slot.itemSO()->uniqueName : "");
    return all;
}

TEST_F(IslandSceneTest, IsAsThePlayerHasLeftIt) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    auto atFirst = Belongings().size();
    World::Current().FindAny<PlaceableObject>()->Owner().Destroy();
    PlaceableObject::Place(7, "Bed", {0.1f, 0.31f, -36}, Quaternion::AngleAxis(90, {0, 1, 0}));
    PlaceableObject::Place(0, "Campfire", {3, 0.2f, -36}, {});
    Own().SetPosition(World::Current().FindAny<ItemDrop>()->Owner().Position());
    Input::Current().Tap(Key::F);
    Pass(5s);
    EXPECT_THAT(OnDisk(), testing::HasSubstr("Campfire")) << "the program may be killed now";
    PlaceableObject::Place(0, "Parasol", {6, 0.2f, -36}, {});
    app.NotifyPause(true);
    EXPECT_THAT(OnDisk(), testing::HasSubstr("Parasol")) << "a phone may end a paused program";
    app.NotifyPause(false);
    auto before = Belongings();
    EXPECT_EQ(before.size(), atFirst + 1) << "two pieces more, one thing less on the ground";
    BSystem::_editTarget = World::Current().FindAny<PlaceableObject>();
    BSystem::TakeBack();  // he leaves with it in his hand
    Pass(100ms);
    for (auto scene : {"Town", "Island"}) {
        World::Current().LoadNow(scene);
        Pass(1s);
    }
    EXPECT_EQ(Belongings(), before);
}

TEST_F(IslandSceneTest, IsNewAfterAllStoredValuesWereCleared) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    auto atFirst = World::Current().FindAll<PlaceableObject>().size();
    World::Current().FindAny<PlaceableObject>()->Owner().Destroy();
    Pass(3s);
    Storage::Current().DeleteAll();
    Pass(3s);
    World::Current().LoadNow("Island");
    Pass(1s);
    EXPECT_EQ(World::Current().FindAll<PlaceableObject>().size(), atFirst);
}

TEST_F(IslandSceneTest, OnlyWhatIsDamagedOrUnknownIsLost) {
    StoredInt{"IslandPieces"} = 4;  // the last one is missing
    StoredText{"IslandPiece 0"} = R"({"Items":[{"placeableSOUniqueName":"Moon base"}]})";
    StoredText{"IslandPiece 1"} = "{[";
    StoredText{"IslandPiece 2"} =
        R"({"Items":[{"placeableSOUniqueName":"Bed","position":{"x":1e30,"y":-5},"rotation":7}]})";
    StoredText{"IslandDrops"} = R"({"Items":[{"content":{"item":{"hash":5},"amount":1}},{}]})";
    StoredText{"IslandPlots"} = R"({"Items":[0,7,8,9,10,11]})";
    StoredText{"IslandBag"} = "[";
    ASSERT_TRUE(app.Start("Island"));
    Pass(5s);
    EXPECT_EQ(World::Current().FindAll<PlaceableObject>().size(), 1u);
    EXPECT_EQ(World::Current().FindAll<ItemDrop>().size(), 0u);
    EXPECT_EQ((*PropertyArea::properties)[1]->ownerId, 7);
}

}  // namespace
}  // namespace Game
