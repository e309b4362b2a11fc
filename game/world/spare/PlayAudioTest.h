#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Ref.h"
#include "platform/scene/Component.h"

namespace platform {
class SoundSource;
}

namespace Game {

/// Plays a sound when the space key is pressed, for tests.
class PlayAudioTest : public Component {
public:
    static void Describe(TypeBuilder<PlayAudioTest>& type);

    Ref<SoundSource> audioSource;

    void OnFrame() override;
};

}  // namespace Game
