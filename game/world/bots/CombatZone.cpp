#include "game/world/bots/CombatZone.h"

#include <algorithm>

#include "game/world/bots/PlayerAI.h"
#include "game/world/people/Health.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "platform/core/TypeSource.h"

namespace Game {

void CombatZone::Describe(TypeBuilder<CombatZone>& type) {
    type.Field<&CombatZone::OnCombatZoneCleaned>()
        .Field<&CombatZone::layerMask>()
        .Field<&CombatZone::guards>();
}

bool CombatZone::AllGuardsKnockedOver() const {
    return std::ranges::all_of(guards, [](const Ref<PlayerAI>& guard) {
        if (!guard) return true;
        auto interaction = guard->playerInteraction();
        return (guard->health && guard->health->isDeath) || (interaction && interaction->isHandcuffed);
    });
}

void RegisterCombatZone(TypeRegistry& types) { AddComponent<CombatZone>(types, "Game.CombatZone"); }

}  // namespace Game
