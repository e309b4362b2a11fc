#include "app/StartScene.h"
#include "platform/canvas/Rectangle.h"
#include "platform/render/MeshView.h"
#include "tests/support/TestApp.h"

using namespace platform;
using namespace std::chrono_literals;

namespace {

class StartSceneTest : public testing::Test {
protected:
    StartSceneTest() {
        RegisterStartTypes(TypeRegistry::Instance());
        for (std::string file : {"scenes/Start.scene", "ui/rounded.png", "ui/rounded.frame.json"}) {
            Resources::Current().Provide(file.substr(0, file.rfind('.')), Files::ReadText("assets/" + file));
        }
        isLoaded = app.Start("Start");
        app.Advance(0s);
    }

    static Vector2 PlaceOf(const char* name) {
        auto button = World::Current().FindByName(name)->Find<Rectangle>();
        auto middle = (button->Corners()[0] + button->Corners()[2]) * 0.5f;
        return {middle.x, middle.y};
    }

    TestApp app;
    bool isLoaded;
};

TEST_F(StartSceneTest, ItsButtonColoursTheTurningBox) {
    ASSERT_TRUE(isLoaded);
    auto box = World::Current().FindByName("Box");
    auto color = box->Find<MeshView>()->color;
    auto rotation = box->LocalRotation();

    auto place = PlaceOf("Change colour");
    Input::Current().PointerDown(place);
    Input::Current().PointerUp(place);
    app.Advance(1s);
    EXPECT_NE(box->Find<MeshView>()->color, color);
    EXPECT_NE(box->LocalRotation(), rotation);
}

}  // namespace
