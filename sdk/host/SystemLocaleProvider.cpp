#include "sdk/host/SystemLocaleProvider.h"

#include "platform/device/Device.h"

namespace Veltrane::Metadata {

std::string SystemLocaleProvider::CultureInfo() {
    auto region = RegionInfo();
    return region.empty() ? LanguageCode() : LanguageCode() + '-' + region;
}

std::string SystemLocaleProvider::LanguageCode() {
    return Device::Exists() ? Device::Current().facts.language : "";
}

std::string SystemLocaleProvider::RegionInfo() {
    return Device::Exists() ? Device::Current().facts.region : "";
}

}  // namespace Veltrane::Metadata
