#include "game/world/vehicles/PlaceCopy.h"

#include "platform/scene/World.h"

namespace Game {

SceneObject* PlaceCopy(const SceneObject* original, const Vector3& position, const Quaternion& rotation,
                       float lasts) {
    if (!original) return nullptr;
    auto copy = World::Current().Copy(*original);
    copy->SetPosition(position);
    copy->SetRotation(rotation * original->LocalRotation());
    copy->SetActive(true);
    if (lasts > 0) copy->DestroyAfter(lasts);
    return copy;
}

}  // namespace Game
