#include "game/shell/neighbours/ZQPluginsBinding.h"

#include "game/base/FindWindow.h"
#include "game/base/LocalizeKeys.h"
#include "game/base/LocalizeString.h"
#include "game/base/PlaySound.h"
#include "game/base/RemoteValue.h"
#include "game/shell/values/ResourcesHUD.h"
#include "game/shell/windows/MessageWindows.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

void TellOfNoVideo() {
    auto text = &LocalizeString::GetLocalize;
    using Keys = LocalizeKeys;
    if (auto window = FindWindow<QuestionWindow>())
        window->Show(text(Keys::Sorry_Key, Keys::Sorry_Default),
                     text(Keys::NoVideo_Key, Keys::NoVideo_Default), text(Keys::Ok_Key, Keys::Ok_Default));
}

}  // namespace

ZQPluginsBinding* ZQPluginsBinding::Instance() {
    static Static<Ref<ZQPluginsBinding>> known;
    if (!*known) known = platform::World::Current().FindAny<ZQPluginsBinding>();
    if (!*known) EngineLog::Error("[Mezu] ZQPluginsBinding not found!");
    return known->Get();
}

bool ZQPluginsBinding::IsReady() { return RemoteValue::IsRemoteConfigLoaded(); }

void ZQPluginsBinding::OnStart() {
    auto tell = [] { InitializationEvent.Raise(); };
    fetched = RemoteValue::RemoteConfigLoadingSucceeded.Add(tell);
    failed = RemoteValue::RemoteConfigLoadingFailed.Add(tell);
    if (!RemoteValue::IsFetching()) RemoteValue::InitializeAndFetch(false);
}

void ZQPluginsBinding::ShowVideo(BonusType bonus) {
    if (ResourcesHUD::TrySpendTickets(1)) {
        GrantReward(bonus);
        return;
    }
    if (IsVideoAwaited()) return;
    awaited = bonus;
    if (!*videoPlayer) {
        VideoEnded(false);
        return;
    }
    time.Take();
    if (auto waiting = FindWindow<WaitingWindow>()) waiting->Show();
    (*videoPlayer)(bonus, [self = Ref(this), isAnswered = std::make_shared<bool>()](bool watched) {
        // A second answer may not be taken for that to the next request.
        if (!std::exchange(*isAnswered, true) && self) self->VideoEnded(watched);
    });
}

void ZQPluginsBinding::VideoEnded(bool watched) {
    auto bonus = std::exchange(awaited, BonusType::none);
    time.Release();
    if (bonus == BonusType::none) return;
    if (auto waiting = FindWindow<WaitingWindow>()) waiting->Hide();
    if (watched) {
        GrantReward(bonus);
    } else {
        OnVideoRefusedAction.Raise(bonus);
        TellOfNoVideo();
    }
}

void ZQPluginsBinding::GrantReward(BonusType bonus) {
    GameplayInterstitials::ResetInterval();
    OnVideoWatchedAction.Raise(bonus);
    PlaySound("take_money");
}

void RegisterZQPluginsBinding(TypeRegistry& types) {
    AddComponent<ZQPluginsBinding>(types, "Game.ZQPluginsBinding");
}

}  // namespace Game
