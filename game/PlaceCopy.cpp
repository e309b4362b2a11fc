#include "game/PlaceCopy.h"

#include "platform/scene/World.h"

namespace Game {

SceneObject* CopyTo(const Vector3& position, const Quaternion& rotation, const SceneObject& original,
                    SceneObject* parent) {
    auto copy = World::Current().Copy(original, parent);
    copy->SetPosition(position);
    copy->SetRotation(rotation);
    return copy;
}

SceneObject* PlaceCopy(const SceneObject* original, const Vector3& position, const Quaternion& rotation,
                       float lasts) {
    if (!original) return nullptr;
    auto copy = CopyTo(position, rotation * original->LocalRotation(), *original);
    copy->SetActive(true);
    if (lasts > 0) copy->DestroyAfter(lasts);
    return copy;
}

}  // namespace Game
