#include "game/world/companions/EmoteWheelArea.h"

#include "game/world/companions/EmoteWheel.h"

namespace Game {

void EmoteWheelArea::Describe(TypeBuilder<EmoteWheelArea>& type) {
    type.Field<&EmoteWheelArea::_emoteWheel>().Field<&EmoteWheelArea::AreaID>();
}

void EmoteWheelArea::OnCreate() {
    if (!_emoteWheel) _emoteWheel = Owner().FindUpward<EmoteWheel>();
}

void EmoteWheelArea::OnPointerEnter(PointerEvent&) {
    if (_emoteWheel) _emoteWheel->PointAt(AreaID);
}

void EmoteWheelArea::OnPointerClick(PointerEvent&) {
    if (_emoteWheel) _emoteWheel->Choose(AreaID);
}

void RegisterEmoteWheelArea(TypeRegistry& types) {
    AddComponent<EmoteWheelArea>(types, "Game.EmoteWheelArea");
}

}  // namespace Game
