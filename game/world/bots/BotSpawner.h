#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class PlayerAI;
class VehicleSync;

/// Keeps one bot at its place: when that is gone, another comes.
class BotSpawner : public Component {
public:
    static void Describe(TypeBuilder<BotSpawner>& type);

    Ref<SceneObject> _playerTemplate;
    WeakRef<PlayerAI> _spawnedBot;
    Ref<VehicleSync> _targetedVehicle;  ///< that its bot goes to
    Ref<SceneObject> _targetedWaypoint;
    WeakRef<SceneObject> instance;  ///< of the world that it belongs to

    void OnFrame() override;
};

}  // namespace Game
