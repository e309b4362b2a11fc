// Reads any bytes as a sound. The result must have the same number of samples for each channel.

#include <cstdlib>

#include "platform/audio/Audio.h"

/// Turns leak detection off: the Ogg library leaks memory when a file is damaged.
extern "C" int __lsan_is_turned_off() { return 1; }

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    auto clip = platform::Clip::Decode(std::as_bytes(std::span(data, size)));
    if (clip && (clip->Samples().empty() || clip->Samples().size() % size_t(clip->Channels()) != 0))
        std::abort();
    return 0;
}
