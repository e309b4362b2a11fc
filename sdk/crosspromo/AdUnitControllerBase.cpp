/*
 * Sorts incoming campaigns into one queue per placement and answers questions about these queues.
 * SetWaterfallsData() fills them, requests the first files and then sets `isAvailable`; until
 * then, IsAdAvailableForPlacement() returns false. Both it and AdvanceQueue() go through
 * FindQueue(), so placements without a queue share the default one and its position.
 */
#include "sdk/crosspromo/AdUnitControllerBase.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/json/Exceptions.h"

namespace Veltrane::CrossPromo {

std::string AdUnitControllerBase::DefaultPlacement() const {
    return CrossPromoConfigNode::Current()->For(SupportedAdUnit()).defaultPlacementIdentifier;
}

AdQueue* AdUnitControllerBase::FindQueue(const std::string& placement) const {
    auto queue = queues.Find(placement);
    if (!queue) queue = queues.Find(DefaultPlacement());
    return queue ? queue->get() : nullptr;
}

void AdUnitControllerBase::SetWaterfallsData(const std::vector<WaterfallEntry>& entries) {
    auto& service = CrossPromoService::Current();
    for (auto& entry : entries) {
        auto& queue = queues[entry.targetPlacement];
        if (!queue) queue = std::make_shared<AdQueue>(service, entry.targetPlacement);
        auto ad = AdData::FromWaterfallEntry(entry);
        // An ad without current content is dropped, but its queue already exists. FindQueue() then
        // returns this queue, even if empty, and not the default one.
        if (ad->CurrentContent()) queue->Add(std::move(ad));
    }
    auto configuration = service.GetAdUnitConfiguration(SupportedAdUnit());
    // A negative setting counts as 0, because the cast to size_t below would turn -1 into a huge
    // number.
    auto inAdvance = configuration ? std::max(configuration->adsDownloadedInAdvance, 0) : 0;
    for (auto [placement, queue] : queues) {
        auto isOffline = placement == CrossPromoConfigNode::OfflineQueueName;
        // With 8 ads and a setting of 1, the offline queue still asks for 8.
        queue->StartDownloadingAssets(isOffline ? queue->Size() : static_cast<size_t>(inAdvance));
    }
    isAvailable = true;
}

bool AdUnitControllerBase::IsAdAvailableForPlacement(const std::string& placement) {
    auto queue = isAvailable ? FindQueue(placement) : nullptr;
    return queue && queue->IsNextAdAvailable(false, true);
}

void AdUnitControllerBase::AdvanceQueue(const std::string& placement) {
    if (placement.empty()) return Exceptions::Throw(ArgumentNullError("placement"));
    if (auto queue = FindQueue(placement)) queue->Advance();
}

void RegisterCrossPromoContracts(TypeRegistry& types) {
    types.Add<AdUnit>("Veltrane.CrossPromo.AdUnit");
    types.AddInterface<IAdUnitController>("Veltrane.CrossPromo.IAdUnitController");
    types.AddInterface<IClickTarget>("Veltrane.CrossPromo.IClickTarget");
    types.AddInterface<IImpressionTarget>("Veltrane.CrossPromo.IImpressionTarget");
    types.AddInterface<IWaterfallsSource>("Veltrane.CrossPromo.IWaterfallsSource");
}

}  // namespace Veltrane::CrossPromo
