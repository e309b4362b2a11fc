#pragma once

#include <vector>

#include "game/base/Static.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class AIWaypointSystem;
class PlayerAI;

/// Creates pedestrians at the waypoints below its object. Only those near the player are active.
class SpawnNPC : public Component {
public:
    static void Describe(TypeBuilder<SpawnNPC>& type);

    static inline Static<WeakRef<SpawnNPC>> Instance;

    std::vector<Ref<SceneObject>> npcTemplates;
    std::vector<WeakRef<PlayerAI>> npcSpawned;
    std::vector<WeakRef<AIWaypointSystem>> waypoints;
    bool useRemoteParameters = true;  ///< whether RemoteParametersController sets npcAmount
    int32_t npcAmount = 10;
    float activatePedestriansInDistance = 60;  ///< metres; pedestrians further from the player are inactive
    bool npcState = false;                     ///< whether the pedestrian that was checked last is active

    int activePedestrians() const;
    void SpawnNPCs(int number);  ///< replaces all pedestrians by `number` new ones
    /// Creates an inactive pedestrian; returns null if there is no template.
    PlayerAI* SpawneNPC(AIWaypointSystem* w);
    Routine CheckVicinityCoro();

    /// Replaces a pedestrian by a new, inactive one at the waypoint. The old one is destroyed at the end of
    /// the frame. Returns null, and replaces nobody, if there is no template.
    PlayerAI* Replace(size_t index, AIWaypointSystem* w);

    /// Whether the person has the same model as the player.
    static bool IsPlayersDouble(const SceneObject& person);

    void OnCreate() override { Instance = this; }
    void OnEnable() override;

private:
    static Routine Begin(SpawnNPC& self);
    static Routine CheckVicinity(SpawnNPC& self);
    void Look(size_t index);
    SceneObject* PickTemplate() const;
};

}  // namespace Game
