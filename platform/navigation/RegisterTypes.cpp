#include "platform/navigation/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace platform {

TypeSource RegisterWalkSurface, RegisterNavigator, RegisterObstacle;

void RegisterNavigationTypes(TypeRegistry& types) {
    AddTypes(types, "Platform", {RegisterWalkSurface, RegisterNavigator, RegisterObstacle});
}

}  // namespace platform
