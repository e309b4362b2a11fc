#include "game/monetisation/GadsmeCrossPromoObject.h"

#include "game/base/Show.h"
#include "game/monetisation/GadsmeBinding.h"
#include "platform/resources/Resources.h"

namespace Game {

void GadsmeCrossPromoObject::Describe(TypeBuilder<GadsmeCrossPromoObject>& type) {
    type.Field<&GadsmeCrossPromoObject::crossPromoContents>()
        .Field<&GadsmeCrossPromoObject::crossPromoCollider>()
        .Field<&GadsmeCrossPromoObject::icon>()
        .Field<&GadsmeCrossPromoObject::title>();
}

void GadsmeCrossPromoObject::Initialize(const DisplayAppCrossPromoInfo& info) {
    displayApp = info.AppEnumType();
    if (crossPromoCollider) {
        crossPromoCollider->Owner().SetLayer(Layers::ByName(GadsmeBinding::GadsmeLayerName));
        crossPromoCollider->Reshape();
    }
    if (icon) icon->picture = Resources::Current().LoadPicture(info.AppIcon);
    if (title) title->SetTextDirectly(info.AppName);
}

void GadsmeCrossPromoObject::SetEnable(bool state) {
    SetAllActive(crossPromoContents, state);
    if (crossPromoCollider) crossPromoCollider->SetEnabled(state);
}

void RegisterGadsmeCrossPromoObject(TypeRegistry& types) {
    AddComponent<GadsmeCrossPromoObject>(types, "Game.GadsmeCrossPromoObject");
}

}  // namespace Game
