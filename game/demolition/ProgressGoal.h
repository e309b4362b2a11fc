#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

class MissionProgressInterface;
class VehicleDriver;

/// The goal of a part of a mission: a house is demolished, its rubble is removed, a building is completed, a
/// road is flattened, or the player drives a certain machine. The goal may already be reached when the part
/// begins, for example after an interrupted mission.
class ProgressGoal : public Component {
public:
    static void Describe(TypeBuilder<ProgressGoal>& type);

    Ref<SceneObject> progressOf;  ///< an object with a MissionProgressInterface
    std::string missionType;
    /// The player has to drive one of these; the arrow leads to the first.
    std::vector<Ref<VehicleDriver>> machines;
    AuthoredCalls OnReachedEvent;

    void OnEnable() override { StartRoutine(Wait(*this)); }

private:
    MissionProgressInterface* Progress() const;
    bool IsReached() const;
    std::optional<Vector3> Place() const;  ///< where the player has to go
    void Lead() const;
    static Routine Wait(ProgressGoal& goal);
};

}  // namespace Game
