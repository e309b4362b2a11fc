#include "game/multiplayer/IslandPlayer.h"
#include "game/multiplayer/PlaceableObject.h"
#include "game/multiplayer/SlotMachineManager.h"
#include "game/multiplayer/TPCameraController.h"
#include "tests/game/play/RandomHands.h"

namespace Game {
namespace {

/// A player on his own island who presses random buttons in random places.
class RandomIslandTest : public RandomHands {
protected:
    void Act();
    void GoSomewhere(SceneObject& player);
    void EndOnFoot();
};

void RandomIslandTest::Act() {
    auto& input = Input::Current();
    auto player = IslandPlayer::Local->Get();
    switch (Draw(8)) {
        case 0:
        case 1:
            return Strike();
        case 2:
            return Step();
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

void RandomIslandTest::GoSomewhere(SceneObject& player) {
    std::vector<Vector3> places{{-15, 0.1f, -16}, {-13, 0.1f, -20}, {-12, 0.1f, -11}};  // the shops
    for (auto each : World::Current().FindAll<ItemDrop>()) places.push_back(each->Owner().Position());
    for (auto each : World::Current().FindAll<PlaceableObject>())
        places.push_back(each->Owner().Position() + Vector3{0, 0.5f, 0});
    for (auto each : World::Current().FindAll<SlotMachineManager>())
        places.push_back(each->Owner().Position() + each->Owner().Rotation() * Vector3{0, 0.1f, 1.1f});
    player.SetPosition(places[Draw(places.size())]);
}

/// Whatever he has done, he must be able to close all windows and to walk.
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
