#include "game/multiplayer/spare/LoadingScreen.h"

#include "game/base/Pick.h"
#include "game/base/Show.h"
#include "platform/core/TypeSource.h"

namespace Game {

constexpr float SecondsPerText = 2;

void LoadingScreenItem::Describe(TypeBuilder<LoadingScreenItem>& type) {
    type.Field<&LoadingScreenItem::Name>()
        .Field<&LoadingScreenItem::loadingScreenSprite>()
        .Field<&LoadingScreenItem::tip>();
}

void LoadingScreen::Describe(TypeBuilder<LoadingScreen>& type) {
    type.Field<&LoadingScreen::loadingScreenItems>()
        .Field<&LoadingScreen::loadingScreenPicture>()
        .Field<&LoadingScreen::loadingTexts>()
        .Field<&LoadingScreen::loadingText>()
        .Field<&LoadingScreen::tipText>()
        .Field<&LoadingScreen::loadingScreenContent>();
}

void LoadingScreen::OnStart() {
    SetActive(loadingScreenContent, true);
    if (!loadingScreenItems.empty()) {
        auto& item = Pick(loadingScreenItems);
        ShowPicture(loadingScreenPicture, item.loadingScreenSprite);
        ShowText(tipText, item.tip);
    }
    constexpr float Last = 0.16f;  // seconds for which the last text stays
    Owner().DestroyAfter(SecondsPerText * static_cast<float>(loadingTexts.size()) + Last);
    StartRoutine(TellAll(*this));
}

Routine LoadingScreen::TellAll(LoadingScreen& screen) {
    for (auto& text : screen.loadingTexts) {
        co_yield Seconds(SecondsPerText);
        ShowText(screen.loadingText, text);
    }
}

void RegisterLoadingScreen(TypeRegistry& types) {
    types.Add<LoadingScreenItem>("LoadingScreenItem");
    AddComponent<LoadingScreen>(types, "Game.LoadingScreen");
}

}  // namespace Game
