#pragma once

#include <vector>

#include "game/world/city/CityMap.h"

namespace Game {

/// The shortest way along the lanes, and to it and from it as the crow flies. Who stands between two lanes
/// may begin on either. Empty when no lanes lead there, or when the goal is nearer than they are, as on a
/// building site.
std::vector<Vector3> FindDrivingWay(const std::vector<CityLane>& lanes, const Vector3& from,
                                    const Vector3& to);

}  // namespace Game
