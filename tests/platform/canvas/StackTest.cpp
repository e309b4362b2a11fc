/*
 * Checks a stack that arranges entries and a scroll area that moves it within a view, also under
 * input, mirroring and replaced content. The fixture puts one stack of five images into the view,
 * and tests call Draw or let the app advance before they read most edges. Scroll positions run
 * from 0 at the top to 1 at the end of what does not fit, at first 240 - 100 = 140.
 */
#include "platform/canvas/Button.h"
#include "platform/canvas/EventSystem.h"
#include "platform/canvas/ScrollArea.h"
#include "platform/canvas/Stack.h"
#include "platform/canvas/StandardInput.h"
#include "tests/platform/canvas/CanvasFixture.h"

namespace platform {
namespace {

using namespace std::chrono_literals;

/// A list of five entries, each 40 high, in a view that is 100 high.
class StackTest : public CanvasFixture {
protected:
    StackTest() {
        auto& own = Rectangle::Of(stack->Owner());
        // Hangs the stack from the upper edge of the view, so that it grows downwards and its
        // first entry stays in place.
        own.SetPivot({0, 1});
        own.SetOffsets(Axis::Across, 0, 0, 100);
        own.SetOffsets(Axis::Up, 1, -10, 0);
        Author(*stack, "gap", 10.0f);
        for (int i = 0; i < 5; ++i) entries.push_back(MakeImage("Entry", &stack->Owner(), {0, 0, 100, 40}));
        scroll = list->Owner().Add<ScrollArea>();
        Draw();
    }
    float LowerEdge(int entry) { return entries[size_t(entry)]->Place().Corners()[0].y; }

