#include "game/shell/hud/ShowIndicator.h"

#include <algorithm>

#include "game/base/GameState.h"
#include "game/missions/MissionPath.h"
#include "game/world/people/Player.h"

namespace Game {

void ShowIndicator::Describe(TypeBuilder<ShowIndicator>& type) { type.Field<&ShowIndicator::priority>(); }

void ShowIndicator::OnEnable() {
    MissionPath::currentPriority = std::max<int32_t>(MissionPath::currentPriority, priority);
    UsedShowIndicatorComponent = true;
}

void ShowIndicator::OnDisable() {
    if (priority == MissionPath::currentPriority) MissionPath::currentPriority = 0;
    GameState::forceShowIndicator = false;
    UsedShowIndicatorComponent = false;
}

void ShowIndicator::OnFrame() {
    if (priority < MissionPath::currentPriority) return;
    MissionPath::currentPriority = priority;
    auto player = Player::Instance->Get();
    if (!player) return;
    MissionPath::indicatorDirection = Owner().Position() - player->Owner().Position();
    MissionPath::missionPosition = Owner().Position();
    GameState::forceShowIndicator = true;
    UsedShowIndicatorComponent = true;
}

void RegisterShowIndicator(TypeRegistry& types) { AddComponent<ShowIndicator>(types, "Game.ShowIndicator"); }

}  // namespace Game
