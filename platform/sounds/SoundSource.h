#pragma once

#include "platform/audio/Audio.h"
#include "platform/scene/Component.h"

namespace platform {

/// How fast something is, by its way from frame to frame. A single long step is no speed: it was put
/// somewhere else, into a car's seat for example.
class SpeedOfWay {
public:
    Vector3 Next(const Vector3& way, float seconds);

private:
    Vector3 last;
};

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
    SpeedOfWay speedOfWay;
};

/// The listener: where its object is, and turned as the picture is, so that what one sees on the left is
/// heard from there. A scene has one.
class Ears : public Component {
public:
    void OnEnable() override;
    void OnLateFrame() override;

private:
    SpeedOfWay speedOfWay;
};

}  // namespace platform
