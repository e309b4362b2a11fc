#pragma once

#include <memory>
#include <vector>

#include "platform/audio/Audio.h"

namespace platform {

/// Creates the output to the machine's default sound device. While there is no device, sounds run silently.
std::unique_ptr<AudioOutput> OpenLoudspeaker();

/// Mixes sounds like the loudspeaker, but into memory. Tests use it to measure what a player would hear.
class Recorder : public AudioOutput {
public:
    explicit Recorder(int rate);  ///< `rate` is in samples per second
    ~Recorder() override;
    void Update(std::span<Sound* const> playing, const Listener& listener) override;
    /// Returns the next `frames` samples of each of the two channels, interleaved: left, right, left, …
    std::vector<float> Record(int frames);

private:
    class Device;
    std::unique_ptr<Device> device;
};

}  // namespace platform
