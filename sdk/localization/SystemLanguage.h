#pragma once

#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Localization {

/// The language that a device is set to, under the name that configurations give it.
class SystemLanguage {
public:
    /// By two-letter codes of language and region.
    explicit SystemLanguage(std::string_view language, std::string_view region = "");
    static SystemLanguage OfDevice();

    bool IsKnown() const { return !name.empty(); }
    std::string_view Name() const { return name; }  ///< "German", "ChineseSimplified"

private:
    std::string_view name;
};

}  // namespace Veltrane::Localization
