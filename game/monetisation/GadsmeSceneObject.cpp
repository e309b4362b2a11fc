#include "game/monetisation/GadsmeSceneObject.h"

#include "game/base/Show.h"
#include "game/monetisation/GadsmeBinding.h"

namespace Game {

void GadsmeSceneObject::Describe(TypeBuilder<GadsmeSceneObject>& type) {
    type.Field<&GadsmeSceneObject::content>()
        .Field<&GadsmeSceneObject::placement>()
        .Field<&GadsmeSceneObject::crossPromoObject>()
        .Field<&GadsmeSceneObject::placementClickDefault>()
        .Method("CrossPromoClicked", &GadsmeSceneObject::CrossPromoClicked);
}

void GadsmeSceneObject::OnCreate() {
    SetActive(content, false);
    SetActive(placement, false);
    surface.name = Owner().Name();
    auto binding = GadsmeBinding::Instance();
    if (binding && binding->IsInitialized()) {
        GadsmeBindingInitialized(binding->IsGadsmeEnabled(), binding->UseOnlyCP(), binding->ForceClicable());
    } else {
        GadsmeBinding::IsInitializedEvent.Add(this, &GadsmeSceneObject::GadsmeBindingInitialized);
    }
}

void GadsmeSceneObject::GadsmeBindingInitialized(bool isEnabled, bool useOnlyCP, bool forceClicable) {
    SetActive(content, isEnabled);
    if (!isEnabled) return;
    RandomizeCrossPromoObject();
    surface.isClickable = placementClickDefault || forceClicable;
    if (isOffered || !BillboardKit::Exists() || !placement || useOnlyCP) return;
    surface.ContentLoaded.Add(this, &GadsmeSceneObject::ShowContent);
    surface.ContentFailed.Add(this, [this] { ShowContent(nullptr); });
    isOffered = true;
    BillboardKit::Current().Add(surface);
}

void GadsmeSceneObject::RandomizeCrossPromoObject() {
    if (!crossPromoObject) return;
    auto binding = GadsmeBinding::Instance();
    auto info = binding ? binding->GetCrossPromoInfo() : nullptr;
    if (info) crossPromoObject->Initialize(*info);
    crossPromoObject->SetEnable(info != nullptr);
}

void GadsmeSceneObject::ShowContent(const std::shared_ptr<Picture>& picture) {
    placement->picture = picture;
    SetActive(placement, picture != nullptr);
    if (crossPromoObject)
        crossPromoObject->SetEnable(!picture && crossPromoObject->displayApp != DisplayAppEnumType::NONE);
}

void GadsmeSceneObject::CrossPromoClicked() {
    auto binding = GadsmeBinding::Instance();
    if (binding && crossPromoObject && surface.isClickable)
        binding->CrossPromoClicked(crossPromoObject->displayApp);
}

void GadsmeSceneObject::OnDestroy() {
    if (isOffered && BillboardKit::Exists()) BillboardKit::Current().Remove(surface);
}

void RegisterGadsmeSceneObject(TypeRegistry& types) {
    AddComponent<GadsmeSceneObject>(types, "Game.GadsmeSceneObject");
}

}  // namespace Game
