#include "platform/models/GltfFile.h"

#include <algorithm>
#include <cstring>

namespace platform {
namespace {

/// Whether both chunks of the file, JSON and binary, lie within `bytes`. tinygltf forgets the second
/// chunk's header of eight bytes when it checks the length, so it could read beyond the end.
bool IsWhole(std::span<const std::byte> bytes) {
    constexpr size_t FileHeader = 12, PartHeader = 8;
    auto at = FileHeader;
    for (int part = 0; part < 2 && at < bytes.size(); ++part) {
        if (bytes.size() - at < PartHeader) return false;
        uint32_t length;
        std::memcpy(&length, &bytes[at], sizeof length);
        at += PartHeader;
        if (length > bytes.size() - at) return false;
        at += length;
    }
    return at > FileHeader;
}

template <class T>
T Read(const std::byte* at) {
    T value;
    std::memcpy(&value, at, sizeof value);
    return value;
}

template <class T>
float ReadScaled(const std::byte* at, bool isShare) {
    auto value = static_cast<float>(Read<T>(at));
    return isShare ? std::max(-1.0f, value / static_cast<float>(std::numeric_limits<T>::max())) : value;
}

float ReadNumber(const std::byte* at, const tinygltf::Accessor& kind) {
    switch (kind.componentType) {
        case TINYGLTF_COMPONENT_TYPE_FLOAT:
            return Read<float>(at);
        case TINYGLTF_COMPONENT_TYPE_BYTE:
            return ReadScaled<int8_t>(at, kind.normalized);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
            return ReadScaled<uint8_t>(at, kind.normalized);
        case TINYGLTF_COMPONENT_TYPE_SHORT:
            return ReadScaled<int16_t>(at, kind.normalized);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
            return ReadScaled<uint16_t>(at, kind.normalized);
        default:
            throw FormatError("It has numbers of an unknown kind.");
    }
}

/// Keeps tinygltf from opening other files that a model refers to.
///
/// All callbacks must be set, because tinygltf ignores them when one is missing. Only its newer versions have
/// GetFileSizeInBytes: this is a template so that it can check for that member.
template <class Callbacks = tinygltf::FsCallbacks>
void ForbidFiles(tinygltf::TinyGLTF& reader) {
    Callbacks callbacks{};
    callbacks.FileExists = [](const std::string&, void*) { return false; };
    callbacks.ExpandFilePath = [](const std::string& path, void*) { return path; };
    callbacks.ReadWholeFile = [](std::vector<unsigned char>*, std::string*, const std::string&, void*) {
        return false;
    };
    callbacks.WriteWholeFile = [](std::string*, const std::string&, const std::vector<unsigned char>&,
                                  void*) { return false; };
    if constexpr (requires { callbacks.GetFileSizeInBytes; }) {
        callbacks.GetFileSizeInBytes = [](size_t*, std::string*, const std::string&, void*) { return false; };
    }
    reader.SetFsCallbacks(callbacks);
}

}  // namespace

GltfFile::GltfFile(std::span<const std::byte> bytes) {
    if (!IsWhole(bytes)) throw FormatError("It is cut off.");
    tinygltf::TinyGLTF reader;
    ForbidFiles(reader);
    reader.SetImageLoader([](tinygltf::Image*, int, std::string*, std::string*, int, int,
                             const unsigned char*, int, void*) { return true; },
                          nullptr);
    std::string error, warning;
    if (!reader.LoadBinaryFromMemory(&content, &error, &warning,
                                     reinterpret_cast<const unsigned char*>(bytes.data()),
                                     static_cast<unsigned>(bytes.size()))) {
        throw FormatError(error);
    }
}

GltfFile::Items GltfFile::Find(int accessor, int perItem) const {
    auto& kind = content.accessors.at(accessor);
    auto& view = content.bufferViews.at(kind.bufferView);
    auto& bytes = content.buffers.at(view.buffer).data;
    auto size = tinygltf::GetComponentSizeInBytes(kind.componentType) * perItem;
    auto step = kind.ByteStride(view);
    if (tinygltf::GetNumComponentsInType(kind.type) != perItem || kind.sparse.isSparse || size <= 0 ||
        step < size) {
        throw FormatError("It has lists of an unknown kind.");
    }
    auto isInside = view.byteOffset <= bytes.size() && kind.byteOffset <= bytes.size() - view.byteOffset;
    auto room = isInside ? bytes.size() - view.byteOffset - kind.byteOffset : 0;
    auto fits = room < static_cast<size_t>(size) ? 0 : (room - size) / step + 1;
    if (kind.count > fits) throw FormatError("A list leads beyond its end.");
    auto start = kind.count ? &bytes[view.byteOffset + kind.byteOffset] : nullptr;
    return {reinterpret_cast<const std::byte*>(start), kind.count, static_cast<size_t>(step), kind};
}

std::vector<float> GltfFile::ReadFloats(int accessor, int perItem) const {
    auto items = Find(accessor, perItem);
    auto size = tinygltf::GetComponentSizeInBytes(items.kind.componentType);
    std::vector<float> numbers;
    numbers.reserve(items.count * perItem);
    for (size_t i = 0; i < items.count; ++i) {
        for (int k = 0; k < perItem; ++k) {
            numbers.push_back(ReadNumber(items.first + i * items.step + k * size, items.kind));
        }
    }
    return numbers;
}

std::vector<uint32_t> GltfFile::Indices(int accessor) const {
    auto items = Find(accessor, 1);
    std::vector<uint32_t> indices;
    indices.reserve(items.count);
    for (size_t i = 0; i < items.count; ++i) {
        auto at = items.first + i * items.step;
        switch (items.kind.componentType) {
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
                indices.push_back(Read<uint8_t>(at));
                break;
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
                indices.push_back(Read<uint16_t>(at));
                break;
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
                indices.push_back(Read<uint32_t>(at));
                break;
            default:
                throw FormatError("Its triangles have corners of an unknown kind.");
        }
    }
    return indices;
}

}  // namespace platform
