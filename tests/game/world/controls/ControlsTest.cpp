#include <optional>

#include "game/base/Remark.h"
#include "game/base/Smoothing.h"
#include "game/shell/hud/IndicatorHintArrow.h"
#include "game/shell/windows/ResultsWindow.h"
#include "game/world/controls/CameraFollow.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/controls/ColliderButton.h"
#include "game/world/controls/GameInput.h"
#include "game/world/controls/KeyboardControls.h"
#include "game/world/controls/ReachableSign.h"
#include "game/world/controls/SteeringWheel.h"
#include "game/world/controls/UIVirtualButton.h"
#include "game/world/controls/UIVirtualJoystick.h"
#include "game/world/controls/UIVirtualTouchZone.h"
#include "game/world/people/Player.h"
#include "game/world/spare/CameraAvoidance.h"
#include "platform/cameras/CameraRig.h"
#include "platform/canvas/Canvas.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/Raycaster.h"
#include "platform/device/Screen.h"
#include "platform/input/Input.h"
#include "platform/models/ModelView.h"
#include "platform/physics/Body.h"
#include "platform/physics/Collider.h"
#include "platform/render/Camera.h"
#include "platform/render/MeshView.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

class ControlsTest : public GameTest {
protected:
    static AuthoredCalls CallInput(GameInput& input, const std::string& operation) {
        return {{{&input.Owner(), &input, operation, {}}}};
    }
    /// Creates a control of 200 by 200 pixels with its pivot at (100, 100).
    static SceneObject& MakeControl() {
        static constexpr float Size = 200;
        auto canvas = World::Current().Create("Canvas");
        canvas->Add<Canvas>();
        auto object = World::Current().Create("Control", canvas);
        auto& place = Rectangle::Of(*object);
        place.SetAnchors({0, 0});
        place.SetSizeBeyondAnchors({Size, Size});
        place.SetAnchoredPosition({Size / 2, Size / 2});
        return *object;
    }
    static PointerEvent At(float x, float y, int finger = Pointer::MouseId) {
        PointerEvent event;
        event.id = finger;
        event.position = {x, y};
        return event;
    }

    GameInput& input = *World::Current().Create("Input")->Add<GameInput>();
};

TEST_F(ControlsTest, AKeyThatWentBackLeavesNoReverseGearToTheHand) {
    auto& object = MakeControl();
    object.Add<Image>();
    object.Parent()->Add<Raycaster>();
    auto wheel = object.Add<SteeringWheel>();
    wheel->steeringWheelGraphic = &Rectangle::Of(object);
    World::Current().Create("Keys")->Add<KeyboardControls>()->wheel = wheel;
    constexpr int32_t Back = 0, Forward = 2;
    auto gearAfter = [&](Key key) {
        Input::Current().Press(key);
        app.Advance(100ms);
        auto held = wheel->currentGear;
        Input::Current().Release(key);
        app.Advance(100ms);
        return std::pair(held, wheel->currentGear);
    };
    EXPECT_EQ(gearAfter(Key::W), std::pair(Forward, Forward));
    EXPECT_EQ(gearAfter(Key::S), std::pair(Back, Forward));
    wheel->ChangeGearButton();  // the player changes gear by touch
    EXPECT_EQ(gearAfter(Key::S), std::pair(Back, Back));
}

TEST_F(ControlsTest, AimingTellsOnlyOfChanges) {
    int starts = 0, stops = 0;
    ScopedConnection started = GameInput::OnStartShootingEvent.Add([&] { ++starts; });
    ScopedConnection stopped = GameInput::OnStopShootingEvent.Add([&] { ++stops; });
    for (auto aims : {true, true, false, false, true}) input.ChangelAimInput(aims);
    EXPECT_EQ(starts, 2);
    EXPECT_EQ(stops, 1);
    ResultsWindow::OnShowResultsWindowEvent.Raise();
    EXPECT_FALSE(input.aim);
    input.ChangelAimInput(false);
    EXPECT_EQ(stops, 1);
}

TEST_F(ControlsTest, AHiddenJoystickLetsGo) {
    auto& object = MakeControl();
    auto stick = object.Add<UIVirtualJoystick>();
    stick->joystickOutputEvent = CallInput(input, "ChangelMoveInput");
    app.Advance(20ms);
    auto event = At(140, 300);
    stick->OnPress(event);
    EXPECT_EQ(input.moveDirection, (Vector2{0.5f, 1}));
    object.SetActive(false);
    EXPECT_FALSE(input.isMovingInput());
}

