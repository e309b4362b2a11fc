#include "sdk/crosspromo/icons/IconSlots.h"

#include "platform/core/Clock.h"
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
    if (isWaiting && InitQueue.front() == this) LookForFirstIcon();
    if (!ad || !ad->IsReady()) return;
    if (image) image->SetPicture(ad->Tex());
    if (std::exchange(isLoading, false)) SetVisible(true);
}

/// If other slots show all games whose icons are downloaded so far, looks again after a second.
void InteractiveIconsUiSingleDisplay::LookForFirstIcon() {
    constexpr double Pause = 1;
    auto now = Clock::Current().UnscaledTime();
    auto service = Core::GetService<CrossPromoService>();
    if (now < nextSearch || !service || !service->IsAdAvailable<InteractiveIcon>()) return;
    if (auto first = service->GetAd<InteractiveIcon>()) return ShowNext(first);
    nextSearch = now + Pause;
}

void InteractiveIconsUiSingleDisplay::NextAd() {
    auto service = Core::GetService<CrossPromoService>();
    ShowNext(service ? service->GetAd<InteractiveIcon>() : nullptr);
}

/// Replaces the slot's icon by `next`, which may be null.
void InteractiveIconsUiSingleDisplay::ShowNext(std::shared_ptr<InteractiveIcon> next) {
    isWaiting = false;
    LeaveQueue();
    Unload();
    SetVisible(false);
    ad = std::move(next);
    isLoading = ad != nullptr;
    if (ad) ad->Show();
}

void InteractiveIconsUiSingleDisplay::Unload() {
    isLoading = false;
    if (auto last = std::exchange(ad, nullptr)) last->Destroy();
}

void InteractiveIconsUiSingleDisplay::Show() {
    forceHide = false;
    if (isWaiting) return;  // the icon appears as soon as there is one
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
