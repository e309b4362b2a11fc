#include <cstdlib>
#include <malloc.h>
#include <optional>
#include <random>

#include "game/base/FindWindow.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/hud/KestrowManager.h"
#include "game/shell/stores/GunStoreWindow.h"
#include "game/world/bots/TrafficController.h"
#include "game/world/city/CityMap.h"
#include "game/world/controls/GameInput.h"
#include "game/world/controls/UIVirtualJoystick.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleEnter.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/canvas/Button.h"
#include "platform/canvas/EventSystem.h"
#include "platform/canvas/MiddleOf.h"
#include "platform/canvas/Rectangle.h"
#include "platform/navigation/Navigation.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

/// A player who looks for a vehicle first, then walks, fights, gets into cars, crashes them and jumps
/// out at random. He has a finger on the joystick and uses keys for the rest. Every problem that he runs
/// into is a fault of the game.
///
///     PLAY_MINUTES=10 PLAY_SEED=7 build/dev/tests/game/play/game_play_tests --gtest_filter=*Town
class RandomPlayTest : public TownTest, public testing::WithParamInterface<std::string> {
protected:
    static int Setting(const char* name, int usual) {
        auto text = std::getenv(name);
        return text ? std::atoi(text) : usual;
    }
    float Seconds() const { return static_cast<float>(Clock::Current().Time()); }
    bool Chance(int of) { return chance() % static_cast<unsigned>(of) == 0; }

    static Player* Me() {
        auto player = Player::Instance->Get();
        return player && player->Owner().IsActive() ? player : nullptr;
    }
    static bool IsAlive() { return Me() && Me()->healthModule->currentHealth > 0; }

    // What the player does

    void Play();
    bool HasToAnswer();
    void Walk(Player& player);
    static Vector3 PointAhead(const SceneObject& car);
    void Drive(const SceneObject& car);
    static void GetOut();
    void PickGoal(const Vector3& place);
    const VehicleEnter* NearestFree(const Vector3& place) const;
    static Vector3 NextCorner(const Vector3& from, const Vector3& to);
    void HoldStick(Vector2 way);
    void Hold(Key key, bool isDown);
    void LetGo();
    void Suffer(Player& player);
    void BeginAnew();
    void EndOnFoot();

    // What must not happen

    void Look();
    static std::string FindBrokenPose();
    static std::string FindLost();
    static size_t CountComponents();
    bool HasStood(float seconds) const;
    bool IsWhereHeLeft(const Vector3& place) const { return leftAt && (*leftAt - place).Length() < 6; }
    void LookWhetherStuck(const Vector3& place);
    void LookWhetherHeld();
    void LookAtGrowth();

    std::mt19937 chance{static_cast<unsigned>(Setting("PLAY_SEED", 2))};
    Vector3 goal;
    /// Where he left his last vehicle, which may be stuck there.
    std::optional<Vector3> leftAt;
    float newGoalAt = 0, needsCarAt = 0, backUntil = 0, deadSince = -1;
    bool isTouching = false, wasDriving = false;
    int rides = 0, deaths = 0;
    int answering = 0;                           ///< fifths of a second since he was last free to play
    std::map<std::string, int> answered;         ///< fifths of a second spent on each window
    std::vector<std::pair<float, Vector3>> way;  ///< time and place, for the last half minute
    std::vector<size_t> memory, components;      ///< bytes and components in use, measured once a minute
};

void RandomPlayTest::Hold(Key key, bool isDown) {
    auto& keys = Input::Current();
    if (isDown != keys.IsDown(key)) isDown ? keys.Press(key) : keys.Release(key);
}

