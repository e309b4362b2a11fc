#pragma once

#include "platform/audio/Audio.h"
#include "platform/scene/Component.h"

namespace platform {

/// Computes an object's speed from its movement per frame. A single long movement is ignored: then the object
/// was put somewhere else, for example into a car's seat.
class SpeedOfWay {
public:
    Vector3 Next(const Vector3& way, float seconds);

private:
    Vector3 last;
};

/// A sound at its object's position. It stops when the component becomes inactive.
class SoundSource : public Component, public Sound {
public:
    static void Describe(TypeBuilder<SoundSource>& type);

    bool playsAtOnce = false;  ///< plays as soon as it is enabled

    void Play();  ///< does nothing while the component is inactive
    void OnEnable() override;
    void OnDisable() override { Stop(); }

private:
    void Follow(float seconds) override;
    SpeedOfWay speedOfWay;
};

/// Places Audio's listener at this object, but turns him like the camera, so that things on the left of the
/// picture are heard from the left. Enable only one at a time, because there is only one listener.
class Ears : public Component {
public:
    void OnEnable() override;
    void OnLateFrame() override;

private:
    SpeedOfWay speedOfWay;
};

}  // namespace platform