TEST_F(ControlsTest, ASecondFingerTakesNothingFromTheFirst) {
    auto& object = MakeControl();
    auto stick = object.Add<UIVirtualJoystick>();
    auto button = object.Add<UIVirtualButton>();
    auto wheel = object.Add<SteeringWheel>();
    stick->joystickOutputEvent = CallInput(input, "ChangelMoveInput");
    button->buttonStateOutputEvent = CallInput(input, "ChangelAimInput");
    wheel->OnChangingSteeringWheelHoldEvent = CallInput(input, "ChangeIsSteeringWheelHold");
    app.Advance(20ms);
    auto first = At(100, 180, 1), second = At(20, 20, 2);
    auto isHeld = [&] {
        return input.moveDirection == Vector2{0, 1} && input.aim && input.isSteeringWheelHold;
    };
    for (auto handler : {static_cast<PressHandler*>(stick), static_cast<PressHandler*>(button)}) {
        handler->OnPress(first);
        handler->OnPress(second);
    }
    wheel->Press(first);
    wheel->Press(second);
    stick->OnDrag(second);
    EXPECT_TRUE(isHeld());
    stick->Pull({1, 0});  // the keyboard has no effect either
    stick->Pull({});
    button->Hold(false);
    wheel->Hold(false);
    stick->OnRelease(second);
    button->OnRelease(second);
    wheel->Release(second);
    EXPECT_TRUE(isHeld());
    stick->OnRelease(first);
    button->OnRelease(first);
    wheel->Release(first);
    EXPECT_FALSE(input.isMovingInput() || input.aim || input.isSteeringWheelHold);
}

TEST_F(ControlsTest, HeldControlsOutlastTheirSceneInSilence) {
    auto& object = MakeControl();
    auto button = object.Add<UIVirtualButton>();
    auto stick = object.Add<UIVirtualJoystick>();
    button->buttonStateOutputEvent = CallInput(input, "ChangelAimInput");
    stick->onPointerUpEvent = CallInput(input, "ChangeBrakingForceInput");
    auto event = At(100, 100);
    button->OnPress(event);
    stick->OnPress(event);
    EXPECT_TRUE(input.aim);
    auto before = log.Texts(LogLevel::Warning);
    input.Owner().DestroyNow();
    object.SetActive(false);
    EXPECT_EQ(log.Texts(LogLevel::Warning), before);
}

TEST_F(ControlsTest, AJoystickSwingsWheneverItIsSeenUntilItIsTaken) {
    auto& object = MakeControl();
    auto stick = object.Add<UIVirtualJoystick>();
    stick->handleRect = &Rectangle::Of(*World::Current().Create("Knob", &object));
    auto isSwinging = [&] {
        app.Advance(100ms);
        auto before = stick->handleRect->AnchoredPosition();
        app.Advance(100ms);
        return stick->handleRect->AnchoredPosition() != before;
    };
    object.SetActive(false);
    stick->ShowJoystickAnimation();
    for (int time = 0; time < 2; ++time) {
        EXPECT_FALSE(isSwinging());
        object.SetActive(true);
        EXPECT_TRUE(isSwinging());
        object.SetActive(false);
    }
    object.SetActive(true);
    stick->Pull({0, 1});
    EXPECT_FALSE(isSwinging());
}

TEST_F(ControlsTest, TheLookZoneTellsDirections) {
    auto zone = MakeControl().Add<UIVirtualTouchZone>();
    zone->touchZoneOutputEvent = CallInput(input, "ChangeFullScreenLookInput");
    app.Advance(20ms);
    auto press = At(50, 50), drag = At(80, 90);
    zone->OnPress(press);
    zone->OnDrag(drag);
    EXPECT_FLOAT_EQ(input.lookDirection.x, 0.6f);
    EXPECT_FLOAT_EQ(input.lookDirection.y, 0.8f);
    zone->OnRelease(drag);
    EXPECT_EQ(input.lookDirection, Vector2());

    auto resting = At(10, 10, 1), looking = At(150, 50, 2), aside = At(190, 50, 2);
    zone->OnPress(resting);
    zone->OnPress(looking);
    zone->OnDrag(aside);
    resting.position.x += 3;  // a thumb always moves a little
    zone->OnDrag(resting);
    zone->OnRelease(resting);
    EXPECT_EQ(input.lookDirection, (Vector2{1, 0}));
    zone->OnPress(resting);
    EXPECT_EQ(input.lookDirection, Vector2());
}

TEST_F(ControlsTest, TheLookZoneTellsHowFarAMouseMoves) {
    auto zone = MakeControl().Add<UIVirtualTouchZone>();
    zone->touchZoneOutputEvent = CallInput(input, "ChangeFullScreenLookInput");
    zone->mouseOutputEvent = CallInput(input, "MoveLook");
    Screen::Current().Resize(800, 400);
    app.Advance(20ms);
    auto press = At(50, 50), drag = At(90, 50), finger = At(50, 50, 1);
    drag.moved = {40, 0};
    zone->OnPress(press);
    zone->OnDrag(drag);
    EXPECT_NEAR(input.lookMoved.x, 0.1f, 1e-5f);
    EXPECT_EQ(input.lookDirection, Vector2());
    zone->OnRelease(drag);
    zone->OnPress(finger);
    finger.position.x += 40;
    zone->OnDrag(finger);
    EXPECT_EQ(input.lookDirection, (Vector2{1, 0}));
}

