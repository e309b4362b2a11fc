#pragma once

#include <string>

#include "platform/device/Device.h"
#include "platform/files/Files.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Host {

/// Names and folders of the program, and the mode in which it runs. Thread-safe.
class Application {
public:
    static const std::string& ProductName() { return Device::Current().program.name; }
    static const std::string& CompanyName() { return Device::Current().program.maker; }
    static std::string DataPath() { return Files::Current().Roots().data; }
    static std::string PersistentDataPath() { return Files::Current().Roots().persistent; }
    static std::string TemporaryCachePath() { return Files::Current().Roots().cache; }
    static std::string StreamingAssetsPath() { return Files::Current().Roots().streamingAssets; }
    static bool IsBatchMode() { return Device::Current().facts.isBatchMode; }
    static bool IsDevelopmentBuild() { return Device::Current().program.isDevelopmentBuild; }

    static constexpr bool ApplicationIsPlaying = true;  ///< always true, because no editor runs this code
};

}  // namespace Veltrane::Host
