/*
 * Polls the current mission once a second and activates the billboard with that index, so a change
 * of mission shows within about a second.
 */
#include "game/monetisation/MissionsAds.h"

#include "game/base/Show.h"
#include "game/missions/MissionProgress.h"
#include "game/monetisation/GadsmeBinding.h"

namespace Game {

void MissionsAds::Describe(TypeBuilder<MissionsAds>& type) { type.Field<&MissionsAds::gadsmeAds>(); }

Routine MissionsAds::Follow(MissionsAds& self) {
    co_yield Seconds(0.5f);
    while (true) {
        // In mission 3, gadsmeAds[3] is chosen. The index -1 matches no entry.
        SetOneActive(self.gadsmeAds,
                     GadsmeBinding::IsGADSMEEnabled ? int32_t{MissionProgress::CurrentMission} : -1);
        co_yield Seconds(1);
    }
}

void RegisterMissionsAds(TypeRegistry& types) { AddComponent<MissionsAds>(types, "Game.MissionsAds"); }

}  // namespace Game
