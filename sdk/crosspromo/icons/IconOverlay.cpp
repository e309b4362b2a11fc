#include "sdk/crosspromo/icons/IconOverlay.h"

#include "platform/canvas/Canvas.h"
#include "platform/core/Clock.h"
#include "platform/device/Screen.h"
#include "sdk/core/Core.h"
#include "sdk/crosspromo/CrossPromoService.h"

namespace Veltrane::CrossPromo {

void InteractiveIconsUiOverlay::Describe(TypeBuilder<InteractiveIconsUiOverlay>& type) {
    type.Field<&InteractiveIconsUiOverlay::showIconsOnStart>()
        .Field<&InteractiveIconsUiOverlay::overrideIconSizeInLayout>()
        .Field<&InteractiveIconsUiOverlay::iconSizeInMm>()
        .Field<&InteractiveIconsUiOverlay::iconLayoutDocument>()
        .Method("ShowAll", &InteractiveIconsUiOverlay::ShowAll)
        .Method("HideAll", &InteractiveIconsUiOverlay::HideAll)
        .Method("UnloadAll", &InteractiveIconsUiOverlay::UnloadAll);
}

void InteractiveIconsUiOverlay::OnEnable() {
    auto wasAwaited = isAwaited;
    ReadLayout();
    HideAll();
    Init.Raise();
    if (wasAwaited || !ads.empty()) ShowAll();
}

void InteractiveIconsUiOverlay::OnStart() {
    if (showIconsOnStart && ads.empty()) ShowAll();
}

void InteractiveIconsUiOverlay::ReadLayout() {
    auto& document = iconLayoutDocument ? *iconLayoutDocument : Owner();
    root = document.Find<ElementGroup>();
    if (!root) root = document.Add<ElementGroup>();
    icons.clear();
    for (auto image : document.FindAllBelow<Image>(true)) {
        if (image->Owner().Name() == IconClassname) icons.emplace_back(image);
    }
    if (!overrideIconSizeInLayout) return;
    Resize();
    screenChanges = Screen::Current().Changed.Add([this] { Resize(); });
}

void InteractiveIconsUiOverlay::Resize() {
    auto canvas = root ? Canvas::Around(root->Owner()) : nullptr;
    auto pixels = Screen::Current().dotsPerInch * iconSizeInMm / MmInInch;
    auto edge = pixels / (canvas ? canvas->PixelsPerUnit() : 1);
    for (auto& icon : icons) {
        if (icon) icon->Place().SetSize({edge, edge});
    }
}

void InteractiveIconsUiOverlay::ShowAll() {
    auto isLiving = [](auto& ad) { return ad && !ad->IsUnloaded(); };
    if (std::ranges::none_of(ads, isLiving)) ads.clear();
    isAwaited = true;
    isChanged = !ads.empty();
    nextSearch = 0;
}

void InteractiveIconsUiOverlay::HideAll() {
    isAwaited = false;
    if (!root) return;
    root->SetAlpha(0);
    root->SetBlocksTouches(false);
}

void InteractiveIconsUiOverlay::UnloadAll() {
    clicks.clear();
    for (auto& ad : std::exchange(ads, {})) {
        if (ad) ad->Destroy();
    }
    HideAll();
}

void InteractiveIconsUiOverlay::OnFrame() {
    if (!isAwaited) return;
    FillPlaces();
    auto isSettled = [](auto& ad) { return !ad || ad->IsUnloaded() || ad->IsReady(); };
    if (isChanged && std::ranges::all_of(ads, isSettled)) ShowLoaded();
}

/// Loads an icon for each place that has none yet. If there aren't enough icons, looks again after a second:
/// more may be downloaded by then.
void InteractiveIconsUiOverlay::FillPlaces() {
    constexpr double Pause = 1;
    auto now = Clock::Current().UnscaledTime();
    auto service = Core::GetService<CrossPromoService>();
    if (now < nextSearch || !service || !service->IsAdAvailable<InteractiveIcon>()) return;
    nextSearch = now + Pause;
    auto places = ads;
    places.resize(icons.size());
    auto found = service->GetAdsInBulk<InteractiveIcon>(std::ranges::count(places, nullptr));
    std::erase(found, nullptr);
    if (found.empty()) return;
    ads = std::move(places);
    isChanged = true;
    for (auto& ad : found) {
        *std::ranges::find(ads, nullptr) = ad;
        // One damaged file must not keep the other icons from being shown.
        ad->ShowFailed.Add([icon = ad.get()] { icon->Destroy(); });
        ad->Show();
    }
}

void InteractiveIconsUiOverlay::ShowLoaded() {
    isChanged = false;
    isAwaited = std::ranges::count(ads, nullptr) > 0;
    clicks.clear();
    bool isAnyShown = false;
    for (size_t i = 0; i < icons.size(); ++i) {
        if (!icons[i]) continue;
        auto ad = i < ads.size() ? ads[i] : nullptr;
        auto picture = ad ? ad->Tex() : nullptr;
        icons[i]->SetPicture(picture);
        icons[i]->SetEnabled(picture != nullptr);  // without a picture, it would be a white area
        if (!picture) continue;
        isAnyShown = true;
        auto& object = icons[i]->Owner();
        auto button = object.Find<Button>();
        if (!button) button = object.Add<Button>();
        clicks.emplace_back(button->Clicked.Add([ad] { ad->Click(); }));
    }
    if (!isAnyShown) return;
    root->SetAlpha(1);
    root->SetBlocksTouches(true);
}

void SafeArea::OnEnable() {
    if (auto graphic = Find<Graphic>()) graphic->SetFeelsTouches(false);
    // For languages that are read from right to left, the screen is mirrored. That must not move this
    // rectangle, because the notch stays where it is, but only the elements inside it.
    Rectangle::Of(Owner()).SetMirroring(false, true);
    screenChanges = Screen::Current().Changed.Add([this] { Fit(); });
    Fit();
}

void SafeArea::Fit() {
    auto& screen = Screen::Current();
    auto& safe = screen.SafeArea();
    auto size = screen.Size();
    auto& rectangle = Rectangle::Of(Owner());
    rectangle.SetAnchors({safe.x / size.x, safe.y / size.y}, {safe.Right() / size.x, safe.Top() / size.y});
    rectangle.SetOffsets({}, {});
}

void RegisterIconOverlay(TypeRegistry& types) {
    AddComponent<InteractiveIconsUiOverlay>(types, "Veltrane.CrossPromo.InteractiveIconsUiOverlay");
    AddComponent<SafeArea>(types, "Veltrane.CrossPromo.SafeArea");
}

}  // namespace Veltrane::CrossPromo
