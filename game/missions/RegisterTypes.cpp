#include "game/missions/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterMissionDetails, RegisterMissionController, RegisterMissionStage, RegisterMission,
    RegisterMissionPart, RegisterMissionTarget, RegisterMissionPath, RegisterMissionGenericBase,
    RegisterMissionGenericFight, RegisterMissionGeneric, RegisterMissionGenericRacing, RegisterTriggerGame,
    RegisterTriggerEvent, RegisterTriggerReset, RegisterTriggerSave, RegisterWayToGuards, RegisterCountdown,
    RegisterRamTarget, RegisterRivalPace, RegisterEscortPace, RegisterRaceCaller;

void RegisterMissionsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterMissionDetails,
              RegisterMissionController,
              RegisterMissionStage,
              RegisterMission,
              RegisterMissionPart,
              RegisterMissionTarget,
              RegisterMissionPath,
              RegisterMissionGenericBase,
              RegisterMissionGenericFight,
              RegisterMissionGeneric,
              RegisterMissionGenericRacing,
              RegisterTriggerGame,
              RegisterTriggerEvent,
              RegisterTriggerReset,
              RegisterTriggerSave,
              RegisterWayToGuards,
              RegisterCountdown,
              RegisterRamTarget,
              RegisterRivalPace,
              RegisterEscortPace,
              RegisterRaceCaller});
}

}  // namespace Game
