#include "platform/animation/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace platform {

TypeSource RegisterCurve, RegisterMotion, RegisterAnimatorPlan, RegisterAnimator;

void RegisterAnimationTypes(TypeRegistry& types) {
    AddTypes(types, "Platform", {RegisterCurve, RegisterMotion, RegisterAnimatorPlan, RegisterAnimator});
}

}  // namespace platform
