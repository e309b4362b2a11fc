#pragma once

#include <functional>
#include <optional>
#include <string>

#include "platform/android/Java.h"
#include "sdk/config/ConfigNode.h"
#include "sdk/services/consent/IConsentView.h"

namespace Veltrane::Privacy {

/// The consent vendor's screens, for consent that is given to each of the vendors' services: a first layer,
/// which comes only when the vendor wants to ask, and a second one with all settings.
class UsercentricsConsentView : public IConsentView {
public:
    static constexpr const char* JavaProxyClassName = "com.veltrane.privacy.usercentrics.CoreUsercentrics";
    static constexpr const char* JavaListenerInterfaceName =
        "com.veltrane.privacy.usercentrics.hostproxy.HostProxyListener";

    ConsentType SupportedConsentTypes() const override { return ConsentType::Legal; }
    Task<ConsentViewResult> Show() override;
    Task<ConsentViewResult> ShowLegalConsentManagement() override;
    void ReinitializeConsent();  ///< by the other set of rules

private:
    Task<ConsentViewResult> Ask(std::string_view screen, std::string_view method,
                                const JavaArguments& arguments);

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

    std::string settingsId, ruleSetId;  ///< the program's setup at the vendor, for the plug-in
    std::string alternativeRuleSetId;
    UsercentricsPopupLayout popupLayout = UsercentricsPopupLayout::Default;
    bool shouldPauseHost = true;  ///< the game stands still behind the screens
    UsercentricsLoggerLevel loggerLevel = UsercentricsLoggerLevel::None;  ///< for the plug-in
    bool forcePopupDisplay = false;  ///< ask even when the vendor would not

    static void Describe(TypeBuilder<UsercentricsConfigNode>& type);
};

}  // namespace Configuration

}  // namespace Veltrane::Privacy
