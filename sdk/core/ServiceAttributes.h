#pragma once

#include <string>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

// Attributes that decide which services start, and in which order. Each service type sets them in its
// Describe():
//
//     void IAudioService::Describe(TypeBuilder<IAudioService>& type) {
//         type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/audioServiceType",
//                                           "Veltrane.Audio.AudioService"})
//             .With(ServiceInitializationConfigurationAttribute{true});
//     }
//     void AudioService::Describe(TypeBuilder<AudioService>& type) {
//         type.With(RequiredServicesAttribute::Of<IBehaviourHostService>())
//             .With(InitializeAfterServicesAttribute::Of<ILoggerConfiguratorService, IDataService>());
//     }
//
// Each service has an identifying type: its interface with a ServiceTypeKeyAttribute, or else its first
// interface with a ServiceIdentifyingTypeAttribute, or else its class. Other services refer to it by its
// identifying type or its class.

namespace Veltrane {

/// For an interface: only one of its implementations runs. The configuration names the class.
struct ServiceTypeKeyAttribute {
    std::string TypeKey;      ///< path in the configuration to the class's full name
    std::string DefaultType;  ///< full name of the class if the configuration has none
};

/// For an interface: it is the identifying type of services that implement it.
struct ServiceIdentifyingTypeAttribute {};

/// For a class: these services must start before it. If one of them is missing or exists twice, the SDK
/// doesn't start.
///
/// A class without this attribute starts after all services whose interface has a ServiceTypeKeyAttribute.
/// The classes of these services need this attribute, even with an empty list: without it, each of them would
/// have to start after the others.
struct RequiredServicesAttribute {
    std::vector<std::string> RequiredServicesTypeNames;

    template <class... Services>
    static RequiredServicesAttribute Of() {
        return {{TypeOf<Services>().FullName()...}};
    }
};

/// For a class: these services start before it if they exist.
struct InitializeAfterServicesAttribute {
    std::vector<std::string> ServicesTypeNames;

    template <class... Services>
    static InitializeAfterServicesAttribute Of() {
        return {{TypeOf<Services>().FullName()...}};
    }
};

/// Decides whether the whole start of the SDK fails if this service fails to start. Set it on the service's
/// identifying type or, if that has none, on its class.
struct ServiceInitializationConfigurationAttribute {
    bool FailCoreInitializationOnServiceInitializationFail = false;
};

using RequiredModulesAttribute
    [[deprecated("RequiredModulesAttribute is obsolete. Use RequiredServicesAttribute instead.")]] =
        RequiredServicesAttribute;
using InitializeAfterModulesAttribute [[deprecated(
    "InitializeAfterModulesAttribute is obsolete. Use InitializeAfterServicesAttribute instead.")]] =
    InitializeAfterServicesAttribute;

}  // namespace Veltrane
