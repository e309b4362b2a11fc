#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::UI {

/// The window manager, its windows and its configuration, after the core's types.
void RegisterUITypes(platform::TypeRegistry& types);

}  // namespace Veltrane::UI
