#include "sdk/ads/selectors/FirstReadySelector.h"

#include <algorithm>

#include "sdk/ads/PrepareAsync.h"

namespace Veltrane::Advertisements::Selectors {

Task<IAdProvider*> FirstReadyChoice::Select(AdProviders providers, std::string placement, bool /*immediate*/,
                                            CancellationToken token) {
    auto ready = std::ranges::find_if(providers, [](auto& provider) { return provider->IsReady(); });
    if (ready != providers.end()) co_return ready->get();

    std::vector<Task<bool>> preparations;
    for (auto& provider : providers) preparations.push_back(PrepareAsync(provider, placement, token));
    while (!preparations.empty()) {
        auto first = static_cast<ptrdiff_t>(co_await WhenAny(preparations));
        if (preparations[static_cast<size_t>(first)].Result())
            co_return providers[static_cast<size_t>(first)].get();
        preparations.erase(preparations.begin() + first);
        providers.erase(providers.begin() + first);
    }
    co_return nullptr;
}

}  // namespace Veltrane::Advertisements::Selectors
