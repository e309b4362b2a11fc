#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::UI {

/// Registers the window manager, its windows and its configuration. Call RegisterCoreTypes() before.
void RegisterUITypes(platform::TypeRegistry& types);

}  // namespace Veltrane::UI
