#include "platform/models/RegisterTypes.h"

#include "platform/models/ModelView.h"

namespace platform {

void RegisterModelTypes(TypeRegistry& types) {
    types.InAssembly("Platform");
    types.Add<Model>("Platform.Model");
    AddComponent<ModelView>(types, "Platform.ModelView");
}

}  // namespace platform
