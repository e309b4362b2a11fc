/*
 * Declares the registration of the save data types, without including the registry's header.
 */
#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::Data {

void RegisterDataTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::Data
