#include "game/monetisation/UsercentricsButton.h"

#include "sdk/core/Core.h"
#include "sdk/services/IConsentService.h"

namespace Game {

void UsercentricsButton::ButtonClick() {
    if (auto consent = Core::GetService<Veltrane::Privacy::IConsentService>())
        consent->OpenConsentManagementAsync().Detach();
}

void UsercentricsButton::Describe(TypeBuilder<UsercentricsButton>& type) {
    type.Method("ButtonClick", &UsercentricsButton::ButtonClick);
}

void RegisterUsercentricsButton(TypeRegistry& types) {
    AddComponent<UsercentricsButton>(types, "Game.UsercentricsButton");
}

}  // namespace Game
