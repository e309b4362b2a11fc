/*
 * Checks how the event system turns pointer and key input into calls on components. Small handlers
 * write the object's name and the event into one shared log. The tests queue input, advance the
 * application by a frame and compare the lines of that frame, including their order. Reading the
 * log through the frame helpers also empties it, so an expectation sees only what came after the
 * previous read.
 */
#include <gmock/gmock.h>

#include "platform/canvas/Button.h"
#include "platform/canvas/EventSystem.h"
#include "platform/canvas/StandardInput.h"
#include "platform/core/EngineLog.h"
#include "tests/platform/canvas/CanvasFixture.h"

namespace platform {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

// Shared by all handlers below, so that the order of events across different objects can be
// checked.
std::vector<std::string> told;
void Tell(const Component& component, const char* what) {
    told.push_back(component.Owner().Name() + " " + what);
}

class Presser : public Component, public PressHandler, public ReleaseHandler, public ClickHandler {
public:
    void OnPress(PointerEvent&) override {
        // The line is written before onPress runs, so it is in the log even if that call throws or
        // destroys the object.
        Tell(*this, "press");
        if (onPress) onPress();
    }
    void OnRelease(PointerEvent&) override { Tell(*this, "release"); }
    void OnPointerClick(PointerEvent&) override { Tell(*this, "click"); }
    std::function<void()> onPress;
};

// Adds up the movement that its drag events report, so that a test can tell which part of the
// pointer's way was counted.
class Dragger : public Component, public DragHandler {
public:
    void OnDragPrepare(PointerEvent& event) override {
        Tell(*this, "prepare");
        // With false here, the first movement begins the drag, however short it is.
        event.needsDragStart = needsDragStart;
    }
    void OnDragBegin(PointerEvent&) override { Tell(*this, "begin"); }
    void OnDrag(PointerEvent& event) override {
        Tell(*this, "drag");
        way = way + event.moved;
    }
    void OnDragEnd(PointerEvent&) override { Tell(*this, "end"); }
    bool needsDragStart = true;
    Vector2 way;
};

class Hoverer : public Component, public HoverHandler {
public:
    void OnPointerEnter(PointerEvent&) override { Tell(*this, "enter"); }
    void OnPointerLeave(PointerEvent&) override { Tell(*this, "leave"); }
};

// Takes part in selection, keys and scrolling. Only the upward direction has its own word in the
// log; the others read "move" or "scroll".
class Field : public Component,
              public SelectionHandler,
              public SubmitHandler,
              public CancelHandler,
              public MoveHandler,
              public ScrollHandler {
public:
    void OnSelect() override { Tell(*this, "select"); }
    void OnDeselect() override { Tell(*this, "deselect"); }
    // Returning true keeps the frame's keys for the object itself, so no move or submit is
    // delivered from them.
    bool OnSelectedFrame() override { return usesKeys; }
    void OnSubmit() override { Tell(*this, "submit"); }
    void OnCancel() override { Tell(*this, "cancel"); }
    void OnMove(MoveDirection direction) override {
        Tell(*this, direction == MoveDirection::Up ? "up" : "move");
    }
    void OnScroll(PointerEvent& event) override {
        Tell(*this, event.scrolled.y > 0 ? "scroll up" : "scroll");
    }
    bool usesKeys = false;
};

// The icon covers the lower left quarter of the panel. So (10, 10) hits the icon on the panel,
// (150, 10) the panel alone and (300, 10) neither.
class EventSystemTest : public CanvasFixture {
protected:
    // The log outlives a single test, so lines that an earlier test left unread are dropped here.
    EventSystemTest() { told.clear(); }

