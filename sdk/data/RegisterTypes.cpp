/*
 * Hands the registration functions of the save data types to the type registry in two groups,
 * "Data" and "mscorlib". The functions are only declared here and defined with their types.
 */
#include "sdk/data/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Serialization {
// TypeSource is a function type, so these lines declare functions, not variables.
// RegisterPropertyData in PropertyData.cpp shows the form: it takes a TypeRegistry& and returns
// nothing.
TypeSource RegisterSaveStream;
}

namespace Veltrane::Data {

namespace Configuration {
TypeSource RegisterDataConfigNode;
}
namespace Serialization {
TypeSource RegisterDataSerializers;
}
TypeSource RegisterPropertyData, RegisterFormatters, RegisterDataProvider, RegisterDataProviderMetadata,
    RegisterDataContainer, RegisterDictionaryDataContainer, RegisterStringSerializedDataContainer,
    RegisterDataContainerController, RegisterSaveRequestBatcher, RegisterDataService, RegisterDataCommands;

void RegisterDataTypes(TypeRegistry& types) {
    AddTypes(types, "Data",
             {Configuration::RegisterDataConfigNode, RegisterPropertyData, RegisterFormatters,
              RegisterDataProvider, RegisterDataProviderMetadata, Serialization::RegisterDataSerializers,
              RegisterDataContainer, RegisterDictionaryDataContainer, RegisterStringSerializedDataContainer,
              RegisterDataContainerController, RegisterSaveRequestBatcher, RegisterDataService,
              RegisterDataCommands});
    // Needs the full name, because plain `Serialization` means Veltrane::Data::Serialization here.
    AddTypes(types, "mscorlib", {Veltrane::Serialization::RegisterSaveStream});
}

}  // namespace Veltrane::Data
