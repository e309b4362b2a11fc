/*
 * Declares the one call that registers the control types, with TypeRegistry only forward-declared.
 */
#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::UI {

void RegisterControlTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::UI
