#pragma once

// Interfaces to a program's native plug-ins. Most methods do nothing by default, so a plug-in only overrides
// those that it supports.

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/OrderedMap.h"
#include "platform/core/Signal.h"
#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Native {

enum class GameState : int32_t { Gameplay = 0, MainMenu = 1, Store = 2 };
enum class VibrationLevel : int32_t { Lowest = 0, Low = 1, Medium = 2, High = 3, Highest = 4 };
enum class HttpMethod : int32_t { Get = 0, Post = 1, Delete = 2 };
enum class ConsentType : int32_t { Analytics = 0, Iaps = 1, Multiplayer = 2, Advertisements = 3 };
enum class TimeScope : int32_t { All = 0, Today = 1, Week = 2 };
enum class BannerPlacement : int32_t {
    BottomLeft = 0,
    BottomCenter = 1,
    BottomRight = 2,
    TopLeft = 3,
    TopCenter = 4,
    TopRight = 5
};
enum class GameAnalyticsProgressionStatus : int32_t { Start = 1, Complete = 2, Fail = 3 };
enum class GameAnalyticsResourceFlowType : int32_t { Source = 1, Sink = 2 };

/// A push notification.
struct Push {
    static void Describe(TypeBuilder<Push>& type);
    std::string text, additionalData, when, type;
};

struct FacebookAccessToken {
    static void Describe(TypeBuilder<FacebookAccessToken>& type);
    std::string tokenString;
    std::string userId;
    DateTime expirationTime;
    std::vector<std::string> permissions;
};

struct FacebookLoginResult {
    static void Describe(TypeBuilder<FacebookLoginResult>& type);
    FacebookAccessToken accessToken;
};

}  // namespace Veltrane::Native

namespace Veltrane::Plugins {

/// Base of all plug-in interfaces.
class IPluginPart {
public:
    virtual ~IPluginPart() = default;
};

class ISystem : public IPluginPart {
public:
    Signal<> EnableAllTouches;
    Signal<> DisableAllTouches;
    Signal<> BackFromBackground;
    /// Raised when the program was started from a shortcut; the argument identifies the shortcut.
    Signal<const std::string&> StartWithShortcutItem;

    virtual void Initialize() {}
    virtual void Deinitialize() {}
    virtual void CopyToClipboard(std::string_view) {}
    virtual std::string GetDeviceLocalization() const { return ""; }
    virtual std::string GetDeviceLanguage() const { return ""; }
    virtual std::string GetDeviceTypeString() const { return ""; }
    virtual void Vibrate(Native::VibrationLevel = Native::VibrationLevel::Medium) {}
};

class ITracking : public IPluginPart {
public:
    using Parameters = OrderedMap<std::string, std::string>;
    virtual void LogEvent(std::string_view eventName) = 0;
    virtual void LogEvent(std::string_view eventName, const Parameters&) { LogEvent(eventName); }
};

/// Remote values, which a server provides.
class IConfig : public IPluginPart {
public:
    Signal<> NewConfigDownloaded;

    virtual void Initialize() {}
    virtual void Deinitialize() {}
    virtual bool IsConfigDownloaded() const { return false; }
    /// True while an app store is still reviewing this version.
    virtual bool IsInReview() const { return false; }
    virtual std::string GetParameter(std::string_view key, std::string_view defaultValue) = 0;
};

// Interfaces without methods: what these plug-ins offer differs from program to program

class IFacebook : public IPluginPart {};
class ITwitter : public IPluginPart {};
class IMail : public IPluginPart {};
class ISms : public IPluginPart {};
class IWhatsapp : public IPluginPart {};
class IRating : public IPluginPart {};
class ISocial : public IPluginPart {};
class IPushNotification : public IPluginPart {};
class ILocalNotification : public IPluginPart {};
class IGameServices : public IPluginPart {};
class IPrivacy : public IPluginPart {};
class IBanner : public IPluginPart {};
class IInterstitial : public IPluginPart {};
class IVideo : public IPluginPart {};
class IInteractiveIcons : public IPluginPart {};
class IAdInfo : public IPluginPart {};
class IAds : public IPluginPart {};

}  // namespace Veltrane::Plugins
