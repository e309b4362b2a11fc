#include <cstdlib>
#include <filesystem>

#include "game/world/vehicles/DamageHandler.h"
#include "platform/core/Text.h"
#include "platform/desktop/Window.h"
#include "platform/device/Screen.h"
#include "platform/files/Files.h"
#include "platform/physics/Body.h"
#include "platform/render/Camera.h"
#include "platform/render/MeshView.h"
#include "platform/resources/Resources.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

constexpr Vector3 Front{0, 0, 1}, Back{0, 0, -1}, Right{1, 0, 0};

/// Vehicles run into things on an empty plain. CRASH_PICTURES=FOLDER saves pictures of the side that was hit,
/// seen from 5 m away.
class CrashTest : public TownTest {
protected:
    void SetUp() override {
        Copy("Game/Sun", {});
        Place({0, -0.5f, 0}, {400, 1, 400});
        auto folder = std::getenv("CRASH_PICTURES");
        if (!folder) return;
        pictures = folder;
        std::filesystem::create_directories(folder);
        camera = World::Current().Create("Camera")->Add<Camera>();
        camera->fieldOfView = 40;
        Screen::Current().Resize(600, 400, {0, 0, 600, 400});
        window = std::make_unique<Window>(app, "Crash", Window::Place::Offscreen);
    }

    SceneObject* Copy(const std::string& path, const Vector3& at, float heading = 0) {
        auto copy = World::Current().Copy(*Resources::Current().LoadTemplate(path));
        copy->SetPosition(at);
        copy->SetRotation(Quaternion::AngleAxis(heading, {0, 1, 0}));
        copy->SetActive(true);
        return copy;
    }
    SceneObject* Place(const Vector3& at, const Vector3& size) {
        auto thing = World::Current().CreateInactive("Thing");
        thing->SetPosition(at);
        thing->SetLocalScale(size);
        thing->Add<Collider>();
        thing->Add<MeshView>()->color = {0.4f, 0.5f, 0.3f, 1};
        thing->SetActive(true);
        return thing;
    }

    /// What is visible of a vehicle from one side, on a grid of 5 cm.
    struct Sight {
        static constexpr int Width = 200, Height = 70;
        std::vector<float> distance = std::vector<float>(Width * Height, 100);  ///< metres from a plane
        std::vector<bool> isWheel = std::vector<bool>(Width * Height);
        std::vector<bool> isDark = isWheel;  ///< for example a bumper or a beam
    };
    static Sight LookAt(const SceneObject& car, const Vector3& side) {
        constexpr float Step = 0.05f;
        Sight sight;
        auto toCar = car.ToWorld().Inverse();
        for (auto view : car.FindAllBelow<MeshView>()) {
            auto pose = toCar * view->Owner().ToWorld();
            auto& mesh = *view->Shown();
            for (size_t at = 0; at + 2 < mesh.indices.size(); at += 3) {
                Vector3 corners[3];  // on the grid; z is the distance
                for (int i = 0; i < 3; ++i) {
                    auto place = pose.Apply(mesh.vertices[mesh.indices[at + i]].position);
                    auto across = Dot(place, {side.z, 0, -side.x});
                    corners[i] = {across / Step + Sight::Width / 2, place.y / Step, 10 - Dot(place, side)};
                }
                auto color = view->MaterialAt(mesh.vertices[mesh.indices[at]].material)->color;
                auto isDark = std::max({color.red, color.green, color.blue}) < 0.3f;
                Draw(sight, corners, view->Owner().Tag() == "Wheel", isDark);
            }
        }
        return sight;
    }
    static void Draw(Sight& sight, const Vector3 (&p)[3], bool isWheel, bool isDark) {
        auto area = [](auto& a, auto& b, auto& c) {
            return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        };
        auto whole = area(p[0], p[1], p[2]);
        if (std::abs(whole) < 1e-6f) return;
        auto [left, right] = std::minmax({p[0].x, p[1].x, p[2].x});
        auto [low, high] = std::minmax({p[0].y, p[1].y, p[2].y});
        for (int y = std::max(0, int(std::ceil(low))); y < std::min<int>(Sight::Height, high + 1); ++y) {
            for (int x = std::max(0, int(std::ceil(left))); x < std::min<int>(Sight::Width, right + 1); ++x) {
                Vector3 point{float(x), float(y), 0};
                float shares[]{area(p[1], p[2], point) / whole, area(p[2], p[0], point) / whole,
                               area(p[0], p[1], point) / whole};
                if (std::ranges::min(shares) < 0) continue;
                auto distance = shares[0] * p[0].z + shares[1] * p[1].z + shares[2] * p[2].z;
                auto at = y * Sight::Width + x;
                if (distance >= sight.distance[at]) continue;
                sight.distance[at] = distance;
                sight.isWheel[at] = isWheel;
                sight.isDark[at] = isDark;
            }
        }
    }

