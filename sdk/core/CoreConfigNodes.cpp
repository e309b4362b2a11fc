/*
 * Tells the type system which fields the two configuration nodes have, so a setting added to
 * either class needs an entry here too.
 */
#include "sdk/core/CoreConfigNodes.h"

namespace Veltrane {

void ServicesFacadeConfigNode::Describe(TypeBuilder<ServicesFacadeConfigNode>& type) {
    using Node = ServicesFacadeConfigNode;
    // Only member pointers are passed here: default values, such as true for the automatic start,
    // come from the initialisers in the class.
    type.Field<&Node::initializeCoreAutomatically>()
        .Field<&Node::remoteConfigHandlerTypeName>()
        .Field<&Node::loadRemoteConfigOnInitializationInEditor>()
        .Field<&Node::waitForRemoteConfig>()
        .Field<&Node::servicesConfig>()
        .Field<&Node::ignoredInitializationFailureTypes>();
}

void DiagnosticsConfig::Describe(TypeBuilder<DiagnosticsConfig>& type) {
    type.Field<&DiagnosticsConfig::throwExceptions>();
}

}  // namespace Veltrane
