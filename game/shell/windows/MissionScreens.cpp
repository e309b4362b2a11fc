#include "game/base/FindWindow.h"
#include "game/missions/IMissionScreens.h"
#include "game/missions/MissionProgress.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/hud/KestrowManager.h"
#include "game/shell/hud/TutorialManager.h"
#include "game/shell/stores/AchievementsWindow.h"
#include "game/shell/stores/CarStoreWindow.h"
#include "game/shell/stores/CharactersWindow.h"
#include "game/shell/stores/GunStoreWindow.h"
#include "game/shell/stores/StoreWindow.h"
#include "game/shell/windows/GameManager.h"
#include "game/shell/windows/LanguageWindow.h"
#include "game/shell/windows/MainMenuWindow.h"
#include "game/shell/windows/MissionWindow.h"
#include "game/shell/windows/MissionsWindow.h"
#include "game/shell/windows/PhoneHUD.h"
#include "game/shell/windows/RateMeWindow.h"
#include "game/shell/windows/ResultsWindow.h"
#include "game/shell/windows/SettingsWindow.h"
#include "game/shell/windows/ShowLater.h"

namespace Game {
namespace {

using Veltrane::UI::UIElement;

/// Lets the missions module wait for this scene's windows and show them.
class MissionScreens : public IMissionScreens {
    // Conditions to wait for

    static Ref<UIElement> Find(Page page) {
        switch (page) {
            case Page::Game:
                return FindWindow<GameplayWindow>();
            case Page::Description:
                return FindWindow<MissionWindow>();
            case Page::Rating:
                return FindWindow<RateMeWindow>();
            default:
                return FindWindow<ResultsWindow>();
        }
    }
    Until IsVisible(Page page) const override {
        return Until([window = Find(page)] { return !window || window->IsVisible(); });
    }
    Until IsClosed(Page page) const override {
        return Until([window = Find(page)] { return !window || window->IsHidden(); });
    }

    Until IsSceneOpen() const override {
        return Until([] {
            auto manager = GameManager::Ins->Get();
            auto choice = FindWindow<ChooseCharacterWindow>();
            return (!manager || manager->WasFirstWindowAsked()) && (!choice || choice->IsHidden());
        });
    }

    /// In scenes without a main menu, waits until the GameplayWindow's upgrade buttons are hidden.
    Until IsMenuClosed() const override {
        return Until([menu = Ref(FindWindow<MainMenuWindow>()), game = Ref(FindWindow<GameplayWindow>())] {
            if (menu) return menu->IsHidden();
            return !game || !game->upgradeButtonState;
        });
    }

    /// Waits until the first window is closed, then the second, and so on. Doesn't notice if the player opens
    /// a window again that was already checked.
    Until AreStoresClosed() const override {
        std::vector<Ref<UIElement>> windows{FindWindow<GunStoreWindow>(),     FindWindow<CarStoreWindow>(),
                                            FindWindow<AchievementsWindow>(), FindWindow<SettingsWindow>(),
                                            FindWindow<LanguageWindow>(),     FindWindow<StoreWindow>()};
        return Until([windows = std::move(windows), closed = size_t{0}]() mutable {
            while (closed < windows.size() && (!windows[closed] || windows[closed]->IsHidden())) ++closed;
            return closed == windows.size();
        });
    }

    Until IsPlayerFree() const override {
        return Until([game = Find(Page::Game), rating = Find(Page::Rating), results = Find(Page::Results)] {
            return (!game || game->IsVisible()) && (!rating || rating->IsHidden()) &&
                   (!results || results->IsHidden()) && !MissionProgress::IsMissionInitialized;
        });
    }

    bool IsNothingTaught() const override {
        return !KestrowManager::IsTutorialActive() && !TutorialManager::IsTutorialActive;
    }

    // Showing and hiding windows

    void OpenMenu() const override {
        if (auto menu = FindWindow<MainMenuWindow>()) {
            menu->Show();
        } else if (auto game = FindWindow<GameplayWindow>()) {
            game->ShowMainMenuUI();
        }
    }

    bool AskForRating(float delay) const override {
        auto rating = FindWindow<RateMeWindow>();
        if (!rating || !rating->CanShowRateMeWindow()) return false;
        ShowLater(rating, delay);
        return true;
    }

    void Ring() const override {
        if (auto phone = FindWindow<PhoneHUD>()) phone->Show();
    }
    void StopRinging() const override {
        auto phone = FindWindow<PhoneHUD>();
        if (!phone || phone->IsHidden()) return;
        phone->StopRingingAudio();
        phone->HideWithoutTransition();
    }

    bool HideDescription() const override {
        auto window = FindWindow<MissionWindow>();
        if (window) window->Hide();
        return window;
    }
    void ShowDescription(MissionDetails* details) const override {
        if (auto window = FindWindow<MissionWindow>()) window->ShowCurrentMission(details);
    }
    /// Shows the description last, so that it lies above the list and the back key closes it first.
    void ShowOrHideOffer(MissionDetails* details) const override {
        auto list = FindWindow<MissionsWindow>();
        if (list) list->IsHidden() ? list->Show() : list->Hide();
        auto window = FindWindow<MissionWindow>();
        if (!window) return;
        if (!window->IsHidden()) return window->Hide();
        window->ShowCurrentMission(details);
        if (list) list->ShowBelow(*window);
    }

    void BeginSceneAnew() const override {
        if (auto manager = GameManager::Ins->Get()) manager->ReloadLevel();
    }
};

}  // namespace

void RegisterMissionScreens(TypeRegistry&) {
    static const MissionScreens screens;
    IMissionScreens::Instance = &screens;
}

}  // namespace Game
