/*
 * Runs one billboard. It starts hidden, learns from GadsmeBinding whether billboards are enabled,
 * then picks a game of ours and offers `surface` to the BillboardKit. The kit answers through
 * ContentLoaded or ContentFailed, and both end in ShowContent(), which switches between the
 * partner's picture and our own game. OnDestroy() takes the surface back.
 */
#include "game/monetisation/GadsmeSceneObject.h"

#include "game/base/Show.h"
#include "game/monetisation/GadsmeBinding.h"

namespace Game {

void GadsmeSceneObject::Describe(TypeBuilder<GadsmeSceneObject>& type) {
    type.Field<&GadsmeSceneObject::content>()
        .Field<&GadsmeSceneObject::placement>()
        .Field<&GadsmeSceneObject::crossPromoObject>()
        .Field<&GadsmeSceneObject::placementClickDefault>()
        .Method("CrossPromoClicked", &GadsmeSceneObject::CrossPromoClicked)
        .Method("RandomizeCrossPromoObject", &GadsmeSceneObject::RandomizeCrossPromoObject)
        .Method("ContentFailed", [](GadsmeSceneObject& board) { board.ShowContent(nullptr); })
        .Method("DisablePlacementCollider", &GadsmeSceneObject::DisablePlacementCollider);
}

void GadsmeSceneObject::OnCreate() {
    if (!placement) placement = Owner().FindBelow<PictureView>(true);
    // Without a PictureView there is nothing to show a picture on, so the object is switched off
    // and its surface is never offered.
    if (!placement) return Owner().SetActive(false);
    if (!content) content = &Owner();
    SetActive(content, false);
    SetActive(placement, false);
    surface.name = Owner().Name();
    auto binding = GadsmeBinding::Instance();
    if (binding && binding->IsInitialized()) {
        GadsmeBindingInitialized(binding->IsGadsmeEnabled(), binding->UseOnlyCP(), binding->ForceClicable());
    } else {
        // The event brings the same three values that the branch above reads directly. Until then,
        // the content stays hidden.
        GadsmeBinding::IsInitializedEvent.Add(this, &GadsmeSceneObject::GadsmeBindingInitialized);
    }
}

void GadsmeSceneObject::GadsmeBindingInitialized(bool isEnabled, bool useOnlyCP, bool forceClicable) {
    SetActive(content, isEnabled);
    if (!isEnabled) return;
    RandomizeCrossPromoObject();
    // `forceClicable` overrides a false `placementClickDefault`, but not
    // DisablePlacementCollider(): once that has cleared `canBeTapped`, the result is false
    // whatever the binding says.
    surface.isClickable = canBeTapped && (placementClickDefault || forceClicable);
    // If the binding reports again, `isOffered` prevents a second set of listeners and a second
    // Add(). With `useOnlyCP`, our own game stays.
    if (isOffered || !BillboardKit::Exists() || useOnlyCP) return;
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
    // Our own game comes back only if there is no picture and a real app has been chosen for it.
    if (crossPromoObject)
        crossPromoObject->SetEnable(!picture &&
                                    !DisplayAppTypeIDs::IsNoneAppID(crossPromoObject->displayApp));
}

void GadsmeSceneObject::DisablePlacementCollider() {
    canBeTapped = surface.isClickable = false;
    SetActive(crossPromoObject, false);
}

void GadsmeSceneObject::CrossPromoClicked() {
    auto binding = GadsmeBinding::Instance();
    auto type =
        crossPromoObject ? DisplayAppTypeIDs::Instance().Find(crossPromoObject->displayApp) : std::nullopt;
    // `type` is empty if there is no cross-promotion object or its app isn't known. The tap is
    // then ignored.
    if (binding && type && surface.isClickable) binding->CrossPromoClicked(*type);
}

void GadsmeSceneObject::OnDestroy() {
    if (isOffered && BillboardKit::Exists()) BillboardKit::Current().Remove(surface);
}

void RegisterGadsmeSceneObject(TypeRegistry& types) {
    AddComponent<GadsmeSceneObject>(types, "Game.GadsmeSceneObject");
}

}  // namespace Game
