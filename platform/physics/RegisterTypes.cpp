#include "platform/physics/RegisterTypes.h"

#include "platform/physics/Ragdoll.h"
#include "platform/physics/Walker.h"
#include "platform/physics/Wheel.h"

namespace platform {

void RegisterPhysicsTypes(TypeRegistry& types) {
    types.InAssembly("Platform");
    types.Add<Form>("Platform.Form");
    types.Add<Grip>("Platform.Grip");
    AddComponent<Collider>(types, "Platform.Collider");
    AddComponent<Body>(types, "Platform.Body");
    AddComponent<Wheel>(types, "Platform.Wheel");
    AddComponent<Walker, Collider>(types, "Platform.Walker");
    AddComponent<Ragdoll>(types, "Platform.Ragdoll");
}

}  // namespace platform
