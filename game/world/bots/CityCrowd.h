#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Signal.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class AIWaypointSystem;
class Player;
class SpawnNPC;

/// Fills the footpaths of the CityMap around the player with pedestrians. They belong to the SpawnNPC on the
/// same object. A pedestrian who is too far away is replaced by a new one, who appears where the player
/// doesn't notice it. When an Alarm is raised, the pedestrians nearby run away.
class CityCrowd : public Component {
public:
    static void Describe(TypeBuilder<CityCrowd>& type);

    /// Metres from the player. New pedestrians appear beyond `nearest`, or beyond `unnoticed` if he can see
    /// the place; see also `isFilled`. Pedestrians beyond `farthest` are replaced.
    float nearest = 18, unnoticed = 50, farthest = 70;
    float hearing = 18;  ///< metres within which pedestrians notice an Alarm

    /// Whether the player would see a person at this place.
    static bool IsSeen(const Vector3& place);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { alarm = {}; }
    void OnFrame() override;

private:
    void OnAlarm(const Vector3& danger);
    void MakeWaypoints();
    void Replace(size_t who, const Vector3& center);
    AIWaypointSystem* FindPlace(const Vector3& center) const;
    bool IsCrowded(const Vector3& place) const;

    ScopedConnection alarm;
    WeakRef<SpawnNPC> spawner;
    std::vector<WeakRef<AIWaypointSystem>> waypoints;
    /// If false, the next frame fills the streets, even in the player's view and at a third of `nearest`.
    bool isFilled = false;
    Vector3 lastCenter;      ///< the player's place in the last frame
    WeakRef<Player> played;  ///< the player's character in the last frame
    size_t next = 0;         ///< index of the pedestrian that was checked last
};

}  // namespace Game
