#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/base/Static.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class Player;

struct VehicleEntry {
    static void Describe(TypeBuilder<VehicleEntry>& type);
    std::string name = "Vehicle0";
    Ref<SceneObject> vehicleTemplate, vehicleSpawnPoint, vehicleWayPoint;
    bool isNpc = false;  ///< a bot gets in and drives
    Ref<SceneObject> vehicleNpcSpawnPoint;
};

struct WorldObjectEntry {
    static void Describe(TypeBuilder<WorldObjectEntry>& type);
    std::string name = "WorldObject0";
    Ref<SceneObject> worldObjectTemplate, worldObjectSpawnPoint;
};

struct NpcEntry {
    static void Describe(TypeBuilder<NpcEntry>& type);
    std::string name = "Npc0";
    Ref<SceneObject> npcTemplate, npcSpawnPoint, npcWayPoint;
};

/// A world to play in, and the vehicles, objects and bots that it creates when it starts. A scene may contain
/// one Instance. A host without a player of its own can create more, next to each other in the same scene.
class Instance : public Component {
public:
    static void Describe(TypeBuilder<Instance>& type);

    static constexpr int MaxNumOfPlayersPerInstance = 16, MaxNumOfInstances = 32;
    /// The instances that Create() has made, by name. Each leaves this list with its last player.
    static inline Static<std::map<std::string, WeakRef<Instance>>> instances;

    std::string uniqueName;
    std::vector<VehicleEntry> vehicles;
    std::vector<WorldObjectEntry> worldObjects;
    std::vector<NpcEntry> npcs;
    Ref<SceneObject> botSpawnerTemplate;
    std::vector<Ref<SceneObject>> instancedServerWorldObjects;  ///< the created objects, oldest first
    std::map<int32_t, Ref<Player>> players;

    static Instance* Create(const std::string& uniqueName);  ///< null unless a CustomNetManager is hosting
    void AddPlayer(int32_t id, Player& player);
    void RemovePlayer(int32_t id);

    void OnStart() override;
    void OnDestroy() override;

private:
    /// Activates a newly created object and adds it to instancedServerWorldObjects. Set its fields before.
    void Record(SceneObject& object);
    void AddVehicle(const VehicleEntry& entry);
    void AddNpc(const NpcEntry& entry);
    void Unregister();

    /// Metres. Neighbouring instances are `z` apart; `x` and `y` aren't used.
    static constexpr Vector3 _boundsSize{130, 130, 1500};
    static inline Static<int32_t> created{0};  ///< number of instances ever created: each gets a new place
};

}  // namespace Game
