#include "game/base/PlaySound.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "game/base/Static.h"
#include "platform/core/Clock.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/core/Core.h"

namespace Game {

namespace {

/// Several may tell of the same coin or the same press.
bool IsFirstInFrame(std::string_view key) {
    static Static<uint64_t> frame;
    static Static<std::vector<std::string>> heard;
    auto now = Clock::Current().Frame();
    if (std::exchange(*frame, now) != now) heard->clear();
    if (std::ranges::find(*heard, key) != heard->end()) return false;
    heard->emplace_back(key);
    return true;
}

}  // namespace

void PlaySound(std::string_view key, SceneObject* at, float volume) {
    if (!Core::Audio || (!at && !IsFirstInFrame(key))) return;
    auto sound = at ? Core::Audio->Play(key, at) : Core::Audio->Play(key);
    if (sound && volume != 1) sound->SetVolume(sound->Volume() * volume);
}

void PlayClick() {
    if (Core::Audio && IsFirstInFrame("click")) Core::Audio->PredefinedSounds().ButtonClick().Play();
}

}  // namespace Game
