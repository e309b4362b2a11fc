#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

class MissionProgressInterface;
class VehicleDriver;

/// On a part of a mission that ends when a house is down, its rubble gone, a site built or a road flat, or
/// when the player drives a machine. Also when that was so before the part began, as after an interrupted
/// mission.
class ProgressGoal : public Component {
public:
    static void Describe(TypeBuilder<ProgressGoal>& type);

    Ref<SceneObject> progressOf;  ///< with a MissionProgressInterface
    std::string missionType;
    std::vector<Ref<VehicleDriver>> machines;  ///< one of them is enough; the way leads to the first
    AuthoredCalls OnReachedEvent;

    void OnEnable() override { StartRoutine(Wait(*this)); }

private:
    MissionProgressInterface* Progress() const;
    bool IsReached() const;
    std::optional<Vector3> Place() const;  ///< where it is to be done
    void Lead() const;
    static Routine Wait(ProgressGoal& goal);
};

}  // namespace Game
