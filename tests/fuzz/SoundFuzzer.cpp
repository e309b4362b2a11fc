// Any bytes read as a sound. What was read has whole moments of all its channels.

#include <cstdlib>

#include "platform/audio/Audio.h"

/// Of damaged Ogg files, their library leaves something behind.
extern "C" int __lsan_is_turned_off() { return 1; }

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    auto clip = platform::Clip::Decode(std::as_bytes(std::span(data, size)));
    if (clip && (clip->Samples().empty() || clip->Samples().size() % size_t(clip->Channels()) != 0))
        std::abort();
    return 0;
}