    // Runs one frame, in which the queued input is handled, then returns the log and leaves it
    // empty.
    std::vector<std::string> Frame() {
        app.Advance(20ms);
        return std::exchange(told, {});
    }
    std::vector<std::string> Down(Vector2 position, int id = Pointer::MouseId) {
        input.PointerDown(position, id);
        return Frame();
    }
    std::vector<std::string> Move(Vector2 position, int id = Pointer::MouseId) {
        input.PointerMove(position, id);
        return Frame();
    }
    std::vector<std::string> Up(Vector2 position, int id = Pointer::MouseId) {
        input.PointerUp(position, id);
        return Frame();
    }

    Input& input = Input::Current();
    EventSystem* events = World::Current().Create("Events")->Add<EventSystem>();
    StandardInput* module = events->Owner().Add<StandardInput>();
    Image* panel = MakeImage("Panel", root, {0, 0, 200, 200});
    Image* icon = MakeImage("Icon", &panel->Owner(), {0, 0, 100, 100});
};

TEST_F(EventSystemTest, AClickGoesToTheNearestUpward) {
    panel->Owner().Add<Presser>();
    EXPECT_THAT(Down({10, 10}), ElementsAre("Panel press"));
    EXPECT_THAT(Up({10, 10}), ElementsAre("Panel release", "Panel click"));

    Down({10, 10});
    // The press began over the icon and ends beside it, but the panel handles both places, so it
    // is still a click.
    EXPECT_THAT(Up({150, 150}), ElementsAre("Panel release", "Panel click")) << "it is over the panel still";
    Down({10, 10});
    EXPECT_THAT(Up({300, 10}), ElementsAre("Panel release"));

    // From here the icon handles its own presses. The two fingers are followed separately, and
    // cancelling the first gives a release without a click.
    auto presser = icon->Owner().Add<Presser>();
    EXPECT_THAT(Down({10, 10}, 1), ElementsAre("Icon press"));
    EXPECT_THAT(Down({150, 10}, 2), ElementsAre("Panel press"));
    input.PointerCancel(1);
    EXPECT_THAT(Frame(), ElementsAre("Icon release"));
    EXPECT_THAT(Up({150, 10}, 2), ElementsAre("Panel release", "Panel click"));
    // A disabled handler is passed over, so the search goes on up to the panel.
    presser->SetEnabled(false);
    EXPECT_THAT(Down({10, 10}), ElementsAre("Panel press"));
}

TEST_F(EventSystemTest, ADragBeginsAfterSomeWayAndTakesThePressAway) {
    auto dragger = panel->Owner().Add<Dragger>();
    icon->Owner().Add<Presser>();
    EXPECT_THAT(Down({10, 10}), ElementsAre("Icon press", "Panel prepare"));
    // A movement of 5 pixels is too short to begin the drag; at 15 from the press it begins. The
    // icon then gets its release early and no click later.
    EXPECT_THAT(Move({15, 10}), IsEmpty());
    EXPECT_THAT(Move({25, 10}), ElementsAre("Panel begin", "Icon release", "Panel drag"));
    EXPECT_THAT(Frame(), IsEmpty()) << "it rests";
    EXPECT_THAT(Up({10, 10}), ElementsAre("Panel drag", "Panel end"));
    // Only the movement from the frame in which the drag began counts: 25 - 15 = 10, then 10 - 25
    // = -15, together -5. The first 5 pixels are left out.
    EXPECT_EQ(dragger->way, (Vector2{-5, 0}));

    dragger->needsDragStart = false;
    Down({10, 10});
    EXPECT_THAT(Move({11, 10}), ElementsAre("Panel begin", "Icon release", "Panel drag"));
}

TEST_F(EventSystemTest, HoveringCountsForEverythingAbove) {
    panel->Owner().Add<Hoverer>();
    icon->Owner().Add<Hoverer>();
    EXPECT_FALSE(events->IsPointerOver());
    EXPECT_THAT(Move({10, 10}), ElementsAre("Icon enter", "Panel enter"));
    EXPECT_TRUE(events->IsPointerOver());
    EXPECT_THAT(Move({150, 10}), ElementsAre("Icon leave"));
    // No pointer input follows, only a frame, so hovering has to be worked out again even while
    // the mouse rests.
    icon->Place().SetAnchoredPosition({150, 50});
    EXPECT_THAT(Frame(), ElementsAre("Icon enter")) << "it came under the resting mouse";
    EXPECT_THAT(Move({300, 10}), ElementsAre("Icon leave", "Panel leave"));
    EXPECT_FALSE(events->IsPointerOver());

    Down({10, 10}, 1);
    EXPECT_TRUE(events->IsPointerOver());
    // A lifted finger is over nothing, so hovering ends with it. The icon was moved away from
    // here, so only the panel is left.
    EXPECT_THAT(Up({10, 10}, 1), ElementsAre("Panel leave"));
    EXPECT_FALSE(events->IsPointerOver());
}

TEST_F(EventSystemTest, KeysGoToTheSelectedObject) {
    auto field = panel->Owner().Add<Field>();
    input.Tap(Key::Enter);
    EXPECT_THAT(Frame(), IsEmpty());
    events->Select(&panel->Owner());
    // Selecting the same object again must not add a second "select" line.
    events->Select(&panel->Owner());
    input.Tap(Key::Up);
    input.Tap(Key::Enter);
    input.Tap(Key::Back);
    EXPECT_THAT(Frame(), ElementsAre("Panel select", "Panel up", "Panel submit", "Panel cancel"));
    field->usesKeys = true;
    input.Tap(Key::Up);
    EXPECT_THAT(Frame(), IsEmpty());

    Move({10, 10});
    input.Scroll({0, 1});
    EXPECT_THAT(Frame(), ElementsAre("Panel scroll up"));
    EXPECT_THAT(Down({10, 10}), IsEmpty()) << "a press on it keeps it selected";
    Up({10, 10});
    // Nothing lies under this press, so the selection is dropped.
    EXPECT_THAT(Down({300, 10}), ElementsAre("Panel deselect"));
    events->Select(&panel->Owner());
    // The selection must not keep pointing to a destroyed object.
    panel->Owner().DestroyNow();
    EXPECT_EQ(events->Selected(), nullptr);
}

TEST_F(EventSystemTest, WhatIsSwitchedOffLetsGo) {
    auto presser = icon->Owner().Add<Presser>();
    icon->Owner().Add<Hoverer>();
    Down({10, 10});
    // The mouse is still down here. Switching the module off ends the press and the hovering
    // without a click, and the later release finds nothing to end.
    module->SetEnabled(false);
    EXPECT_THAT(Frame(), ElementsAre("Icon release", "Icon leave"));
    EXPECT_THAT(Up({10, 10}), IsEmpty());

    module->SetEnabled(true);
    presser->onPress = [this] { events->SetEnabled(false); };  // from inside an event
    // The system goes off in the middle of the press, and the release and leave still follow in
    // the same frame. The icon is entered anew because the earlier switching off had ended the
    // hovering.
    EXPECT_THAT(Down({10, 10}), ElementsAre("Icon enter", "Icon press", "Icon release", "Icon leave"));
    EXPECT_EQ(EventSystem::Current(), nullptr);
    EXPECT_THAT(Up({10, 10}), IsEmpty());
}

TEST_F(EventSystemTest, AFingerLosesWhatStopsReactingUnderIt) {
    icon->Owner().Add<Presser>();
    auto group = panel->Owner().Add<ElementGroup>();
    Down({10, 10}, 1);
    group->SetInteractable(false);  // as when another window opens
    EXPECT_THAT(Frame(), ElementsAre("Icon release"));
    // Reacting again does not bring the lost press back: lifting the finger is silent, and only a
    // new press counts.
    group->SetInteractable(true);
    EXPECT_THAT(Up({10, 10}, 1), IsEmpty());
    EXPECT_THAT(Down({10, 10}, 1), ElementsAre("Icon press"));
}

TEST_F(EventSystemTest, OnlyOneOfSeveralWorks) {
    auto other = World::Current().Create("Other events")->Add<EventSystem>();
    other->Owner().Add<StandardInput>();
    icon->Owner().Add<Presser>();
    EXPECT_THAT(Down({10, 10}), ElementsAre("Icon press"));
    // The first system held the press. After one frame the other one is current.
    events->Owner().DestroyNow();
    Frame();
    EXPECT_EQ(EventSystem::Current(), other);
    // The mouse is still down from the first press and has to be lifted before it can press again.
    Up({10, 10});
    EXPECT_THAT(Down({10, 10}), ElementsAre("Icon press"));
}

TEST_F(EventSystemTest, OneThatTakesOverWorksBeforeTheOthers) {
    panel->Owner().Add<Presser>();
    Down({10, 10});
    // Created inactive so that takesOver is set before the event system is enabled.
    auto cover = World::Current().CreateInactive("Cover");
    cover->Add<EventSystem>()->takesOver = true;
    cover->SetActive(true);
    EXPECT_EQ(EventSystem::Current(), cover->Find<EventSystem>());
    EXPECT_THAT(Up({10, 10}), ElementsAre("Panel release")) << "what was pressed before is no click";
    // The cover has no input module of its own, so while it is in charge nothing reaches the
    // panel.
    EXPECT_THAT(Down({10, 10}), IsEmpty());
    Up({10, 10});
    cover->SetActive(false);
    EXPECT_THAT(Down({10, 10}), ElementsAre("Panel press"));
}

TEST_F(EventSystemTest, AHandlerMayFailOrDestroyItsObject) {
    // Two handlers sit on one object. The first one's exception is logged as one error and does
    // not keep the second from its turn; the second then destroys the object, so no release
    // follows.
    icon->Owner().Add<Presser>()->onPress = [] { throw std::runtime_error("no"); };
    icon->Owner().Add<Presser>()->onPress = [this] { icon->Owner().DestroyNow(); };
    LogCapture log;
    EXPECT_THAT(Down({10, 10}), ElementsAre("Icon press", "Icon press"));
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    EXPECT_THAT(Up({10, 10}), IsEmpty());
}

TEST_F(EventSystemTest, AButtonShowsWhatItIsUpToAndRunsItsCalls) {
    auto button = icon->Owner().Add<Button>();
    // The call switches off the panel, which is the icon's parent, so a click also hides the
    // button until the panel is activated again below.
    button->calls.calls.push_back({&panel->Owner(), nullptr, "SetActive", {false}});
    int clicks = 0;
    button->Clicked.Add([&] {
        ++clicks;
        EXPECT_FALSE(panel->Owner().IsActiveSelf()) << "the calls come first";
    });

    button->pressedPicture = std::make_shared<Picture>(1, 1);
    Down({10, 10});
    EXPECT_EQ(icon->Tint(), button->pressed) << "at once";
    EXPECT_EQ(Draw().batches.back().picture, button->pressedPicture);
    Up({10, 10});
    EXPECT_EQ(clicks, 1);
    app.Advance(50ms);
    // Some time after the release, the red lies strictly between the pressed value and 1: the tint
    // fades back and does not jump.
    EXPECT_GT(icon->Tint().red, button->pressed.red);
    EXPECT_LT(icon->Tint().red, 1);
    Frame();
    panel->Owner().SetActive(true);
    app.Advance(200ms);
    // The mouse still rests over the icon, so the fade ends at the hovered colour.
    EXPECT_EQ(icon->Tint(), button->hovered);

    auto group = panel->Owner().Add<ElementGroup>();
    group->SetInteractable(false);
    app.Advance(200ms);
    EXPECT_EQ(icon->Tint(), button->disabled);
    Down({10, 10});
    Up({10, 10});
    // This call does not go through the event system, so the button itself has to refuse it.
    button->OnSubmit();
    EXPECT_EQ(clicks, 1);
}

}  // namespace
}  // namespace platform
