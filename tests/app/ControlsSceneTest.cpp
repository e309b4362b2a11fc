#include "app/ControlsWindow.h"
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
    Strike({Key::Up, Key::Left, Key::Enter});
    EXPECT_EQ(Find<Label>("Answer").Text(), "Answer 2");
    Strike({Key::Enter, Key::Back});
    EXPECT_EQ(Find<Label>("Answer").Text(), "Answer 1");
}

}  // namespace
