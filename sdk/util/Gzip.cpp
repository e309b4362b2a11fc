/*
 * Unpacks gzip data held in memory by running zlib's inflate in steps of 16 KiB.
 */
#include "sdk/util/Gzip.h"

#include <memory>
#include <zlib.h>

#include "platform/core/Errors.h"

namespace Veltrane::Utility {

std::string DecompressGzip(std::span<const std::byte> file) {
    // Added to the window bits (15 + 16 = 31), this makes zlib accept only a gzip header.
    constexpr int gzipOnly = 16;
    z_stream stream{};
    if (inflateInit2(&stream, MAX_WBITS + gzipOnly) != Z_OK) throw std::bad_alloc();
    std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, inflateEnd);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<std::byte*>(file.data()));
    stream.avail_in = static_cast<uInt>(file.size());

    std::string content;
    char part[16 * 1024];
    int result;
    do {
        stream.next_out = reinterpret_cast<Bytef*>(part);
        stream.avail_out = sizeof part;
        result = inflate(&stream, Z_NO_FLUSH);
        // Input that is cut off ends here too: without further progress, inflate returns
        // Z_BUF_ERROR, so the loop can't run forever.
        if (result != Z_OK && result != Z_STREAM_END) throw FormatError("Damaged gzip data.");
        content.append(part, sizeof part - stream.avail_out);
    } while (result != Z_STREAM_END);
    return content;
}

}  // namespace Veltrane::Utility
