#include "app/ControlsWindow.h"
#include "platform/canvas/MiddleOf.h"
#include "platform/canvas/Stack.h"
#include "sdk/controls/InputField.h"
#include "sdk/controls/Slider.h"
#include "sdk/controls/Toggle.h"
#include "tests/app/AppFixture.h"

using namespace platform;
using namespace std::chrono_literals;

namespace {

/// The real scene and templates, worked by keys alone.
class ControlsSceneTest : public AppFixture {
protected:
    ControlsSceneTest() {
        Font::SetDefault(Font::MakeTestFont());
        app.Start("Controls");
        app.Advance(2s);
    }
    ~ControlsSceneTest() override { Font::SetDefault(nullptr); }

    void Strike(std::initializer_list<Key> keys) {
        for (auto key : keys) {
            Input::Current().Tap(key);
            app.Advance(1s);
        }
    }
    template <class T>
    static T& Find(const char* name) {
        return *World::Current().FindByName(name)->Find<T>();
    }

    LogCapture log;
};

TEST_F(ControlsSceneTest, KeysAloneWorkEverything) {
    using namespace Veltrane::UI;
    Strike({Key::Right});
    EXPECT_NEAR(Find<Slider>("Volume").Value(), 0.7f, 1e-5f);
    Strike({Key::Down, Key::Enter});
    EXPECT_TRUE(Find<Toggle>("Slow").IsOn());
    EXPECT_FALSE(Find<Toggle>("Brisk").IsOn());
    Strike({Key::Down});
    Input::Current().Type("Ann");
    Strike({Key::Enter});
    EXPECT_EQ(Find<InputField>("Player's name").Text(), "Ann");
    Strike({Key::Down, Key::Enter});  // opens the question
    Find<Stack>("Keys").Arrange();    // the layout has to be updated by hand: nothing is drawn in this test
    Strike({Key::Left, Key::Right, Key::Enter});  // the first key only shows the mark
    EXPECT_EQ(Find<Label>("Answer").Text(), "Answer 2");
    Strike({Key::Enter, Key::Back});
    EXPECT_EQ(Find<Label>("Answer").Text(), "Answer 1");
}

/// The question is asked by a click, and answered by keys. Before Enter, the arrows are struck in every
/// order.
TEST_F(ControlsSceneTest, TheMarkedAnswerIsGiven) {
    using namespace Veltrane::UI;
    constexpr Key Arrows[] = {Key::Left, Key::Right, Key::Up, Key::Down};
    std::set<std::string> answers;
    for (int order = 0; order < 4 * 4 * 4; ++order) {
        auto place = MiddleOf(*World::Current().FindByName("Ask"));
        Input::Current().PointerDown(place);
        Input::Current().PointerUp(place);
        app.Advance(1s);
        Find<Stack>("Keys").Arrange();
        Strike({Arrows[order % 4], Arrows[order / 4 % 4], Arrows[order / 16]});
        auto mark = World::Current().FindByName("Key mark(Clone)");
        ASSERT_TRUE(mark);
        auto marked = mark->Parent()->Name();
        Strike({Key::Enter});
        auto expected = marked == "First" ? "Answer 1" : marked == "Second" ? "Answer 2" : "Answer 3";
        EXPECT_EQ(Find<Label>("Answer").Text(), expected) << "order " << order;
        answers.insert(expected);
    }
    EXPECT_EQ(answers.size(), 3u);
}

}  // namespace