    struct Damage {
        float depth = 0, area = 0;  ///< metres and square metres of the dent
        float bright = 0;           ///< square metres of the dent in paint, where one sees it from afar
        float bared = 0;            ///< square metres of wheels that were hidden before
    };
    /// Measures the dents on one side, and repairs the vehicle for this.
    Damage Measure(SceneObject& car, const Vector3& side) {
        constexpr float Visible = 0.03f, Cell = 0.05f * 0.05f;
        constexpr float Gap = 0.7f;  // no dent is deeper: something farther away is seen through a window
        auto dented = LookAt(car, side);
        car.Find<DamageHandler>()->Repair();
        auto whole = LookAt(car, side);
        Damage damage;
        for (size_t at = 0; at < whole.distance.size(); ++at) {
            auto depth = dented.distance[at] - whole.distance[at];
            if (dented.isWheel[at] && !whole.isWheel[at]) damage.bared += Cell;
            if (dented.isWheel[at] || whole.isWheel[at] || depth < Visible || depth > Gap) continue;
            damage.depth = std::max(damage.depth, depth);
            damage.area += Cell;
            if (!whole.isDark[at]) damage.bright += Cell;
        }
        return damage;
    }

    void Photograph(const SceneObject& car, const Vector3& side, const std::string& name) {
        if (!window) return;
        auto size = car.Find<Collider>()->size * 0.5f;
        auto edge = side * std::abs(Dot(size, side)) + Vector3{0, 0.6f, 0};
        auto from = car.ToWorld().Apply(edge + side * 4.5f + Vector3{side.z * 1.5f, 1.6f, -side.x * 1.5f});
        camera->Owner().SetPosition(from);
        camera->Owner().SetRotation(Quaternion::LookAlong(car.ToWorld().Apply(edge) - from));
        window->Draw();
        Files::Write(Format("{0}/{1}.png", pictures, name), window->LastFrame()->EncodePng());
    }

    std::string pictures;
    WeakRef<Camera> camera;
    std::unique_ptr<Window> window;
};

TEST_F(CrashTest, LeavesADentOnTheSideThatWasHit) {
    struct Case {
        const char* name;
        Vector3 side;  ///< of the vehicle, which drives or slides that way
        Vector3 size;  ///< of the obstacle; 0: a parked car, hit at its side
        bool isAtWheel = false;
    };
    for (auto kind : {"Sedan", "Taxi", "Hatchback", "Pickup", "Offroad", "Van", "Sports", "Police",
                      "Delivery", "Ambulance", "Bus", "FireEngine", "Scooter"}) {
        for (auto& [name, side, size, isAtWheel] : {Case{"wall", Front, {6, 3, 1}},
                                                    {"wall behind", Back, {6, 3, 1}},
                                                    {"wall beside", Right, {1, 3, 20}},
                                                    {"post", Right, {0.3f, 3, 0.3f}},
                                                    {"post at wheel", Right, {0.3f, 3, 0.3f}, true},
                                                    {"car", Front, {}}}) {
            float depthBefore = 0;
            for (auto speed : {30, 40, 90}) {
                SCOPED_TRACE(Format("{0} against {1} at {2} km/h", kind, name, int32_t(speed)));
                auto car = Copy(std::string("Game/Vehicles/") + kind, {0, 0.1f, 0});
                Pass(600ms);
                Photograph(*car, side, Format("{0} {1} new", kind, name));
                auto isCar = size == Vector3();
                auto isSmall = std::string_view(kind) == "Scooter";
                // Metres. The tyres slow down a vehicle that slides sideways: over 1.2 m, from 30 km/h to 11.
                // A scooter would stop before it reaches a post.
                auto gap = isSmall && speed == 30 ? 0.3f : 1.2f;
                auto away = std::abs(Dot(car->Find<Collider>()->size + size, side)) / 2 + gap;
                auto along = isAtWheel ? car->FindChild("wheel_fr")->LocalPosition().z : 0;
                auto other = isCar ? Copy("Game/Vehicles/Sedan", side * (away + 1), 90)
                                   : Place(side * away + Vector3{0, 1.5f, along}, size);
                Pass(500ms);
                car->Find<Body>()->SetVelocity(side * (static_cast<float>(speed) / 3.6f));
                Pass(1s);
                other->SetPosition(other->Position() + Vector3{0, 0, 60});
                car->SetPosition({0, 0.1f, 0});
                car->SetRotation({});
                car->Find<Body>()->SetVelocity({});
                car->Find<Body>()->SetTurning({});
                Pass(20ms);
                Photograph(*car, side, Format("{0} {1} {2}", kind, name, int32_t(speed)));
                auto damage = Measure(*car, side);
                EXPECT_GT(damage.depth, isSmall ? 0.04f : 0.06f);
                EXPECT_GT(damage.area, isSmall ? 0.005f : 0.045f);
                EXPECT_GT(damage.bright, isSmall ? 0.005f : 0.035f);
                EXPECT_LT(damage.bared, 0.01f);
                if (speed != 30 && !isSmall) {  // 40 km/h bend a slim scooter fully
                    EXPECT_GT(damage.depth, depthBefore);
                    depthBefore = damage.depth;
                }
                if (isCar) {
                    EXPECT_GT(Measure(*other, Right).area, 0.1f);
                }
                car->DestroyNow();
                other->DestroyNow();
            }
        }
    }
}

}  // namespace
}  // namespace Game
