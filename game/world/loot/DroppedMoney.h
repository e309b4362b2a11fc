#pragma once

#include <optional>

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Component.h"

namespace Game {

/// Money on the ground. It flies to the player when he comes near.
class DroppedMoney : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<DroppedMoney>& type);

    AuthoredCalls OnTakeEvent;
    int32_t moneyAmount = 35;  ///< OnStart() multiplies it by Player::EarningsMultiplier()

    bool collected = false;
    float checkInterval = 0;  ///< seconds until the next check whether the player is near (despite its name)

    void OnStart() override;
    void OnFrame() override;
    void OnHit(const Hit& hit) override;

private:
    void ComeLoose();
    void Take();

    /// Where the player was in the last frame; empty while the money lies on the ground.
    std::optional<Vector3> flownTo;
};

}  // namespace Game
