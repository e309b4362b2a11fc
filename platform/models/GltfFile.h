#pragma once

#include <cstddef>
#include <span>
#include <string_view>
#include <tiny_gltf.h>
#include <vector>

#include "platform/core/Errors.h"

namespace platform {

/// Reads a binary glTF file (.glb) that may be damaged: invalid content throws a FormatError or
/// std::out_of_range.
class GltfFile {
public:
    explicit GltfFile(std::span<const std::byte> bytes);

    const tinygltf::Model& Content() const { return content; }

    /// The values of an accessor as floats, `perItem` of them for each item: 3 for a position. Normalized
    /// integers are converted to 0 to 1, signed ones to -1 to 1.
    std::vector<float> ReadFloats(int accessor, int perItem) const;
    std::vector<uint32_t> Indices(int accessor) const;

private:
    struct Items {
        const std::byte* first;
        size_t count, step;
        const tinygltf::Accessor& kind;
    };
    Items Find(int accessor, int perItem) const;

    tinygltf::Model content;
};

}  // namespace platform
