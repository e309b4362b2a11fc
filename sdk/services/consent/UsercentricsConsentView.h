#pragma once

#include <functional>
#include <optional>
#include <string>

#include "platform/android/Java.h"
#include "sdk/config/ConfigNode.h"
#include "sdk/services/consent/IConsentView.h"

namespace Veltrane::Privacy {

/// Screens of the consent platform, where the user decides for each vendor's service. Show() opens the short
/// first screen, but only if the platform considers it necessary. ShowLegalConsentManagement() opens the
/// screen with all settings.
class UsercentricsConsentView : public IConsentView {
public:
    static constexpr const char* JavaProxyClassName = "com.veltrane.privacy.usercentrics.CoreUsercentrics";
    static constexpr const char* JavaListenerInterfaceName =
        "com.veltrane.privacy.usercentrics.hostproxy.HostProxyListener";

    ConsentType SupportedConsentTypes() const override { return ConsentType::Legal; }
    Task<ConsentViewResult> Show() override;
    Task<ConsentViewResult> ShowLegalConsentManagement() override;
    /// Initializes the plug-in again and passes alternativeRuleSetId to it.
    void ReinitializeConsent();

private:
    Task<ConsentViewResult> Ask(std::string_view screen, std::string_view method,
                                const JavaArguments& arguments);

    /// The result of the last screen that was opened. While it is pending, no other screen can be opened.
    std::optional<Task<ConsentViewResult>> showing;
};

namespace Configuration {

enum class UsercentricsPopupLayout : int32_t {
    Default = 0,
    Sheet = 1,
    BottomPopup = 2,
    CenterPopup = 3,
    Fullscreen = 4,
};
void DescribeType(TypeBuilder<UsercentricsPopupLayout>& type);
enum class UsercentricsLoggerLevel : int32_t { None = 0, Error = 1, Warning = 2, Debug = 3 };
void DescribeType(TypeBuilder<UsercentricsLoggerLevel>& type);

class UsercentricsConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "usercentrics";
    std::string_view Key() const override { return ConfigKey; }

    std::string settingsId, ruleSetId;  ///< ids of the game's settings at the platform; read by the plug-in
    std::string alternativeRuleSetId;
    UsercentricsPopupLayout popupLayout = UsercentricsPopupLayout::Default;
    bool shouldPauseHost = true;  ///< pause the game while a screen is shown
    UsercentricsLoggerLevel loggerLevel = UsercentricsLoggerLevel::None;  ///< read by the plug-in
    bool forcePopupDisplay = false;  ///< ask even if the platform doesn't consider it necessary

    static void Describe(TypeBuilder<UsercentricsConfigNode>& type);
};

}  // namespace Configuration

}  // namespace Veltrane::Privacy
