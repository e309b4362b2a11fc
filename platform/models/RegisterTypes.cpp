#include "platform/models/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace platform {

TypeSource RegisterModel, RegisterModelView, RegisterHeld, RegisterBlendShapes;

void RegisterModelTypes(TypeRegistry& types) {
    AddTypes(types, "Platform", {RegisterModel, RegisterModelView, RegisterHeld, RegisterBlendShapes});
}

}  // namespace platform