TEST_F(ControlsTest, TheSteeringWheelTurnsAndComesBack) {
    auto& object = MakeControl();
    auto wheel = object.Add<SteeringWheel>();
    wheel->steeringWheelGraphic = &Rectangle::Of(object);
    wheel->CurrentSteerValueEvent = CallInput(input, "ChangeSteerValue");
    wheel->CurrentGearEvent = CallInput(input, "ChangeGearInput");
    wheel->OnChangingSteeringWheelHoldEvent = CallInput(input, "ChangeIsSteeringWheelHold");
    app.Advance(20ms);
    EXPECT_TRUE(SteeringWheel::ShowSteeringTutorial());
    wheel->Press(At(60, 180));
    for (float x = 60; x <= 180; x += 5) wheel->Drag(At(x, 180));  // turns right, over the top of the wheel
    app.Advance(20ms);
    EXPECT_GT(input.steerValue, 0.5f);
    EXPECT_TRUE(input.isSteeringWheelHold);
    EXPECT_EQ(input.gear, -1);
    for (float x = 180; x >= 60; x -= 40) wheel->Drag(At(x, 180));  // turns back quickly
    EXPECT_NEAR(wheel->wheelAngle, 0, 0.1f);
    wheel->ChangeGearButton();
    wheel->Release(At(180, 180));
    app.Advance(600ms);
    EXPECT_EQ(input.steerValue, 0);
    EXPECT_FALSE(input.isSteeringWheelHold);
    EXPECT_EQ(input.gear, 1);
    EXPECT_FALSE(SteeringWheel::ShowSteeringTutorial());

    wheel->Press(At(60, 20));
    wheel->Drag(At(140, 20));  // turns left, over the bottom of the wheel
    EXPECT_NEAR(wheel->wheelAngle, -106, 1);
    wheel->Release(At(140, 20));
    app.Advance(600ms);

    wheel->Press(At(100, 180));
    wheel->Drag(At(160, 180));
    app.Advance(20ms);
    EXPECT_NE(input.steerValue, 0);
    object.SetActive(false);  // the player got out while he still held the wheel
    EXPECT_EQ(input.steerValue, 0);
    EXPECT_FALSE(input.isSteeringWheelHold);
}

TEST_F(ControlsTest, AThingIsPressedForAMoment) {
    Screen::Current().Resize(200, 200);
    auto manager = World::Current().Create("Cameras")->Add<CameraManager>();
    manager->vehicleCamera = World::Current().Create("Camera")->Add<Camera>();
    auto thing = World::Current().Create("Thing");
    thing->SetPosition({0, 0, 5});
    thing->Add<Collider>()->Reshape();
    auto button = thing->Add<ColliderButton>();
    button->OnButtonUp = CallInput(input, "BeatButtonDown");
    button->OnButtonUpAsButton = CallInput(input, "ChangeBrakingForceInput");
    button->OnButtonUpAsButton.calls[0].arguments = {1.0f};
    app.Advance(40ms);
    struct Case {
        Vector2 down, up;
        std::chrono::milliseconds held;
        bool isUp, isClick;
    };
    constexpr Vector2 On{100, 100}, Beside{112, 100}, Off{5, 5};
    for (auto& [down, up, held, isUp, isClick] :
         {Case{On, On, 100ms, true, true}, Case{On, Off, 100ms, true, false},
          Case{On, Beside, 100ms, true, false}, Case{On, On, 800ms, false, false},
          Case{Off, On, 100ms, false, false}}) {
        input.isBeatButtonHold = false;
        input.brakingForceInput = 0;
        Input::Current().PointerDown(down);
        app.Advance(held);
        Input::Current().PointerMove(up);
        Input::Current().PointerUp(up);
        app.Advance(40ms);
        EXPECT_EQ(input.isBeatButtonHold, isUp) << down.x << " " << up.x << " " << held.count();
        EXPECT_EQ(input.brakingForceInput == 1, isClick) << down.x << " " << up.x << " " << held.count();
    }

    // The game's zone for turning the view and zones in the world lie in front of the button, but
    // don't block it.
    button->useEventSystem = true;
    auto zone = World::Current().Create("Zone");
    zone->SetPosition({0, 0, 3});
    zone->Add<Collider>()->isZone = true;
    zone->Find<Collider>()->Reshape();
    auto& cover = MakeControl();
    cover.Add<Image>()->SetColor({1, 1, 1, 0});
    cover.Parent()->Add<Raycaster>();
    for (auto looksAround : {true, false}) {
        if (looksAround) {
            cover.Add<UIVirtualTouchZone>();
        } else {
            cover.Find<Image>()->SetColor({1, 1, 1, 1});
        }
        input.brakingForceInput = 0;
        app.Advance(40ms);
        Input::Current().PointerDown(On);
        app.Advance(100ms);
        Input::Current().PointerUp(On);
        app.Advance(40ms);
        EXPECT_EQ(input.brakingForceInput == 1, looksAround);
    }
}

TEST_F(ControlsTest, TheChaseCameraRisesForAsLongAsItIsTold) {
    auto car = World::Current().Create("Car");
    auto object = World::Current().Create("Camera_Vehicle");
    object->Add<Camera>();
    auto chase = object->Add<CameraFollow>();
    chase->SetTarget(car);
    app.Advance(2s);
    EXPECT_NEAR(object->Position().y, 1.4f, 0.01f);
    EXPECT_NEAR(object->Position().z, -6.4f, 0.1f);
    CameraFollow::ForceMinHeight(1, 18);
    app.Advance(900ms);
    EXPECT_GT(object->Position().y, 17);
    app.Advance(2s);
    EXPECT_NEAR(object->Position().y, 1.4f, 0.01f);
}

