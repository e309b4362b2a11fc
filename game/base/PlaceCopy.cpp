/*
 * Places objects and copies of objects in the scene. PlaceCopy() builds on CopyTo() and adds what
 * short-lived effects need: a null check, activation and a time limit.
 */
#include "game/base/PlaceCopy.h"

#include "platform/scene/World.h"

namespace Game {

void PutAt(SceneObject& object, const SceneObject& place) {
    object.SetPosition(place.Position());
    object.SetRotation(place.Rotation());
}

SceneObject* CopyTo(const SceneObject& original, const Vector3& position, const Quaternion& rotation,
                    SceneObject* parent) {
    auto copy = World::Current().Copy(original, parent);
    copy->SetPosition(position);
    copy->SetRotation(rotation);
    return copy;
}

SceneObject* PlaceCopy(const SceneObject* original, const Vector3& position, const Quaternion& rotation,
                       float lasts) {
    if (!original) return nullptr;
    // The order of the factors matters, because multiplying quaternions isn't commutative.
    auto copy = CopyTo(*original, position, rotation * original->LocalRotation());
    // CopyTo() keeps the active state of the original, so a copy of an inactive original would
    // stay hidden without this.
    copy->SetActive(true);
    if (lasts > 0) copy->DestroyAfter(lasts);
    return copy;
}

}  // namespace Game
