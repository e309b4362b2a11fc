#include "sdk/ads/selectors/RazirSelector.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "sdk/ads/PrepareAsync.h"
#include "sdk/ads/TypeLabel.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/log/Log.h"

namespace Veltrane::Advertisements::Selectors {

using Configuration::RazirSelectorAdUnitConfig;
using Configuration::RazirSelectorConfigNode;

namespace {

constexpr double PerThousand = 1000;

ICrossPromoProvider* AsCrossPromo(const AdProvider& provider) {
    return dynamic_cast<ICrossPromoProvider*>(provider.get());
}

/// If the provider shows our own games, adds `reason` to the tracking of its next impression: it tells why
/// cross-promotion was chosen.
void TagIfCrossPromo(const AdProvider& provider, const char* reason) {
    if (auto crossPromo = AsCrossPromo(provider)) crossPromo->AddTrackingParameter("af_sub3", reason);
}

}  // namespace

template <class... Args>
void RazirChoice::LogInfo(std::string_view text, const Args&... args) const {
    Log::Info([&] {
        auto time = Format("Time since startup {0:F3}s", Clock::Current().RealTime());
        return logPreamble + " " + Format(text, time, args...);
    });
}

RazirChoice::RazirChoice(const Type& unit)
    : logPreamble("[RazirSelector:" + AdUnitNameOf(unit) + "]"),
      configNode(Core::Config ? Core::Config->GetConfigNode<RazirSelectorConfigNode>()
                              : std::make_shared<RazirSelectorConfigNode>()),
      unit(unit),
      importer(unit),
      adUnitConfig(configNode->RecordOf(unit)) {
    if (configNode->importFirebaseConfig) importer.ImportConfig(*configNode);
    if (adUnitConfig) return;
    Log::Info("[RazirSelector] No configuration found for " + unit.Name() + ", creating default");
    adUnitConfig = std::make_shared<RazirSelectorAdUnitConfig>();
}

Task<IAdProvider*> RazirChoice::Select(AdProviders providers, std::string placement, bool immediate,
                                       CancellationToken token) {
    if (providers.empty()) {
        LogInfo("No providers found, returning null.");
        co_return nullptr;
    }
    LogInfo("Selecting from {1} providers, {0}", providers.size());
    AdProvider mediation, crossPromo;
    for (auto& provider : providers) {
        auto& kind = AsCrossPromo(provider) ? crossPromo : mediation;
        if (!kind) kind = provider;
    }
    if (!mediation || !crossPromo) {  // one kind of provider is missing, so there is no choice
        Log::WarningFormat("{0} No {1} provider found for result {2}", logPreamble,
                           mediation ? "cross promo" : "mediation", unit.Name());
        auto only = mediation ? mediation : crossPromo;
        auto chosen = co_await AdvertisementsExtensions::PrepareAsync(only, placement, token);
        co_return chosen;
    }

    if (adUnitConfig->cpAdInterval == RazirSelectorAdUnitConfig::Never) {
        for (int32_t i = 0; i < adUnitConfig->retryCount && !token.IsCancelled(); ++i) {
            auto isReady = co_await PrepareOrTimeout(mediation, placement, token);
            if (isReady) co_return mediation.get();
        }
        LogInfo(
            "Cross-Promo interval is set to -1, but we failed to prepare non-crosspromo after {1} retries. ",
            adUnitConfig->retryCount);
    }

    auto order = Decide(mediation, crossPromo);
    // Starts loading the advertisement at once, while remote settings may still be on their way.
    RunLogged([&] { order.selected->Prepare(placement); }, "Error in a preparation: ");
    co_await WaitForRemoteSettings(token);
    if (adUnitConfig->cpAdInterval == RazirSelectorAdUnitConfig::Never) {
        auto chosen = co_await SelectMediation(order.selected, placement, immediate, token);
        co_return chosen;
    }

    auto expected = order.selected->ExpectedRevenue() * PerThousand;
    if (adUnitConfig->revenueThreshold > 0) {
        LogInfo("Ad expected revenue (cpm) is {1}, compared to set revenue threshold {2}.", expected,
                adUnitConfig->revenueThreshold);
    }
    if (order.selected == mediation && expected < adUnitConfig->revenueThreshold) {
        LogInfo(
            "Ad expected revenue (cpm) is below revenue threshold for {1}, it will now fallback to another "
            "provider.",
            ClassNameOf(*mediation));
        auto isReady = co_await PrepareOrTimeout(order.fallback, placement, token);
        if (isReady) {
            TagIfCrossPromo(order.fallback, "ecpm-fill");
            co_return order.fallback.get();
        }
    }
    Tag(order);
    if (immediate) {
        if (order.selected->IsReady()) co_return order.selected.get();
        if (order.fallback->IsReady()) {
            LogInfo(
                "Immediate call is true, and fallback provider is ready, returning fallback provider: {0}");
            co_return order.fallback.get();
        }
        LogInfo(
            "Immediate call is true, but fallback provider is not ready, "
            "proceeding with normal procedure: {0}");
    }
    auto chosen = co_await SelectInCycles(order, placement, immediate, token);
    co_return chosen;
}

RazirChoice::Order RazirChoice::Decide(const AdProvider& mediation, const AdProvider& crossPromo) const {
    auto& config = *adUnitConfig;
    auto isAllowed = config.crossPromoMaxNumber < 1 || crossPromoAdCounter < config.crossPromoMaxNumber;
    auto isNoFillOnly = config.cpAdInterval == RazirSelectorAdUnitConfig::FallbackOnly;
    auto isItsTurn = !isNoFillOnly && config.cpAdInterval != RazirSelectorAdUnitConfig::Never &&
                     nonCrossPromoAdCounter >= config.cpAdInterval;
    if (isItsTurn && isAllowed) return {crossPromo, mediation, true, isAllowed, isNoFillOnly};
    return {mediation, crossPromo, false, isAllowed, isNoFillOnly};
}

void RazirChoice::Tag(const Order& order) const {
    if (!firstNonCpFired && order.isCrossPromoFirst) return TagIfCrossPromo(order.selected, "pre-fill");
    auto isNoFill = firstNonCpFired && order.isNoFillOnly && !order.isCrossPromoFirst;
    TagIfCrossPromo(order.isCrossPromoFirst ? order.selected : order.fallback,
                    isNoFill ? "no-fill" : "internal-fill");
}

Task<> RazirChoice::WaitForRemoteSettings(CancellationToken token) {
    auto now = [] { return Clock::Current().RealTime(); };
    if (!waitsUntil) waitsUntil = now() + configNode->firebaseConfigWaitTimeoutMs / 1000.0;
    while (now() < *waitsUntil && !token.IsCancelled() && importer.IsWaitingForFirebaseConfig())
        co_await NextTurn();
}

/// The choice when cross-promotion is switched off: always mediation, even if it fails to prepare.
Task<IAdProvider*> RazirChoice::SelectMediation(AdProvider mediation, std::string placement, bool immediate,
                                                CancellationToken token) const {
    LogInfo("CrossPromo is disabled {0}");
    for (int32_t cycle = 1; cycle <= adUnitConfig->retryCount; ++cycle) {
        if (token.IsCancelled()) {
            LogInfo("Cancellation requested, returning null {0}");
            co_return nullptr;
        }
        LogInfo(
            "(CrossPromo is disabled)  starting cycle {1} of {2} preferred provider is {3} {0} immediate={4}",
            cycle, adUnitConfig->retryCount, ClassNameOf(*mediation), immediate);
        auto isReady = co_await PrepareOrTimeout(mediation, placement, token);
        if (isReady) co_return mediation.get();
    }
    LogInfo(
        "(CrossPromo is disabled) Prepare has failed, but we still return mediation, "
        "as Cross-Promo is disbled {0}");
    co_return mediation.get();
}

Task<IAdProvider*> RazirChoice::SelectInCycles(Order order, std::string placement, bool immediate,
                                               CancellationToken token) const {
    for (int32_t cycle = 1; cycle <= adUnitConfig->retryCount; ++cycle) {
        if (token.IsCancelled()) {
            LogInfo("Cancellation requested, returning null {0}");
            co_return nullptr;
        }
        LogInfo("starting cycle {1} of {2} preferred provider is {3} {0} immediate={4}", cycle,
                adUnitConfig->retryCount, ClassNameOf(*order.selected), immediate);
        auto isReady = co_await PrepareOrTimeout(order.selected, placement, token);
        if (isReady) {
            auto cap = dynamic_cast<IPlacementCap*>(order.selected.get());
            if (!cap || !cap->IsCapped(placement)) co_return order.selected.get();
            LogInfo("Mediation cap reached for {1}, trying callback", ClassNameOf(*order.selected));
            auto isOtherReady = co_await PrepareOrTimeout(order.fallback, placement, token);
            co_return (isOtherReady ? order.fallback : order.selected).get();
        }
        LogInfo("Selected provider was not ready, {0}, trying fallback provider");
        if (order.isCrossPromoAllowed || order.isCrossPromoFirst) {
            LogInfo(
                "conditions crossPromoMaxImpressionsNotReached={1} crossPromoPossibleFirst={2} "
                "firstNonCpFired={3} fallbackProvider == nonCrossPromo {4}",
                order.isCrossPromoAllowed, true, firstNonCpFired, order.isCrossPromoFirst);
            auto isOtherReady = co_await PrepareOrTimeout(order.fallback, placement, token);
            if (isOtherReady) {
                LogInfo("Selector returns fallback provider {0}, fallback provider ready: {1}.",
                        isOtherReady);
                co_return order.fallback.get();
            }
        }
        co_await Delay(static_cast<float>(configNode->waitBeforeRetry) / 1000, token);
    }
    LogInfo("Selector failed to find a provider after {1} retries, {0}", adUnitConfig->retryCount);
    co_return nullptr;
}

Task<bool> RazirChoice::PrepareOrTimeout(AdProvider provider, std::string placement,
                                         CancellationToken token) const {
    if (token.IsCancelled()) {
        LogInfo("Cancellation requested");
        co_return false;
    }
    auto preparation = AdvertisementsExtensions::PrepareAsync(provider, placement, token);
    if (!preparation.IsDone()) {
        std::vector<Task<>> ends;
        TaskSource<> prepared;
        preparation.WhenDone([prepared] { prepared.Succeed(); });
        ends.push_back(prepared.Task());
        ends.push_back(Delay(static_cast<float>(adUnitConfig->mediationTimeout) / 1000, token));
        co_await WhenAny(ends);
    }
    if (!preparation.IsDone()) {
        LogInfo("PrepareOrTimeout: Timeout occured after {1} ms for {2} isReady={3}, provider task {4} ",
                adUnitConfig->mediationTimeout, ClassNameOf(*provider), provider->IsReady(), "running");
        co_return false;
    }
    preparation.Result();  // throws TaskCancelled when the program ends
    co_return !token.IsCancelled() && provider->IsReady();
}

void RazirChoice::OnFinished(const IAdResult& result) {
    LogInfo("Selector got Finished signal, result was success: {1}, {0}", result.WasSuccess);
    if (!result.WasSuccess) return;
    if (result.ProviderType && result.ProviderType->IsAssignableTo(TypeOf<ICrossPromoProvider>())) {
        ++crossPromoAdCounter;
        nonCrossPromoAdCounter = 0;
        LogInfo(" Selector discovered successful Cross-Promo impression (total of {1})", crossPromoAdCounter);
        return;
    }
    ++nonCrossPromoAdCounter;
    if (std::exchange(firstNonCpFired, true)) return;
    LogInfo("Selector discovered first successful non-Cross-Promo impression (nr {1})",
            nonCrossPromoAdCounter);
}

}  // namespace Veltrane::Advertisements::Selectors
