#include "sdk/ads/selectors/CrossPromoSelectors.h"

#include <algorithm>

#include "sdk/ads/PrepareAsync.h"
#include "sdk/log/Log.h"

namespace Veltrane::Advertisements::Selectors {

Task<IAdProvider*> FavouriteChoice::Select(AdProviders providers, std::string placement, bool immediate,
                                           CancellationToken token) {
    auto favourite = std::ranges::find_if(providers, [&](auto& provider) {
        return (dynamic_cast<ICrossPromoProvider*>(provider.get()) != nullptr) == favoursCrossPromo;
    });
    if (favourite != providers.end()) {
        auto chosen = co_await AdvertisementsExtensions::PrepareAsync(*favourite, placement, token);
        if (chosen) co_return chosen;
        if (favoursCrossPromo) {
            Log::Info(
                "[Advertisements:CrossPromoFirstSelector] CrossPromo provider was not ready, falling back to "
                "default provider.");
        }
    }
    auto chosen = co_await others.Select(std::move(providers), placement, immediate, token);
    co_return chosen;
}

}  // namespace Veltrane::Advertisements::Selectors
