#include "platform/render/RegisterTypes.h"

#include "platform/render/Camera.h"
#include "platform/render/Light.h"
#include "platform/render/MeshView.h"

namespace platform {

void RegisterRenderTypes(TypeRegistry& types) {
    types.InAssembly("Platform");
    types.Add<Shape>("Platform.Shape");
    AddComponent<Camera, Component>(types, "Platform.Camera");
    AddComponent<Light, Component>(types, "Platform.Light");
    AddComponent<MeshView, Component>(types, "Platform.MeshView");
}

}  // namespace platform
