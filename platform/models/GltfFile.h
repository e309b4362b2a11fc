#pragma once

#include <cstddef>
#include <span>
#include <string_view>
#include <tiny_gltf.h>
#include <vector>

#include "platform/core/Errors.h"

namespace platform {

/// A binary glTF file, read without trust: what doesn't fit throws a FormatError, or std::out_of_range.
class GltfFile {
public:
    explicit GltfFile(std::span<const std::byte> bytes);

    const tinygltf::Model& Content() const { return content; }

    /// Numbers of any kind, so many for each item; whole ones that stand for 0 to 1 are scaled.
    std::vector<float> Numbers(int accessor, int perItem) const;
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
