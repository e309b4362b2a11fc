#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/TypeOf.h"
#include "platform/scene/Component.h"

namespace Game {

/// Looks around without a player: the arrow keys go ahead, back and turn, page up and page down rise and
/// sink, W and S look up and down, and with shift all is faster.
class FlyingCamera : public Component {
public:
    static void Describe(TypeBuilder<FlyingCamera>& type);

    float speed = 12;  ///< m/s

    void OnFrame() override;
};

}  // namespace Game
