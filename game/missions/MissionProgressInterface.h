#pragma once

#include <string_view>

namespace Game {

/// Where the progress of a mission comes from, when it is no matter of targets: a building, a road.
class MissionProgressInterface {
public:
    virtual ~MissionProgressInterface() = default;
    virtual float GetMissionProgress(std::string_view missionType) const = 0;  ///< 0 to 1
};

}  // namespace Game
