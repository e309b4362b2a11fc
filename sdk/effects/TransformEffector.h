#pragma once

#include "sdk/effects/Effector.h"
#include "sdk/effects/TransformationsController.h"

namespace Veltrane::Effects {

/// Base of effectors that move, rotate or scale their object. Several can work on one object at the same
/// time.
class TransformEffector : public Effector {
public:
    /// The id that the object's TransformationsController gave this effector. 0 before the first call of
    /// Transform().
    int TransformationId() const { return transformationId; }

protected:
    Internal::TransformationsController& Transform();  ///< the object's controller, added when missing
    /// Interpolates between two rotations, along the shorter way. `share` is 0 to 1.
    static Quaternion Between(const Quaternion& from, const Quaternion& to, float share);

private:
    Ref<Internal::TransformationsController> controller;
    int transformationId = 0;
};

}  // namespace Veltrane::Effects
