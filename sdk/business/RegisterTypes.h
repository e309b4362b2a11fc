/*
 * Declares the registration of the business types, with TypeRegistry only forward declared.
 */
#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::BusinessLogic {

void RegisterBusinessTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::BusinessLogic