/// Moves by a thumb on the joystick, or by keys while the screen shows no joystick.
void RandomPlayTest::HoldStick(Vector2 direction) {
    constexpr int Thumb = 1;
    auto window = FindWindow<GameplayWindow>();
    auto stick = direction == Vector2() || !window ? nullptr : window->Owner().FindBelow<UIVirtualJoystick>();
    auto keyed = stick ? Vector2() : direction;
    Hold(Key::Up, keyed.y > 0);
    Hold(Key::Left, keyed.x < -0.3f);
    Hold(Key::Right, keyed.x > 0.3f);
    auto& input = Input::Current();
    // A control that was hidden while the thumb lay on it reacts only to a new touch.
    auto controls = GameInput::Ins->Get();
    auto isHeard = !isTouching || (controls && controls->isMovingInput());
    if (!stick || !isHeard) {
        if (std::exchange(isTouching, false)) input.PointerUp({}, Thumb);
        return;
    }
    auto corners = Rectangle::Of(stick->Owner()).Corners();
    auto middle = (corners[0] + corners[2]) * 0.5f;
    auto reach = (corners[2].x - corners[0].x) / 2;
    if (!std::exchange(isTouching, true)) input.PointerDown({middle.x, middle.y}, Thumb);
    input.PointerMove(Vector2{middle.x, middle.y} + direction * reach, Thumb);
}

void RandomPlayTest::LetGo() {
    HoldStick({});
    for (auto key : {Key::Up, Key::Down, Key::Left, Key::Right, Key::Space, Key::F}) Hold(key, false);
}

const VehicleEnter* RandomPlayTest::NearestFree(const Vector3& place) const {
    auto all = World::Current().FindAll<VehicleEnter>();
    std::erase_if(all, [this](auto each) {
        return !each->CanPlayerEnter() || each->VehicleSync->_seats[0].PlayerSitting() ||
               IsWhereHeLeft(each->Owner().Position());
    });
    auto distance = [&](auto each) { return (each->Owner().Position() - place).Length(); };
    auto nearest = std::ranges::min_element(all, {}, distance);
    return nearest == all.end() ? nullptr : *nearest;
}

/// The next corner of the way to `to`. Without a map of the ways, that is `to` itself.
Vector3 RandomPlayTest::NextCorner(const Vector3& from, const Vector3& to) {
    constexpr float Reached = 0.3f;
    auto& map = Navigation::Current().map;
    auto start = map ? map->Nearest(from) : std::nullopt, end = map ? map->Nearest(to) : std::nullopt;
    std::vector<Vector3> corners;
    if (start && end) map->FindWay(*start, *end, corners);
    auto isAhead = [&](const Vector3& corner) {
        return Vector3{corner.x - from.x, 0, corner.z - from.z}.Length() > Reached;
    };
    auto next = std::ranges::find_if(corners, isAhead);
    return next == corners.end() ? to : *next;
}

/// Chooses the nearest free vehicle at first and after a long walk; else a car, somebody to fight with
/// or a random place. A player who has been stuck for long tries one direction after the other.
void RandomPlayTest::PickGoal(const Vector3& place) {
    if (HasStood(8)) {
        // Degrees; turning by this angle each time gives directions far from all earlier ones.
        constexpr float FarFromAllBefore = 137.5f;
        newGoalAt = Seconds() + 2.5f;
        goal = place + Quaternion::AngleAxis(FarFromAllBefore, {0, 1, 0}) * Normalized(goal - place) * 30;
        return;
    }
    auto wanted = Seconds() > needsCarAt && !HasStood(4) ? NearestFree(place) : nullptr;
    if (wanted) {
        newGoalAt = Seconds();
        goal = NextCorner(place, wanted->Owner().Position());
        return;
    }
    newGoalAt = Seconds() + 4 + static_cast<float>(chance() % 8);
    auto angle = static_cast<float>(chance() % 360);
    goal = place + Quaternion::AngleAxis(angle, {0, 1, 0}) * Vector3{0, 0, 30};
    auto take = [&](const auto& all) {
        auto least = 40.0f;
        for (auto each : all) {
            auto away = (each->Owner().Position() - place).Length();
            if (away < 0.5f || away >= least || IsWhereHeLeft(each->Owner().Position())) continue;
            least = away;
            goal = each->Owner().Position();
        }
    };
    if (!Chance(3)) {
        take(World::Current().FindAll<VehicleEnter>());
    } else if (Chance(2)) {
        take(World::Current().FindAll<Health>());
    }
}

