#include "platform/animation/RegisterTypes.h"

#include "platform/animation/Animator.h"
#include "platform/animation/Curve.h"

namespace platform {

void RegisterAnimationTypes(TypeRegistry& types) {
    types.InAssembly("Platform");
    types.Add<CurveEnds>("Platform.CurveEnds");
    types.Add<CurveKey>("Platform.CurveKey");
    types.Add<Curve>("Platform.Curve");
    types.Add<MotionSet>("Platform.MotionSet");
    types.Add<AnimatorPlan>("Platform.AnimatorPlan");
    AddComponent<Animator>(types, "Platform.Animator");
}

}  // namespace platform
