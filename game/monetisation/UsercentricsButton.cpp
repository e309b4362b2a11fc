/*
 * Passes a button's click on to ZQPluginsBinding::ShowRODO(). Describe() publishes the method by
 * name, so that authored buttons can refer to it.
 */
#include "game/monetisation/UsercentricsButton.h"

#include "game/monetisation/ZQPluginsBinding.h"

namespace Game {

void UsercentricsButton::ButtonClick() { ZQPluginsBinding::ShowRODO(); }

void UsercentricsButton::Describe(TypeBuilder<UsercentricsButton>& type) {
    type.Method("ButtonClick", &UsercentricsButton::ButtonClick);
}

void RegisterUsercentricsButton(TypeRegistry& types) {
    AddComponent<UsercentricsButton>(types, "Game.UsercentricsButton");
}

}  // namespace Game
