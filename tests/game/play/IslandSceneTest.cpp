#include "game/multiplayer/BSystem.h"
#include "game/multiplayer/IslandPlayer.h"
#include "game/multiplayer/PlaceableObject.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/people/Player.h"
#include "platform/canvas/Rectangle.h"
#include "platform/render/Camera.h"
#include "tests/game/town/TownTest.h"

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
    BSystem::Choose(nullptr);
    Pass(300ms);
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

}  // namespace
}  // namespace Game
