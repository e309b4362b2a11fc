#include "platform/web/Unpacker.h"

#include <array>
#include <new>
#include <utility>

#include "platform/core/Errors.h"

namespace platform {
namespace {

/// Values for inflateInit2(): GzipOrZlib expects a gzip or zlib header, Bare expects no header.
constexpr int GzipOrZlib = 32 + MAX_WBITS, Bare = -MAX_WBITS;
constexpr std::byte GzipStart{0x1F};

}  // namespace

bool Unpacker::Knows(std::string_view encoding) {
    return encoding == "gzip" || encoding == "x-gzip" || encoding == "deflate";
}

Unpacker::Unpacker() {
    if (inflateInit2(&stream, GzipOrZlib) != Z_OK) throw std::bad_alloc();
}

Unpacker::~Unpacker() { inflateEnd(&stream); }

void Unpacker::Add(std::span<const std::byte> bytes, const Take& take) {
    if (bytes.empty()) return;
    // Some servers send "deflate" data without the zlib header. Such data is recognised by its first byte,
    // which can't begin a gzip or zlib header.
    auto hasHeader = bytes[0] == GzipStart || (bytes[0] & std::byte{0x0F}) == std::byte{Z_DEFLATED};
    if (std::exchange(isFirst, false) && !hasHeader) inflateReset2(&stream, Bare);

    std::array<std::byte, 16384> out;
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<std::byte*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
    do {
        if (isWhole) {  // more gzip data may follow; any other bytes are ignored
            if (stream.avail_in == 0 || std::byte{*stream.next_in} != GzipStart) return;
            inflateReset2(&stream, GzipOrZlib);
            isWhole = false;
        }
        stream.next_out = reinterpret_cast<Bytef*>(out.data());
        stream.avail_out = out.size();
        auto result = inflate(&stream, Z_NO_FLUSH);
        if (result != Z_OK && result != Z_STREAM_END && result != Z_BUF_ERROR) {
            throw FormatError("The answer is not packed as it says.");
        }
        isWhole = result == Z_STREAM_END;
        if (auto size = out.size() - stream.avail_out) take(std::span(out).first(size));
    } while (stream.avail_in > 0 || stream.avail_out == 0);
}

}  // namespace platform
