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
    bool isNpc = false;  ///< somebody comes and drives it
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

/// A copy of the world that one plays in, and what fills it. A scene may hold one; a host makes more by name.
class Instance : public Component {
public:
    static void Describe(TypeBuilder<Instance>& type);

    static constexpr int MaxNumOfPlayersPerInstance = 16, MaxNumOfInstances = 32;
    /// Those that were made by name, until their last player leaves.
    static inline Static<std::map<std::string, WeakRef<Instance>>> instances;

    std::string uniqueName;
    std::vector<VehicleEntry> vehicles;
    std::vector<WorldObjectEntry> worldObjects;
    std::vector<NpcEntry> npcs;
    Ref<SceneObject> botSpawnerTemplate;
    std::vector<Ref<SceneObject>> instancedServerWorldObjects;  ///< in the order of their making
    std::map<int32_t, Ref<Player>> players;

    static Instance* Create(const std::string& uniqueName);  ///< none without a host
    void AddPlayer(int32_t id, Player& player);
    void RemovePlayer(int32_t id);

    void OnStart() override;
    void OnDestroy() override;

private:
    void Record(SceneObject& object);  ///< once all is set: it begins to live
    void AddVehicle(const VehicleEntry& entry);
    void AddNpc(const NpcEntry& entry);
    void Unregister();

    static constexpr Vector3 _boundsSize{130, 130, 1500};  ///< metres that one has to itself
    static inline Static<int32_t> created{0};              ///< ever: none comes where another still is
};

}  // namespace Game
