#include "platform/render/RegisterTypes.h"

#include "platform/render/Camera.h"
#include "platform/render/Light.h"
#include "platform/render/MeshView.h"
#include "platform/render/Particles.h"
#include "platform/render/PictureView.h"
#include "platform/render/SkinnedView.h"
#include "platform/render/Sky.h"

namespace platform {

void RegisterRenderTypes(TypeRegistry& types) {
    types.InAssembly("Platform");
    types.Add<Shape>("Platform.Shape");
    AddComponent<Camera>(types, "Platform.Camera");
    AddComponent<Light>(types, "Platform.Light");
    AddComponent<MeshView>(types, "Platform.MeshView");
    AddComponent<SkinnedView, MeshView>(types, "Platform.SkinnedView");
    AddComponent<Particles>(types, "Platform.Particles");
    AddComponent<PictureView>(types, "Platform.PictureView");
    AddComponent<Sky>(types, "Platform.Sky");
}

}  // namespace platform
