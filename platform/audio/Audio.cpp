#include "platform/audio/Audio.h"

#include <algorithm>
#include <cmath>

namespace platform {

void Sound::Play() {
    if (audio || !clip) return;
    audio = &Audio::Current();
    audio->playing.push_back(this);
    beginning = ++audio->beginnings;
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

void Sound::SetTime(float seconds) {
    time = std::max(seconds, 0.0f);
    if (audio) beginning = ++audio->beginnings;
}

bool Sound::Advance(double seconds) {
    auto length = clip ? double(clip->Length()) : 0;
    time += seconds * HeardPitch();
    if (time < length && (time > 0 || pitch >= 0)) return true;
    if (!loops || length <= 0) return false;
    time -= std::floor(time / length) * length;
    return true;
}

float Sound::LoudnessFor(const Listener& listener) const {
    if (isMuted) return 0;
    auto loudness = group ? volume * group->volume : volume;
    if (spatial <= 0) return loudness;
    auto away = (position - listener.position).Length();
    auto atItsPlace = 1.0f;
    if (falloff == Falloff::Straight) {
        auto range = farDistance - nearDistance;
        atItsPlace = away <= nearDistance ? 1
                     : range <= 0         ? 0
                                          : std::max(0.0f, 1 - (away - nearDistance) / range);
    } else {
        auto nearest = nearDistance > 0 ? nearDistance : 1;  // metres; full volume up to here
        atItsPlace = nearest / std::clamp(away, nearest, std::max(farDistance, nearest));
    }
    return loudness * (1 + (atItsPlace - 1) * spatial);
}

/// The direction from the listener to the sound, of length 1. If the sound is closer than nearDistance, the
/// direction turns towards straight ahead or behind: a driver shouldn't hear his engine in one ear only
/// because it lies a few centimetres beside him.
Vector3 Sound::PlaceFor(const Listener& listener) const {
    auto place = listener.rotation.Inverse() * (position - listener.position);
    if (place.Length() >= nearDistance) return Normalized(place);
    auto x = place.x / nearDistance, y = place.y / nearDistance;
    return {x, y, std::copysign(std::sqrt(std::max(0.0f, 1 - x * x - y * y)), place.z)};
}

Vector3 Sound::DirectionFor(const Listener& listener) const {
    constexpr Vector3 Ahead{0, 0, 1};
    auto side = std::clamp(pan, -1.0f, 1.0f);
    Vector3 flat{side, 0, std::sqrt(1 - side * side)};
    if (spatial <= 0) return flat;
    auto place = PlaceFor(listener);
    auto mixed = Normalized(flat * (1 - spatial) + place * spatial);
    return mixed == Vector3() ? Ahead : mixed;
}

float Sound::ShiftFor(const Listener& listener) const {
    constexpr float SpeedOfSound = 343;
    // Limit for the pitch factor. Without it, a sound or listener that jumps to another place, and so seems
    // very fast, would be heard at an extreme pitch.
    constexpr float Most = 2;
    auto strength = doppler * spatial;
    if (strength <= 0) return 1;
    auto towards = Normalized(listener.position - position);
    auto approach = Dot(speed, towards) * strength, flight = Dot(listener.speed, towards) * strength;
    auto ahead = SpeedOfSound - approach;
    return ahead <= 0 ? Most : std::clamp((SpeedOfSound - flight) / ahead, 1 / Most, Most);
}

Audio::~Audio() {
    for (auto sound : playing) sound->audio = nullptr;
}

void Audio::Update() {
    auto now = clock.Stopwatch();
    heard.clear();
    std::erase_if(playing, [&](Sound* sound) {
        auto passed = std::chrono::duration<double>(now - std::exchange(sound->countedUntil, now)).count();
        if (isPaused || (isListenerPaused && !sound->ignoresPause)) return false;
        sound->Follow(clock.Delta());
        sound->shift = sound->ShiftFor(listener);
        if (sound->Advance(passed)) {
            heard.push_back(sound);
            return false;
        }
        sound->audio = nullptr;
        sound->time = 0;
        return true;
    });
    if (!output) return;
    auto hearing = listener;
    if (silence.Any()) hearing.volume = 0;
    output->Update(heard, hearing);
}

void Audio::SetPaused(bool value) {
    Update();  // lets the sounds advance up to now, before the pause begins or ends
    isPaused = value;
    Update();
}

}  // namespace platform
