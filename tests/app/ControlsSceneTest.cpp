#include "app/ConnectGame.h"
#include "app/ControlsWindow.h"
#include "app/StartScene.h"
#include "platform/canvas/Stack.h"
#include "sdk/controls/InputField.h"
#include "sdk/controls/Slider.h"
#include "sdk/controls/Toggle.h"
#include "sdk/core/Core.h"
#include "sdk/vendors/Vendors.h"
#include "tests/app/ProvideAssets.h"
#include "tests/support/TestApp.h"

using namespace platform;
using namespace std::chrono_literals;

namespace {

/// The real scene and templates, worked by keys alone.
class ControlsSceneTest : public testing::Test {
protected:
    ControlsSceneTest() {
        ProvideAssets();
        Font::SetDefault(Font::MakeTestFont());
        Core::Reset();
        ConnectGame(app);
        RegisterStartTypes(TypeRegistry::Instance());
        app.Start("Controls");
        app.Advance(2s);
    }
    ~ControlsSceneTest() override {
        Core::Reset();
        Font::SetDefault(nullptr);
    }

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

    Veltrane::Vendors vendors;
    TestApp app;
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
    Strike({Key::Down, Key::Enter});  // asks
    Find<Stack>("Keys").Arrange();    // nothing is drawn here
    Strike({Key::Up, Key::Left, Key::Enter});
    EXPECT_EQ(Find<Label>("Answer").Text(), "Answer 2");
    Strike({Key::Enter, Key::Back});
    EXPECT_EQ(Find<Label>("Answer").Text(), "Answer 1");
}

}  // namespace
