#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class TextBox;
}

namespace Game {

/// Counts down the seconds until the player respawns, then destroys its object.
class DeathScreen : public Component {
public:
    static void Describe(TypeBuilder<DeathScreen>& type);

    int32_t timer = 9;  ///< seconds left
    Ref<TextBox> timerText;
    Ref<SceneObject> _camera;

    void SetUpDeathScreen(const Vector3& playerPosition, const std::string& killerUsername);

    void OnFrame() override;

private:
    static Routine CountDown(DeathScreen& self);
};

}  // namespace Game
