/*
 * Registers the component type of this folder by handing RegisterPanel to AddTypes.
 */
#include "platform/elements/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace platform {

namespace Elements {
// Declares a function, since TypeSource is a function type.
TypeSource RegisterPanel;
}

void RegisterElementTypes(TypeRegistry& types) {
    AddTypes(types, "Platform.Elements", {Elements::RegisterPanel});
}

}  // namespace platform
