#include <random>

#include "game/world/controls/CameraManager.h"
#include "game/world/controls/GameInput.h"
#include "game/world/people/Player.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"
#include "platform/resources/Resources.h"
#include "tests/game/world/city/CityFixture.h"

namespace Game {
namespace {

/// A button that is pressed after the player's own OnFrame() has run, as with most controls.
class LateButton : public Component {
public:
    bool isHeld = false;
    void OnFrame() override { GameInput::Ins->Get()->ChangelAimInput(isHeld); }
};

/// A player who turns by the keys beside walls, in corners and between houses.
class TurningTest : public CityFixture {
protected:
    static constexpr auto Frame = 50ms;  // a slow frame rate: the view must follow there, too

    TurningTest() {
        input = World::Current().Create("Input")->Add<GameInput>();
        World::Current().Copy(*Resources::Current().LoadTemplate("Game/Player"))->SetActive(true);
        Pass(100ms);
    }

    void Pass(std::chrono::milliseconds duration) {
        for (; duration > 0ms; duration -= Frame) {
            CityFixture::Pass(Frame, Frame);
            if (isWatching) Watch();
        }
    }

    static float Heading(const SceneObject& object) {
        auto ahead = object.Rotation() * Vector3{0, 0, 1};
        return std::atan2(ahead.x, ahead.z) / DegreesToRadians;
    }
    static float Between(float from, float to) { return std::remainder(to - from, 360.0f); }
    static SceneObject& Body() { return Player::Instance->Get()->Owner(); }
    static SceneObject& Eye() { return CameraManager::Ins->Get()->playerCamera->Owner(); }

    struct Counts {
        int turns = 0, undone = 0, late = 0, stuck = 0, leaps = 0, hidden = 0;
        std::string where;
    };
    struct Look {
        float body, view;
    };

    void Watch() {
        looks.push_back({Heading(Body()), Heading(Eye())});
        // Metres: the chest's height and the camera's least distance.
        constexpr float Chest = 1.2f, Closest = 0.7f;
        // How long he may be hidden, while the camera passes behind him from side to side.
        constexpr auto Passing = 400ms;
        auto chest = Body().Position() + Vector3{0, Chest, 0}, way = Eye().Position() - chest;
        auto isBehindWall = [&](const Collider& collider) {
            auto size = collider.WorldExtent().Size();
            return !collider.AttachedTo() && std::max(size.x, size.z) > 1;
        };
        auto wall = Physics::Current().CastBall({chest, Normalized(way), way.Length()}, 0.05f, 1,
                                                Movers::Skip, isBehindWall);
        hidden = wall || way.Length() < Closest ? hidden + Frame : 0ms;
        isHidden |= hidden > Passing;
    }

    void Press(Vector2 keys, std::chrono::milliseconds duration) {
        input->ChangelMoveInput(keys);
        Pass(duration);
    }

    /// Returns two faults: whether the view stood still while he turned, for longer than his back
    /// needs to pass a wall, and whether it turned much further than he did.
    std::pair<bool, bool> Judge() const {
        bool isStuck = false, isLeaping = false;
        for (size_t i = 0; i + 20 < looks.size(); ++i) {
            auto body = std::abs(Between(looks[i].body, looks[i + 20].body));
            auto view = std::abs(Between(looks[i].view, looks[i + 20].view));
            isStuck |= body > 80 && view < 10;
        }
        for (size_t i = 0; i + 4 < looks.size(); ++i)
            isLeaping |= std::abs(Between(looks[i].view, looks[i + 4].view)) > 130;
        return {isStuck, isLeaping};
    }

