#pragma once

#include <string>

#include "platform/core/Action.h"
#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Audio {

class IPredefinedSound {
public:
    virtual ~IPredefinedSound() = default;
    virtual void Play() const = 0;
    virtual void Play(Action<> playbackEndedCallback) const = 0;
};

class IPredefinedSounds {
public:
    virtual ~IPredefinedSounds() = default;
    virtual const IPredefinedSound& ButtonClick() const = 0;
};

/// A sound for a common purpose, for example for clicks on buttons. The configuration sets `key`, which says
/// what IAudioService plays.
class PredefinedSound : public IPredefinedSound {
public:
    static void Describe(TypeBuilder<PredefinedSound>& type);
    std::string key;

    void Play() const override;
    void Play(Action<> playbackEndedCallback) const override;
};

class PredefinedSounds : public IPredefinedSounds {
public:
    static void Describe(TypeBuilder<PredefinedSounds>& type);
    PredefinedSound buttonClick;

    const IPredefinedSound& ButtonClick() const override { return buttonClick; }
};

}  // namespace Veltrane::Audio
