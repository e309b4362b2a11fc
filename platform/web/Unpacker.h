#pragma once

#include <cstddef>
#include <functional>
#include <span>
#include <string_view>
#include <zlib.h>

namespace platform {

/// Unpacks a body while it comes in.
class Unpacker {
public:
    using Take = std::function<void(std::span<const std::byte>)>;

    /// The encodings that it knows, as a request names them.
    static constexpr auto Encodings = "gzip, deflate";
    static bool Knows(std::string_view encoding);

    Unpacker();
    ~Unpacker();
    Unpacker(const Unpacker&) = delete;
    Unpacker& operator=(const Unpacker&) = delete;

    /// Passes on what comes out, piece by piece. Throws a FormatError when it isn't packed.
    void Add(std::span<const std::byte> bytes, const Take& take);
    bool IsWhole() const { return isWhole; }  ///< its end was there

private:
    z_stream stream{};
    bool isFirst = true, isWhole = false;
};

}  // namespace platform
