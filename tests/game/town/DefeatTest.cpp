#include <cstdlib>
#include <random>

#include "game/base/FindWindow.h"
#include "game/missions/MissionController.h"
#include "game/money/UpgradeController.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/windows/GameManager.h"
#include "game/shell/windows/MainMenuWindow.h"
#include "game/shell/windows/ResultsWindow.h"
#include "game/shell/windows/SceneDoor.h"
#include "game/world/people/CharactersController.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "platform/canvas/Button.h"
#include "platform/canvas/Canvases.h"
#include "platform/canvas/Graphic.h"
#include "platform/canvas/Rectangle.h"
#include "platform/input/Input.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

/// A player who dies in a mission is told so and begins again, whatever he presses in the meantime.
/// There must always be a window that reacts.
///
///     PLAY_ROUNDS=50 build/dev/tests/game/town/game_town_tests --gtest_filter='DefeatTest.*'
class DefeatTest : public TownTest {
protected:
    static Vector2 MiddleOf(SceneObject& object) {
        auto corners = Rectangle::Of(object).Corners();
        return {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
    }

    /// The buttons that a finger can reach and that don't lead to another scene.
    static std::vector<Button*> Keys(const SceneObject* below = nullptr) {
        auto keys = World::Current().FindAll<Button>();
        std::erase_if(keys, [below](auto key) {
            if (key->Owner().template Find<SceneDoor>() || (below && !key->Owner().IsBelow(*below)))
                return true;
            auto touched = Canvases::Current().TouchedAt(MiddleOf(key->Owner()));
            return !touched || !touched->Owner().IsBelow(key->Owner());
        });
        return keys;
    }
    void Press(const std::vector<Button*>& keys) {
        if (keys.empty()) return;
        auto& key = keys[chance() % keys.size()]->Owner();
        story += key.Parent()->Name() + "/" + key.Name() + ", ";
        auto place = MiddleOf(key);
        Input::Current().PointerDown(place);
        Pass(40ms);
        Input::Current().PointerUp(place);
    }

    void PressSomething() {
        auto results = FindWindow<ResultsWindow>();
        isTold |= results && !results->IsHidden() && !results->isWin;
        if (chance() % 4) return Press(Keys());
        story += "back key, ";
        Input::Current().Tap(Key::Back);
    }

    static bool IsPlaying() {
        auto player = Player::Instance->Get();
        return player && player->Owner().IsActive() && player->healthModule->currentHealth > 0 &&
               dynamic_cast<GameplayWindow*>(Core::UI->GetCurrentFocusedWindow());
    }

    /// Leaves the main menu by its own button, and any other window in any way that works.
    void GoBack() {
        auto menu = FindWindow<MainMenuWindow>();
        auto play =
            menu && menu->IsFocused() ? Keys(menu->Owner().FindChild("Play")) : std::vector<Button*>();
        if (!play.empty()) return Press(play);
        if (!dynamic_cast<GameplayWindow*>(Core::UI->GetCurrentFocusedWindow())) PressSomething();
    }

    std::mt19937 chance;
    std::string story;
    bool isTold = false;
};

TEST_F(DefeatTest, IsToldWhateverOnePresses) {
    constexpr int Longest = 120;  // seconds until the defeat must have been shown
    auto asked = std::getenv("PLAY_ROUNDS");
    auto rounds = asked ? std::atoi(asked) : 6;
    ASSERT_TRUE(app.Start("Town"));
    Pass(4s);
    for (int round = 0; round < rounds && !HasFailure(); ++round) {
        chance.seed(static_cast<unsigned>(round));
        story = "round " + std::to_string(round) + ": ";
        MissionController::Ins->Get()->ActivateMission(1);
        FindWindow<GameplayWindow>()->Show();
        Pass(2s);
        ASSERT_TRUE(IsPlaying()) << story;
        Player::Instance->Get()->healthModule->TakeDamage(1000, AttackType::Gun, {}, false);
        isTold = false;
        if (round % 2) {
            story += "more health, another character, ";
            GameManager::Ins->Get()->PauseGameButton();
            Pass(1s);
            UpgradeController::Instance->Get()->GetUpgrade("health")->IncreaseUpgrade(1);
            CharactersController::Ins->Get()->SelectCharacter(1 + round % 3);
        }
        for (int i = 0; i < 8; ++i) {
            Pass(std::chrono::milliseconds(100 + chance() % 600));
            PressSomething();
        }
        auto isOver = [&] { return isTold && IsPlaying(); };
        for (int i = 0; i < Longest && !isOver(); ++i) {
            GoBack();
            Pass(1s);
        }
        EXPECT_TRUE(isTold) << story;
        EXPECT_TRUE(IsPlaying()) << story;
        EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty()) << story;
    }
}

}  // namespace
}  // namespace Game