    // The order of these members counts: the stack is made below the list, so the list has to
    // exist first.
    Image* list = MakeImage("List", root, {100, 100, 100, 100});
    Stack* stack = Make<Stack>("Entries", &list->Owner(), {0, 0, 100, 10});
    std::vector<Image*> entries;
    ScrollArea* scroll = nullptr;
};

TEST_F(StackTest, TakesTheRoomOfWhatIsShown) {
    auto& own = Rectangle::Of(stack->Owner());
    // Five entries and four gaps take 5 * 40 + 4 * 10 = 240. Counted from the view's top at 200,
    // entry 2 ends at 200 - 3 * 40 - 2 * 10 = 60.
    EXPECT_EQ(own.Size(), (Vector2{100, 240}));
    EXPECT_EQ(LowerEdge(0), 160);
    EXPECT_EQ(LowerEdge(2), 60);

    entries[1]->Owner().SetActive(false);
    Draw();
    EXPECT_EQ(LowerEdge(2), 110);
    EXPECT_EQ(own.Size().y, 190);

    stack->SetColumns(2);  // entries 0 and 2 in the first row, 3 and 4 in the second
    Draw();
    EXPECT_EQ(own.Size().y, 90);
    // Each column gets (100 - 10) / 2 = 45, so the second begins at 100 + 45 + 10 = 155.
    EXPECT_EQ(entries[2]->Place().Corners()[0], (Vector3{155, 160, 0}));
    EXPECT_EQ(entries[2]->Place().Size(), (Vector2{45, 40}));

    auto version = Draw().version;
    EXPECT_EQ(Draw().version, version) << "it rests";
}

TEST_F(StackTest, IsArrangedThoughACanvasBelowItGoes) {
    auto window = MakeCanvas("Window");
    MakeCanvas("Window above");
    auto rows = Make<Stack>("Rows", &window->Owner(), {0, 0, 100, 10});
    auto first = MakeImage("Row", &rows->Owner(), {0, 0, 100, 40});
    MakeImage("Row", &rows->Owner(), {0, 0, 100, 40});
    canvas->SetOrder(-1);
    Draw();
    auto height = Rectangle::Of(rows->Owner()).Size().y;
    // The hidden entry makes this stack shrink, and that switches its canvas off in the middle of
    // Draw. The rows in the window must still be arranged by the same Draw.
    Rectangle::Of(stack->Owner()).Resized.Add([&] { canvas->SetEnabled(false); });
    entries[1]->Owner().SetActive(false);
    first->Owner().SetActive(false);
    Draw();
    EXPECT_LT(Rectangle::Of(rows->Owner()).Size().y, height);
}

TEST_F(StackTest, ScrollsWithTheFingerAndGlidesOn) {
    auto events = World::Current().Create("Events");
    events->Add<EventSystem>();
    events->Add<StandardInput>();
    auto& input = Input::Current();
    input.PointerDown({150, 110});
    app.Advance(20ms);
    for (float y : {130.0f, 150.0f}) {
        input.PointerMove({150, y});
        app.Advance(20ms);
    }
    EXPECT_EQ(LowerEdge(0), 200);
    EXPECT_NEAR(scroll->Position().y, 40 / 140.0f, 1e-5f);
    input.PointerUp({150, 150});
    // The finger left while moving 20 in 20 ms, so the content glides on. Past 0.5 it has moved
    // over 70, of which the finger did 40.
    app.Advance(100ms);
    EXPECT_GT(scroll->Position().y, 0.5f);
    app.Advance(2s);
    EXPECT_EQ(scroll->Position().y, 1);
    EXPECT_EQ(LowerEdge(4), 100) << "no further than its end";

    input.Scroll({0, 10});
    app.Advance(20ms);
    EXPECT_EQ(scroll->Position().y, 0);

    scroll->SetPosition({0, 1});
    // The one entry left is 40 high and fits into the view, so the position at the end no longer
    // holds.
    for (int i = 0; i < 4; ++i) entries[size_t(i)]->Owner().SetActive(false);
    Draw();
    EXPECT_EQ(LowerEdge(4), 160) << "what finds room begins at the top";
    int clicks = 0;
    entries[4]->Owner().Add<Button>()->Clicked.Add([&] { ++clicks; });
    input.PointerDown({110, 180});
    app.Advance(20ms);
    input.PointerMove({150, 180});
    input.PointerUp({150, 180});
    app.Advance(20ms);
    EXPECT_EQ(clicks, 1) << "a finger that slips still clicks where nothing scrolls";
}

TEST_F(StackTest, FollowsAListThatComesLateOrIsReplaced) {
    auto makeList = [this](float height) {
        auto made = MakeImage("Content", &list->Owner(), {0, 0, 100, height});
        made->Place().SetPivot({0, 1});
        made->Place().SetOffsets(Axis::Up, 1, -height, 0);
        return made;
    };
    auto top = [](Image* image) { return image->Place().Corners()[1].y; };
    scroll->SetPosition({0, 1});
    stack->Owner().Destroy();
    app.Advance(0ms);
    auto late = makeList(300);
    EXPECT_EQ(scroll->Position().y, 0) << "the new one begins at its top";
    scroll->SetPosition({0, 1});
    // Of the 300, 200 lie outside the view, so at the end the top is 200 above the view's own at
    // 200.
    EXPECT_EQ(top(late), 400);
    late->Place().SetSize({100, 50});
    EXPECT_EQ(top(late), 200) << "it shrank out of sight";

    late->Place().SetSize({100, 3000});
    PointerEvent event;
    app.Advance(20ms);
    // The handlers are called directly, without any input. The drag itself accounts for 50, so a
    // top above 250 shows that the list glides.
    scroll->OnDragPrepare(event);
    event.moved = {0, 50};
    scroll->OnDrag(event);
    scroll->OnDragEnd(event);
    app.Advance(20ms);
    EXPECT_GT(top(late), 250);
    late->Owner().Destroy();
    app.Advance(0ms);
    auto next = makeList(1000);
    app.Advance(100ms);
    EXPECT_EQ(top(next), 200) << "only the old one was gliding";
}

TEST_F(StackTest, OnlyEntriesWithARectangleCanBeRevealed) {
    // Entry 4 lies from -40 to 0 and thus below the view, so revealing it has to scroll.
    scroll->Reveal(entries[4]->Owner());
    auto position = scroll->Position();
    EXPECT_GT(position.y, 0);
    scroll->Reveal(*World::Current().Create("Group", &stack->Owner()));
    EXPECT_EQ(scroll->Position(), position);
}

TEST_F(StackTest, MirroredListsBeginAtTheRight) {
    Screen::Current().SetMirrored(true);
    EXPECT_EQ(list->Place().Corners()[0].x, 1280 - 200);
    stack->SetColumns(2);
    Draw();
    // The mirrored list ends at 1280 - 100 = 1180, and the first entry, 45 wide, now stands at
    // that end.
    EXPECT_EQ(entries[0]->Place().Corners()[0].x, 1280 - 145);
    EXPECT_EQ(entries[1]->Place().Corners()[0].x, 1280 - 200);

    // The first flag is for the rectangle's own place and the second for what lies in it: the list
    // is back at 100 while its entries still begin at the right.
    list->Place().SetMirroring(false, true);
    EXPECT_EQ(list->Place().Corners()[0].x, 100);
    EXPECT_EQ(entries[0]->Place().Corners()[0].x, 155);
    list->Place().SetMirroring(false, false);
    EXPECT_EQ(entries[0]->Place().Corners()[0].x, 100);
    list->Owner().SetPosition({300, 200, 0});
    EXPECT_EQ(list->Place().AnchoredPosition(), (Vector2{300, 200}));
}

}  // namespace
}  // namespace platform
