#include "game/world/sounds/Music.h"

#include <map>
#include <utility>
#include <vector>

#include "game/base/GameState.h"
#include "platform/core/Clock.h"
#include "platform/core/Routine.h"
#include "platform/core/TypeSource.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"

namespace Game {
namespace {

constexpr float FadeOutTime = 1.2f, FadeInTime = 2;  // seconds

struct Song {
    Veltrane::Audio::IAudioService::Source source;  ///< kept from its first note to its last; null in between
    float time = 0;                                 ///< seconds into the clip, while another song plays
    float rest = 0;                                 ///< see Music
    double restsUntil = 0;                          ///< unscaled time
};

struct Jukebox {
    std::map<std::string, Song> songs;
    std::string playing;   ///< key; empty when silent
    std::string expected;  ///< what was wanted in the last frame
    bool isFading = false;
};

Static<std::vector<WeakRef<Music>>> wishes;
Static<Jukebox> jukebox;
Static<Routine> steps;

const Music* Wanted() {
    const Music* best = nullptr;
    for (auto& wish : *wishes) {
        if (wish && (!best || wish->rank >= best->rank)) best = wish.Get();
    }
    return best && best->rank == Music::Radio && GameState::IsPlayerAway ? nullptr : best;
}

void Begin(const Music& wanted) {
    auto& song = jukebox->songs[wanted.key];
    if (Clock::Current().UnscaledTime() < song.restsUntil) return;
    if (!song.source) {
        song.source = Core::Audio->GetAudioSource(wanted.key);
        if (!song.source) return;
        if (auto carrier = song.source->CarrierObject()) carrier->KeepThroughLoads();
    }
    song.source->FadeIn(FadeInTime);
    if (song.time > 0) song.source->SetTime(song.time);
    song.rest = wanted.rest;
    jukebox->playing = wanted.key;
}

void End(Song& song) {
    jukebox->playing.clear();
    if (std::exchange(jukebox->isFading, false)) return;  // it goes on later
    Core::Audio->DeleteCoreAudioSource(song.source);      // the next pass may be another song of this key
    song.time = 0;
    song.restsUntil = Clock::Current().UnscaledTime() + song.rest;
}

/// Once per frame. A change counts from the second frame on: a scene that begins anew wants the same as
/// before.
void Step() {
    auto wanted = Wanted();
    auto key = wanted ? wanted->key : std::string();
    auto isChanging = std::exchange(jukebox->expected, key) != key;
    if (jukebox->playing.empty()) {
        if (!isChanging && wanted) Begin(*wanted);
        return;
    }
    auto& song = jukebox->songs[jukebox->playing];
    if (!song.source->IsPlaying() && (song.source->Clip() || jukebox->isFading)) return End(song);
    if (isChanging || jukebox->isFading || key == jukebox->playing) return;
    song.time = song.source->Time();
    song.source->FadeOut(FadeOutTime);
    jukebox->isFading = true;
}

Routine Play() {
    while (!wishes->empty() || !jukebox->playing.empty()) {
        co_yield NextFrame();
        // Sources that are made before the SDK has started, or while it ends, stay silent for ever.
        if (Core::Audio && Core::IsInitialized() && !Core::IsDeinitializing()) Step();
    }
}

void Follow() {
    if (!steps->IsRunning() && Core::BehaviourHost) steps = Core::BehaviourHost->StartRoutine(Play());
}

}  // namespace

void Music::Describe(TypeBuilder<Music>& type) {
    type.Field<&Music::key>().Field<&Music::rank>().Field<&Music::rest>();
}

void Music::CalmDown() {
    std::erase_if(*wishes, [](auto& wish) { return !wish || wish->rank >= Exciting; });
}

/// Sounds end with the SDK. After a restart of it, the music begins anew.
void Music::OnCreate() {
    Core::InitializationSucceeded.Add(this, [] {
        if (steps->IsRunning()) return;
        jukebox = Jukebox();
        Follow();
    });
}

void Music::OnEnable() {
    wishes->emplace_back(this);
    Follow();
}

void Music::OnDisable() {
    std::erase_if(*wishes, [this](auto& wish) { return !wish || wish.Get() == this; });
}

void RegisterMusic(TypeRegistry& types) { AddComponent<Music>(types, "Game.Music"); }

}  // namespace Game
