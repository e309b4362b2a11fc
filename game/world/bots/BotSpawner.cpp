#include "game/world/bots/BotSpawner.h"

#include "game/base/PlaceCopy.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/core/TypeSource.h"

namespace Game {

void BotSpawner::Describe(TypeBuilder<BotSpawner>& type) {
    type.Field<&BotSpawner::_playerTemplate>()
        .Field<&BotSpawner::_targetedVehicle>()
        .Field<&BotSpawner::_targetedWaypoint>();
}

void BotSpawner::OnFrame() {
    if (_spawnedBot || !_playerTemplate || !_playerTemplate->Find<PlayerAI>()) return;
    auto copy = CopyTo(*_playerTemplate, Owner().Position(), Owner().Rotation());
    copy->SetActive(true);
    _spawnedBot = copy->Find<PlayerAI>();
    if (_targetedVehicle) _spawnedBot->_targetedVehicle = _targetedVehicle;
    _spawnedBot->Initializing();
}

void RegisterBotSpawner(TypeRegistry& types) { AddComponent<BotSpawner>(types, "Game.BotSpawner"); }

}  // namespace Game
