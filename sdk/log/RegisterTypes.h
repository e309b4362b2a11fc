#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane {

/// Registers the logger's types. The logger calls this itself when it is created, because it finds its
/// outputs by their type names.
void RegisterLogTypes(platform::TypeRegistry& types);

}  // namespace Veltrane
