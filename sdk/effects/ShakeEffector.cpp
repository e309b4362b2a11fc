/*
 * Moves an object through a chain of random poses. UpdateShake() blends between an origin and a
 * target pose and calls RecalculateShake() at each octave's end, which makes the old target the
 * new origin and picks another target. At the end of a run the object returns to its normal pose,
 * and the first target of the next run is prepared.
 */
#include "sdk/effects/ShakeEffector.h"

#include <algorithm>

#include "platform/core/Random.h"

namespace Veltrane::Effects {
namespace {

/// A random value from -1 to 1 that differs from `from` by at least 0.3.
float Jump(float from) {
    constexpr float Nearest = 0.3f, Farthest = 0.8f;
    auto& random = Random::Current();
    auto way = random.Range(Nearest, Farthest);
    auto to = random.Range(0, 100) < 50 ? from - way : from + way;
    // Wraps around at the ends of the range. From 0.9 with a step of 0.5 upwards, 1.4 becomes
    // -0.6, which is still far enough from 0.9.
    return to > 1 ? to - 2 : to < -1 ? to + 2 : to;
}

/// Returns `amplitude` with a sign that changes with each call. While `sign` is 0, as before the first call,
/// returns 0.
float Swing(float& sign, float amplitude) {
    // With an amplitude of 20, successive calls return 0, -20, 20, -20.
    auto angle = sign * amplitude;
    sign = angle >= 0 ? -1.0f : 1.0f;
    return angle;
}

}  // namespace

void ShakeEffector::RecalculateShake(float progress) {
    currentOctave = progress <= 0 ? 0 : currentOctave + 1;
    auto strength = 1 - std::clamp(progress, 0.0f, 1.0f);
    auto& place = lastPositionOnSphere;
    place = {Jump(place.x), Jump(place.y), Jump(place.z)};
    positionOriginPoint = positionTargetPoint;
    // The strength falls as progress rises. At progress 0.75, an amplitude of 2 allows at most 0.5
    // to each side.
    positionTargetPoint = place * Data().PositionAmplitude() * strength;

    auto amplitude = Data().RotationAmplitude() * strength;
    rotationOrigin = rotationTarget;
    rotationTarget = Quaternion::FromEuler({Swing(lastRotationSigns.x, amplitude.x),
                                            Swing(lastRotationSigns.y, amplitude.y),
                                            Swing(lastRotationSigns.z, amplitude.z)});
}

void ShakeEffector::UpdateShake(float progress, bool reverse) {
    auto octaves = Data().OctaveCount();
    // The position within the current octave. With 4 octaves and currentOctave 0, a forward
    // progress of 0.3 gives 1.2, so octave 1 begins; at 0.4 the result is 1.6 - 1 = 0.6. In
    // reverse, the value falls from 1 to 0 instead.
    auto inOctave = progress * static_cast<float>(octaves) -
                    static_cast<float>(reverse ? octaves - currentOctave : currentOctave);
    if (reverse ? inOctave <= 0 : inOctave >= 1) {
        RecalculateShake(progress);
        inOctave = reverse ? 1.0f : 0.0f;
    }
    auto share = std::clamp(inOctave, 0.0f, 1.0f);
    auto& transform = Transform();
    transform.UpdatePosition(TransformationId(),
                             positionOriginPoint + (positionTargetPoint - positionOriginPoint) * share);
    transform.UpdateRotation(TransformationId(), Between(rotationOrigin, rotationTarget, share));
}

void ShakeEffector::ComeToRest() {
    auto& transform = Transform();
    transform.UpdatePosition(TransformationId(), {});
    transform.UpdateRotation(TransformationId(), {});
    currentOctave = 0;
}

void ShakeEffector::ProcessPlayForward(float t, bool) {
    UpdateShake(t, false);
    if (t < 1) return;
    ComeToRest();
    // Must follow UpdateShake(), which chose a target of strength 0 at the last octave's end. That
    // target now becomes the origin, so the next run starts from rest.
    RecalculateShake(0);
}

void ShakeEffector::ProcessPlayReversed(float t, bool) {
    UpdateShake(1 - t, true);
    if (1 - t > 0) return;
    ComeToRest();
    RecalculateShake(0);
}

void ShakeEffector::Reset() {
    // Only the origins are cleared here. The targets stay, so the next run moves from rest towards
    // the pose already chosen.
    ComeToRest();
    rotationOrigin = {};
    positionOriginPoint = {};
}

void RegisterShakeEffector(TypeRegistry& types) {
    AddComponent<ShakeEffector, Effector>(types, "Veltrane.Effects.ShakeEffector");
}

}  // namespace Veltrane::Effects
