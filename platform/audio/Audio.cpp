#include "platform/audio/Audio.h"

#include <algorithm>
#include <cmath>

namespace platform {

void Sound::Play() {
    if (audio || !clip) return;
    audio = &Audio::Current();
    audio->playing.push_back(this);
    countedUntil = audio->clock.Stopwatch();
}

void Sound::Pause() {
    if (audio) std::erase(audio->playing, this);
    audio = nullptr;
}

void Sound::Stop() {
    Pause();
    time = 0;
}

bool Sound::Advance(double seconds) {
    auto length = clip ? double(clip->Length()) : 0;
    time += seconds * pitch;
    if (time < length && (time > 0 || pitch >= 0)) return true;
    if (!loops || length <= 0) return false;
    time -= std::floor(time / length) * length;
    return true;
}

Audio::~Audio() {
    for (auto sound : playing) sound->audio = nullptr;
}

void Audio::Update() {
    auto now = clock.Stopwatch();
    std::erase_if(playing, [&](Sound* sound) {
        auto passed = std::chrono::duration<double>(now - std::exchange(sound->countedUntil, now)).count();
        if (isPaused || sound->Advance(passed)) return false;
        sound->audio = nullptr;
        sound->time = 0;
        return true;
    });
    if (output) output->Update(isPaused ? std::span<Sound* const>() : playing, listenerVolume, listener);
}

void Audio::SetPaused(bool value) {
    Update();  // the time up to now belongs to what was
    isPaused = value;
    Update();
}

}  // namespace platform
