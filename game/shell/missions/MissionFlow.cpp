#include "game/shell/missions/MissionController.h"

// What happens between missions.

namespace Game {

void MissionController::WaitForFirstMission() {}
void MissionController::StartNextMission(float) {}
void MissionController::MissionFail() {}
void MissionController::ShowMission(MissionDetails*) {}
void MissionController::ShowHideMission() {}

}  // namespace Game
