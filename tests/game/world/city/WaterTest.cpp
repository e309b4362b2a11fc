#include <iostream>

#include "game/world/controls/GameInput.h"
#include "game/world/people/Player.h"
#include "platform/navigation/Navigation.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"
#include "platform/resources/Resources.h"
#include "tests/game/world/city/CityFixture.h"

namespace Game {
namespace {

/// The waters of the city, with the player in them.
class WaterTest : public CityFixture {
protected:
    WaterTest() {
        input = World::Current().Create("Input")->Add<GameInput>();
        hero = World::Current().Copy(*Resources::Current().LoadTemplate("People/Hero"));
        Pass(100ms);
    }

    static std::optional<Vector3> GroundAt(float x, float z) {
        auto hit = Physics::Current().CastBall({{x, 12, z}, {0, -1, 0}, 20}, 0.3f, 1);
        return hit && hit->normal.y > 0.7f ? std::optional(hit->point) : std::nullopt;
    }
    static bool IsWet(const Vector3& place) { return place.y < City::WaterAt(place) - 0.2f; }

    /// Finds the nearest dry place within a few metres.
    static std::optional<Vector3> FindShore(const Vector3& wet) {
        for (auto away = 1.0f; away < 6; away += 0.5f) {
            for (int turn = 0; turn < 360; turn += 15) {
                auto way = Quaternion::FromEuler({0, static_cast<float>(turn), 0}) * Vector3{0, 0, away};
                auto dry = GroundAt(wet.x + way.x, wet.z + way.z);
                if (dry && dry->y > City::WaterAt(*dry) && dry->y < 1) return dry;
            }
        }
        return {};
    }

    /// Whether the place lies within the city's border, which nobody can cross.
    static bool IsInReach(const Vector3& place) {
        constexpr float Far = 2000;
        auto border = LayerMask(1) << Layers::ByName("Border");
        return Physics::Current().CastAll({place, {0, 0, 1}, Far}, border).size() % 2 == 1;
    }

    bool ComesOut(const Vector3& from, const Vector3& to) {
        auto& who = *hero->Find<Player>();
        input->ChangelMoveInput({});
        who.Teleport(from);
        hero->SetRotation(Quaternion::LookAlong({to.x - from.x, 0, to.z - from.z}));
        input->ChangelMoveInput({0, 1});
        for (int i = 0; i < 80; ++i) {
            Pass(100ms);
            auto at = hero->Position();
            if (at.y > City::WaterAt(at) + 0.2f) return true;
        }
        return false;
    }

