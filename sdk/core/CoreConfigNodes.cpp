#include "sdk/core/CoreConfigNodes.h"

namespace Veltrane {

void ServicesFacadeConfigNode::Describe(TypeBuilder<ServicesFacadeConfigNode>& type) {
    using Node = ServicesFacadeConfigNode;
    type.Field("initializeCoreAutomatically", &Node::initializeCoreAutomatically)
        .Field("remoteConfigHandlerTypeName", &Node::remoteConfigHandlerTypeName)
        .Field("loadRemoteConfigOnInitializationInEditor", &Node::loadRemoteConfigOnInitializationInEditor)
        .Field("waitForRemoteConfig", &Node::waitForRemoteConfig)
        .Field("servicesConfig", &Node::servicesConfig)
        .Field("ignoredInitializationFailureTypes", &Node::ignoredInitializationFailureTypes);
}

void DiagnosticsConfig::Describe(TypeBuilder<DiagnosticsConfig>& type) {
    type.Field("throwExceptions", &DiagnosticsConfig::throwExceptions);
}

}  // namespace Veltrane
