#include <random>

#include "game/multiplayer/IslandPlayer.h"
#include "game/multiplayer/PlaceableObject.h"
#include "game/multiplayer/SlotMachineManager.h"
#include "game/multiplayer/TPCameraController.h"
#include "platform/canvas/Button.h"
#include "platform/canvas/Rectangle.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

/// Somebody on his own island who presses whatever there is, wherever he stands.
class RandomIslandTest : public TownTest {
protected:
    size_t Draw(size_t of) { return chance() % of; }
    float Around(size_t size) { return static_cast<float>(Draw(size)) - static_cast<float>(size) / 2; }

    void Act();
    void Strike();
    void Click();
    void GoSomewhere(SceneObject& player);
    void EndOnFoot();

    std::mt19937 chance{1};
};

void RandomIslandTest::Act() {
    constexpr Key Steps[] = {Key::W, Key::A, Key::S, Key::D};
    auto& input = Input::Current();
    auto player = IslandPlayer::Local->Get();
    switch (Draw(8)) {
        case 0:
        case 1:
            return Strike();
        case 2: {
            auto key = Steps[Draw(std::size(Steps))];
            return input.IsDown(key) ? input.Release(key) : input.Press(key);
        }
        case 3:
            return input.PointerMove(input.MousePosition() + Vector2{Around(400), Around(100)});
        case 4:
            if (player && Draw(3) == 0) GoSomewhere(player->Owner());
            if (Draw(150) == 0) World::Current().LoadNow("Island");
            return;
        default:
            return Click();
    }
}

void RandomIslandTest::Strike() {
    constexpr Key Keys[] = {Key::X, Key::B,     Key::F,     Key::R,   Key::E,
                            Key::L, Key::Enter, Key::Space, Key::Tab, Key::Back};
    Input::Current().Tap(Keys[Draw(std::size(Keys))]);
}

/// On a key of the window that is open, or into the world. Sometimes he drags.
void RandomIslandTest::Click() {
    auto& input = Input::Current();
    auto place = input.MousePosition();
    auto window = dynamic_cast<Component*>(Core::UI->GetCurrentFocusedWindow());
    auto buttons = window ? window->Owner().FindAllBelow<Button>() : std::vector<Button*>();
    if (!buttons.empty()) {
        auto corners = Rectangle::Of(buttons[Draw(buttons.size())]->Owner()).Corners();
        place = {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
    }
    input.PointerDown(place);
    if (Draw(4) == 0) {
        Pass(60ms);
        place = place + Vector2{Around(900), Around(500)};
        input.PointerMove(place);
        Pass(60ms);
    }
    input.PointerUp(place);
}

void RandomIslandTest::GoSomewhere(SceneObject& player) {
    std::vector<Vector3> places{{-15, 0.1f, -16}, {-13, 0.1f, -20}, {-12, 0.1f, -11}};  // the shops
    for (auto each : World::Current().FindAll<ItemDrop>()) places.push_back(each->Owner().Position());
    for (auto each : World::Current().FindAll<PlaceableObject>())
        places.push_back(each->Owner().Position() + Vector3{0, 0.5f, 0});
    for (auto each : World::Current().FindAll<SlotMachineManager>())
        places.push_back(each->Owner().Position() + each->Owner().Rotation() * Vector3{0, 0.1f, 1.1f});
    player.SetPosition(places[Draw(places.size())]);
}

/// Whatever he has done, all windows can be closed, and he walks.
void RandomIslandTest::EndOnFoot() {
    constexpr int MostWindows = 8;
    for (auto key : {Key::W, Key::A, Key::S, Key::D}) Input::Current().Release(key);
    Pass(6s);
    for (int i = 0; i < MostWindows && TPCameraController::IsBusy(); ++i) {
        Input::Current().Tap(Key::Back);
        Pass(1s);
    }
    auto player = IslandPlayer::Local->Get();
    ASSERT_TRUE(player);
    player->Owner().SetPosition({0, 0.1f, -28});
    Pass(300ms);
    auto from = player->Owner().Position();
    Input::Current().Press(Key::W);
    Pass(500ms);
    EXPECT_GT((player->Owner().Position() - from).Length(), 1);
}

TEST_F(RandomIslandTest, FindsNoFault) {
    ASSERT_TRUE(app.Start("Island"));
    Pass(1s);
    for (int turn = 0; turn < 500 && !HasFatalFailure(); ++turn) {
        Act();
        Pass(120ms);
        ASSERT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
        auto player = IslandPlayer::Local->Get();
        ASSERT_TRUE(!player || std::abs(player->Owner().Position().y) < 20);
    }
    EndOnFoot();
}

}  // namespace
}  // namespace Game
