#pragma once

#include <optional>

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Component.h"

namespace Game {

/// Money that lies about and flies to the player who comes near.
class DroppedMoney : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<DroppedMoney>& type);

    AuthoredCalls OnTakeEvent;
    int32_t moneyAmount = 35;  ///< the player's earnings multiply it when it appears

    bool collected = false;
    float checkInterval = 0;  ///< seconds to the next look for the player

    void OnStart() override;
    void OnFrame() override;
    void OnHit(const Hit& hit) override;

private:
    void ComeLoose();
    void Take();

    std::optional<Vector3> flownTo;  ///< the player in the last frame, while it flies
};

}  // namespace Game
