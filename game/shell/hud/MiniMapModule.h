#pragma once

#include <memory>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/canvas/Image.h"

namespace Game {

class Player;

/// The minimap in the corner of the screen. Usually the player is in its middle.
class MiniMapModule : public Component {
public:
    static void Describe(TypeBuilder<MiniMapModule>& type);

    Ref<Image> mapImage, playerMarker, mainMissionMarker, garageMarker;
    Ref<SceneObject> overRim;  ///< moves with the map; its children aren't cut off at the rim
    std::vector<std::shared_ptr<Picture>> missionSprites;  ///< icon for each MissionType
    /// The direction from the first point to the second is up on the map.
    Ref<SceneObject> firstWorldPoint, secondWorldPoint;

    bool centerMap = true;
    /// Place in the world that is in the middle of the map's picture.
    Vector3 worldOffset{-99.69405f, 0, -10.44124f};
    float convertParameter = 1.666f;  ///< canvas units per metre
    float offsetEulerAnglesZ = -111;  ///< degrees; the marker's angle when the player looks along z
    /// Canvas units from the player to the rim of the map. A goal farther away is shown on the rim.
    float maxMgn = 160;
    /// Canvas units by which the corners of a square map are farther from its middle than maxMgn. 0 for a
    /// round map.
    float corners = 0;

    Player* player() const;
    Vector2 WorldToMinMap(const Vector3& worldPos) const;

    void OnFrame() override;

private:
    float Angle() const;
    bool PlacePin(Image& pin, const Vector3& place, Vector2 playerAt) const;
    void ShowMission(Vector2 playerAt);
};

}  // namespace Game
