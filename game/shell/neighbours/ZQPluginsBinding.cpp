#include "game/shell/neighbours/ZQPluginsBinding.h"

#include "game/shell/values/RemoteValue.h"
#include "game/shell/values/ResourcesHUD.h"
#include "game/world/people/PlaySound.h"
#include "platform/scene/World.h"

namespace Game {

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
    (*videoPlayer)(bonus, [self = Ref(this)](bool watched) {
        if (self) self->VideoEnded(watched);
    });
}

void ZQPluginsBinding::VideoEnded(bool watched) {
    auto bonus = std::exchange(awaited, BonusType::none);
    time.Release();
    if (bonus == BonusType::none) return;
    if (watched) {
        GrantReward(bonus);
    } else {
        OnVideoRefusedAction.Raise(bonus);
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