    Ref<GameInput> input;
    Ref<SceneObject> hero;
};

/// SHORES=10 checks the shores every ten metres. Otherwise only the pond, a quay, the river, the beach
/// and two pools are checked.
TEST_F(WaterTest, OneComesOutOfEveryWater) {
    std::vector<Vector3> places{{312, 0, 310},  {-226, 0, 231}, {-220, 0, -100},  {60, 0, -202},
                                {280, 0, -220}, {-187, 0, 130}, {209.4f, 0, 393}, {-17.7f, 0, 196.6f}};
    auto asked = std::getenv("SHORES");
    if (asked) {
        auto step = static_cast<float>(std::atof(asked));
        places.clear();
        for (auto x = -380.0f; x < 560; x += step) {
            for (auto z = -560.0f; z < 560; z += step) places.push_back({x, 0, z});
        }
    }
    int tried = 0;
    for (auto& place : places) {
        auto ground = GroundAt(place.x, place.z);
        if (!ground || !IsWet(*ground) || !IsInReach(*ground)) continue;
        auto shore = FindShore(*ground);
        if (!shore) continue;
        ++tried;
        EXPECT_TRUE(ComesOut(*ground, *shore))
            << ground->x << ' ' << ground->y << ' ' << ground->z << " to " << shore->x << ' ' << shore->z
            << " is at " << hero->Position().x << ' ' << hero->Position().y << ' ' << hero->Position().z;
    }
    EXPECT_GE(tried, 7);
    std::cout << tried << " shores\n";
}

/// Below a bridge the river has banks, too, and one can't climb them, because the bridge is in the way.
TEST_F(WaterTest, NobodyWadesFromTheRiverToBelowTheStreets) {
    constexpr float Bank = 15, Bed = -1.4f;
    for (auto& middle : {Vector3{-158, Bed, -186}, {107, Bed, -188}}) {
        for (auto yaw : {0.0f, 180.0f}) {
            input->ChangelMoveInput({});
            hero->Find<Player>()->Teleport(middle + Vector3{0, 0.1f, 0});
            hero->SetRotation(Quaternion::FromEuler({0, yaw, 0}));
            Pass(500ms);
            input->ChangelMoveInput({0, 1});
            Pass(7s);
            auto way = hero->Position() - middle;
            EXPECT_LT(std::abs(way.z), Bank) << middle.x << ' ' << yaw;
            EXPECT_NEAR(way.y, 0, 0.1f) << middle.x << ' ' << yaw;
        }
    }
}

/// Whoever lets go of the key while he climbs out of the river lands on the narrow ledge outside of its
/// railing.
TEST_F(WaterTest, ARailingIsClimbedOnlyFromTheWater) {
    constexpr Vector3 Ledge{-66.5f, 0.17f, -202.65f};
    const auto inland = Normalized({-0.037f, 0, -1});
    // Lets him run for two seconds from a place `from` metres inland of the ledge. Returns how far inland of
    // it he is then.
    auto run = [&](float from, float yaw) {
        input->ChangelMoveInput({});
        hero->Find<Player>()->Teleport(Ledge + inland * from);
        hero->SetRotation(Quaternion::FromEuler({0, yaw, 0}));
        Pass(500ms);
        input->ChangelMoveInput({0, 1});
        Pass(2s);
        return Dot(hero->Position() - Ledge, inland);
    };
    constexpr float Behind = 0.7f;  // metres from the ledge to the land behind the railing
    for (auto aside : {0.0f, 52.0f, -52.0f}) {
        EXPECT_GT(run(0, 180 + aside), Behind) << aside;
        EXPECT_GT(run(2, aside), Behind) << aside << " from the land";
    }
    auto build = [&](float at, float height) {
        auto wall = World::Current().CreateInactive("Wall");
        wall->SetPosition(Ledge + inland * at + Vector3{0, height / 2, 0});
        wall->Add<Collider>()->size = {9, height, 0.1f};
        wall->SetActive(true);
    };
    build(4, 1);
    EXPECT_LT(run(2, 180), 4) << "over a low wall without water behind him";
    build(0.4f, 1.5f);
    EXPECT_LT(run(0, 180), Behind) << "over a wall that is higher than a railing";
}

TEST_F(WaterTest, TheSurfLiesOnTheSea) {
    constexpr float Least = 0.02f;  // metres: surfaces that are closer flicker
    auto surf = Resources::Current().LoadModel("city/surf");
    ASSERT_TRUE(surf);
    auto part = surf->Find("surf");
    ASSERT_TRUE(part && part->mesh);
    for (auto& vertex : part->mesh->vertices) {
        EXPECT_GT(part->position.y + vertex.position.y, CityMap::Current().water + Least);
    }
}

TEST_F(WaterTest, NoWayLeadsThroughWater) {
    auto& map = *Navigation::Current().map;
    int wet = 0;
    for (auto x = -380.0f; x < 560; x += 7) {
        for (auto z = -560.0f; z < 560; z += 7) {
            auto found = map.Nearest({x, 0, z}, 2);
            if (found && IsWet(found->place) && ++wet < 5)
                ADD_FAILURE() << found->place.x << ' ' << found->place.z;
        }
    }
}

}  // namespace
}  // namespace Game