/// The camera looks back only after the player has reversed for two and a half seconds. When he drives on, it
/// looks ahead again.
TEST_F(ControlsTest, TheChaseCameraLooksBackOnlyForWhoReversesOnPurpose) {
    auto car = World::Current().CreateInactive("Car");
    auto body = car->Add<Body>();
    body->hasWeight = false;
    car->Add<Collider>();
    car->SetActive(true);
    auto object = World::Current().Create("Camera_Vehicle");
    object->Add<Camera>();
    object->Add<CameraFollow>()->SetTarget(car);
    app.Advance(1s);
    auto roll = [&](int32_t gear, std::chrono::milliseconds time) {
        input.gear = gear;
        input.isSteeringWheelHold = gear != 0;
        float most = 0;
        for (; time > 0ms; time -= 20ms) {
            body->SetVelocity({0, 0, -3});
            app.Advance(20ms);
            most = std::max(most, std::abs(std::remainder(object->Rotation().ToEuler().y, 360.0f)));
        }
        return most;
    };
    EXPECT_LT(roll(-1, 2400ms), 1);
    EXPECT_LT(roll(0, 100ms), 1);
    EXPECT_LT(roll(-1, 2400ms), 1);
    EXPECT_LT(roll(1, 5s), 1) << "it still rolls, but he wants to go ahead";
    auto turned = roll(-1, 2900ms);
    EXPECT_GT(turned, 30);
    EXPECT_LT(roll(1, 2s), turned + 10) << "it goes back the way it came";
    EXPECT_LT(roll(1, 20ms), 5);
    EXPECT_GT(roll(-1, 7s), 170);
}

/// The player brakes with the space key and gets out while he still holds it.
TEST_F(ControlsTest, AKeyThatBrakesHasToBeLetGoBeforeItShoots) {
    auto& object = MakeControl();
    object.Parent()->Add<Raycaster>();
    auto add = [&](const char* name) {
        auto control = World::Current().Create(name, &object);
        Rectangle::Of(*control).SetSizeBeyondAnchors({50, 50});
        control->Add<Image>();
        return control;
    };
    auto pedal = add("Brake"), trigger = add("Shoot");
    auto keys = World::Current().Create("Keys")->Add<KeyboardControls>();
    keys->brake = pedal->Add<UIVirtualJoystick>();
    keys->shoot = trigger->Add<UIVirtualButton>();
    keys->shoot->buttonStateOutputEvent = CallInput(input, "ChangelAimInput");
    trigger->SetActive(false);
    Input::Current().Press(Key::Space);
    app.Advance(100ms);
    pedal->SetActive(false);
    app.Advance(100ms);
    trigger->SetActive(true);
    app.Advance(100ms);
    EXPECT_FALSE(input.aim);
    Input::Current().Release(Key::Space);
    app.Advance(100ms);
    Input::Current().Press(Key::Space);
    app.Advance(100ms);
    EXPECT_TRUE(input.aim);
    Input::Current().Release(Key::Space);
}

TEST_F(ControlsTest, TheMouseAimsWithoutAButtonWhileAKeyShoots) {
    std::vector<std::string> told;
    ScopedConnection remarks = Remark::OnRemark.Add([&](const std::string& key) { told.push_back(key); });
    Screen::Current().Resize(800, 400);
    auto& object = MakeControl();
    object.Add<Image>();
    object.Parent()->Add<Raycaster>();
    World::Current().Create("Keys")->Add<KeyboardControls>()->shoot = object.Add<UIVirtualButton>();
    auto& device = Input::Current();
    auto move = [&] {
        app.Advance(20ms);
        input.lookMoved = {};
        device.PointerMove(device.MousePosition() + Vector2{40, 20});
        app.Advance(20ms);
        return input.lookMoved;
    };
    device.PointerMove({300, 300});
    EXPECT_EQ(move(), Vector2());
    for (int time = 0; time < 2; ++time) {
        device.Press(Key::Space);
        EXPECT_NEAR(move().x, 0.1f, 1e-4f);
        EXPECT_NEAR(move().y, -0.05f, 1e-4f) << "up";
        EXPECT_TRUE(device.holdsMouse);
        device.Release(Key::Space);
        EXPECT_EQ(move(), Vector2());
        EXPECT_FALSE(device.holdsMouse);
    }
    EXPECT_EQ(told, std::vector<std::string>{"how_to_aim"});
    for (auto key : {Key::Space, Key::Right}) device.Press(key);
    app.Advance(100ms);
    EXPECT_GT(input.lookMoved.x, 0) << "the arrow keys aim, too";
}

