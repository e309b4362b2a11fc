#include <array>
#include <cstdlib>
#include <random>

#include "game/base/FindWindow.h"
#include "game/missions/MissionController.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/stores/GunStoreWindow.h"
#include "game/world/companions/EmoteWheel.h"
#include "game/world/controls/GameInput.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleEnter.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/canvas/Canvases.h"
#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/Graphic.h"
#include "platform/canvas/MiddleOf.h"
#include "platform/canvas/Rectangle.h"
#include "platform/device/Screen.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

/// A control on the screen: what it does to the player's input, and when it may do so.
struct HeldControl {
    const char* path;  ///< its path below the gameplay window
    std::vector<Key> keys;
    std::function<bool(const GameInput&)> works;
    bool needsPull = false;
};

const std::vector<Key> Ways{Key::W, Key::A, Key::S, Key::D, Key::Up, Key::Left, Key::Down, Key::Right};

constexpr std::array Windows{"Question Window", "Mission", "Main menu", "Settings"};

/// Fingers and keys act at random on a screen that changes under them. A control may work only while it
/// is visible and touched.
///
///     PLAY_ROUNDS=200 build/dev/tests/game/play/game_play_tests --gtest_filter='RandomTouchTest.*'
class RandomTouchTest : public TownTest {
protected:
    struct Finger {
        bool isDown = false;
        Vector2 at;
        std::vector<const HeldControl*> began;  ///< the controls that the finger may have touched first
        const HeldControl* holds = nullptr;     ///< the only control that it has held since then
    };

    unsigned Draw(size_t of) { return static_cast<unsigned>(chance() % of); }
    void Tell(const std::string& what) { story += what + "\n"; }
    static GameInput& Controls() { return *GameInput::Ins->Get(); }

    SceneObject* Find(const HeldControl& control) const { return window->Owner().FindChild(control.path); }
    bool IsThere(const HeldControl& control) const {
        auto object = Find(control);
        return object->IsActive() && ElementGroup::LetsReact(*object);
    }

    void Open();
    void Touch(size_t id);
    void Lift(size_t id);
    void Slide(size_t id);
    void Type();
    void Disturb();
    void LetGo();
    void Close();
    void Watch();
    void WatchHolds();
    bool IsKeyed(const HeldControl& control) const {
        return std::ranges::any_of(control.keys, [](Key key) { return Input::Current().IsDown(key); });
    }
    const HeldControl* FreeControlAt(Vector2 pixel) const;
    void Frames(int count);
    void Walk();

    const std::vector<HeldControl> controls{
        {"On foot/Stick", Ways, [](auto& input) { return input.isMovingInput(); }, true},
        {"On foot/Shoot", {Key::Space}, [](auto& input) { return input.aim; }},
        {"On foot/Beat", {Key::F}, [](auto& input) { return input.isBeatButtonHold; }},
        {"At the wheel/Wheel", Ways, [](auto& input) { return input.isSteeringWheelHold; }},
        {"At the wheel/Brake", {Key::Space}, [](auto& input) { return input.brakingForceInput != 0; }},
        {"On foot", {}, [](auto& input) { return input.lookDirection != Vector2(); }, true},
    };
    std::mt19937 chance;
    std::string story;
    Ref<GameplayWindow> window;
    std::array<Finger, 4> fingers;
    static constexpr int Late = 2;                  ///< frames until a difference counts as a fault
    std::map<const HeldControl*, int> wrong, lost;  ///< consecutive frames with a fault
    std::map<std::string, int> worked;              ///< frames in which each control worked
    std::chrono::milliseconds frame{20};
};

void RandomTouchTest::Open() {
    GunStoreWindow::EquipedGunName = "rifle";
    MissionController::CurrentMission = 3;  // at this mission all controls are available
    ASSERT_TRUE(World::Current().LoadNow("Town"));
    Pass(4s);  // until the scene is loaded
    window = FindWindow<GameplayWindow>();
    ASSERT_TRUE(window);
    Close();
}

/// The control at this pixel that works while it is held and that no finger holds yet.
const HeldControl* RandomTouchTest::FreeControlAt(Vector2 pixel) const {
    auto touched = Canvases::Current().TouchedAt(pixel);
    for (auto& control : controls) {
        auto isIt = touched && !control.needsPull && touched->Owner().IsBelow(*Find(control));
        auto isHeld = std::ranges::any_of(fingers, [&](auto& finger) {
            return finger.isDown && std::ranges::find(finger.began, &control) != finger.began.end();
        });
        if (isIt && !isHeld && !IsKeyed(control)) return &control;
    }
    return nullptr;
}

