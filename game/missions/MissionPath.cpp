#include "game/missions/MissionPath.h"

#include <algorithm>

#include "game/world/people/Player.h"

namespace Game {

void MissionPath::Describe(TypeBuilder<MissionPath>& type) {
    type.Field<&MissionPath::missionTarget>().Field<&MissionPath::priority>();
}

void MissionPath::OnCreate() {
    if (!missionTarget) missionTarget = &Owner();
}

void MissionPath::OnEnable() { currentPriority = std::max<int32_t>(currentPriority, priority); }

void MissionPath::OnDisable() {
    if (priority == currentPriority) currentPriority = 0;
}

void MissionPath::OnFrame() {
    if (missionTarget && missionTarget.Get() != &Owner()) Owner().SetPosition(missionTarget->Position());
    if (priority < currentPriority) return;
    currentPriority = priority;
    auto player = Player::Instance->Get();
    if (!player || !missionTarget) return;
    missionPosition = missionTarget->Position();
    indicatorDirection = Normalized(*missionPosition - player->Owner().Position());
}

void RegisterMissionPath(TypeRegistry& types) { AddComponent<MissionPath>(types, "Game.MissionPath"); }

}  // namespace Game
