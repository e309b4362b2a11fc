#pragma once

#include <string>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Metadata {

/// The language and region that are set on the device. Empty texts if Device::Exists() is false.
class SystemLocaleProvider {
public:
    static std::string CultureInfo();   ///< "pt-BR", or only "pt" if no region is known
    static std::string LanguageCode();  ///< two letters, for example "pt"
    static std::string RegionInfo();    ///< "BR"
};

}  // namespace Veltrane::Metadata
