#include "game/world/sounds/Music.h"

#include <vector>

#include "game/base/Static.h"
#include "platform/core/Routine.h"
#include "platform/core/TypeSource.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"

namespace Game {
namespace {

constexpr int32_t Exciting = 2;                      // and above: ranks
constexpr float FadeOutTime = 1.2f, FadeInTime = 2;  // seconds

struct Song {
    std::string key;  // none: silence
    WeakRef<SceneObject> at;
    bool operator==(const Song& other) const { return key == other.key && at.Get() == other.at.Get(); }
};

Static<std::vector<WeakRef<Music>>> wishes;
Static<Song> song;
Static<Veltrane::Audio::IAudioService::Source> playing;
Static<Routine> change;

Song Wanted() {
    const Music* best = nullptr;
    for (auto& wish : *wishes) {
        if (wish && (!best || wish->rank >= best->rank)) best = wish.Get();
    }
    if (!best) return {};
    return {best->key, best->isHere ? &best->Owner() : nullptr};
}

Until IsSilent() {
    return Until([] { return !*playing || !(*playing)->IsPlaying(); });
}

void Begin(Song wanted) {
    song = wanted;
    playing = nullptr;
    if (wanted.key.empty() || !Core::Audio) return;
    playing = wanted.at ? Core::Audio->FadeIn(wanted.key, FadeInTime, wanted.at.Get())
                        : Core::Audio->FadeIn(wanted.key, FadeInTime);
}

Routine Change() {
    co_yield NextFrame();  // a scene's end and the next one's beginning are one change
    while (!(Wanted() == *song)) {
        if (*playing) (*playing)->FadeOut(FadeOutTime);
        co_yield IsSilent();
        Begin(Wanted());
    }
}

void Follow() {
    if (change->IsRunning() || !Core::BehaviourHost) return;
    change = Core::BehaviourHost->StartRoutine(Change());
}

}  // namespace

void Music::Describe(TypeBuilder<Music>& type) {
    type.Field<&Music::key>().Field<&Music::rank>().Field<&Music::isHere>();
}

void Music::CalmDown() {
    std::erase_if(*wishes, [](auto& wish) { return !wish || wish->rank >= Exciting; });
    Follow();
}

void Music::OnEnable() {
    wishes->emplace_back(this);
    Follow();
}

void Music::OnDisable() {
    std::erase_if(*wishes, [this](auto& wish) { return !wish || wish.Get() == this; });
    Follow();
}

void RegisterMusic(TypeRegistry& types) { AddComponent<Music>(types, "Game.Music"); }

}  // namespace Game
