#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane {

/// The logger finds its outputs by their names, so it does this itself before its first message.
void RegisterLogTypes(platform::TypeRegistry& types);

}  // namespace Veltrane