/// The car drives through a lane that is five metres wide, turns right into another one, and goes back until
/// its tail is at a wall.
TEST_F(ControlsTest, TheChaseCameraStaysOutOfHouses) {
    auto car = World::Current().CreateInactive("Car");
    car->SetLayer(Layers::ByName("Vehicles"));
    car->Add<Body>()->SetKinematic(true);
    car->Add<Collider>()->size = {1.8f, 1.4f, 4.4f};
    car->SetPosition({0, 0, -20});
    auto target = World::Current().Create("Target", car);
    target->SetLocalPosition({0, 1.2f, 0});
    car->SetActive(true);
    for (auto& [middle, size] : {std::pair<Vector3, Vector3>{{-12.5f, 0, 0}, {20, 20, 100}},  // to the left
                                 {{22.5f, 0, 22.5f}, {50, 20, 40}},      // straight ahead
                                 {{22.5f, 0, -32.5f}, {40, 20, 60}}}) {  // to the right
        auto house = World::Current().CreateInactive("House");
        house->SetPosition(middle);
        house->Add<Collider>()->size = size;
        house->SetActive(true);
    }
    auto object = World::Current().Create("Camera_Vehicle");
    object->SetPosition({0, 3, -27});
    object->Add<Camera>();
    object->Add<CameraFollow>()->SetTarget(target);
    std::optional<Vector3> before;
    auto drive = [&](const Vector3& place, float yaw) {
        car->SetPosition(place);
        car->SetRotation(Quaternion::FromEuler({0, yaw, 0}));
        app.Advance(20ms);
        auto way = object->Position() - target->Position();
        auto houses = LayerMask(1) << Layers::Default;
        EXPECT_THAT(Physics::Current().Within(object->Position(), 0.1f, houses), testing::IsEmpty());
        EXPECT_FALSE(Physics::Current().Cast({target->Position(), Normalized(way), way.Length()}, houses));
        EXPECT_LT((way - before.value_or(way)).Length(), 0.5f) << place.x << ' ' << place.z;
        before = way;
    };
    constexpr float Step = 0.1f, Bend = 2;  // metres per frame, and the radius of the bend
    for (float z = -20; z < -Bend; z += Step) drive({0, 0, z}, 0);
    for (float yaw = 0; yaw < 90; yaw += Step / Bend / DegreesToRadians) {
        auto angle = yaw * DegreesToRadians;
        drive({Bend * (1 - std::cos(angle)), 0, Bend * (std::sin(angle) - 1)}, yaw);
    }
    for (float x = Bend; x < 20; x += Step) drive({x, 0, 0}, 90);
    for (float x = 20; x > 0; x -= Step) drive({x, 0, 0}, 90);
    for (int i = 0; i < 50; ++i) drive({0, 0, 0}, 90);
    EXPECT_GT(object->Position().y, 2.5f) << "over the roof";
    auto look = object->Rotation() * Vector3{0, 0, 1};
    EXPECT_GT(look.x, 0.7f) << "ahead, not down";
    EXPECT_GT(object->Find<Camera>()->ToScreen({0, 0.7f, 0}).y, 0) << "the middle of the roof is visible";
}

TEST_F(ControlsTest, ABusBehindTheCarDoesNotHideIt) {
    auto car = World::Current().Create("Car");
    auto object = World::Current().Create("Camera_Vehicle");
    object->Add<Camera>();
    object->Add<CameraFollow>()->SetTarget(car);
    auto bus = World::Current().CreateInactive("Bus");
    bus->SetLayer(Layers::ByName("Vehicles"));
    bus->SetPosition({0, 0, -7});
    bus->Add<Body>()->SetKinematic(true);
    bus->Add<Collider>()->size = {2, 6, 8};
    auto look = bus->Add<MeshView>();
    bus->SetActive(true);
    auto isSeen = [&] {
        app.Advance(2s);
        return !look->isInTheWay;
    };
    EXPECT_FALSE(isSeen());
    bus->SetPosition({6, 0, -7});  // the bus drives past
    EXPECT_TRUE(isSeen());
    bus->SetPosition({0, 0, -7});
    EXPECT_FALSE(isSeen());
    object->Find<Camera>()->SetEnabled(false);  // the player got out
    EXPECT_TRUE(isSeen());
}

TEST_F(ControlsTest, AFenceIsSeenBesideWhoWalksButNotBeforeHim) {
    auto fence = World::Current().CreateInactive("Fence");
    fence->Add<ModelView>();
    fence->SetLocalScale({0.1f, 4, 6});
    fence->Add<Collider>();
    auto look = fence->Add<MeshView>();
    fence->SetActive(true);
    ClearSight sight;
    auto now = 0.0;
    auto isSeenAt = [&](float x, float turn) {
        fence->SetPosition({x, 0, -1});
        fence->SetLocalEuler({0, turn, 0});
        app.Advance(40ms);
        sight.Keep({0, 1.2f, -4}, {0, 1.2f, 0}, nullptr, ++now);
        return !look->isInTheWay;
    };
    EXPECT_TRUE(isSeenAt(0.25f, 0));
    EXPECT_FALSE(isSeenAt(0, 90));
    EXPECT_TRUE(isSeenAt(-0.25f, 0));
}

