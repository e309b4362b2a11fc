/*
 * Carries out what the providers of the mediation library have in common: connecting to its
 * events, starting it, and keeping the current placement, result and expected revenue. Prepare()
 * connects the handlers, sets Preparing and calls PrepareInternal() once the library runs. Show()
 * prepares if necessary, creates a new result and calls ShowInternal(). From then on, the handlers
 * of the derived class drive the state. Initialize() must come first, because later steps use
 * configNode without checking it.
 */
#pragma once

#include <vector>

#include "platform/vendors/MediationKit.h"
#include "sdk/ads/IAdUnitProvider.h"
#include "sdk/ads/StateEventBase.h"
#include "sdk/ads/TypeLabel.h"
#include "sdk/ads/mediation/MediationConfigNode.h"
#include "sdk/ads/mediation/MediationUtils.h"
#include "sdk/log/Log.h"

namespace Veltrane::Advertisements::Mediation {

/// Base of the providers that get advertisements from the mediation library (MediationKit). The first
/// Prepare() of any of them starts the library.
template <class T>
class MediationProviderBase : public StateEventBase,
                              public IAdUnitProvider<T>,
                              public std::enable_shared_from_this<MediationProviderBase<T>> {
public:
    /// Throws if there is no MediationKit. The controller then leaves this provider out.
    void Initialize() override {
        configNode = MediationConfigNode::Current();
        // Called only for its exception.
        Kit();
    }
    // An empty list also marks the provider as stopped: a callback that still waits for the
    // library then does nothing, and the next Prepare() connects the handlers again.
    void Deinitialize() override { events.clear(); }

    std::shared_ptr<T> CurrentResult() override {
        // Events can come before the first Show(), so the handlers need a result even then.
        if (!currentResult) currentResult = CreateResult(currentPlacement);
        return currentResult;
    }
    double ExpectedRevenue() const override { return expectedRevenue; }

    void Prepare(const std::string& placement) override;
    void Show(const std::string& placement) override;

protected:
    virtual std::shared_ptr<T> CreateResult(const std::string& placement) = 0;
    virtual void PrepareInternal(const std::string& placement) = 0;
    virtual void ShowInternal(const std::string& placement) = 0;
    // Must call On() at least once. Prepare() takes an empty list of connections to mean that the
    // provider isn't running, and would not call PrepareInternal().
    virtual void BindEvents() = 0;

    static MediationKit& Kit() { return MediationKit::Current(); }
    /// Logs each event of the library and passes it to the handler, until Deinitialize() is called.
    template <class... Args, class Handler>
    void On(Signal<Args...>& event, const char* name, Handler handler) {
        events.emplace_back(event.Add([this, name, handler](Args... args) {
            // Joins the texts of all arguments in their order: a reward of 5 coins and an
            // advertisement give " 5 coins" and then the advertisement's text. The empty string at
            // the end lets this compile for events without arguments, too.
            LogMediation(std::string(" I got ") + name + (Describe(args) + ... + std::string()));
            handler(args...);
        }));
    }
    void LogMediation(const std::string& description) const {
        Log::Info(ClassNameOf(*this) + "[" + MediationUtils::MediationName + "]" + description);
    }
    void SetExpectedRevenue(const MediationKit::Ad& ad) {
        // If the library gives no revenue, the last known value is kept.
        if (ad.revenue) expectedRevenue = *ad.revenue;
    }
    void SetDynamicSegment(const MediationKit::Ad& ad, bool isInterstitial) const;

    std::string currentPlacement;
    std::shared_ptr<T> currentResult;
    std::shared_ptr<MediationConfigNode> configNode;

private:
    static std::string Describe(const MediationKit::Ad& ad) { return " " + ad.ToString(); }
    static std::string Describe(const MediationKit::Reward& reward) {
        return Format(" {0} {1}", reward.amount, reward.name);
    }
    static std::string Describe(const MediationKit::Error& error) {
        return Format(", code: {0}, description : {1}", error.code, error.description);
    }

    // In US dollars for one impression; 0 until the library has reported a revenue.
    double expectedRevenue = 0;
    std::vector<ScopedConnection> events;
};

template <class T>
void MediationProviderBase<T>::Prepare(const std::string& placement) {
    Log::InfoFormat("[{0}]: prepare starting (state {1})", ClassNameOf(*this), NameOf(State()));
    currentPlacement = placement;
    // Connected before the library starts, so that its first events aren't missed. The check keeps
    // repeated calls from connecting the handlers twice.
    if (events.empty()) BindEvents();
    // The first call must go on even if IsReady() is true. The banner provider always says so, and
    // would otherwise never start the library here.
    if (this->IsReady() && State() != AdState::PreInitialization) {
        return Log::InfoFormat("[{0}]: Prepare not starting (already in state {1})", ClassNameOf(*this),
                               NameOf(State()));
    }
    // Must be set before the call below. If the library already runs, PrepareInternal() is called
    // at once and may set Ready, which Preparing would then overwrite.
    SetState(AdState::Preparing);
    if (!MediationUtils::IsInitialized()) {
        Log::InfoFormat("[{0}]: Prepare first initializes {1} (state {2})", ClassNameOf(*this),
                        MediationUtils::MediationName, NameOf(State()));
    }
    // The callback may wait for a long time, so it holds a weak pointer and doesn't keep the
    // provider alive. This requires that the provider is owned by a shared_ptr: otherwise lock()
    // gives null and nothing is prepared.
    MediationUtils::EnsureMediationIsInitialized([self = this->weak_from_this(), placement] {
        auto provider = self.lock();
        if (provider && !provider->events.empty()) provider->PrepareInternal(placement);
    });
}

template <class T>
void MediationProviderBase<T>::Show(const std::string& placement) {
    Log::InfoFormat("[{0}]: {1} starting (state {2})", ClassNameOf(*this), "Show", NameOf(State()));
    // Doesn't wait until the advertisement is loaded. ShowInternal() has to cope with that: the
    // banner provider queues the request, while the others log it and call the library anyway.
    if (State() != AdState::Ready) Prepare(placement);
    // In the Ready state, an empty placement stands for the one given to the last Prepare().
    auto& shown = placement.empty() ? currentPlacement : placement;
    // Each request gets its own result, so flags such as WasClicked don't carry over. It is
    // created before ShowInternal(), because events raised during that call write to it.
    currentResult = CreateResult(shown);
    ShowInternal(shown);
}

template <class T>
void MediationProviderBase<T>::SetDynamicSegment(const MediationKit::Ad& ad, bool isInterstitial) const {
    constexpr double PerThousand = 1000;
    auto isWanted = isInterstitial ? configNode->interstitialDynamicSegmentation
                                   : configNode->rewardedDynamicSegmentation;
    if (!isWanted || !ad.revenue) return;
    // Thresholds are for 1000 impressions, but the library gives the revenue of one. Example:
    // 0.025 becomes 25, which is LowValuable in the default list, since 30 is the last threshold
    // that isn't below it.
    auto revenueOfThousand = *ad.revenue * PerThousand;
    Log::InfoFormat("[{0}]: {1} eCPM {2}", ClassNameOf(*this), "SetDynamicSegment", revenueOfThousand);
    auto segment = configNode->SegmentFor(revenueOfThousand);
    // The revenue is above all thresholds, or the list is empty. The library keeps the segment it
    // was last told.
    if (!segment) return;
    Kit().SetSegment(segment->segmentName);
    Log::InfoFormat("[{0}]: {1} {2}", ClassNameOf(*this), "SetDynamicSegment", segment->segmentName);
}

}  // namespace Veltrane::Advertisements::Mediation
