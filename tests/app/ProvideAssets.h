#pragma once

#include <filesystem>

#include "platform/resources/Resources.h"

/// What ships with the program, for tests that play the real scenes.
inline void ProvideAssets() {
    std::filesystem::path folder = "assets";
    for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        auto kind = entry.path().extension();
        // The scene names a picture of the same name instead.
        auto isOnlyForItsReader = kind == ".webm" || kind == ".gif";
        if (!entry.is_regular_file() || isOnlyForItsReader) continue;
        auto path = entry.path().lexically_relative(folder).replace_extension().string();
        platform::Resources::Current().Provide(path, platform::Files::ReadText(entry.path()));
    }
}
