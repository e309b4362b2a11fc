#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Music that its object wants while it is active. One plays at a time: that of the highest rank, of equals
/// the last one. It fades before the next begins, and goes on when a scene that begins anew wants the same.
class Music : public Component {
public:
    static void Describe(TypeBuilder<Music>& type);

    std::string key;      ///< of the audio service
    int32_t rank = 0;     ///< 0: the town, 1: a radio, 2: what makes the heart beat faster
    bool isHere = false;  ///< it comes from the object, whose end is its own

    /// What makes the heart beat faster is over, even if its object stays. Who is enabled later is heard
    /// again.
    static void CalmDown();

    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace Game
