#include <set>

#include "game/world/controls/CameraFollow.h"
#include "game/world/controls/ClearSight.h"
#include "game/world/people/FollowTransform.h"
#include "platform/cameras/CameraRig.h"
#include "platform/navigation/Navigation.h"
#include "platform/physics/Body.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"
#include "platform/render/MeshView.h"
#include "platform/render/Scenery.h"
#include "platform/resources/Resources.h"
#include "tests/game/world/city/CityFixture.h"

namespace Game {
namespace {

/// The player's camera with its shipped settings, beside the visible shapes of the houses.
class ViewTest : public CityFixture {
protected:
    // The layer of visible shapes; people collide with simpler ones.
    static constexpr int Seen = 30;

    ViewTest() {
        auto player = World::Current().Copy(*Resources::Current().LoadTemplate("Game/Player"));
        player->FindChild("Hero")->SetActive(false);
        pivot = player->FindChild("Pivot");
        pivot->Find<FollowTransform>()->SetEnabled(false);
        rig = player->FindChild("PlayerFollowCamera")->Find<CameraRig>();
        Pass(0ms);
    }

    static void ShowToRays(const CityThing& thing) {
        auto model = Resources::Current().LoadModel("models/" + thing.model);
        for (auto& part : model->parts) {
            if (!part.mesh) continue;
            auto rest = model->AtRest(part.name);
            auto object = World::Current().CreateInactive(thing.model);
            object->SetLayer(Seen);
            object->SetPosition(thing.at + thing.Rotation() * (rest.position * thing.Scale()));
            object->SetRotation(thing.Rotation() * rest.rotation);
            object->SetLocalScale(thing.Scale());
            auto collider = object->Add<Collider>();
            collider->form = Form::Mesh;
            collider->mesh = part.mesh;
            object->SetActive(true);
        }
    }

    /// Looks in both directions, because a wall may be a sheet with only one side.
    static bool IsBetween(const Vector3& a, const Vector3& b) {
        constexpr LayerMask Look = LayerMask(1) << Seen;
        auto way = Normalized(b - a);
        auto length = (b - a).Length();
        return Physics::Current().Cast({a, way, length}, Look) ||
               Physics::Current().Cast({b, -way, length}, Look);
    }

    static constexpr float Eyes = 1.45f;

    void LookFrom(const Vector3& feet, float yaw) {
        pivot->SetPosition(feet + Vector3{0, Eyes, 0});
        pivot->SetRotation(Quaternion::FromEuler({19, yaw, 0}));
    }

    /// Whether the player is hidden when he stands here and looks in this direction.
    bool IsHidden(const Vector3& feet, float yaw) {
        LookFrom(feet, yaw);
        rig->Cut();
        for (int i = 0; i < 3; ++i) CameraRigs::Current().Update(0.12f);
        return IsOutOfSight();
    }

    /// Looks past his sides, too: behind a post he can still be seen. A camera that is straight above his
    /// head looks ahead over it, so a window sill behind him doesn't matter.
    bool IsOutOfSight() const {
        constexpr float Above = 0.25f, Beside = 0.5f, Over = 0.3f;
        auto eye = rig->Owner().Position();
        auto head = pivot->Position() + Vector3{0, Above, 0};
        if (std::hypot(eye.x - head.x, eye.z - head.z) < Over && eye.y > head.y) return false;
        auto aside = Normalized(Cross({0, 1, 0}, eye - head)) * Beside;
        return IsBetween(eye, head) && IsBetween(eye + aside, head + aside) &&
               IsBetween(eye - aside, head - aside);
    }

    /// Whether the camera is so close that the player becomes transparent, or a wall hides him.
    bool IsLost() const {
        constexpr float Thinned = 1.2f, Middle = 0.95f;
        auto middle = pivot->Position() + Vector3{0, Middle - Eyes, 0};
        return (rig->Owner().Position() - middle).Length() < Thinned || IsOutOfSight();
    }

    /// Turns the view by 180 degrees at its highest speed, at 20 frames per second. The camera may pass close
    /// to him for a quarter of a second.
    bool IsLostByTurning(const Vector3& feet, float yaw, float side) {
        constexpr float Frame = 0.05f, Quickest = 360;  // seconds, degrees per second
        constexpr int Passing = 5;                      // frames for which he may be lost
        int lost = 0;
        if (IsHidden(feet, yaw)) return false;
        for (int frame = 0; frame < 16; ++frame) {
            if (frame < 10) yaw += side * Quickest * Frame;
            LookFrom(feet, yaw);
            CameraRigs::Current().Update(Frame);
            lost = IsLost() ? lost + 1 : 0;
            if (lost > Passing) return true;
        }
        return false;
    }

    static bool IsFree(const Vector3& feet) {
        for (auto height : {0.55f, 1.0f, 1.5f}) {
            if (!Physics::Current().Within(feet + Vector3{0, height, 0}, 0.3f, 1).empty()) return false;
        }
        return true;
    }

