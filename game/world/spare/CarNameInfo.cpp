#include "game/world/spare/CarNameInfo.h"

#include "platform/animation/Animator.h"
#include "platform/canvas/TextBox.h"

namespace Game {

void CarNameInfo::Describe(TypeBuilder<CarNameInfo>& type) {
    type.Field<&CarNameInfo::carNameText>().Field<&CarNameInfo::animator>().Method(
        "SetUpCarNameText", &CarNameInfo::SetUpCarNameText);
}

void CarNameInfo::SetUpCarNameText(std::string carName) {
    if (carNameText) carNameText->SetText(std::move(carName));
    if (animator) animator->Play("CarNameFadeIn");
    Owner().DestroyAfter(4.1f);
}

void RegisterCarNameInfo(TypeRegistry& types) { AddComponent<CarNameInfo>(types, "Game.CarNameInfo"); }

}  // namespace Game
