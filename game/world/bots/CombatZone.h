#pragma once

#include <vector>

#include "game/base/Static.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Layers.h"

namespace Game {

class PlayerAI;

/// A place that guards defend against the player.
class CombatZone : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<CombatZone>& type);

    /// The zone in which the player is, or null.
    static inline Static<WeakRef<CombatZone>> CurrentZone;

    AuthoredCalls OnCombatZoneCleaned;
    LayerMask layerMask = 0;
    std::vector<WeakRef<PlayerAI>> guards;
    bool cleaned = false;
    double checkInterval = 0;  ///< despite its name, the real time of the next check, in seconds

    bool AllGuardsKnockedOver() const;
    bool IsGuard(const SceneObject& who) const;
    size_t GuardsLeft() const;  ///< number of guards who can still fight
    /// Returns the nearest guard who can still fight, or null. Pass the previous result as `last`: that guard
    /// is treated as if he were at half the distance, so that the result doesn't change all the time.
    const SceneObject* NearestGuard(const Vector3& place, const SceneObject* last = nullptr) const;
    /// Returns the zone at `place` that guards still defend. Null if there is none.
    static const CombatZone* At(const Vector3& place);
    void FreeGuards() { guards.clear(); }  ///< marks the zone as won; its guards go on fighting

    void OnCreate() override;
    void OnEnable() override { Active->push_back(this); }
    void OnFrame() override;
    void OnDisable() override;
    void OnEnter(Collider& body) override;
    void OnInside(Collider& body) override;
    void OnLeave(Collider& body) override;

private:
    static inline Static<std::vector<const CombatZone*>> Active;

    bool IsAround(const Vector3& place) const;
    bool IsPlayer(const Collider& body) const;
    void TurnGuardsOn(SceneObject* enemy);
    void NoticePlayer();
    void Leave();
    void CheckCleaned();

    bool hasPlayer = false;
    double playerSeenAt = 0;  ///< game time at which the player was last inside
};

}  // namespace Game
