#include "platform/navigation/WalkSurface.h"

#include "platform/core/TypeRegistry.h"
#include "platform/navigation/Navigation.h"
#include "platform/scene/World.h"

namespace platform {

void WalkSurface::Describe(TypeBuilder<WalkSurface>& type) { type.Field<&WalkSurface::map>(); }

void WalkSurface::OnEnable() {
    if (map) Navigation::Current().map = map;
}

/// Bakes the map here rather than in OnEnable(): at that time, other objects may not be enabled yet, and
/// their colliders would be missing from the map.
void WalkSurface::OnStart() {
    if (map) return;
    WalkGround ground;
    ground.AddStanding(World());
    map = WalkMap::Bake(ground);
    Navigation::Current().map = map;
}

void WalkSurface::OnDisable() {
    auto& current = Navigation::Current().map;
    if (current != map) return;
    current = nullptr;
    for (auto other : World().FindAll<WalkSurface>()) {  // use the map of another scene that is still loaded
        if (other != this && other->IsActive() && other->map) current = other->map;
    }
}

void RegisterWalkSurface(TypeRegistry& types) {
    types.Add<WalkMap>("Platform.WalkMap");
    AddComponent<WalkSurface>(types, "Platform.WalkSurface");
}

}  // namespace platform