void RandomTouchTest::Touch(size_t id) {
    auto& finger = fingers[id];
    auto size = Screen::Current().Size();
    finger.at = {static_cast<float>(Draw(static_cast<size_t>(size.x))),
                 static_cast<float>(Draw(static_cast<size_t>(size.y)))};
    if (Draw(5) > 0) {  // one time in five it touches a random place
        auto middle = MiddleOf(*Find(controls[Draw(controls.size() - 1)]));
        finger.at = {middle.x + static_cast<float>(Draw(40)) - 20,
                     middle.y + static_cast<float>(Draw(40)) - 20};
    }
    finger.holds = FreeControlAt(finger.at);
    finger.isDown = true;
    finger.began.clear();
    for (auto& control : controls) {
        if (Rectangle::Of(*Find(control)).ContainsScreenPoint(finger.at)) finger.began.push_back(&control);
    }
    Tell(Format("finger {0} at {1}, {2}", id, finger.at.x, finger.at.y));
    Input::Current().PointerDown(finger.at, static_cast<int>(id));
}

void RandomTouchTest::Slide(size_t id) {
    auto& finger = fingers[id];
    auto reach = Draw(3) ? 100 : 1500;  // one time in three it moves far beyond the edge
    auto by = [&] {
        return static_cast<float>(Draw(static_cast<size_t>(reach)) * 2) - static_cast<float>(reach);
    };
    finger.at = finger.at + Vector2{by(), by()};
    Tell(Format("finger {0} moves to {1}, {2}", id, finger.at.x, finger.at.y));
    Input::Current().PointerMove(finger.at, static_cast<int>(id));
}

void RandomTouchTest::Lift(size_t id) {
    Tell(Format("finger {0} up", id));
    fingers[id].isDown = false;
    fingers[id].holds = nullptr;
    Draw(5) ? Input::Current().PointerUp(fingers[id].at, static_cast<int>(id))
            : Input::Current().PointerCancel(static_cast<int>(id));
}

void RandomTouchTest::Type() {
    static constexpr std::array Keys{Key::W,    Key::A,     Key::S,     Key::D, Key::Up, Key::Left,
                                     Key::Down, Key::Space, Key::Space, Key::F, Key::E,  Key::T};
    auto key = Keys[Draw(Keys.size())];
    auto& input = Input::Current();
    Tell(Format("key {0} {1}", static_cast<int>(key), input.IsDown(key) ? "up" : "down"));
    input.IsDown(key) ? input.Release(key) : input.Press(key);
}

void RandomTouchTest::Disturb() {
    static constexpr std::array<std::pair<int, int>, 5> Sizes{
        {{640, 360}, {960, 540}, {2400, 1080}, {1024, 768}, {1080, 1920}}};
    auto player = Player::Instance->Get();
    auto what = Draw(7);
    if (what == 0) {
        auto [width, height] = Sizes[Draw(Sizes.size())];
        Tell(Format("screen {0} by {1}", width, height));
        Screen::Current().Resize(width, height);
    } else if (what == 1) {
        Tell("another program comes to the front");  // and gets the touches that follow
        app.NotifyFocus(false);
        for (auto& finger : fingers) finger = {};
        Frames(3);
        app.NotifyFocus(true);
    } else if (what == 2) {
        frame = std::array{5ms, 20ms, 200ms}[Draw(3)];
        Tell(Format("frames of {0} ms", frame.count()));
    } else if (what == 3) {
        auto name = Windows[Draw(Windows.size())];
        Tell(Format("window {0} opens", name));
        Core::UI->GetWindow(name)->Show();
    } else if (what == 4) {
        Close();
    } else if (player->playerInteraction->inVehicle()) {
        Tell("gets out");
        player->playerInteraction->GetOutVehicle();
    } else {
        for (auto car : World::Current().FindAll<VehicleSync>()) {
            if (car->_seats.empty() || car->_seats[0].Player()) continue;
            Tell("gets into " + car->Owner().Name());
            player->playerInteraction->GetInVehicle(car);
            break;
        }
    }
}

/// Closes all windows, so that the game goes on.
void RandomTouchTest::Close() {
    Tell("closes all windows");
    for (auto name : Windows) {
        if (auto other = Core::UI->GetWindow(name); !other->IsHidden()) other->Hide();
    }
    if (auto gestures = window->Owner().FindBelow<EmoteWheel>()) gestures->Close();
    for (int i = 0; i < 20; ++i) {
        auto top = dynamic_cast<Veltrane::UI::UIElement*>(Core::UI->GetCurrentFocusedWindow());
        if (top == window.Get() && window->IsEnabled()) return;
        if (!top) window->Show();
        if (top && top != window.Get()) top->Hide();
        Frames(20);
    }
}

