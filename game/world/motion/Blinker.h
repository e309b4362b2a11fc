#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Shows its object's children one after the other, again and again, like the lamps of a police car.
class Blinker : public Component {
public:
    static void Describe(TypeBuilder<Blinker>& type);

    float seconds = 0.22f;  ///< how long each child is shown

    void OnEnable() override { StartRoutine(Blink(*this)); }

private:
    static Routine Blink(Blinker& blinker);
};

}  // namespace Game
