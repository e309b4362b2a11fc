#include "game/world/sounds/CoreAudioWrapper.h"

#include "game/base/Pick.h"
#include "platform/core/TypeSource.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/core/Core.h"

namespace Game {

void CoreAudioWrapper::Describe(TypeBuilder<CoreAudioWrapper>& type) {
    type.Field<&CoreAudioWrapper::clipNamesOnStart>()
        .Field<&CoreAudioWrapper::clipNames>()
        .Method("PlayAudio", static_cast<void (CoreAudioWrapper::*)()>(&CoreAudioWrapper::PlayAudio))
        .Method("PlayAudio", static_cast<void (CoreAudioWrapper::*)(std::string_view, bool, float)>(
                                 &CoreAudioWrapper::PlayAudio))
        .Method("StopAudio", &CoreAudioWrapper::StopAudio);
}

void CoreAudioWrapper::PlayAudio(std::string_view clipName, bool, float) {
    if (AudioEnabled && Core::Audio) currentCoreAudioSource = Core::Audio->Play(clipName, &Owner());
}

void CoreAudioWrapper::PlayOne(const std::vector<std::string>& names) {
    if (!names.empty()) PlayAudio(Pick(names), false, 1);
}

void CoreAudioWrapper::StopAudio() {
    if (currentCoreAudioSource) currentCoreAudioSource->Stop();
}

void CoreAudioWrapper::OnStart() {
    if (clipNamesOnStart.empty()) return;
    if (Core::IsInitialized()) {
        PlayOne(clipNamesOnStart);
    } else {
        Core::InitializationSucceeded.Add(this, [this] { PlayOne(clipNamesOnStart); });
    }
}

void RegisterCoreAudioWrapper(TypeRegistry& types) {
    AddComponent<CoreAudioWrapper>(types, "Game.CoreAudioWrapper");
}

}  // namespace Game
