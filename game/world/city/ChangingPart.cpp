#include "game/world/city/ChangingPart.h"

#include "platform/core/TypeSource.h"
#include "platform/render/MeshView.h"

namespace Game {

void ChangingPart::Describe(TypeBuilder<ChangingPart>& type) {
    type.Field<&ChangingPart::name>().Field<&ChangingPart::vanishes>();
}

void ChangingPart::Show(bool isChanged) const {
    auto own = vanishes ? Find<MeshView>() : nullptr;
    if (own) own->SetEnabled(!isChanged);
    for (auto child : Owner().Children()) child->SetActive(isChanged);
}

void RegisterChangingPart(TypeRegistry& types) { AddComponent<ChangingPart>(types, "Game.ChangingPart"); }

}  // namespace Game
