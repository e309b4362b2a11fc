#include "platform/models/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace platform {

TypeSource RegisterModel, RegisterModelView, RegisterHeld;

void RegisterModelTypes(TypeRegistry& types) {
    AddTypes(types, "Platform", {RegisterModel, RegisterModelView, RegisterHeld});
}

}  // namespace platform