void RandomTouchTest::LetGo() {
    for (size_t id = 0; id < fingers.size(); ++id) {
        if (fingers[id].isDown) Lift(id);
    }
    Frames(2);
    for (auto key = 0; key <= static_cast<int>(Key::Digit9); ++key) Input::Current().Release(Key(key));
    Frames(2);
}

void RandomTouchTest::Watch() {
    auto& input = Controls();
    for (auto& control : controls) {
        auto isTouched = std::ranges::any_of(fingers, [&](auto& finger) {
            return finger.isDown && std::ranges::find(finger.began, &control) != finger.began.end();
        });
        worked[control.path] += control.works(input);
        auto isRight = !control.works(input) || (IsThere(control) && (IsKeyed(control) || isTouched));
        auto& frames = wrong[&control];
        frames = isRight ? 0 : frames + 1;
        if (frames > Late) {
            FAIL() << control.path
                   << " works by itself: " << (!IsThere(control) ? "it isn't there" : "nobody is on it")
                   << "\n"
                   << story;
        }
    }
}

/// Checks that a control keeps working for the finger that holds it.
void RandomTouchTest::WatchHolds() {
    for (auto& finger : fingers) {
        if (finger.holds && !IsThere(*finger.holds)) finger.holds = nullptr;
        if (!finger.holds) continue;
        auto& frames = lost[finger.holds];
        frames = finger.holds->works(Controls()) ? 0 : frames + 1;
        if (frames > Late) FAIL() << finger.holds->path << " has left its finger\n" << story;
    }
}

void RandomTouchTest::Frames(int count) {
    for (int i = 0; i < count && !HasFatalFailure(); ++i) {
        Pass(frame, frame);
        Watch();
        WatchHolds();
    }
}

/// Checks that the joystick obeys a new finger or a key, whatever happened before.
void RandomTouchTest::Walk() {
    if (!IsThere(controls[0])) return;
    auto corners = Rectangle::Of(*Find(controls[0])).Corners();
    auto middle = MiddleOf(*Find(controls[0]));
    auto& input = Input::Current();
    auto& finger = fingers[0];
    finger = {true, middle, {&controls[0], &controls[5]}, nullptr};
    auto& found = Canvases::Current().TouchedAt(finger.at)->Owner();
    ASSERT_TRUE(found.IsBelow(*Find(controls[0]))) << found.Name() << " lies over it\n" << story;
    input.PointerDown(finger.at, 0);
    input.PointerMove(finger.at = finger.at + Vector2{0, corners[1].y - middle.y}, 0);
    Frames(3);
    EXPECT_GT(Controls().moveDirection.y, 0.5f) << story;
    LetGo();
    input.Press(Key::W);
    Frames(3);
    EXPECT_GT(Controls().moveDirection.y, 0.5f) << story;
    LetGo();
}

TEST_F(RandomTouchTest, AControlWorksOnlyForWhoIsOnIt) {
    auto asked = std::getenv("PLAY_ROUNDS");
    auto rounds = asked ? std::atoi(asked) : 8;
    ASSERT_TRUE(app.Start("Town"));
    Pass(1s);
    for (int round = 0; round < rounds && !HasFailure(); ++round) {
        if (round % 25 == 0) Open();
        chance.seed(static_cast<unsigned>(round));
        story = Format("round {0}\n", round);
        for (auto left = 40; left > 0 && !HasFatalFailure(); --left) {
            auto id = Draw(fingers.size());
            auto what = Draw(10);
            if (what < 6) {
                !fingers[id].isDown ? Touch(id) : Draw(3) ? Slide(id) : Lift(id);
            } else {
                what < 9 ? Type() : Disturb();
            }
            Frames(1 + static_cast<int>(Draw(8)));
        }
        frame = 20ms;
        auto& screen = Screen::Current();  // an upright screen has no room for all controls
        if (screen.CurrentOrientation() == Orientation::Portrait)
            screen.Resize(screen.Height(), screen.Width());
        LetGo();
        if (HasFatalFailure()) break;
        Pass(1s);
        EXPECT_EQ(Controls().steerValue, 0) << story;
        Close();
        Walk();
        EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty()) << story;
    }
    if (!asked) return;
    for (auto& [control, count] : worked) std::printf("%s worked for %d frames\n", control.c_str(), count);
}

}  // namespace
}  // namespace Game
