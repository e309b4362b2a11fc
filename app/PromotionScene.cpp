#include "app/PromotionScene.h"

#include "platform/core/EngineLog.h"
#include "platform/core/TypeSource.h"
#include "sdk/core/Core.h"

using namespace platform;
using namespace Veltrane::CrossPromo;

void PromotionKeys::Describe(TypeBuilder<PromotionKeys>& type) {
    type.Method("Banner", &PromotionKeys::Banner)
        .Method("Interstitial", &PromotionKeys::Interstitial)
        .Method("Rewarded", &PromotionKeys::Rewarded)
        .Method("MoreGames", &PromotionKeys::MoreGames);
}

std::shared_ptr<IAd> PromotionKeys::Show(AdUnit unit) {
    auto service = Core::GetService<CrossPromoService>();
    auto ad = service ? service->GetAd(unit) : nullptr;
    if (ad) {
        ad->Show();
    } else {
        EngineLog::Warning("There is no campaign for " + ToText(unit) + ". Does ./serve --campaigns run?");
    }
    return ad;
}

void PromotionKeys::Banner() {
    if (banner) return HideBanner();
    banner = Show(AdUnit::Banner);
}

void PromotionKeys::HideBanner() {
    if (auto shown = std::exchange(banner, nullptr)) shown->Destroy();
}

void RegisterPromotionKeys(TypeRegistry& types) { AddComponent<PromotionKeys>(types, "Start.PromotionKeys"); }
