#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::Events {

void RegisterEventTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::Events
