#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// The mark of a shot, for example a bullet hole. It destroys itself after some time.
class DecalDestroyer : public Component {
public:
    static void Describe(TypeBuilder<DecalDestroyer>& type);

    float lifeTime = 5;  ///< seconds
    bool isRocket = false;

    void OnStart() override;
    void OnFrame() override;
};

}  // namespace Game