    void Turn(const Vector3& feet, float yaw, Vector2 keys, std::chrono::milliseconds held, Counts& counts) {
        isWatching = false;
        input->ChangelMoveInput({});
        Player::Instance->Get()->Teleport(feet);
        Body().SetRotation(Quaternion::FromEuler({0, yaw, 0}));
        Pass(1s);
        looks.clear();
        isHidden = false;
        hidden = 0ms;
        isWatching = true;
        Press(keys, held);
        Press({}, 500ms);
        auto body = Heading(Body());
        auto back = Body().Rotation() * Vector3{0, 0, -1};
        auto eyes = Body().Position() + Vector3{0, 1.45f, 0};
        auto isRoomBehind = !Physics::Current().CastBall({eyes, back, 4.5f}, 0.25f, 1);
        auto isLate = isRoomBehind && std::abs(Between(body, Heading(Eye()))) > 30;
        auto [isStuck, isLeaping] = Judge();
        Press({0, 1}, 400ms);
        auto isUndone = std::abs(Between(body, Heading(Body()))) > 25;
        isWatching = false;
        ++counts.turns;
        counts.undone += isUndone;
        counts.late += isLate;
        counts.stuck += isStuck;
        counts.leaps += isLeaping;
        counts.hidden += isHidden;
        if (isUndone || isLate || isLeaping || isHidden || isStuck)
            counts.where += "\n" + std::to_string(feet.x) + " " + std::to_string(feet.y) + " " +
                            std::to_string(feet.z) + " yaw " + std::to_string(yaw) + " keys " +
                            std::to_string(int(keys.x)) + std::to_string(int(keys.y)) + " ms " +
                            std::to_string(held.count()) + (isUndone ? " undone" : "") +
                            (isLate ? " late" : "") + (isStuck ? " stuck" : "") + (isLeaping ? " leap" : "") +
                            (isHidden ? " hidden" : "");
    }

    static bool IsFree(const Vector3& feet) {
        for (auto height : {0.55f, 1.0f, 1.5f}) {
            if (!Physics::Current().Within(feet + Vector3{0, height, 0}, 0.3f, 1).empty()) return false;
        }
        return true;
    }
    /// The number of directions, out of eight, that a wall blocks.
    static int Walls(const Vector3& feet) {
        int walls = 0;
        for (float yaw = 0; yaw < 360; yaw += 45) {
            auto way = Quaternion::FromEuler({0, yaw, 0}) * Vector3{0, 0, 1};
            walls += bool(Physics::Current().Cast({feet + Vector3{0, 1.4f, 0}, way, 1.5f}, 1));
        }
        return walls;
    }

    std::vector<Vector3> FindPlaces(size_t count, int fewest, int most) {
        std::mt19937 chance(7);
        std::vector<Vector3> places;
        auto things = CityThings::Current();
        while (places.size() < count) {
            auto& thing = things->things[chance() % things->things.size()];
            auto& kind = things->KindOf(thing);
            if (kind.loose || kind.rooted > 0 || kind.boxes.empty()) continue;
            auto half = kind.boxes[0][1] * 0.5f;
            if (std::min(half.x, half.z) < 1.5f || half.y < 1) continue;
            auto part = [&] { return static_cast<float>(chance() % 1000) / 1000; };
            auto along = 2 * part() - 1, away = 0.35f + 1.2f * part();
            auto isFront = chance() % 2 == 0;
            auto side = chance() % 2 == 0 ? 1.0f : -1.0f;
            auto& middle = kind.boxes[0][0];
            auto at = isFront ? Vector3{middle.x + along * half.x, 0, middle.z + side * (half.z + away)}
                              : Vector3{middle.x + side * (half.x + away), 0, middle.z + along * half.z};
            auto feet = thing.at + thing.Rotation() * (at * thing.Scale());
            auto ground = Physics::Current().Cast({feet + Vector3{0, 1.6f, 0}, {0, -1, 0}, 4}, 1);
            if (!ground || ground->point.y < 0.05f || !IsFree(ground->point)) continue;
            auto walls = Walls(ground->point);
            if (walls >= fewest && walls <= most) places.push_back(ground->point);
        }
        return places;
    }

