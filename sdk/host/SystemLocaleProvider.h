#pragma once

#include <string>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Metadata {

/// What the device is set to.
class SystemLocaleProvider {
public:
    static std::string CultureInfo();   ///< language and region, "pt-BR"; empty while there is no application
    static std::string LanguageCode();  ///< "pt"
    static std::string RegionInfo();    ///< "BR"
};

}  // namespace Veltrane::Metadata
