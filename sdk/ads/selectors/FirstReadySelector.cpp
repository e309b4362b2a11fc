#include "sdk/ads/selectors/FirstReadySelector.h"

#include <algorithm>

#include "sdk/ads/PrepareAsync.h"

namespace Veltrane::Advertisements::Selectors {

Task<IAdProvider*> FirstReadyChoice::Select(AdProviders providers, std::string placement, bool /*immediate*/,
                                            CancellationToken token) {
    auto ready = std::ranges::find_if(providers, [](auto& provider) { return provider->IsReady(); });
    if (ready != providers.end()) co_return ready->get();

    std::vector<Task<IAdProvider*>> preparations;
    for (auto& provider : providers)
        preparations.push_back(AdvertisementsExtensions::PrepareAsync(provider, placement, token));
    while (!preparations.empty()) {
        auto first = co_await WhenAny(preparations);
        if (auto chosen = preparations[first].Result()) co_return chosen;
        preparations.erase(preparations.begin() + static_cast<ptrdiff_t>(first));
    }
    co_return nullptr;
}

}  // namespace Veltrane::Advertisements::Selectors
