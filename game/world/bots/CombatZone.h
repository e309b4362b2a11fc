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

    static inline Static<WeakRef<CombatZone>> CurrentZone;  ///< that the player is in

    AuthoredCalls OnCombatZoneCleaned;
    LayerMask layerMask = 0;
    std::vector<WeakRef<PlayerAI>> guards;
    bool cleaned = false;
    double checkInterval = 0;  ///< real time of the next look

    bool AllGuardsKnockedOver() const;
    bool IsGuard(const SceneObject& who) const;
    size_t GuardsLeft() const;  ///< who still defend it
    /// Of them; `last` counts as half as far away, so that the answer doesn't change with every step.
    const SceneObject* NearestGuard(const Vector3& place, const SceneObject* last = nullptr) const;
    static const CombatZone* At(const Vector3& place);  ///< one that is still defended; none elsewhere
    void FreeGuards() { guards.clear(); }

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
    double playerSeenAt = 0;  ///< scaled time at which he was last inside
};

}  // namespace Game
