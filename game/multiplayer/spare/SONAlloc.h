#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/resources/Resources.h"

namespace TolvarinStudio::NetworkUtils {

/// Base of settings that know the name of the file that they were read from.
struct SONAlloc {
    std::string nameCache;
    const std::string& name() const { return nameCache; }

    template <class Settings>
    static std::shared_ptr<Settings> Load(std::string_view path) {
        auto settings = platform::Resources::Current().LoadSettings<Settings>(path);
        if (settings) settings->nameCache = path.substr(path.rfind('/') + 1);
        return settings;
    }
};

}  // namespace TolvarinStudio::NetworkUtils