/// A flower box is a part of its house: the whole house would fade.
TEST_F(ControlsTest, AHouseStaysWhenHeWalksThroughItsFlowerBox) {
    struct Case {
        const char* name;
        Vector3 position, size;
        bool canFall, isSeen;
    };
    for (auto& [name, position, size, canFall, isSeen] :
         {Case{"flower box around him", {0, 0.65f, 0}, {0.6f, 1.3f, 3}, false, true},
          Case{"window sill behind his shoulder", {0, 1.5f, -0.2f}, {0.6f, 0.1f, 0.3f}, false, true},
          Case{"wall behind him", {0, 2, -1}, {3, 4, 0.2f}, false, false},
          Case{"loose fence at his back", {0, 1, -0.3f}, {3, 2, 0.1f}, true, false}}) {
        auto thing = World::Current().CreateInactive("Thing");
        thing->SetPosition(position);
        thing->SetLocalScale(size);
        thing->Add<ModelView>();
        if (canFall) thing->Add<Body>()->SetKinematic(true);
        thing->Add<Collider>();
        auto look = thing->Add<MeshView>();
        thing->SetActive(true);
        app.Advance(40ms);
        ClearSight sight;
        sight.Keep({0, 2.4f, -4}, {0, 1.2f, 0}, nullptr, 1);
        EXPECT_EQ(!look->isInTheWay, isSeen) << name;
        thing->DestroyNow();
    }
}

TEST_F(ControlsTest, APorchFadesWithoutItsHouseButNotAHouseWithoutItsPorch) {
    auto add = [](const char* name, const Vector3& position, const Vector3& size, SceneObject* parent) {
        auto part = World::Current().Create(name, parent);
        part->SetPosition(position);
        part->SetLocalScale(size);
        return part->Add<MeshView>();
    };
    auto whole = World::Current().Create("House");
    whole->Add<ModelView>();
    auto house = add("house", {-3, 2, -2}, {4, 4, 4}, whole);
    house->Owner().Add<Collider>();
    auto porch = add("front", {0, 2, -2}, {0.08f, 1, 0.08f}, &house->Owner());
    app.Advance(40ms);
    ClearSight sight;
    sight.Keep({0, 2.4f, -4}, {0, 1.2f, 0}, nullptr, 1);
    EXPECT_FALSE(house->isInTheWay);
    EXPECT_TRUE(porch->isInTheWay);
    sight.Keep({-3, 2.4f, -5}, {-3, 1.2f, 1}, nullptr, 2);
    EXPECT_TRUE(house->isInTheWay);
    EXPECT_TRUE(porch->isInTheWay);
    sight.End();
    EXPECT_FALSE(house->isInTheWay || porch->isInTheWay);
}

/// Vehicles pass through a hedge that they have knocked over: its leaves would fill the cabin.
TEST_F(ControlsTest, AFallenHedgeFadesOnlyInsideTheCar) {
    struct Case {
        const char* name;
        float ahead;
        bool canFall, isSeen;
    };
    auto car = World::Current().Create("Car")->Add<Body>();
    car->SetKinematic(true);
    for (auto& [name, ahead, canFall, isSeen] :
         {Case{"hedge in the car", 1, true, false}, Case{"hedge in front of the car", 4, true, true},
          Case{"flower pot of a house", 1, false, true}}) {
        auto thing = World::Current().CreateInactive("Thing");
        thing->SetPosition({0, 1, ahead});
        thing->SetLayer(Layers::ByName("Fallen"));
        thing->Add<ModelView>();
        if (canFall) thing->Add<Body>()->SetKinematic(true);
        thing->Add<Collider>();
        auto look = thing->Add<MeshView>();
        thing->SetActive(true);
        app.Advance(40ms);
        ClearSight sight;
        sight.Keep({0, 3, -8}, {0, 1, 0}, car, 1);
        EXPECT_EQ(!look->isInTheWay, isSeen) << name;
        thing->DestroyNow();
    }
}

TEST_F(ControlsTest, OnlyWhatHeWouldRunAgainstKeepsItsFoot) {
    auto ground = World::Current().Create("Ground");
    ground->SetPosition({0, -0.1f, 0});
    ground->SetLocalScale({40, 0.2f, 40});
    ground->Add<Collider>();
    struct Case {
        const char* name;
        float bottom, staysBelow;
        bool isTree = false, canFall = false;
    };
    for (auto& [name, bottom, staysBelow, isTree, canFall] :
         {Case{"house", 0, 0.5f}, Case{"house on a terrace", 1, 1.5f},
          Case{"house below the street", -1, 0.5f}, Case{"upper container", 2.6f, MeshView::Nowhere},
          Case{"tree", 0, MeshView::Nowhere, true}, Case{"loose fence", 0, MeshView::Nowhere, false, true}}) {
        auto thing = World::Current().CreateInactive("Thing");
        thing->SetPosition({0, bottom, -2});
        thing->Add<ModelView>();
        if (canFall) thing->Add<Body>()->SetKinematic(true);
        auto part = World::Current().Create("Wall", thing);
        part->SetLocalScale({4, 12, 0.1f});
        part->Add<Collider>();
        auto look = part->Add<MeshView>();
        look->hiddenWithin = isTree ? 1.0f : 0.0f;
        thing->SetActive(true);
        app.Advance(40ms);
        ClearSight sight;
        sight.Keep({0, 1.2f, -4}, {0, 1.2f, 0}, nullptr, 1);
        EXPECT_TRUE(look->isInTheWay) << name;
        EXPECT_EQ(look->staysBelow, staysBelow) << name;
        thing->DestroyNow();
    }
}

