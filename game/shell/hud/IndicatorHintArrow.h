#pragma once

#include <optional>

#include "game/base/GameState.h"
#include "game/base/IHintArrow.h"
#include "game/missions/MissionPath.h"
#include "game/shell/hud/FollowedWay.h"
#include "game/world/city/DrivingWay.h"

namespace platform {
class MeshView;
}

namespace Game {

class Player;

/// The arrow that shows the way to the mission, over the player or over what he drives.
class IndicatorHintArrow : public Component, public IHintArrow {
public:
    static void Describe(TypeBuilder<IndicatorHintArrow>& type);

    static constexpr auto& hideIndicator = GameState::hideIndicator;
    static constexpr auto& forceShow = GameState::forceShowIndicator;

    Ref<SceneObject> playerIndicator, vehicleIndicator;
    bool calculateDir = false;  ///< for missions that need certain vehicles

    WeakRef<SceneObject> anchor;  ///< on the vehicle; it goes along, but stays with the player
    Vector3 dir;
    bool playerView = true;

    void SetVehicleView(SceneObject* above) override;
    void SetPlayerView() override;
    Vector3 LeadsFrom(const Vector3& road) override;
    Vector3 CalculateDirection();  ///< of length 1, or zero

    /// Where it leads to before the mission's own goal, if anywhere. The map shows the same.
    static inline Static<std::optional<Vector3>> needed;

    void OnStart() override;
    void OnDisable() override { *needed = {}; }
    void OnFrame() override;
    void OnLateFrame() override;

private:
    static bool IsShown();
    static std::optional<Vector3> FindNeeded(const Player& player);
    Vector3 DirectionOfWay(const Vector3& from, const Vector3& goal);
    static Vector3 Goal() { return needed->value_or(MissionPath::missionPosition); }
    std::vector<Vector3> FindWalk(const Vector3& from, const Vector3& goal);
    void FindWay(const Vector3& from, const Vector3& goal);
    void NoteDrivingOn(const Vector3& from);
    DrivingWays* Roads();
    float Speed() const;  ///< m/s
    float Sight() const;
    std::optional<float> FreeAhead(const Vector3& from) const;
    Vector3 Beside(const Vector3& from, float seen) const;
    Vector3 LeanToTurn(const Vector3& ahead, float seen) const;
    void Turn();
    void LeanToCamera();

    std::optional<DrivingWays> roads;
    FollowedWay way;  ///< on foot, or by car
    WeakRef<MeshView> look;
    Vector3 leadsFrom, leadsTo;
    bool leadsWalker = false;
    std::optional<Vector3> toldToTurn;  ///< where the driver was when the arrow began to point back
    double nextLook = 0;                ///< game time
    float raised = 0;                   ///< metres above the anchor, for a high roof
};

}  // namespace Game