/// Answers the window that is open. Returns true while the player can't go on playing.
bool RandomPlayTest::HasToAnswer() {
    auto window = dynamic_cast<Component*>(Core::UI->GetCurrentFocusedWindow());
    // These windows cover the one that has the focus.
    for (auto key : {"Results", "Question Window", "Mission"}) {
        auto cover = dynamic_cast<Veltrane::UI::UIElement*>(Core::UI->GetWindow(key));
        if (cover && !cover->IsHidden()) window = cover;
    }
    if (auto events = EventSystem::Current(); events && events->takesOver)
        window = events;  // an advertisement covers everything
    if (!window || dynamic_cast<GameplayWindow*>(window)) return false;
    LetGo();
    way.clear();
    ++answered[window->Owner().Name()];
    auto buttons = window->Owner().FindAllBelow<Button>();
    if (buttons.empty() || !Chance(3)) return true;
    auto middle = MiddleOf(buttons[chance() % buttons.size()]->Owner());
    Input::Current().PointerDown(middle);
    Input::Current().PointerUp(middle);
    return true;
}

void RandomPlayTest::Walk(Player& player) {
    auto place = player.Owner().Position();
    if (Seconds() > newGoalAt) PickGoal(place);
    auto towards = player.Owner().Rotation().Inverse() * (goal - place);
    auto isAhead = towards.z > std::abs(towards.x);
    HoldStick(isAhead ? Vector2{towards.x / towards.z, 1} : Vector2{towards.x < 0 ? -0.9f : 0.9f, 0.4f});
    if (Chance(4) && !IsWhereHeLeft(place)) Input::Current().Tap(Key::E);
    if (rides == 0) return;
    Hold(Key::F, Chance(5));
    Hold(Key::Space, Chance(12));
}

/// A point ahead on the nearest lane. At each junction it takes another lane.
Vector3 RandomPlayTest::PointAhead(const SceneObject& car) {
    constexpr float Ahead = 8, Far = 40;
    auto traffic = TrafficController::Instance->Get();
    auto ahead = car.Position() + car.Rotation() * Vector3{0, 0, Ahead};
    if (!traffic) return ahead;
    auto& lanes = traffic->lanes.empty() ? CityMap::Current().lanes : traffic->lanes;
    auto least = Far;
    auto best = ahead;
    for (auto& lane : lanes) {
        for (auto& point : lane.points) {
            auto away = (point - ahead).Length();
            if (away >= least) continue;
            least = away;
            best = point;
        }
    }
    return best;
}

/// Drives along the streets, as fast as possible.
void RandomPlayTest::Drive(const SceneObject& car) {
    constexpr float Straight = 0.1f;
    auto towards = car.Rotation().Inverse() * Normalized(PointAhead(car) - car.Position());
    if (HasStood(4)) backUntil = Seconds() + 2;  // an obstacle is in the way: reverses for 2 s
    auto isBack = Seconds() < backUntil || Chance(20);
    auto isCareless = Chance(4) || isBack;
    Hold(Key::F, false);
    Hold(Key::Up, !isBack);
    Hold(Key::Down, isBack);
    Hold(Key::Left, isCareless ? Chance(3) : towards.x < -Straight);
    Hold(Key::Right, isCareless ? Chance(3) : towards.x > Straight);
    Hold(Key::Space, Chance(20));
    if (Chance(HasStood(10) ? 4 : 200)) GetOut();
}

/// The police game doesn't let him out of his first car before he reaches a goal. He doesn't look for
/// that goal, so this ends the lesson.
void RandomPlayTest::GetOut() {
    if (auto lesson = KestrowManager::Instance->Get()) lesson->FirstDriveCarGetOutStage();
    Input::Current().Tap(Key::E);
}

