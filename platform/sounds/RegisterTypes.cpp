#include "platform/sounds/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace platform {

TypeSource RegisterSoundSource;

void RegisterSoundTypes(TypeRegistry& types) { AddTypes(types, "Platform", {RegisterSoundSource}); }

}  // namespace platform
