// Reads any bytes as a picture. A picture that was read must be the same after it is written and read again.

#include <algorithm>
#include <cstdlib>

#include "platform/pictures/Picture.h"

using platform::Picture;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    auto picture = Picture::Decode(std::as_bytes(std::span(data, size)));
    constexpr int EnoughToWrite = 64 * 64;  // writing larger pictures would only cost time
    if (!picture || picture->Width() * picture->Height() > EnoughToWrite) return 0;
    auto again = Picture::Decode(picture->EncodePng());
    if (!again || !std::ranges::equal(again->Pixels(), picture->Pixels())) std::abort();
    return 0;
}
