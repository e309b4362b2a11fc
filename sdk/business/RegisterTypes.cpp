/*
 * Hands the type sources of the business logic to the registry in one call. A new source must be
 * declared here, in its own namespace, and added to the list below.
 */
#include "sdk/business/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::BusinessLogic {

namespace Configuration {
TypeSource RegisterBusinessLogicConfigNode;
}
TypeSource RegisterBusinessLogicService, RegisterAttributionLogicService, RegisterBusinessLogicFoldout;

void RegisterBusinessTypes(TypeRegistry& types) {
    AddTypes(types, "Core.BusinessLogic",
             {Configuration::RegisterBusinessLogicConfigNode, RegisterBusinessLogicService,
              RegisterAttributionLogicService, RegisterBusinessLogicFoldout});
}

}  // namespace Veltrane::BusinessLogic
