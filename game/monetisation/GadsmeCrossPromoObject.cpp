#include "game/monetisation/GadsmeCrossPromoObject.h"

#include "game/base/Show.h"
#include "game/monetisation/GadsmeBinding.h"
#include "platform/resources/Resources.h"

namespace Game {

void GadsmeCrossPromoObject::Describe(TypeBuilder<GadsmeCrossPromoObject>& type) {
    type.Field<&GadsmeCrossPromoObject::crossPromoContent>()
        .Field<&GadsmeCrossPromoObject::crossPromoContents>()
        .Field<&GadsmeCrossPromoObject::overrideTransValByContentVal>()
        .Field<&GadsmeCrossPromoObject::displayApp>()
        .Field<&GadsmeCrossPromoObject::crossPromoCollider>()
        .Field<&GadsmeCrossPromoObject::icon>()
        .Field<&GadsmeCrossPromoObject::title>()
        .Method("SetEnable", &GadsmeCrossPromoObject::SetEnable);
}

void GadsmeCrossPromoObject::Initialize(const DisplayAppCrossPromoInfo& info) {
    displayApp = info.AppTypeID;
    if (overrideTransValByContentVal && crossPromoContent) {
        auto position = crossPromoContent->Position();
        auto rotation = crossPromoContent->Rotation();
        Owner().SetPosition(position);
        Owner().SetRotation(rotation);
        // If crossPromoContent is a child of this object, it has moved as well: put it back.
        crossPromoContent->SetPosition(position);
        crossPromoContent->SetRotation(rotation);
    }
    if (crossPromoCollider) {
        crossPromoCollider->Owner().SetLayer(Layers::ByName(GadsmeBinding::GadsmeLayerName));
        crossPromoCollider->Reshape();
    }
    if (icon) icon->picture = Resources::Current().LoadPicture(info.AppIcon);
    if (title) title->SetTextDirectly(info.AppName);
}

void GadsmeCrossPromoObject::SetEnable(bool state) {
    SetActive(crossPromoContent, state);
    SetAllActive(crossPromoContents, state);
    if (crossPromoCollider) crossPromoCollider->SetEnabled(state);
}

void RegisterGadsmeCrossPromoObject(TypeRegistry& types) {
    AddComponent<GadsmeCrossPromoObject>(types, "Game.GadsmeCrossPromoObject");
}

}  // namespace Game