    Ref<SceneObject> pivot;
    Ref<CameraRig> rig;
};

/// Checks the front and the back of one house of each kind that has a porch, an awning or balconies.
TEST_F(ViewTest, NoHouseHidesWhoStandsAtIt) {
    std::set<std::string> tried;
    auto things = CityThings::Current();
    for (auto& thing : things->things) {
        auto& kind = things->KindOf(thing);
        auto isHouse = kind.boxes.size() > 1 && kind.boxes[0][1].y > Eyes;
        if (kind.alone || kind.loose || !isHouse || !tried.insert(thing.model).second) continue;
        ShowToRays(thing);
        auto half = kind.boxes[0][1] * 0.5f;
        int views = 0;
        std::string hidden;
        for (auto away : {0.4f, 1.2f}) {
            for (auto along = -half.x; along <= half.x; along += 1.5f) {
                for (auto side : {1.0f, -1.0f}) {
                    Vector3 place{along, 0, side * (half.z + away)};
                    auto feet = thing.at + thing.Rotation() * (place * thing.Scale());
                    auto ground = Physics::Current().Cast({feet + Vector3{0, 1.6f, 0}, {0, -1, 0}, 4}, 1);
                    if (!ground || !IsFree(ground->point)) continue;
                    for (float yaw = 0; yaw < 360; yaw += 90) {
                        ++views;
                        if (!IsHidden(ground->point, yaw + thing.turn)) continue;
                        auto& at = ground->point;
                        hidden += "\n" + std::to_string(at.x) + " " + std::to_string(at.y) + " " +
                                  std::to_string(at.z) + " " + std::to_string(yaw + thing.turn);
                    }
                }
            }
        }
        // From above his head, a cornice hides him in a few views.
        EXPECT_LE(std::ranges::count(hidden, '\n'), views / 25) << thing.model << ", of " << views << hidden;
    }
}

/// The car is parked along the house, towards it and away from it. If the camera is inside a house, that
/// house becomes transparent.
TEST_F(ViewTest, NoHouseHidesTheCarThatStandsAtIt) {
    constexpr float Width = 1.9f, Length = 4.6f, Gap = 0.3f, High = 1;
    auto car = World::Current().CreateInactive("Car");
    car->SetLayer(Layers::ByName("Vehicles"));
    car->Add<Body>()->SetKinematic(true);
    car->Add<Collider>()->size = {Width, 1.4f, Length};
    car->SetActive(true);
    auto eye = World::Current().FindByName("Camera_Vehicle");
    eye->Find<Camera>()->SetEnabled(true);
    eye->Find<CameraFollow>()->SetTarget(car);
    auto isFaded = [](const CityThing& thing) {
        auto& name = thing.name.empty() ? thing.model : thing.name;
        return std::ranges::any_of(Scenery::Current().Meshes(), [&](auto look) {
            return look->isInTheWay && look->Owner().Name() == name;
        });
    };
    std::set<std::string> tried;
    auto things = CityThings::Current();
    int faded = 0;
    for (auto& thing : things->things) {
        auto& kind = things->KindOf(thing);
        if (kind.alone || kind.loose || kind.boxes.empty() || !tried.insert(thing.model).second) continue;
        ShowToRays(thing);
        std::string hidden;
        for (auto side : {1.0f, -1.0f}) {
            for (float yaw = 0; yaw < 360; yaw += 45) {
                auto away = Gap + (std::fmod(yaw, 180) == 90 ? Width : Length) / 2;
                Vector3 place{0, 0, kind.boxes[0][0].z + side * (kind.boxes[0][1].z * 0.5f + away)};
                auto at = thing.at + thing.Rotation() * (place * thing.Scale());
                // Where another part of the thing stands, there is no room for the car.
                auto turn = Quaternion::FromEuler({0, yaw + thing.turn, 0});
                constexpr Vector3 Inner{Width - 0.2f, 0.4f, Length - 0.2f};
                if (!Physics::Current().WithinBox(at + Vector3{0, High, 0}, Inner, turn, 1).empty()) continue;
                car->SetPosition(at + Vector3{0, 0.1f, 0});
                car->SetRotation(turn);
                eye->SetPosition(at + car->Rotation() * Vector3{0, 2, -6});
                Pass(1200ms, 50ms);
                if (!IsBetween(eye->Position(), car->Position() + Vector3{0, High, 0})) continue;
                ++faded;
                if (!isFaded(thing)) hidden += " " + std::to_string(side * yaw);
            }
        }
        EXPECT_EQ(hidden, "") << thing.model;
    }
    EXPECT_GT(faded, 0);
}

/// The player runs along the front and the back of one house of each kind. The posts of its porch may fade,
/// but not the house.
TEST_F(ViewTest, NoHouseVanishesBesideWhoRunsAlongIt) {
    constexpr float Smallest = 5, Chest = 1.2f, Step = 0.5f, Frame = 0.1f;  // metres, seconds
    std::set<std::string> tried;
    auto things = CityThings::Current();
    auto map = Navigation::Current().map;
    auto now = 0.0;
    for (auto& thing : things->things) {
        auto& kind = things->KindOf(thing);
        if (kind.alone || kind.loose || kind.boxes.empty() || kind.boxes[0][1].x < Smallest) continue;
        if (!tried.insert(thing.model).second) continue;
        auto half = kind.boxes[0][1] * 0.5f;
        auto hasVanished = [&](const Vector3& feet) {
            return std::ranges::any_of(Physics::Current().Within(feet, 4, 1), [&](auto solid) {
                auto looks = City::Ins->Get()->LooksOf(solid->Owner());
                auto& name = thing.name.empty() ? thing.model : thing.name;
                return !looks.empty() && looks[0]->isInTheWay && looks[0]->Owner().Name() == name;
            });
        };
        int looks = 0, vanished = 0;
        auto run = [&](float away, float side, float to) {
            Vector3 begin{-half.x * to, 0, kind.boxes[0][0].z + side * (half.z + away)};
            auto ahead = thing.Rotation() * Vector3{to, 0, 0};
            auto spot = map->Nearest(thing.at + thing.Rotation() * (begin * thing.Scale()), 1);
            ClearSight sight;
            for (float gone = 0; spot && gone < 2 * half.x + 4; gone += Step) {
                LookFrom(spot->place, thing.turn + to * 90);
                if (gone == 0) rig->Cut();
                CameraRigs::Current().Update(Frame);
                sight.Keep(rig->Owner().Position(), spot->place + Vector3{0, Chest, 0}, nullptr, ++now);
                ++looks, vanished += hasVanished(spot->place);
                spot = map->Walk(*spot, spot->place + ahead * Step);
            }
            sight.End();
        };
        for (auto away : {0.4f, 1.5f, 2.2f}) {
            for (auto side : {1.0f, -1.0f}) run(away, side, 1), run(away, side, -1);
        }
        EXPECT_EQ(vanished, 0) << thing.model << ", of " << looks;
    }
}

TEST_F(ViewTest, NobodyIsLostAtAWallByAQuickTurn) {
    constexpr float Away = 0.4f;
    std::set<std::string> tried;
    int turns = 0, lost = 0;
    auto things = CityThings::Current();
    for (auto& thing : things->things) {
        auto& kind = things->KindOf(thing);
        if (kind.alone || kind.loose || kind.boxes.empty() || !tried.insert(thing.model).second) continue;
        ShowToRays(thing);
        for (auto side : {1.0f, -1.0f}) {
            Vector3 place{0, 0, kind.boxes[0][0].z + side * (kind.boxes[0][1].z * 0.5f + Away)};
            auto feet = thing.at + thing.Rotation() * (place * thing.Scale());
            auto ground = Physics::Current().Cast({feet + Vector3{0, 1.6f, 0}, {0, -1, 0}, 4}, 1);
            if (!ground || !IsFree(ground->point)) continue;
            for (float yaw = 0; yaw < 360; yaw += 60) {
                for (auto to : {1.0f, -1.0f})
                    ++turns, lost += IsLostByTurning(ground->point, yaw + thing.turn, to);
            }
        }
    }
    EXPECT_LE(lost, turns / 50) << "of " << turns;  // beside a kiosk, its canopy leaves the camera no room
}

/// The player walks through the arcade, along its shops.
TEST_F(ViewTest, NobodyIsLostInAnArcade) {
    constexpr float HalfWide = 8, HalfDeep = 7;  // metres, including the pavement in front
    auto things = CityThings::Current();
    auto arcade = std::ranges::find(things->things, "arcade", &CityThing::model);
    ASSERT_NE(arcade, things->things.end());
    ShowToRays(*arcade);
    int views = 0;
    std::string hidden;
    for (float x = -HalfWide; x <= HalfWide; x += 0.8f) {
        for (float z = -HalfDeep; z <= HalfDeep; z += 0.8f) {
            auto feet = arcade->at + arcade->Rotation() * Vector3{x, 0, z};
            auto ground = Physics::Current().Cast({feet + Vector3{0, 1.6f, 0}, {0, -1, 0}, 4}, 1);
            if (!ground || !IsFree(ground->point)) continue;
            for (float yaw = 0; yaw < 360; yaw += 45) {
                ++views;
                if (IsHidden(ground->point, yaw + arcade->turn))
                    hidden += "\n" + std::to_string(x) + " " + std::to_string(z) + " " + std::to_string(yaw);
            }
        }
    }
    EXPECT_GT(views, 500);
    EXPECT_EQ(hidden, "") << "of " << views;
}

}  // namespace
}  // namespace Game
