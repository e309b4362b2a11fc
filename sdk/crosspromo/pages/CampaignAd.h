#pragma once

#include "platform/core/Task.h"
#include "sdk/crosspromo/IAd.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// What all advertisements have in common that show the files of one campaign: they count once, and tell the
/// service of clicks.
class CampaignAd : public IAd, public std::enable_shared_from_this<CampaignAd> {
public:
    std::shared_ptr<CrossPromo::DisplayedAdInfo> DisplayedAdInfo() const override {
        return std::make_shared<CrossPromo::DisplayedAdInfo>(currentlyDisplayedAdInfo);
    }
    void Click() override;
    void Destroy() override { isDestroyed = true; }
    void Impress() override;  ///< once
    void AddTrackingParam(const std::string& key, const std::string& value) override;

    const std::string identifier;
    bool IsDestroyed() const { return isDestroyed; }
    using Kept = std::vector<std::shared_ptr<CampaignAd>>;
    /// While somebody outside the program shows it, its controller keeps it, whoever else holds it.
    void StayWhileShown() {
        if (auto kept = keeper.lock()) kept->push_back(shared_from_this());
    }
    void StopStaying() {
        if (auto kept = keeper.lock()) std::erase(*kept, shared_from_this());
    }
    std::weak_ptr<Kept> keeper;  ///< none: nobody would hear of its end

protected:
    CampaignAd(std::string identifier, CrossPromo::DisplayedAdInfo adInfo)
        : identifier(std::move(identifier)), currentlyDisplayedAdInfo(std::move(adInfo)) {}
    virtual AdUnit UnitOfThis() const = 0;
    /// An impression makes room for the next one in the queue.
    virtual bool AdvancesQueue() const { return true; }
    /// A wrong call; false when it may go on.
    bool RefuseWhenDestroyed() const;

    CrossPromo::DisplayedAdInfo currentlyDisplayedAdInfo;
    bool isDestroyed = false, impressionTracked = false;

private:
    Task<> ReportClick();
};

/// Those of one controller, by their identifiers. One that nobody shows or holds any more is forgotten.
template <class T>
class LivingAds {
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
    /// It may end with that.
    void Remove(const std::string& identifier) {
        auto ad = Find(identifier);
        if (!ad) return;
        std::erase_if(ads, [&](auto& one) { return one.lock() == ad; });
        ad->StopStaying();
        ad->keeper.reset();
    }

private:
    std::vector<std::weak_ptr<T>> ads;  ///< a handful
    std::shared_ptr<CampaignAd::Kept> kept = std::make_shared<CampaignAd::Kept>();
};

/// The wrong call that all of them refuse.
void RefuseDisposedAd();

}  // namespace Veltrane::CrossPromo
