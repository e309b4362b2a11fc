#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class PlayerAI;
class VehicleSync;

/// Creates a bot at the position of this component's object, and a new one whenever the bot was destroyed.
class BotSpawner : public Component {
public:
    static void Describe(TypeBuilder<BotSpawner>& type);

    Ref<SceneObject> _playerTemplate;
    WeakRef<PlayerAI> _spawnedBot;
    Ref<VehicleSync> _targetedVehicle;   ///< the vehicle that the bot gets into
    Ref<SceneObject> _targetedWaypoint;  ///< not used
    WeakRef<SceneObject> instance;       ///< object of the Instance that created this spawner, or null

    void OnFrame() override;
};

}  // namespace Game
