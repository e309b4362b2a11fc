/*
 * Computes the CRC in one zlib call, whose size_t length avoids truncation.
 */
#include "platform/core/Checksum.h"

#include <zlib.h>

namespace platform {

uint32_t Checksum(std::span<const std::byte> bytes) {
    return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

}  // namespace platform
