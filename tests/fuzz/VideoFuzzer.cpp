// Reads any bytes as a video and plays it.

#include "platform/videos/Video.h"

using namespace platform;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    auto video = Video::Open(std::as_bytes(std::span(data, size)));
    Picture shown(8, 8);
    for (double seconds : {0.0, 1.0, 0.0, 100.0}) {
        if (!video || !video->Show(seconds, shown)) break;
    }
    return 0;
}
