#pragma once

#include <optional>

#include "game/base/GameState.h"
#include "game/base/IHintArrow.h"
#include "game/missions/MissionPath.h"
#include "game/shell/hud/FollowedWay.h"
#include "game/world/city/DrivingWay.h"

namespace Game {

class Player;

/// The arrow that shows the way to the mission's goal. It hangs above the player or his vehicle.
class IndicatorHintArrow : public Component, public IHintArrow {
public:
    static void Describe(TypeBuilder<IndicatorHintArrow>& type);

    static constexpr auto& hideIndicator = GameState::hideIndicator;
    static constexpr auto& forceShow = GameState::forceShowIndicator;

    Ref<SceneObject> playerIndicator, vehicleIndicator;
    /// Whether the arrow first leads to a vehicle or cargo that the mission needs.
    bool calculateDir = false;

    /// Place on the vehicle above which the arrow hangs; null on foot. The arrow's parent remains the player.
    WeakRef<SceneObject> anchor;
    Vector3 dir;
    bool playerView = true;

    void SetVehicleView(SceneObject* above) override;
    void SetPlayerView() override;
    Vector3 LeadsFrom(const Vector3& road) override;
    Vector3 CalculateDirection();  ///< along the way, with length 1; zero at the goal

    /// Where the arrow leads before the mission's own goal, for example to a vehicle. Empty if it leads to
    /// the goal. The minimap marks the same place.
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
    FollowedWay way;  ///< the way to the goal, for a walker or a driver
    Vector3 leadsFrom, leadsTo;
    bool leadsWalker = false;
    /// Where the driver was when the arrow began to point back; empty if it doesn't.
    std::optional<Vector3> toldToTurn;
    double nextLook = 0;  ///< game time of the next search for a way, in seconds
    float raised = 0;     ///< metres between the anchor and the arrow, more for a high roof
};

}  // namespace Game
