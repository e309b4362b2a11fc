#include "game/multiplayer/UIBuildInfoText.h"

#include "platform/canvas/TextBox.h"
#include "platform/core/TypeSource.h"
#include "platform/device/Device.h"

namespace Game {

void UIBuildInfoText::OnCreate() {
    if (auto label = Find<TextBox>())
        label->SetText("Sabrecove (v" + Device::Current().program.version + ")");
}

void RegisterUIBuildInfoText(TypeRegistry& types) {
    AddComponent<UIBuildInfoText>(types, "Game.UIBuildInfoText");
}

}  // namespace Game
