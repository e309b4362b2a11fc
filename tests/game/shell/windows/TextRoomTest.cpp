#include "game/base/FindWindow.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/windows/MissionsWindow.h"
#include "game/shell/windows/UIMission.h"
#include "platform/canvas/ClipArea.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/Stack.h"
#include "platform/device/Screen.h"
#include "platform/scene/World.h"
#include "sdk/localization/ILocalizationService.h"
#include "sdk/localization/Label.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

using Veltrane::UI::Label;

/// All texts in all languages, on the usual screens and on the narrowest and widest ones.
class TextRoomTest : public TownTest {
protected:
    static std::string WayTo(const SceneObject& object) {
        auto parent = object.Parent();
        return parent ? WayTo(*parent) + "/" + object.Name() : object.Name();
    }

    /// Texts shrink to fit. Below the smallest size, they can't be read on a phone.
    static void ExpectRoom(Label& label) {
        if (label.Text().empty()) return;
        SCOPED_TRACE(WayTo(label.Owner()) + ": " + label.Text());
        EXPECT_GE(float(label.FontSize()), 0.6f * float(label.DefaultFontSize()));
        auto room = label.Room().Size();
        EXPECT_LE(label.Layout().width, room.x * 1.02f);
        EXPECT_LE(label.Layout().height, room.y * 1.1f);
    }
    static void ExpectOnScreen(Graphic& graphic) {
        if (graphic.Owner().FindUpward<ClipArea>()) return;
        SCOPED_TRACE(WayTo(graphic.Owner()));
        // Pixels of empty rim around a button's picture, which may lie outside the screen.
        constexpr float EmptyRim = 16;
        auto corners = Rectangle::Of(graphic.Owner()).Corners();
        auto [left, right] = std::minmax({corners[0].x, corners[2].x});
        auto [bottom, top] = std::minmax({corners[0].y, corners[2].y});
        EXPECT_GE(std::min(left, bottom), -EmptyRim);
        EXPECT_LE(right, float(Screen::Current().Width()) + EmptyRim);
        EXPECT_LE(top, float(Screen::Current().Height()) + EmptyRim);
    }
    static void ExpectRoomIn(SceneObject& window) {
        for (auto list : window.FindAllBelow<Stack>()) list->Arrange();
        for (auto image : window.FindAllBelow<Image>()) {
            if (image->IsActive()) ExpectOnScreen(*image);
        }
        for (auto label : window.FindAllBelow<Label>()) {
            if (!label->IsActive()) continue;
            ExpectOnScreen(*label);
            ExpectRoom(*label);
        }
    }

    /// Checks the label with the text of each mission.
    static void ExpectRoomForMissions(SceneObject& window, const std::string& path, const std::string& kind) {
        auto& label = *window.FindChild(path)->Find<Label>();
        ASSERT_TRUE(label.IsActive()) << path;
        int shown = 0;
        std::string text;
        for (int mission = 0; mission < 21; ++mission) {
            for (auto part : {"", "_0", "_1", "_2", "_3", "_4"}) {
                auto key = "mission_" + std::to_string(mission) + "_" + kind + part;
                if (!Core::Localization->TryGetString(key, text)) continue;
                label.SetText(key);
                ExpectRoom(label);
                ++shown;
            }
        }
        EXPECT_GE(shown, kind == "failed" ? 1 : 21);
    }
    static void ExpectRoomForMissions(Veltrane::UI::Window& window) {
        auto& object = window.Owner();
        if (window.key == "Phone") ExpectRoomForMissions(object, "Aside/Phone/Who", "title");
        if (window.key == "Mission") {
            ExpectRoomForMissions(object, "Dialog/Name", "title");
            ExpectRoomForMissions(object, "Dialog/Description", "text");
        }
        if (auto list = dynamic_cast<MissionsWindow*>(&window); list && !list->missions.empty())
            ExpectRoomForMissions(list->missions[0]->Owner(), "Text", "text");
        if (window.key == "Results") {
            ExpectRoomForMissions(object, "Page/Summary", "won");
            ExpectRoomForMissions(object, "Page/Summary", "failed");
        }
        if (auto game = dynamic_cast<GameplayWindow*>(&window)) {
            game->ShowTutorialGirlPrompt("window/teach_look");
            ExpectRoomForMissions(object, "Prompt/Words", "part");
        }
    }

    void OpenEach() {
        for (auto window : Core::UI->GetWindows()) {
            if (window->key == "MessageDialog") continue;  // this window has no text of its own
            window->Show();
            Pass(800ms, 50ms);
            EXPECT_TRUE(window->IsVisible()) << window->key;
            for (auto width : {960, 1280, 1680}) {
                SCOPED_TRACE(width);
                Screen::Current().Resize(width, 720);
                ExpectRoomIn(window->Owner());
                ExpectRoomForMissions(*window);
            }
            window->Hide();
            Pass(400ms, 50ms);
        }
    }
};

TEST_F(TextRoomTest, EveryWindowHasRoomForItsWords) {
    for (auto scene : {"Workbench/Menus", "Workbench/Stores"}) {
        ASSERT_TRUE(app.Start(scene));
        Pass(1s);
        for (auto language : Core::Localization->GetAllLanguages()) {
            SCOPED_TRACE(language->Name());
            Core::Localization->SetActiveLanguage(language);
            OpenEach();
        }
    }
}

}  // namespace
}  // namespace Game