    GameInput* input;
    std::vector<Look> looks;
    bool isWatching = false, isHidden = false;
    std::chrono::milliseconds hidden{0};  ///< how long the player has been out of sight
};

/// To check more places and print what went wrong at each:
/// PLACES=100 build/dev/tests/game/world/city/game_city_tests --gtest_filter=TurningTest.*
TEST_F(TurningTest, HeGoesWhereTheKeysHaveTurnedHim) {
    auto wanted = std::getenv("PLACES");
    auto count = wanted ? std::atoi(wanted) : 6;
    struct Kind {
        const char* name;
        int fewest, most;  ///< how many of eight directions a wall blocks
    };
    for (auto [name, fewest, most] : {Kind{"wall", 1, 3}, Kind{"corner", 4, 5}, Kind{"nook", 6, 8}}) {
        Counts counts;
        std::mt19937 chance(3);
        for (auto& feet : FindPlaces(count, fewest, most)) {
            for (auto [keys, held] : {std::pair{Vector2{1, 0}, 400ms}, std::pair{Vector2{-1, 0}, 800ms},
                                      std::pair{Vector2{1, 0}, 1500ms}, std::pair{Vector2{1, 1}, 700ms},
                                      std::pair{Vector2{-1, 1}, 1000ms}})
                Turn(feet, static_cast<float>(chance() % 360), keys, held, counts);
        }
        if (wanted) {
            std::cout << name << ": " << counts.turns << " turns, undone " << counts.undone << ", late "
                      << counts.late << ", stuck " << counts.stuck << ", leaps " << counts.leaps
                      << ", hidden " << counts.hidden << counts.where << "\n";
        }
        EXPECT_EQ(counts.undone, 0) << name << counts.where;
        // Between walls on three sides there isn't always a place for the camera.
        EXPECT_LE(counts.stuck, counts.turns / 10) << name << counts.where;
        EXPECT_LE(counts.hidden, counts.turns / 10) << name << counts.where;
        EXPECT_EQ(counts.leaps, 0) << name << counts.where;
    }
}

/// A wall behind the player may raise the camera and push it closer to him, but it must not turn the view
/// aside.
TEST_F(TurningTest, TheViewTurnsAsFarAsItIsDragged) {
    constexpr float Most = 15, Steepest = 30;  // degrees that the view turns per frame; degrees downwards
    auto ahead = [] { return Eye().Rotation() * Vector3{0, 0, 1}; };
    for (auto [fewest, most] : {std::pair{1, 3}, std::pair{4, 5}, std::pair{6, 8}}) {
        for (auto& feet : FindPlaces(6, fewest, most)) {
            SCOPED_TRACE(std::to_string(feet.x) + " " + std::to_string(feet.y) + " " +
                         std::to_string(feet.z));
            Player::Instance->Get()->Teleport(feet);
            Pass(1s);
            auto turned = 0.0f;
            for (int frame = 0; frame < 30; ++frame) {
                auto before = ahead();
                auto heading = Heading(Eye());
                if (frame < 20) input->MoveLook({0.05f, 0});
                Pass(Frame);
                turned += Between(heading, Heading(Eye()));
                EXPECT_LT(std::acos(std::min(Dot(before, ahead()), 1.0f)) / DegreesToRadians, Most) << frame;
            }
            EXPECT_NEAR(turned, 180, 5);
            EXPECT_GT(ahead().y, -std::sin(Steepest * DegreesToRadians));
        }
    }
}

/// A wall on the player's right leaves the camera no room behind his right shoulder. The player must stay
/// visible when the view is dragged along this wall.
TEST_F(TurningTest, HeIsSeenWhenTheViewIsDraggedAlongAWall) {
    constexpr float Near = 2;  // metres; a camera this far from him shows him as usual
    Player::Instance->Get()->Teleport({310.3f, 0.17f, 39});
    Body().SetRotation({});
    Press({0, 1}, 500ms);  // up to the wall
    Press({}, 1s);
    for (auto [dragged, heading] : {std::pair{-90.0f, -90.0f}, std::pair{-20.0f, -110.0f}}) {
        input->MoveLook({dragged / 180, 0});
        Pass(1s);
        EXPECT_NEAR(Between(Heading(Eye()), heading), 0, 2);
        EXPECT_GT((Eye().Position() - Body().Position()).Length(), Near) << heading;
    }
}

TEST_F(TurningTest, TheViewGlidesAsAimingBeginsAndEnds) {
    constexpr float Most = 2.5f;  // degrees per frame
    Player::Instance->Get()->Teleport({18, 0.15f, 3});
    auto button = World::Current().Create("Button")->Add<LateButton>();
    Pass(1s);
    auto ahead = [] { return Eye().Rotation() * Vector3{0, 0, 1}; };
    for (auto isAiming : {true, false}) {
        button->isHeld = isAiming;
        auto begin = Eye().Position();
        for (int frame = 0; frame < 50; ++frame) {
            auto before = ahead();
            CityFixture::Pass(20ms);
            auto turned = std::acos(std::min(Dot(before, ahead()), 1.0f)) / DegreesToRadians;
            EXPECT_LT(turned, Most) << "frame " << frame << (isAiming ? " of aiming" : " after aiming");
        }
        EXPECT_GT((Eye().Position() - begin).Length(), 1);
    }
}

}  // namespace
}  // namespace Game
