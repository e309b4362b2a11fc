#pragma once

#include <array>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// The platform that the program was built for. The build writes its number to a resource file.
class Platform {
public:
    static constexpr int Unknown = 0, iOS = 1, tvOS = 2, Android = 3, Amazon = 4, Windows = 5, WSAPlayer = 5,
                         macOS = 7, WindowsStandalone = 8, Linux = 9, WebGL = 10, SamsungTV = 11, Switch = 12,
                         DedicatedServer = 13, PS4 = 14, PS5 = 15, XboxOne = 16, XboxSeries = 17;
    static constexpr int MissingPlatformFile = -2;
    static constexpr std::array AllPlatforms = {
        iOS,   tvOS,      Amazon, Android,         Windows, macOS, WindowsStandalone, Linux,
        WebGL, SamsungTV, Switch, DedicatedServer, PS4,     PS5,   XboxOne,           XboxSeries};

    static constexpr const char* PlatformFileResourcePath = "Core/BuildDefines/platformInfo";
    /// The folder in the project's sources that contains the resource PlatformFileResourcePath.
    static constexpr const char* CoreResourcesPath = "Assets/Core/Resources/";

    /// Reads the platform's number from the resource file at the first call, and remembers it. Returns
    /// MissingPlatformFile if the file doesn't exist.
    static int Current();
    static std::string_view CurrentPlatformName() { return GetPlatformName(Current()); }
    static std::string_view GetPlatformName(int platform);
    static void Reset() { current = NotRead; }  ///< for tests

private:
    static constexpr int NotRead = -1;
    static inline int current = NotRead;
};

}  // namespace Veltrane
