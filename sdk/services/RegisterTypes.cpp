#include "sdk/services/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

TypeSource RegisterServiceContracts;

void RegisterServicesTypes(TypeRegistry& types) {
    AddTypes(types, "Core.Services", {RegisterServiceContracts});
}

}  // namespace Veltrane
