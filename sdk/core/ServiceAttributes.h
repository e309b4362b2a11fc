#pragma once

#include <string>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

// How services take their place in the start order, told where a type describes itself:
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
// A service is known by its keyed interface, else by its first interface with a
// ServiceIdentifyingTypeAttribute, else by its class. Others name it by that type or by its class.

namespace Veltrane {

/// On an interface: the configuration chooses its one implementation.
struct ServiceTypeKeyAttribute {
    std::string TypeKey;      ///< path in the configuration to the full name of the class
    std::string DefaultType;  ///< the class while the configuration names none
};

/// On an interface: the services that implement it are known by it.
struct ServiceIdentifyingTypeAttribute {};

/// On a class: starts after these, and the whole start fails unless there is exactly one of each. A class
/// without the attribute starts after all keyed services, so every keyed one needs it, be it empty.
struct RequiredServicesAttribute {
    std::vector<std::string> RequiredServicesTypeNames;

    template <class... Services>
    static RequiredServicesAttribute Of() {
        return {{TypeOf<Services>().FullName()...}};
    }
};

/// On a class: starts after those of them that are there.
struct InitializeAfterServicesAttribute {
    std::vector<std::string> ServicesTypeNames;

    template <class... Services>
    static InitializeAfterServicesAttribute Of() {
        return {{TypeOf<Services>().FullName()...}};
    }
};

/// On the type by which a service is known, else on its class.
struct ServiceInitializationConfigurationAttribute {
    bool FailCoreInitializationOnServiceInitializationFail = false;
};

}  // namespace Veltrane
