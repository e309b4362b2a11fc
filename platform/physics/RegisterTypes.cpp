#include "platform/physics/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace platform {

TypeSource RegisterCollider, RegisterBody, RegisterWheel, RegisterWalker, RegisterRagdoll;

void RegisterPhysicsTypes(TypeRegistry& types) {
    AddTypes(types, "Platform",
             {RegisterCollider, RegisterBody, RegisterWheel, RegisterWalker, RegisterRagdoll});
}

}  // namespace platform
