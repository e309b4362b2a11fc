#pragma once

#include <string>
#include <vector>

#include "platform/animation/Curve.h"
#include "platform/core/Math.h"
#include "platform/core/Ref.h"
#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Effects::Internal {

/// The settings of an effector. They are stored as plain lists of values, so that one editor can show them
/// for all effectors. Each derived class has a named getter for each list entry that it uses. The getter
/// throws std::out_of_range if the entry is missing.
class EffectorData {
public:
    static void Describe(TypeBuilder<EffectorData>& type);
    virtual ~EffectorData() = default;
    virtual const Type& InstanceType() const;  ///< class of the effector that uses this data
    void InitializeWithData(const EffectorData& data) { *this = data; }

    /// Full name of the class derived from EffectorData that has the getters for this data.
    std::string instanceTypeClass = "EffectorData";
    bool overrideAnimationCurve = false;  ///< if true, animationCurve replaces the effect's curve
    /// The effector moves only in this part of each behaviour. 0 is the behaviour's start, 1 its end.
    float spanStart = 0, spanEnd = 1;
    int32_t heightInStandardLines = 0;  ///< used only by the editor
    bool isInitialized = false;         ///< used only by the editor
    Curve animationCurve{{{0, 0, 0, 0}, {1, 1, 0, 0}}};
    std::vector<float> floatValues;
    std::vector<int32_t> intValues;
    std::vector<Vector3> vectorValues;
    std::vector<std::string> stringValues;
    std::vector<Ref<Object>> objectValues;
};

class AlphaEffectorData : public EffectorData {
public:
    const Type& InstanceType() const override;
    float StartAlpha() const { return floatValues.at(0); }
    float EndAlpha() const { return floatValues.at(1); }
};

class PlayParticleEffectorData : public EffectorData {
public:
    const Type& InstanceType() const override;
    Object* ParticleSystemObject() const { return objectValues.at(0).Get(); }
};

class PlaySoundEffectorData : public EffectorData {
public:
    const Type& InstanceType() const override;
    const std::string& SoundKey() const { return stringValues.at(0); }
};

class RotateEffectorData : public EffectorData {
public:
    const Type& InstanceType() const override;
    const Vector3& StartRotation() const { return vectorValues.at(0); }   ///< degrees
    const Vector3& TargetRotation() const { return vectorValues.at(1); }  ///< degrees
};

class ScaleEffectorData : public EffectorData {
public:
    const Type& InstanceType() const override;
    bool UseUnifiedScale() const { return intValues.at(0) != 0; }
    float UnifiedFrom() const { return floatValues.at(0); }
    float UnifiedTo() const { return floatValues.at(1); }
    const Vector3& CustomFrom() const { return vectorValues.at(0); }
    const Vector3& CustomTo() const { return vectorValues.at(1); }
    /// If true, the scales above are multiplied by the object's normal scale. If the setting is missing, as
    /// in older data, it is added as false.
    bool UseRelativeScale();
    Vector3 ReflectedFrom() const {
        return UseUnifiedScale() ? Vector3{1, 1, 1} * UnifiedFrom() : CustomFrom();
    }
    Vector3 ReflectedTo() const { return UseUnifiedScale() ? Vector3{1, 1, 1} * UnifiedTo() : CustomTo(); }
};

class ShakeEffectorData : public EffectorData {
public:
    const Type& InstanceType() const override;
    const Vector3& PositionAmplitude() const { return vectorValues.at(0); }
    const Vector3& RotationAmplitude() const { return vectorValues.at(1); }  ///< degrees
    int32_t OctaveCount() const { return intValues.at(0); }
};

enum class SlideDirection : int32_t {
    Top = 0,
    TopRight = 1,
    Right = 2,
    BottomRight = 3,
    Bottom = 4,
    BottomLeft = 5,
    Left = 6,
    TopLeft = 7,
    Custom = 8
};
void DescribeType(TypeBuilder<SlideDirection>& type);

class SlideEffectorData : public EffectorData {
public:
    const Type& InstanceType() const override;
    SlideDirection Direction() const { return static_cast<SlideDirection>(intValues.at(0)); }
    /// If true, the object slides in from just outside the screen, and Offset() isn't used.
    bool OffScreen() const { return intValues.at(1) != 0; }
    const Vector3& Offset() const { return vectorValues.at(0); }
    const Vector3& CustomDirectionVector() const { return vectorValues.at(1); }
    Vector3 ReflectedDirection() const;  ///< Direction() as a vector, for example (1, 1, 0) for TopRight
};

}  // namespace Veltrane::Effects::Internal
