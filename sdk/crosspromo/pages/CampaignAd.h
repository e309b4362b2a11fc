#pragma once

#include "platform/core/Task.h"
#include "sdk/crosspromo/IAd.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// Base of the advertisements that show one campaign. Reports their clicks, and a single impression, to
/// CrossPromoService.
class CampaignAd : public IAd, public std::enable_shared_from_this<CampaignAd> {
public:
    std::shared_ptr<CrossPromo::DisplayedAdInfo> DisplayedAdInfo() const override {
        return std::make_shared<CrossPromo::DisplayedAdInfo>(currentlyDisplayedAdInfo);
    }
    void Click() override;
    void Destroy() override { isDestroyed = true; }
    void Impress() override;  ///< only the first call has an effect
    void AddTrackingParam(const std::string& key, const std::string& value) override;

    const std::string identifier;  ///< identifies the advertisement in the plug-in's events
    bool IsDestroyed() const { return isDestroyed; }
    using Kept = std::vector<std::shared_ptr<CampaignAd>>;
    /// Lets the controller keep the advertisement alive while the plug-in shows it, even if the game has
    /// dropped it. StopKeepingAlive() ends that.
    void KeepAlive() {
        if (auto kept = keeper.lock()) kept->push_back(shared_from_this());
    }
    void StopKeepingAlive() {
        if (auto kept = keeper.lock()) std::erase(*kept, shared_from_this());
    }
    std::weak_ptr<Kept> keeper;  ///< the controller's list, to which KeepAlive() adds this object

protected:
    CampaignAd(std::string identifier, CrossPromo::DisplayedAdInfo adInfo)
        : identifier(std::move(identifier)), currentlyDisplayedAdInfo(std::move(adInfo)) {}
    virtual AdUnit UnitOfThis() const = 0;
    /// True if an impression moves the controller's queue on to the next advertisement.
    virtual bool AdvancesQueue() const { return true; }
    /// If the advertisement is destroyed, reports an error and returns true.
    bool RefuseWhenDestroyed() const;

    CrossPromo::DisplayedAdInfo currentlyDisplayedAdInfo;
    bool isDestroyed = false, impressionTracked = false;

private:
    Task<> ReportClick();
};

/// The advertisements that a controller has given out and that still exist. The list has only weak
/// references: an advertisement is destroyed when the game drops it, except after CampaignAd::KeepAlive().
template <class T>
class AdRegistry {
public:
    void Add(const std::shared_ptr<T>& ad) {
        ad->keeper = kept;
        std::erase_if(ads, [](auto& one) { return one.expired(); });
        ads.push_back(ad);
    }
    std::shared_ptr<T> Find(const std::string& identifier) const {
        return FindIf([&](const T& ad) { return ad.identifier == identifier; });
    }
    template <class Condition>
    std::shared_ptr<T> FindIf(Condition condition) const {
        for (auto& one : ads) {
            auto ad = one.lock();
            if (ad && condition(*ad)) return ad;
        }
        return nullptr;
    }
    /// Removes the advertisement from the list and ends KeepAlive(). This destroys the advertisement, unless
    /// the game still refers to it.
    void Remove(const std::string& identifier) {
        auto ad = Find(identifier);
        if (!ad) return;
        std::erase_if(ads, [&](auto& one) { return one.lock() == ad; });
        ad->StopKeepingAlive();
        ad->keeper.reset();
    }

private:
    std::vector<std::weak_ptr<T>> ads;  ///< only a few, so they are searched one by one
    std::shared_ptr<CampaignAd::Kept> kept = std::make_shared<CampaignAd::Kept>();
};

/// Call this when a destroyed advertisement is used. Throws std::logic_error, or only logs it if the
/// configuration says so (see Exceptions).
void RefuseDisposedAd();

}  // namespace Veltrane::CrossPromo
