#include "game/world/spare/DeathScreen.h"

#include "platform/canvas/TextBox.h"
#include "platform/core/Text.h"
#include "platform/core/TypeSource.h"

namespace Game {

void DeathScreen::Describe(TypeBuilder<DeathScreen>& type) {
    type.Field<&DeathScreen::timer>().Field<&DeathScreen::timerText>().Field<&DeathScreen::_camera>().Method(
        "SetUpDeathScreen", &DeathScreen::SetUpDeathScreen);
}

void DeathScreen::SetUpDeathScreen(const Vector3& playerPosition, const std::string& /*killerUsername*/) {
    StartRoutine(CountDown(*this));
    if (_camera) _camera->SetPosition(playerPosition + Vector3{0, 2, -5});
}

Routine DeathScreen::CountDown(DeathScreen& self) {
    while (true) {
        --self.timer;
        if (self.timerText) self.timerText->SetText("Respawn in: '" + std::to_string(self.timer) + "'");
        co_yield Seconds(1);
    }
}

void DeathScreen::OnFrame() {
    if (timer == 0) Owner().Destroy();
}

void RegisterDeathScreen(TypeRegistry& types) { AddComponent<DeathScreen>(types, "Game.DeathScreen"); }

}  // namespace Game
