#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class PlayerAI;
class VehicleSync;

/// Creates a bot where its object is, and a new one whenever the bot has been destroyed.
class BotSpawner : public Component {
public:
    static void Describe(TypeBuilder<BotSpawner>& type);

    Ref<SceneObject> _playerTemplate;
    WeakRef<PlayerAI> _spawnedBot;
    Ref<VehicleSync> _targetedVehicle;   ///< the vehicle that the bot gets into
    Ref<SceneObject> _targetedWaypoint;  ///< not used
    WeakRef<SceneObject> instance;       ///< object of the multiplayer Instance that created this

    void OnFrame() override;
};

}  // namespace Game
