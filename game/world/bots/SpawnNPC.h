#pragma once

#include <vector>

#include "game/base/Static.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class AIWaypointSystem;
class PlayerAI;

/// Keeps a number of pedestrians around the waypoints below it. Only those near the player are awake.
class SpawnNPC : public Component {
public:
    static void Describe(TypeBuilder<SpawnNPC>& type);

    static inline Static<WeakRef<SpawnNPC>> Instance;

    std::vector<Ref<SceneObject>> npcTemplates;
    std::vector<WeakRef<PlayerAI>> npcSpawned;
    std::vector<WeakRef<AIWaypointSystem>> waypoints;
    bool useRemoteParameters = true;  ///< they say how many
    int32_t npcAmount = 10;
    float activatePedestriansInDistance = 60;
    bool npcState = false;  ///< whether the last one that was looked at is awake

    int activePedestrians() const;
    void SpawnNPCs(int number);                ///< in place of those that are there
    PlayerAI* SpawneNPC(AIWaypointSystem* w);  ///< asleep
    Routine CheckVicinityCoro();

    /// Another one begins there; the one before is gone at the end of the frame.
    PlayerAI* Replace(size_t index, AIWaypointSystem* w);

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
