#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane {

/// The plain types and interfaces that descriptions of all modules refer to: they come first.
void RegisterValueTypes(platform::TypeRegistry& types);

}  // namespace Veltrane