/// Lets things happen to him that other people might do.
void RandomPlayTest::Suffer(Player& player) {
    auto car = player.playerInteraction->_myVehicle();
    if (auto health = car ? car->Find<VehicleHealth>() : nullptr) {
        health->TakeDamage(60, false, false);
    } else {
        player.healthModule->TakeDamage(60, Chance(2) ? AttackType::Gun : AttackType::CarExploded, {1, 0, 0},
                                        false);
    }
}

void RandomPlayTest::BeginAnew() {
    LetGo();
    way.clear();
    leftAt.reset();
    needsCarAt = 0;
    deadSince = -1;
    ASSERT_TRUE(World::Current().LoadNow(GetParam()));
    Pass(1s);
}

void RandomPlayTest::Play() {
    constexpr float Mourning = 20;  // seconds after his death until the game begins anew
    if (HasToAnswer()) return LookWhetherHeld();
    answering = 0;
    auto player = Me();
    if (!IsAlive()) {
        if (deadSince < 0) {
            ++deaths;
            deadSince = Seconds();
        }
        LetGo();
        if (Seconds() - deadSince > Mourning) BeginAnew();
        return;
    }
    auto isDriving = PlayerInteraction::PlayerInVehicle();
    rides += isDriving && !wasDriving;
    if (wasDriving && !isDriving) {
        constexpr float LongWalk = 40;
        leftAt = player->Owner().Position();
        needsCarAt = Seconds() + LongWalk;
    }
    if (isDriving != std::exchange(wasDriving, isDriving)) {
        LetGo();
        newGoalAt = 0;
    }
    auto car = isDriving ? player->playerInteraction->_myVehicle() : nullptr;
    car ? Drive(car->Owner()) : Walk(*player);
    if (rides > 0 && Chance(120)) Suffer(*player);
    LookWhetherStuck(player->Owner().Position());
}

/// Whatever he has done, he must be able to leave his car and walk away. At the start he may be just
/// getting in.
void RandomPlayTest::EndOnFoot() {
    constexpr int Turns = 120, Answers = 600;
    constexpr float Away = 2;
    Vector3 start;
    auto isAway = false;
    LetGo();
    for (int turn = 0, answers = 0; turn < Turns && answers < Answers && !isAway && IsAlive(); ++turn) {
        auto isInside = PlayerInteraction::PlayerInVehicle();
        if (isInside || turn == 0) start = Me()->Owner().Position();
        isAway = (Me()->Owner().Position() - start).Length() >= Away;
        Pass(200ms);
        if (HasToAnswer()) {  // answering a window doesn't use up his time
            ++answers;
            --turn;
        } else if (!isInside) {
            HoldStick(turn % 10 < 6 ? Vector2{0, 1} : Vector2{0.9f, 0.4f});
        } else if (turn % 10 == 0) {
            LetGo();
            GetOut();
        }
    }
    EXPECT_TRUE(isAway || !IsAlive());
}

std::string RandomPlayTest::FindBrokenPose() {
    std::string broken;
    auto look = [&](auto& self, SceneObject& object) -> void {
        if (!object.IsActive() || !broken.empty()) return;
        for (auto number : object.ToWorld().m) {
            if (std::isfinite(number)) continue;
            for (auto at = &object; at; at = at->Parent()) broken = "/" + at->Name() + broken;
            return;
        }
        for (auto child : object.Children()) self(self, *child);
    };
    for (auto& scene : World::Current().Scenes()) {
        for (auto root : scene->Roots()) look(look, *root);
    }
    return broken;
}

/// Describes what is below the ground or was thrown into the sky.
std::string RandomPlayTest::FindLost() {
    constexpr float Bed = -1.4f, Deep = 1.5f, Sky = 80;
    auto lost = [](const auto& all) {
        std::string names;
        for (auto each : all) {
            auto place = each->Owner().Position();
            if (place.y > Bed - Deep && place.y < Sky) continue;
            names += Format("{0} at {1}, {2}, {3}; ", each->Owner().Name(), place.x, place.y, place.z);
        }
        return names;
    };
    auto& world = World::Current();
    return lost(world.FindAll<Health>()) + lost(world.FindAll<VehicleSync>());
}

