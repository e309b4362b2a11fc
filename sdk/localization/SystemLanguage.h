#pragma once

#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Localization {

/// The language of a device, with the name that this language has in the configuration.
class SystemLanguage {
public:
    /// Takes the two-letter codes of language and region, for example "zh" and "TW".
    explicit SystemLanguage(std::string_view language, std::string_view region = "");
    static SystemLanguage OfDevice();

    bool IsKnown() const { return !name.empty(); }
    std::string_view Name() const { return name; }  ///< like "ChineseSimplified"; empty if unknown

private:
    std::string_view name;
};

}  // namespace Veltrane::Localization
