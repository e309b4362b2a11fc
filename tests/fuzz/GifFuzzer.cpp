// Reads any bytes as a GIF. The decoder must not read or write outside the canvas, and ends at damaged data.

#include "sdk/crosspromo/icons/GifDecoder.h"

using namespace Veltrane::CrossPromo;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    GifDecoder decoder(std::as_bytes(std::span(data, size)));
    try {
        while (auto image = decoder.NextImage()) {
            constexpr int EnoughToCopy = 64 * 64;  // copying larger pictures would only cost time
            if (image->width * image->height <= EnoughToCopy) image->Clone().CreateTexture();
        }
    } catch (const GifError&) {
    }
    return 0;
}
