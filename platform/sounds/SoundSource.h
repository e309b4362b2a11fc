#pragma once

#include "platform/audio/Audio.h"
#include "platform/scene/Component.h"

namespace platform {

/// A sound at its object's place. It falls silent when it is disabled or its object goes.
class SoundSource : public Component, public Sound {
public:
    static void Describe(TypeBuilder<SoundSource>& type);

    bool playsAtOnce = false;  ///< as soon as it is there

    void Play();  ///< only while it is active
    void OnEnable() override;
    void OnDisable() override { Stop(); }

private:
    void Follow(float seconds) override;
};

/// The listener: where its object is, and turned as the picture is, so that what one sees on the left is
/// heard from there. A scene has one.
class Ears : public Component {
public:
    void OnEnable() override;
    void OnLateFrame() override;
};

}  // namespace platform
