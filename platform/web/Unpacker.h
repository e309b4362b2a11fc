#pragma once

#include <cstddef>
#include <functional>
#include <span>
#include <string_view>
#include <zlib.h>

namespace platform {

/// Decompresses the body of a web answer piece by piece, while it arrives.
class Unpacker {
public:
    using Take = std::function<void(std::span<const std::byte>)>;

    /// The supported encodings, as the "Accept-Encoding" header lists them.
    static constexpr auto Encodings = "gzip, deflate";
    static bool Knows(std::string_view encoding);

    Unpacker();
    ~Unpacker();
    Unpacker(const Unpacker&) = delete;
    Unpacker& operator=(const Unpacker&) = delete;

    /// Decompresses the next bytes and calls `take` with each piece of the result. Throws a FormatError if
    /// the bytes aren't valid compressed data.
    void Add(std::span<const std::byte> bytes, const Take& take);
    bool IsWhole() const { return isWhole; }  ///< the end of the compressed data has arrived

private:
    z_stream stream{};
    bool isFirst = true, isWhole = false;
};

}  // namespace platform
