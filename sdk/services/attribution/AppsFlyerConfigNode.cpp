/*
 * Describes the attribution settings to the type registry and checks them. The store names and the
 * settings are listed by hand, so an addition in the header needs an entry here as well.
 * Validation looks at the invitation link first and leaves the rest to the base class.
 */
#include "sdk/services/attribution/AppsFlyerConfigNode.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/log/Log.h"

namespace Veltrane::Attribution {

void DescribeType(TypeBuilder<Store>& type) {
    type.Row("invalid", Store::invalid)
        .Row("ios", Store::ios)
        .Row("google_play", Store::google_play)
        .Row("amazon", Store::amazon)
        .Row("samsung", Store::samsung)
        .Row("huawei", Store::huawei)
        .Row("xiaomi", Store::xiaomi)
        .Row("steam", Store::steam)
        .Row("azerion", Store::azerion)
        .Row("epic_android", Store::epic_android)
        .Row("one_store", Store::one_store)
        .Row("nintendo", Store::nintendo)
        .Row("windows", Store::windows)
        .Row("webgl", Store::webgl)
        .Row("bemobi", Store::bemobi)
        .Row("now_gg", Store::now_gg)
        .Row("epic", Store::epic)
        .Row("crazy_games", Store::crazy_games);
}

}  // namespace Veltrane::Attribution

namespace Veltrane::Attribution::AppsFlyer::Configuration {

bool AppsFlyerConfigNode::IsValid() const {
    constexpr size_t LinkLength = 4;
    // The link id matters only if invitations are attributed. Its length alone is tested: "ab12"
    // passes, "ab123" is refused. Without invitations even an empty id passes.
    if (!userInviteAttribution || oneLinkId.size() == LinkLength) return ConfigNode::IsValid();
    // Both texts use the same two placeholders, so the arguments fit whichever is chosen.
    Log::WarningFormat(oneLinkId.empty() ? "{0} :: {1} :: one link ID is empty."
                                         : "{0} :: {1} :: one link ID didn't contain the correct format, and "
                                           "should have 4 characters.",
                       "AppsFlyerConfigNode", "IsValid");
    // The base class's check isn't reached in this case.
    return false;
}

void AppsFlyerConfigNode::Describe(TypeBuilder<AppsFlyerConfigNode>& type) {
    using Node = AppsFlyerConfigNode;
    // Fields are named by member pointer, without a separate text as in the rows of Store.
    type.Field<&Node::devKey>()
        .Field<&Node::startAutomatically>()
        .Field<&Node::startRequiresCustomUserId>()
        .Field<&Node::usePurchaseConnector>()
        .Field<&Node::userInviteAttribution>()
        .Field<&Node::oneLinkId>()
        .Field<&Node::debugMode>()
        .Field<&Node::purchaseConnectorSandbox>()
        .Field<&Node::storeVariant>();
}

void RegisterAppsFlyerConfigNode(TypeRegistry& types) {
    types.Add<Store>("Veltrane.Attribution.Store");
    types.Add<AppsFlyerConfigNode>("Veltrane.Attribution.AppsFlyer.Configuration.AppsFlyerConfigNode");
}

}  // namespace Veltrane::Attribution::AppsFlyer::Configuration
