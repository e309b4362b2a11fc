#include "game/world/spare/AdjustTimeScale.h"

#include <cmath>

#include "game/world/effects/WorldText.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "platform/input/Input.h"

namespace Game {

void AdjustTimeScale::OnFrame() {
    constexpr float Step = 0.1f, Slowest = 0.2f;
    auto scrolled = Input::Current().Scrolled().y;
    if (scrolled == 0) return;
    auto& clock = Clock::Current();
    if (scrolled > 0 && clock.Scale() < 1) clock.SetScale(clock.Scale() + Step);
    if (scrolled < 0 && clock.Scale() >= Slowest) clock.SetScale(clock.Scale() - Step);
    ShowTextOn(&Owner(), Format("Time Scale : {0}", std::round(clock.Scale() * 100) / 100));
}

void AdjustTimeScale::OnApplicationQuit() { Clock::Current().SetScale(1); }

void RegisterAdjustTimeScale(TypeRegistry& types) {
    AddComponent<AdjustTimeScale>(types, "Game.AdjustTimeScale");
}

}  // namespace Game
