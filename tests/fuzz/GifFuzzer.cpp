// Any bytes read as a GIF: nothing outside its canvas is read or written, and what is damaged ends it.

#include "sdk/crosspromo/icons/GifDecoder.h"

using namespace Veltrane::CrossPromo;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    GifDecoder decoder(std::as_bytes(std::span(data, size)));
    try {
        while (auto image = decoder.NextImage()) {
            constexpr int EnoughToCopy = 64 * 64;  // larger ones only cost time
            if (image->width * image->height <= EnoughToCopy) image->Clone().CreateTexture();
        }
    } catch (const GifError&) {
    }
    return 0;
}
