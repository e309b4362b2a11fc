#pragma once

#include "game/base/FindWindow.h"
#include "game/missions/MissionController.h"
#include "game/money/Balances.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/windows/LanguageWindow.h"
#include "game/shell/windows/MainMenuWindow.h"
#include "game/shell/windows/MessageWindows.h"
#include "game/shell/windows/MissionsWindow.h"
#include "game/shell/windows/PhoneHUD.h"
#include "game/shell/windows/RateMeWindow.h"
#include "game/shell/windows/ResultsWindow.h"
#include "game/shell/windows/SettingsWindow.h"
#include "game/shell/windows/UIMission.h"
#include "platform/canvas/MiddleOf.h"
#include "platform/canvas/Stack.h"
#include "platform/input/Input.h"
#include "platform/scene/World.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/localization/ILocalizationService.h"
#include "tests/game/town/TownTest.h"

namespace Game {

/// A scene with all windows, worked by touch and the back key.
class MenusTest : public TownTest {
protected:
    /// A player who has played before, so the main menu opens by itself.
    MenusTest() {
        StoredInt("IsFirstShow") = 1;
        EXPECT_TRUE(app.Start("Workbench/Menus")) << testing::PrintToString(log.Texts(LogLevel::Error));
        Pass(5s);
    }
    ~MenusTest() override { EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty()); }

    template <class T>
    static T& The() {
        return *FindWindow<T>();
    }
    void Open(Veltrane::UI::UIElement& window) {
        window.Show();
        Pass(1s);
        EXPECT_TRUE(window.IsVisible());
    }
    /// Touches the object at this path below the group of windows. Lists are laid out first, because
    /// nothing is drawn in this test.
    void Touch(const std::string& path) { Touch(At(path)); }
    void Touch(SceneObject& object) {
        for (auto list : object.Root().FindAllBelow<Stack>()) list->Arrange();
        Input::Current().PointerDown(MiddleOf(object));
        Input::Current().PointerUp(MiddleOf(object));
        Pass(60ms);
    }
    void GoBack() {
        Input::Current().Tap(Key::Back);
        Pass(1s);
    }
    static SceneObject& At(const std::string& path) {
        auto end = path.find('/');
        auto window = World::Current().FindByName(path.substr(0, end));
        auto object = end == path.npos ? window : window->FindChild(path.substr(end + 1));
        if (!object) throw std::runtime_error("There is no " + path);
        return *object;
    }
    static bool IsSeen(const std::string& path) { return At(path).IsActive(); }
};

}  // namespace Game
