#include "game/world/spare/RampAsset.h"

#include "platform/physics/Collider.h"

namespace Game {

void ColorKey::Describe(TypeBuilder<ColorKey>& type) {
    type.Field<&ColorKey::time>().Field<&ColorKey::color>();
}

void RampAsset::Describe(TypeBuilder<RampAsset>& type) {
    type.Field<&RampAsset::gradient>()
        .Field<&RampAsset::size>()
        .Field<&RampAsset::up>()
        .Field<&RampAsset::overwriteExisting>();
}

void YieldTriggerGizmo::Describe(TypeBuilder<YieldTriggerGizmo>& type) {
    type.Field<&YieldTriggerGizmo::m_collider>();
}

void RegisterRampAsset(TypeRegistry& types) {
    types.Add<ColorKey>("Game.ColorKey");
    types.Add<RampAsset>("Game.RampAsset");
    AddComponent<YieldTriggerGizmo>(types, "Game.YieldTriggerGizmo");
}

}  // namespace Game
