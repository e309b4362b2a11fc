#include "game/world/spare/PlayAudioTest.h"

#include "platform/core/TypeSource.h"
#include "platform/input/Input.h"
#include "platform/sounds/SoundSource.h"

namespace Game {

void PlayAudioTest::Describe(TypeBuilder<PlayAudioTest>& type) { type.Field<&PlayAudioTest::audioSource>(); }

void PlayAudioTest::OnFrame() {
    if (audioSource && Input::Current().WentDown(Key::Space)) audioSource->Play();
}

void RegisterPlayAudioTest(TypeRegistry& types) { AddComponent<PlayAudioTest>(types, "Game.PlayAudioTest"); }

}  // namespace Game
