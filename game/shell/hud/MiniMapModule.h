#pragma once

#include <memory>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/canvas/Image.h"

namespace Game {

class Player;

/// The map in the corner, with the player in its middle.
class MiniMapModule : public Component {
public:
    static void Describe(TypeBuilder<MiniMapModule>& type);

    Ref<Image> mapImage, playerMarker, mainMissionMarker, garageMarker;
    Ref<SceneObject> overRim;  ///< moves with the map; what is on it isn't cut off where that ends
    std::vector<std::shared_ptr<Picture>> missionSprites;  ///< for each MissionType
    Ref<SceneObject> firstWorldPoint, secondWorldPoint;    ///< the way from one to the other is up on the map

    bool centerMap = true;
    Vector3 worldOffset{-99.69405f, 0, -10.44124f};  ///< what lies in the middle of the picture
    float convertParameter = 1.666f;                 ///< units of the map for a metre
    float offsetEulerAnglesZ = -111;                 ///< degrees
    float maxMgn = 160;                              ///< farthest from the player that a mission is shown
    float corners = 0;  ///< how much farther than that the corners are, unless the map is round

    Player* player() const;
    Vector2 WorldToMinMap(const Vector3& worldPos) const;

    void OnFrame() override;

private:
    float Angle() const;
    void ShowMission(Vector2 playerAt);
};

}  // namespace Game