TEST_F(ControlsTest, ALampFadesBesideHimAndBesideTheCamera) {
    auto lamp = World::Current().CreateInactive("Lamp");
    lamp->Add<ModelView>();
    lamp->Add<Collider>()->size = {0.3f, 5.5f, 0.3f};
    auto look = lamp->Add<MeshView>();
    lamp->SetActive(true);
    ClearSight sight;
    auto now = 0.0;
    auto isSeenAt = [&](float x, float z) {
        lamp->SetPosition({x, 2.7f, z});
        app.Advance(40ms);
        sight.Keep({0, 1.2f, -4}, {0, 1.2f, 0}, nullptr, ++now);
        return !look->isInTheWay;
    };
    EXPECT_FALSE(isSeenAt(0.6f, -0.5f));
    EXPECT_FALSE(isSeenAt(-0.6f, -3.5f));
    EXPECT_TRUE(isSeenAt(0.9f, -2));
    EXPECT_TRUE(isSeenAt(0, 2)) << "before him it hides no more than anything else";
}

TEST_F(ControlsTest, ACarBesideTheCameraFadesOnlyIfItCouldDriveThroughIt) {
    auto object = World::Current().CreateInactive("Car");
    object->SetLayer(Layers::ByName("Vehicle"));
    object->SetPosition({1.5f, 0.8f, -4});
    object->Add<Collider>()->size = {2, 1, 4};
    auto look = object->Add<MeshView>();
    auto car = object->Add<Body>();
    object->SetActive(true);
    auto driven = World::Current().Create("Driven car")->Add<Body>();
    app.Advance(20ms);
    auto now = 0.0;
    auto fades = [&](float speed, const Body* own) {
        car->SetVelocity({0, 0, speed});
        ClearSight sight;
        sight.Keep({0, 1.2f, -4}, {0, 1.2f, 0}, own, ++now);
        auto isFaded = look->isInTheWay;
        sight.End();
        return isFaded;
    };
    EXPECT_FALSE(fades(0, nullptr)) << "he has just left it";
    EXPECT_TRUE(fades(5, nullptr));
    EXPECT_TRUE(fades(0, driven)) << "the camera of a driver goes through standing cars";
}

TEST_F(ControlsTest, APierStaysBelowWhoStandsAtItsRail) {
    auto pier = World::Current().CreateInactive("Pier");
    pier->Add<ModelView>();
    auto add = [&](Vector3 position, Vector3 size) {
        auto part = World::Current().Create("Part", pier);
        part->SetLocalPosition(position);
        part->SetLocalScale(size);
        part->Add<Collider>();
        return part->Add<MeshView>();
    };
    auto deck = add({0, -0.1f, 0}, {4, 0.2f, 12}), rail = add({0, 1, -1}, {4, 2, 0.1f});
    pier->SetActive(true);
    app.Advance(40ms);
    ClearSight sight;
    sight.Keep({0, 1.2f, -4}, {0, 1.2f, 0}, nullptr, 1);
    EXPECT_FALSE(deck->isInTheWay || rail->isInTheWay);
    sight.Keep({0, 1.2f, -4}, {0, 1.2f, 20}, nullptr, 2);  // he has left the pier
    EXPECT_TRUE(deck->isInTheWay);
}

/// The parts of the house can move, so the camera doesn't stop in front of them.
TEST_F(ControlsTest, OfAHouseToTakeDownOnlyThePartsAreHiddenThatHideTheCar) {
    auto car = World::Current().Create("Car");
    auto object = World::Current().Create("Camera_Vehicle");
    object->Add<Camera>();
    object->Add<CameraFollow>()->SetTarget(car);
    auto house = World::Current().CreateInactive("House");
    house->Add<ModelView>();
    auto add = [&](Vector3 position) {
        auto wall = World::Current().Create("Wall", house);
        wall->SetLayer(Layers::ByName("Demolition"));
        wall->SetLocalPosition(position);
        wall->Add<Body>()->SetKinematic(true);
        wall->Add<Collider>()->size = {2, 4, 0.3f};
        return wall->Add<MeshView>();
    };
    auto wall = add({}), other = add({8, 0, 0});
    house->SetPosition({0, 0, 8});  // in front of the car: the player wants to see the house
    house->SetActive(true);
    auto isSeen = [&] {
        app.Advance(2s);
        EXPECT_FALSE(other->isInTheWay);
        return !wall->isInTheWay;
    };
    EXPECT_TRUE(isSeen());
    house->SetPosition({0, 0, -3});
    EXPECT_FALSE(isSeen());
    house->SetPosition({6, 0, -3});
    EXPECT_TRUE(isSeen());
}

