#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>
#include <zip.h>

/// Makes a bundle's file, with its name and its assets.
inline void WriteBundle(const std::filesystem::path& file, const std::string& name,
                        const std::vector<std::pair<std::string, std::string>>& assets) {
    auto archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    if (!archive) throw std::runtime_error("No bundle for the test: " + file.string());
    zip_set_archive_comment(archive, name.data(), static_cast<zip_uint16_t>(name.size()));
    for (auto& [asset, content] : assets) {
        auto source = zip_source_buffer(archive, content.data(), content.size(), 0);
        zip_file_add(archive, asset.c_str(), source, ZIP_FL_ENC_UTF_8);
    }
    if (zip_close(archive) != 0) throw std::runtime_error("The test's bundle can't be written.");
}
