#include "sdk/crosspromo/icons/IconSlots.h"

#include "sdk/core/Core.h"
#include "sdk/crosspromo/CrossPromoService.h"

namespace Veltrane::CrossPromo {
namespace {

void Open(const Ref<ElementGroup>& group, bool isOpen) {
    if (!group) return;
    group->SetAlpha(isOpen ? 1 : 0);
    group->SetBlocksTouches(isOpen);
}

}  // namespace

void InteractiveIconsUiSingleDisplay::Describe(TypeBuilder<InteractiveIconsUiSingleDisplay>& type) {
    type.Field<&InteractiveIconsUiSingleDisplay::loadAdAtStart>()
        .Field<&InteractiveIconsUiSingleDisplay::priority>()
        .Field<&InteractiveIconsUiSingleDisplay::image>()
        .Field<&InteractiveIconsUiSingleDisplay::canvasGroup>()
        .Method("Show", &InteractiveIconsUiSingleDisplay::Show)
        .Method("Hide", &InteractiveIconsUiSingleDisplay::Hide)
        .Method("NextAd", &InteractiveIconsUiSingleDisplay::NextAd)
        .Method("Unload", &InteractiveIconsUiSingleDisplay::Unload);
}

void InteractiveIconsUiSingleDisplay::OnEnable() {
    if (!std::exchange(hasStarted, true)) isWaiting = loadAdAtStart;
    if (!isWaiting) return;
    auto place = std::ranges::upper_bound(InitQueue, priority, {}, [](auto slot) { return slot->priority; });
    InitQueue.insert(place, this);
}

void InteractiveIconsUiSingleDisplay::OnFrame() {
    if (isWaiting && InitQueue.front() == this) {
        auto service = Core::GetService<CrossPromoService>();
        if (service && service->IsAdAvailable<InteractiveIcon>()) NextAd();
    }
    if (!ad || !ad->IsReady()) return;
    if (image) image->SetPicture(ad->Tex());
    if (std::exchange(isLoading, false)) SetVisible(true);
}

void InteractiveIconsUiSingleDisplay::NextAd() {
    isWaiting = false;
    LeaveQueue();
    auto service = Core::GetService<CrossPromoService>();
    auto next = service ? service->GetAd<InteractiveIcon>() : nullptr;
    Unload();
    SetVisible(false);
    ad = next;
    isLoading = ad != nullptr;
    if (ad) ad->Show();
}

void InteractiveIconsUiSingleDisplay::Unload() {
    isLoading = false;
    if (auto last = std::exchange(ad, nullptr)) last->Destroy();
}

void InteractiveIconsUiSingleDisplay::Show() {
    forceHide = false;
    if (!ad || !ad->IsVisible()) return NextAd();
    SetVisible(true);
}

void InteractiveIconsUiSingleDisplay::Hide() {
    forceHide = true;
    SetVisible(false);
}

void InteractiveIconsUiSingleDisplay::OnPointerClick(PointerEvent&) {
    if (ad) ad->Click();
    NextAd();
}

void InteractiveIconsUiSingleDisplay::SetVisible(bool visible) {
    isVisible = visible && !forceHide;
    Open(canvasGroup, isVisible);
    (isVisible ? Shown : Hidden).Raise(*this);
}

void IconContainer::Describe(TypeBuilder<IconContainer>& type) { type.Field<&IconContainer::canvasGroup>(); }

void IconContainer::OnEnable() {
    Icons.clear();
    for (auto icon : Owner().FindAllBelow<InteractiveIconsUiSingleDisplay>(true)) {
        Icons.emplace_back(icon);
        changes.emplace_back(icon->Shown.Add([this](auto&) { Follow(); }));
        changes.emplace_back(icon->Hidden.Add([this](auto&) { Follow(); }));
    }
    Follow();
}

void IconContainer::Follow() {
    Open(canvasGroup, std::ranges::any_of(Icons, [](auto& icon) { return icon && icon->IsVisible(); }));
}

void RegisterIconSlots(TypeRegistry& types) {
    AddComponent<InteractiveIconsUiSingleDisplay>(types,
                                                  "Veltrane.CrossPromo.InteractiveIconsUiSingleDisplay");
    AddComponent<IconContainer>(types, "Veltrane.CrossPromo.IconContainer");
}

}  // namespace Veltrane::CrossPromo
