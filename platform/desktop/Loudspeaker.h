#pragma once

#include <memory>
#include <vector>

#include "platform/audio/Audio.h"

namespace platform {

/// Plays on the machine's sound device. While it has none, sounds run silently.
std::unique_ptr<AudioOutput> OpenLoudspeaker();

/// Mixes like the loudspeaker, but into memory: to measure what a player would hear.
class Recorder : public AudioOutput {
public:
    explicit Recorder(int rate);
    ~Recorder() override;
    void Update(std::span<Sound* const> playing, const Listener& listener) override;
    std::vector<float> Record(int frames);  ///< what comes next: left and right in turn

private:
    class Device;
    std::unique_ptr<Device> device;
};

}  // namespace platform
