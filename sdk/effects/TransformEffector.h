#pragma once

#include "sdk/effects/Effector.h"
#include "sdk/effects/TransformationsController.h"

namespace Veltrane::Effects {

/// Moves, turns or scales its object, together with others.
class TransformEffector : public Effector {
public:
    int TransformationId() const { return transformationId; }  ///< 0 until it first moved something

protected:
    Internal::TransformationsController& Transform();  ///< given to the object when it has none
    /// The turn between two others, the short way round.
    static Quaternion Between(const Quaternion& from, const Quaternion& to, float share);

private:
    Ref<Internal::TransformationsController> controller;
    int transformationId = 0;
};

}  // namespace Veltrane::Effects
