#include "platform/cameras/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace platform {

TypeSource RegisterCameraStages, RegisterCameraRig;

void RegisterCameraTypes(TypeRegistry& types) {
    AddTypes(types, "Platform", {RegisterCameraStages, RegisterCameraRig});
}

}  // namespace platform
