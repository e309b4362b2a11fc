#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::BusinessLogic {

/// What turns advertisements and purchases into events for the vendors.
void RegisterBusinessTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::BusinessLogic
