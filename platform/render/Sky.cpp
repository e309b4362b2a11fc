#include "platform/render/Sky.h"

#include "platform/core/TypeRegistry.h"

namespace platform {

void Sky::Describe(TypeBuilder<Sky>& type) {
    type.Field<&Sky::top>().Field<&Sky::horizon>().Field<&Sky::lamps>().Field<&Sky::fog>();
}

void RegisterSky(TypeRegistry& types) { AddComponent<Sky>(types, "Platform.Sky"); }

}  // namespace platform