/// Whether he has stayed in the same place for so many seconds.
bool RandomPlayTest::HasStood(float seconds) const {
    if (way.empty() || way.front().first > Seconds() - seconds) return false;
    auto place = way.back().second;
    return std::ranges::all_of(way, [&](auto& step) {
        return step.first < Seconds() - seconds || (step.second - place).Length() < 1;
    });
}

void RandomPlayTest::LookWhetherStuck(const Vector3& place) {
    constexpr float Long = 30;  // seconds
    way.emplace_back(Seconds(), place);
    std::erase_if(way, [&](auto& step) { return step.first < Seconds() - Long - 1; });
    ASSERT_FALSE(HasStood(Long)) << (wasDriving ? "in a vehicle" : "on foot") << " at " << place.x << ", "
                                 << place.y << ", " << place.z;
}

/// Reports windows that lead only to each other and never back to the game.
void RandomPlayTest::LookWhetherHeld() {
    constexpr int Long = 3000;  // random taps, most of which hit no button
    ASSERT_LT(++answering, Long) << "before a window";
}

size_t RandomPlayTest::CountComponents() {
    size_t count = 0;
    for (auto& scene : World::Current().Scenes()) {
        for (auto root : scene->Roots()) count += root->FindAllBelow<Component>(true).size();
    }
    return count;
}

/// Reports growing memory. The first minute isn't compared, because it fills caches and pools.
void RandomPlayTest::LookAtGrowth() {
    constexpr size_t Most = 32 << 20;
    auto used = mallinfo2();
    memory.push_back(used.uordblks + used.hblkhd);
    components.push_back(CountComponents());
    auto settled = std::min<size_t>(memory.size() - 1, 1);
    EXPECT_LT(memory.back(), memory[settled] + Most) << "in minute " << memory.size();
    EXPECT_LT(components.back(), components[settled] * 3 / 2) << "in minute " << memory.size();
}

void RandomPlayTest::Look() {
    ASSERT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
    ASSERT_THAT(log.Texts(LogLevel::Warning), testing::Each(testing::Not(testing::HasSubstr("is gone"))));
    ASSERT_EQ(FindBrokenPose(), "");
    ASSERT_EQ(FindLost(), "");
}

TEST_P(RandomPlayTest, FindsNoFault) {
    constexpr int Usual = 15, Longest = 400;  // seconds of play; Longest applies until he has found a vehicle
    GunStoreWindow::EquipedGunName = "rifle";
    ASSERT_TRUE(app.Start(GetParam()));
    Pass(1s);
    auto minutes = Setting("PLAY_MINUTES", 0);
    auto turns = 5 * (minutes > 0 ? 60 * minutes : Usual);
    auto goesOn = [&](int turn) { return turn < turns || (rides == 0 && turn < 5 * Longest); };
    for (auto turn = 0; goesOn(turn) && !HasFatalFailure(); turn += answering == 0) {
        Play();
        Pass(200ms);
        if (answering > 0) continue;
        if (turn % 10 == 0) Look();
        if (turn % 300 == 0) LookAtGrowth();
    }
    EXPECT_GT(rides, 0);
    if (!HasFatalFailure()) EndOnFoot();
    if (minutes == 0) return;
    std::printf("%d rides, %d deaths\n", rides, deaths);
    for (auto& [window, waited] : answered) std::printf("%d s before %s\n", waited / 5, window.c_str());
    for (size_t i = 0; i < memory.size(); ++i)
        std::printf("%zu MB, %zu components\n", memory[i] >> 20, components[i]);
}

INSTANTIATE_TEST_SUITE_P(In, RandomPlayTest,
                         testing::Values("Town", "Police", "Workbench/Drive", "Workbench/Cars"),
                         [](auto& scene) { return std::filesystem::path(scene.param).stem().string(); });

}  // namespace
}  // namespace Game
