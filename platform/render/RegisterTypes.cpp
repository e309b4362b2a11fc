/*
 * Gathers the registration functions of the render types and passes them to AddTypes() in one
 * call.
 */
#include "platform/render/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace platform {

// TypeSource is a function type, so this declares functions; RegisterParticles, for example, is
// defined in Particles.cpp.
TypeSource RegisterMaterial, RegisterMesh, RegisterCamera, RegisterLight, RegisterMeshView,
    RegisterSkinnedView, RegisterParticles, RegisterPictureView, RegisterSky;

void RegisterRenderTypes(TypeRegistry& types) {
    AddTypes(types, "Platform",
             {RegisterMaterial, RegisterMesh, RegisterCamera, RegisterLight, RegisterMeshView,
              RegisterSkinnedView, RegisterParticles, RegisterPictureView, RegisterSky});
}

}  // namespace platform
