#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

namespace platform {

/// CRC-32, as in gzip: tells whether a file is damaged, not whether somebody has changed it on purpose.
uint32_t Checksum(std::span<const std::byte> bytes);

}  // namespace platform
