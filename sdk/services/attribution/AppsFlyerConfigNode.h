#pragma once

#include <string>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::Attribution {

/// The store that a build is published in.
enum class Store : int32_t {
    invalid = 0,
    ios = 1,
    google_play = 2,
    amazon = 3,
    samsung = 4,
    huawei = 5,
    xiaomi = 6,
    steam = 7,
    azerion = 8,
    epic_android = 9,
    one_store = 10,
    nintendo = 11,
    windows = 12,
    webgl = 13,
    bemobi = 14,
    now_gg = 15,
    epic = 16,
    crazy_games = 17,
};
void DescribeType(TypeBuilder<Store>& type);

}  // namespace Veltrane::Attribution

namespace Veltrane::Attribution::AppsFlyer::Configuration {

class AppsFlyerConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "appsFlyer";
    std::string_view Key() const override { return ConfigKey; }
    bool IsValid() const override;

    std::string devKey;  ///< key of the account at the vendor
    bool startAutomatically = true;
    bool startRequiresCustomUserId = false;  ///< start only when SetCustomUserId() is called
    bool usePurchaseConnector = true;        ///< the vendor's library reports purchases by itself
    bool userInviteAttribution = false;
    std::string oneLinkId;  ///< id of the template for invitation links: four characters
    bool debugMode = false;
    bool purchaseConnectorSandbox = false;  ///< use the store's test environment
    Store storeVariant = Store::invalid;

    static void Describe(TypeBuilder<AppsFlyerConfigNode>& type);
};

}  // namespace Veltrane::Attribution::AppsFlyer::Configuration
