#pragma once

#include "sdk/crosspromo/AdQueue.h"
#include "sdk/crosspromo/IAdUnitController.h"

namespace Veltrane::CrossPromo {

struct AdUnitConfiguration;

/// Base of the controllers that keep a queue of advertisements for each placement. A derived class creates
/// the object to show from the next ready element of a queue, for example:
///
///     std::shared_ptr<IAd> BannerController::GetAdForPlacement(const std::string& placement) {
///         auto queue = IsAvailable() ? FindQueue(placement) : nullptr;
///         auto ad = queue ? queue->GetNextReadyQueueElement(true, true) : nullptr;
///         return ad ? std::make_shared<Banner>(DisplayedAdInfo::FromAdData(ad, placement)) : nullptr;
///     }
class AdUnitControllerBase : public IAdUnitController {
public:
    bool IsAvailable() const override { return isAvailable; }
    void Initialize() override {}
    void Deinitialize() override {}
    std::shared_ptr<IAd> GetAdForPlacement(const std::string&) override { return nullptr; }
    void SetWaterfallsData(const std::vector<WaterfallEntry>& entries) override;
    bool IsAdAvailableForPlacement(const std::string& placement) override;
    void AdvanceQueue(const std::string& placement) override;

protected:
    virtual AdUnit SupportedAdUnit() const = 0;
    virtual std::string DefaultPlacement() const;  ///< from the ad unit's configuration

    /// Returns the queue of the placement, otherwise that of the default placement, or null if both are
    /// missing.
    AdQueue* FindQueue(const std::string& placement) const;

    OrderedMap<std::string, std::shared_ptr<AdQueue>> queues;

private:
    bool isAvailable = false;
};

}  // namespace Veltrane::CrossPromo
