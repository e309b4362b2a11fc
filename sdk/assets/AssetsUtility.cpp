#include "sdk/assets/AssetsUtility.h"

#include <cstdlib>
#include <filesystem>

#include "platform/core/Errors.h"
#include "platform/core/Text.h"
#include "sdk/util/FileUtility.h"

namespace Veltrane::Assets {
namespace {

/// The hash of a URL, which is part of its cached file's name. The algorithm must not change, or else files
/// that are already cached wouldn't be found.
int32_t HashOf(std::string_view text) {
    uint32_t hashes[] = {5381, 5381};
    size_t at = 0;
    for (auto unit : ToUtf16(text)) {
        if (unit == 0) break;
        auto& hash = hashes[at++ % 2];
        hash = (hash * 33) ^ unit;
    }
    return static_cast<int32_t>(hashes[0] + hashes[1] * 1'566'083'941u);
}

/// The file's name in the URL, without extension. It is cut after MostBytes, because file systems limit the
/// length of names.
std::string NameOf(std::string_view url) {
    constexpr size_t MostBytes = 180;
    // Ignore everything after a null character, as HashOf() does. A file path would end there, too.
    url = url.substr(0, url.find('\0'));
    auto name = url.substr(url.rfind('/') + 1);
    name = name.substr(0, name.rfind('.'));
    if (name.size() <= MostBytes) return std::string(name);
    auto end = MostBytes;
    while (end > 0 && (name[end] & 0xC0) == 0x80) --end;  // don't cut a UTF-8 character in two
    return std::string(name.substr(0, end));
}

}  // namespace

std::string AssetsUtility::GetFilePathInCache(std::string_view relativePath) {
    auto inside = std::filesystem::path("/" + std::string(relativePath)).lexically_normal().relative_path();
    return Utility::FileUtility::CombinePath({ResourcesRelativePath, inside.string()});
}

std::string AssetsUtility::GetVariantCachePath(const Config::AssetsResource& resource,
                                               const Config::AssetsResourceVariant& variant) {
    return GetFilePathInCache(Utility::FileUtility::CombinePath({resource.identifier, variant.identifier}));
}

std::string AssetsUtility::GetTemporaryCachePathForUrl(std::string_view url) {
    return Format("{0}/{1}_{2}", TemporaryFilesRelativePath, NameOf(url), std::abs(int64_t(HashOf(url))));
}

std::string AssetsUtility::CombineUri(std::string_view baseUri, std::string_view relativeUri) {
    if (baseUri.empty()) throw ArgumentError("Server url cannot be empty.");
    while (baseUri.ends_with('/')) baseUri.remove_suffix(1);
    while (relativeUri.starts_with('/')) relativeUri.remove_prefix(1);
    return std::string(baseUri) + "/" + std::string(relativeUri);
}

}  // namespace Veltrane::Assets