TEST_F(ControlsTest, ACameraComesCloserWhileSomethingStaysInItsSight) {
    auto object = World::Current().Create("Camera");
    auto chase = object->Add<CameraFollow>();
    chase->height = 9;
    auto seen = World::Current().Create("Seen");
    seen->SetPosition({0, 0, 10});
    auto wall = World::Current().Create("Wall");
    wall->SetPosition({0, 0, 5});
    wall->Add<Collider>()->Reshape();
    auto avoidance = object->Add<CameraAvoidance>();
    avoidance->rayTarget = seen;
    avoidance->obstacleLayers = Layers::All;
    app.Advance(400ms);
    EXPECT_EQ(chase->height, 9);
    app.Advance(4s);
    EXPECT_NEAR(chase->height, 4, 0.05f);
    wall->SetActive(false);
    app.Advance(1800ms);
    EXPECT_NEAR(chase->height, 4, 0.05f);
    app.Advance(4s);
    EXPECT_NEAR(chase->height, 9, 0.05f);
}

/// Wherever the car is on the screen, its sign must not lie below a control.
TEST_F(ControlsTest, ASignStaysClearOfTheEdges) {
    Screen::Current().Resize(800, 400);
    auto camera = World::Current().Create("Camera")->Add<Camera>();
    World::Current().Create("Cameras")->Add<CameraManager>()->vehicleCamera = camera;
    auto car = World::Current().Create("Car"), sign = World::Current().Create("Sign", car);
    sign->Add<ReachableSign>();
    for (auto& at : {Vector3{0, 0.5f, 6}, Vector3{-5, 3, 6}, Vector3{5, -3, 6}, Vector3{1, 2, 1}}) {
        car->SetPosition(at);
        app.Advance(40ms);
        auto seen = camera->ToScreen(sign->Position());
        EXPECT_TRUE((Rect{120, 120, 560, 160}.Contains({seen.x, seen.y}))) << seen.x << ' ' << seen.y;
    }
    car->SetPosition({0, 0.5f, 6});
    app.Advance(40ms);
    auto ofCar = camera->ToScreen(car->Position()), ofSign = camera->ToScreen(sign->Position());
    EXPECT_NEAR(ofSign.x, ofCar.x, 0.1f);
    EXPECT_NEAR(ofSign.y, ofCar.y, 0.1f);
    EXPECT_LT(ofSign.z, 2) << "nothing hides it";

    auto arrow = World::Current().Create("Arrow");
    arrow->SetPosition({0.1f, 0.6f, 4});
    auto player = World::Current().CreateInactive("Player")->Add<Player>();
    player->hintArrow = arrow->Add<IndicatorHintArrow>();
    Player::Instance = player;
    app.Advance(40ms);
    EXPECT_GT(camera->ToScreen(sign->Position()).x, camera->ToScreen(arrow->Position()).x + 40);

    car->SetPosition({-5, 3, 6});
    app.Advance(40ms);
    // Behind the player: the sign stays at its place, or he would see it in the air when he turns.
    car->SetPosition({-5, 3, -6});
    app.Advance(40ms);
    EXPECT_EQ(sign->LocalPosition(), Vector3());
    sign->Find<ReachableSign>()->staysAbove = true;
    car->SetPosition({-50, 3, 6});  // outside the screen
    app.Advance(40ms);
    EXPECT_EQ(sign->LocalPosition(), Vector3());
}

TEST_F(ControlsTest, AFinishedMissionIsShownForItsTime) {
    auto manager = World::Current().Create("Cameras")->Add<CameraManager>();
    auto chase = World::Current().Create("Camera_Vehicle")->Add<CameraFollow>();
    auto shot = World::Current().CreateInactive("Shot");
    manager->missionCompletedCamera = shot->Add<CameraRig>();
    auto house = World::Current().Create("House");
    manager->EnableMissionCompletedAnimatedCamera(house, 2);
    app.Advance(1500ms);
    manager->EnableMissionCompletedAnimatedCamera(house, 1);  // the animation begins again
    app.Advance(900ms);
    EXPECT_TRUE(shot->IsActive());
    EXPECT_FALSE(chase->IsEnabled());
    app.Advance(200ms);
    EXPECT_FALSE(shot->IsActive());
    EXPECT_TRUE(chase->IsEnabled());
}

/// The value moves in the same way at any frame rate and never passes its goal.
TEST_F(ControlsTest, SmoothedValuesArriveInTheirTime) {
    for (auto seconds : {0.001f, 0.01f, 0.05f}) {
        float value = 0, velocity = 0, time = 0;
        for (; time < 0.5f - seconds / 2; time += seconds) {
            auto before = value;
            value = Smooth(value, 10, velocity, 0.5f, seconds);
            EXPECT_GE(value, before);
        }
        EXPECT_NEAR(value, 10 * (1 - 3 * std::exp(-2.0f)), 0.35f) << seconds;
        for (int i = 0; i < 5000; ++i) value = Smooth(value, 10, velocity, 0.5f, seconds);
        EXPECT_NEAR(value, 10, 1e-3f);
        EXPECT_LE(value, 10);
    }
    float velocity = 500;
    EXPECT_EQ(Smooth(9, 10, velocity, 0.5f, 0.02f), 10);
    EXPECT_EQ(velocity, 0);
}

}  // namespace
}  // namespace Game
