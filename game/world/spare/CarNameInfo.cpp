#include "game/world/spare/CarNameInfo.h"

#include "game/world/effects/WorldText.h"
#include "platform/animation/Animator.h"

namespace Game {

void CarNameInfo::Describe(TypeBuilder<CarNameInfo>& type) {
    type.Field<&CarNameInfo::carNameText>().Field<&CarNameInfo::animator>().Method(
        "SetUpCarNameText", &CarNameInfo::SetUpCarNameText);
}

void CarNameInfo::SetUpCarNameText(const std::string& carName) {
    ShowTextOn(carNameText, carName);
    if (animator) animator->Play("CarNameFadeIn");
    Owner().DestroyAfter(4.1f);
}

void RegisterCarNameInfo(TypeRegistry& types) { AddComponent<CarNameInfo>(types, "Game.CarNameInfo"); }

}  // namespace Game
