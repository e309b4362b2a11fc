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
    Veltrane::Audio::IAudioService::Source source;  ///< null until the song begins, and after its end
    float time = 0;         ///< seconds into the clip where an interrupted song goes on
    float rest = 0;         ///< seconds of silence after the song's end
    double restsUntil = 0;  ///< unscaled time before which the song doesn't start again
};

struct Jukebox {
    std::map<std::string, Song> songs;
    std::string playing;   ///< key of the current song; empty when silent
    std::string expected;  ///< key that was requested in the last frame
    bool isFading = false;
};

Static<std::vector<WeakRef<Music>>> wishes;  ///< all current requests, the latest last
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
    // An interrupted song keeps its source, and goes on later from the same place.
    if (std::exchange(jukebox->isFading, false)) return;
    // A new source is created next time, since the key may have several clips to choose from.
    Core::Audio->DeleteCoreAudioSource(song.source);
    song.time = 0;
    song.restsUntil = Clock::Current().UnscaledTime() + song.rest;
}

/// Runs once per frame. The song changes only when a request lasts for two frames: while a scene restarts,
/// its request is missing for a moment.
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
        // Sound sources that are created before the SDK has started, or while it ends, would stay silent.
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

/// All sounds end when the SDK ends. When it has started again, the music starts from the beginning.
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
