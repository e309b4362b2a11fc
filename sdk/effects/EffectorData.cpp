/*
 * Describes how effector settings are stored and links each settings class to the component that
 * it configures. Effect::CreateEffector() starts from a general EffectorData record, creates the
 * class that its instanceTypeClass refers to, initializes it from the record, and asks
 * InstanceType() which component to add. A new kind of effector therefore needs a settings class
 * with its own InstanceType() as well as an entry in the registration function below.
 */
#include "sdk/effects/EffectorData.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/effects/AlphaEffector.h"
#include "sdk/effects/PlayParticleEffector.h"
#include "sdk/effects/PlaySoundEffector.h"
#include "sdk/effects/RotateEffector.h"
#include "sdk/effects/ScaleEffector.h"
#include "sdk/effects/ShakeEffector.h"
#include "sdk/effects/SlideEffector.h"

namespace Veltrane::Effects::Internal {

void EffectorData::Describe(TypeBuilder<EffectorData>& type) {
    // Values are kept in lists by their type, and a derived class gives an entry its meaning by
    // its index, as UseRelativeScale() does with intValues[1]. Changing the order of entries would
    // change the meaning of stored data.
    type.Field<&EffectorData::instanceTypeClass>()
        .Field<&EffectorData::overrideAnimationCurve>()
        .Field<&EffectorData::spanStart>()
        .Field<&EffectorData::spanEnd>()
        .Field<&EffectorData::heightInStandardLines>(FormerName{"sysDrawerLines"})
        .Field<&EffectorData::isInitialized>()
        .Field<&EffectorData::animationCurve>()
        .Field<&EffectorData::floatValues>()
        .Field<&EffectorData::intValues>()
        .Field<&EffectorData::vectorValues>()
        .Field<&EffectorData::stringValues>()
        .Field<&EffectorData::objectValues>();
}

// The base class names the abstract Effector, which CreateEffector() treats as unsupported: it
// logs a warning and adds no component. A derived class that doesn't override this ends up there
// too.
const Type& EffectorData::InstanceType() const { return TypeOf<Effector>(); }
const Type& AlphaEffectorData::InstanceType() const { return TypeOf<AlphaEffector>(); }
const Type& PlayParticleEffectorData::InstanceType() const { return TypeOf<PlayParticleEffector>(); }
const Type& PlaySoundEffectorData::InstanceType() const { return TypeOf<PlaySoundEffector>(); }
const Type& RotateEffectorData::InstanceType() const { return TypeOf<RotateEffector>(); }
const Type& ScaleEffectorData::InstanceType() const { return TypeOf<ScaleEffector>(); }
const Type& ShakeEffectorData::InstanceType() const { return TypeOf<ShakeEffector>(); }
const Type& SlideEffectorData::InstanceType() const { return TypeOf<SlideEffector>(); }

// Not const, because it may extend the stored list: with a single integer, {3} becomes {3, 0} and
// the result is false.
bool ScaleEffectorData::UseRelativeScale() {
    if (intValues.size() < 2) intValues.push_back(0);
    return intValues.at(1) != 0;
}

void DescribeType(TypeBuilder<SlideDirection>& type) {
    type.Row("Top", SlideDirection::Top)
        .Row("TopRight", SlideDirection::TopRight)
        .Row("Right", SlideDirection::Right)
        .Row("BottomRight", SlideDirection::BottomRight)
        .Row("Bottom", SlideDirection::Bottom)
        .Row("BottomLeft", SlideDirection::BottomLeft)
        .Row("Left", SlideDirection::Left)
        .Row("TopLeft", SlideDirection::TopLeft)
        .Row("Custom", SlideDirection::Custom);
}

// The diagonals are not normalized: TopRight has a length of about 1.41, while the straight
// directions and a custom one have length 1. Code that scales the result by a distance moves
// farther along a diagonal.
Vector3 SlideEffectorData::ReflectedDirection() const {
    switch (Direction()) {
        case SlideDirection::Top:
            return {0, 1, 0};
        case SlideDirection::TopRight:
            return {1, 1, 0};
        case SlideDirection::Right:
            return {1, 0, 0};
        case SlideDirection::BottomRight:
            return {1, -1, 0};
        case SlideDirection::Bottom:
            return {0, -1, 0};
        case SlideDirection::BottomLeft:
            return {-1, -1, 0};
        case SlideDirection::Left:
            return {-1, 0, 0};
        case SlideDirection::TopLeft:
            return {-1, 1, 0};
        case SlideDirection::Custom:
            break;
    }
    // A custom vector is scaled to length 1, so (3, 4, 0) with length 5 becomes (0.6, 0.8, 0). One
    // that is too short to have a usable direction gives the zero vector instead of a division by
    // almost zero.
    constexpr float ShortestDirection = 1e-5f;
    auto length = CustomDirectionVector().Length();
    return length > ShortestDirection ? CustomDirectionVector() * (1 / length) : Vector3{};
}

// CreateEffector() accepts a type only if it is assignable to EffectorData, so the derived
// settings classes are registered with that base.
void RegisterEffectorData(TypeRegistry& types) {
    types.Add<EffectorData>("Veltrane.Effects.Internal.EffectorData");
    types.Add<AlphaEffectorData, EffectorData>("Veltrane.Effects.Internal.AlphaEffectorData");
    types.Add<PlayParticleEffectorData, EffectorData>("Veltrane.Effects.Internal.PlayParticleEffectorData");
    types.Add<PlaySoundEffectorData, EffectorData>("Veltrane.Effects.Internal.PlaySoundEffectorData");
    types.Add<RotateEffectorData, EffectorData>("Veltrane.Effects.Internal.RotateEffectorData");
    types.Add<ScaleEffectorData, EffectorData>("Veltrane.Effects.Internal.ScaleEffectorData");
    types.Add<ShakeEffectorData, EffectorData>("Veltrane.Effects.Internal.ShakeEffectorData");
    types.Add<SlideDirection>("Veltrane.Effects.Internal.SlideDirection");
    types.Add<SlideEffectorData, EffectorData>("Veltrane.Effects.Internal.SlideEffectorData");
}

}  // namespace Veltrane::Effects::Internal
