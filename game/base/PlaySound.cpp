#include "game/base/PlaySound.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "game/base/Static.h"
#include "platform/core/Clock.h"
#include "platform/scene/SceneObject.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/core/Core.h"

namespace Game {

namespace {

/// False if the sound was already played in this frame: several callers may report the same coin or click.
bool IsFirstInFrame(std::string_view key) {
    static Static<uint64_t> frame;
    static Static<std::vector<std::string>> heard;
    auto now = Clock::Current().Frame();
    if (std::exchange(*frame, now) != now) heard->clear();
    if (std::ranges::find(*heard, key) != heard->end()) return false;
    heard->emplace_back(key);
    return true;
}

struct Heard {
    std::string key;
    Vector3 place;
    float volume;
    double until;
};

/// True if the same sound has just been played nearby at the same volume or louder, for example when a car
/// hits several chairs. Playing it again would only make it louder.
bool IsPartOfAnother(std::string_view key, const Vector3& place, float volume) {
    constexpr double Moment = 0.05;  // seconds in which equal sounds are played only once
    constexpr float Together = 10;   // metres; sounds farther apart are both played
    static Static<std::vector<Heard>> heard;
    auto now = Clock::Current().UnscaledTime();
    std::erase_if(*heard, [&](auto& other) { return other.until <= now; });
    auto isPart = std::ranges::any_of(*heard, [&](auto& other) {
        return other.key == key && other.volume >= volume && (other.place - place).Length() < Together;
    });
    if (!isPart) heard->push_back({std::string(key), place, volume, now + Moment});
    return isPart;
}

}  // namespace

void PlaySound(std::string_view key, SceneObject* at, float volume) {
    if (!Core::Audio || (at ? IsPartOfAnother(key, at->Position(), volume) : !IsFirstInFrame(key))) return;
    auto sound = at ? Core::Audio->Play(key, at) : Core::Audio->Play(key);
    if (sound && volume != 1) sound->SetVolume(sound->Volume() * volume);
}

void PlayClick() {
    if (Core::Audio && IsFirstInFrame("click")) Core::Audio->PredefinedSounds().ButtonClick().Play();
}

}  // namespace Game
