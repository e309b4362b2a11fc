#include "sdk/crosspromo/waterfall/CrossPromoWaterfallSource.h"

#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"
#include "platform/device/Device.h"
#include "sdk/core/Core.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/crosspromo/NetworkHandler.h"
#include "sdk/crosspromo/waterfall/CrossPromoWaterfallSourceConfigNode.h"
#include "sdk/crosspromo/waterfall/CrossPromoWaterfallSourceUtils.h"
#include "sdk/crosspromo/waterfall/SignRecords.h"
#include "sdk/crosspromo/waterfall/WaterfallEntryConversion.h"
#include "sdk/crosspromo/waterfall/WaterfallQuery.h"
#include "sdk/host/ApplicationMetadataService.h"
#include "sdk/log/Log.h"
#include "sdk/services/IAdvertisingIdService.h"
#include "sdk/util/FileUtility.h"

namespace Veltrane::CrossPromo::WaterfallSource {

using Privacy::ConsentStatus;
using Privacy::ConsentType;
using Utility::FileUtility;
using Utility::TargetDirectory;

namespace {

std::string CacheFileOf(const std::string& queueName) {
    return "cross-promo-" + queueName + "-cached-response.json";
}

ConsentStatus StatusOfIdentifier(const Privacy::IConsentService& consent) {
    auto consents = consent.GetConsents(ConsentType::AdvertisingIdentifier);
    return consents.empty() ? ConsentStatus::Unknown : consents.front().Status;
}

}  // namespace

// Start, and consent to the use of the advertising identifier

void CrossPromoWaterfallSource::Initialize(GetController getAdController) {
    moreGamesWaterfallSource = std::make_shared<MoreGamesWaterfallSource>();
    GetAdController = std::move(getAdController);
    configNode = CrossPromoWaterfallSourceConfigNode::Current();
    advertisingId = CrossPromoService::NoAdvertisingId;
    auto metadata = Core::GetService<Metadata::IApplicationMetadataService>();
    appId = metadata ? metadata->StoreApplicationIdentifier() : "";
    if (appId.empty()) appId = Device::Current().program.packageId;

    auto consent = Core::GetService<Privacy::IConsentService>();
    auto identifiers = Core::GetService<AdvertisingId::IAdvertisingIdService>();
    if (consent && identifiers) {
        // Only asks for the identifier because the answer also tells whether the user consents. The consent
        // service then has this status, and StatusOfIdentifier() returns it.
        identifiers->GetAdvertisingIdInfoAsync().Detach();
        return FollowConsent(*consent);
    }
    Log::WarningFormat(
        "{0} Consent Service implementation is not available in project. App might be liable for using IDFA "
        "w/o consent.",
        LogPreamble);
    GetIdfaAndRequestAds().Detach();
}

void CrossPromoWaterfallSource::FollowConsent(Privacy::IConsentService& consent) {
    consentChanged = consent.ConsentChanged.Add([this, &consent](ConsentType type) {
        if (type == ConsentType::AdvertisingIdentifier) ProcessConsentStatus(StatusOfIdentifier(consent));
    });
    ProcessConsentStatus(StatusOfIdentifier(consent));
}

void CrossPromoWaterfallSource::Deinitialize() {
    consentChanged.Disconnect();
    GetAdController = nullptr;
    configNode = nullptr;
}

void CrossPromoWaterfallSource::ProcessConsentStatus(ConsentStatus status) {
    if (lastConsentStatus == status) {
        return Log::InfoFormat("{0} consent status not actually changed", LogPreamble);
    }
    lastConsentStatus = status;
    Log::InfoFormat("{0} Processing consent status change, new status is {1}.", LogPreamble, ToText(status));
    if (status != ConsentStatus::Granted) {
        advertisingId = CrossPromoService::NoAdvertisingId;
        CrossPromoService::Current().ForgetAdvertisingId();
    }
    switch (status) {
        case ConsentStatus::Unknown:
            return Log::InfoFormat(
                "{0} Ads will not be initialized yet. Waiting for advertising identifier consent "
                "resolution...",
                LogPreamble);
        case ConsentStatus::Granted:
            return GetIdfaAndRequestAds().Detach();
        case ConsentStatus::Unavailable:
            Log::WarningFormat(
                "{0} Advertising identifier consent is unavailable. Ads will be initialized without "
                "advertising identifier.",
                LogPreamble);
            break;
        case ConsentStatus::Denied:
            break;
    }
    QueryServiceForAds();
}

Task<> CrossPromoWaterfallSource::GetIdfaAndRequestAds() {
    auto self = shared_from_this();
    try {
        auto identifier = co_await CrossPromoService::Current().GetAdvertisingId();
        auto isWithdrawn = lastConsentStatus && lastConsentStatus != ConsentStatus::Granted;
        if (isWithdrawn) {  // the user withdrew the consent during GetAdvertisingId()
            CrossPromoService::Current().ForgetAdvertisingId();
            co_return;
        }
        advertisingId = identifier;
    } catch (const TaskCancelled&) {
        co_return;
    } catch (const std::exception& error) {
        Log::ErrorFormat("{0} Error fetching Advertising Identifier. {1}.", LogPreamble, error.what());
        co_return;
    }
    QueryServiceForAds();
}

// Queries to the campaign server

void CrossPromoWaterfallSource::QueryServiceForAds() {
    Log::InfoFormat("{0} Querying service for ads ", LogPreamble);
    if (appId.empty()) {
        return Log::WarningFormat("{0} App Id is not set . Won't query service for ads.", LogPreamble);
    }
    if (!configNode) return;
    if (configNode->queryForEmbeddedSquare || configNode->queryForInterstitials ||
        configNode->queryForRewarded || configNode->queryForInteractiveIcons) {
        PrepareQueueByName("default", false);
    }
    if (configNode->queryForMoreGames) moreGamesWaterfallSource->QueryForMoreGames(appId, advertisingId);
}

void CrossPromoWaterfallSource::PrepareQueueByName(const std::string& queueName, bool cache) {
    QueryForAdUnitsQueue(queueName, cache).Detach();
}

Task<> CrossPromoWaterfallSource::QueryForAdUnitsQueue(std::string queueName, bool cache) {
    auto self = shared_from_this();
    auto adUnits = configNode ? configNode->GetSupportedAdUnits() : std::vector<std::string>();
    if (adUnits.empty()) {
        Log::WarningFormat("{0} No ad units are supported. Please check the configuration.", LogPreamble);
        co_return;
    }
    auto query = MakeQuery(appId, advertisingId);
    query.queueName = queueName;
    query.osVersion = Device::Current().facts.system;
    query.adUnits = std::move(adUnits);
    Log::InfoFormat("{0} Querying for ad units, queueName: {1}.", LogPreamble, queueName);
    auto handler = NetworkHandler::Create();
    auto text = co_await handler->SendJsonPostAsync(configNode->ServiceUrl(), configNode->QueueApiRoute,
                                                    query, LogPreamble, cache);
    auto isRead = text && ProcessQueueResponse(queueName, *text);
    if (!cache) co_return;
    // A valid answer replaces the stored one. Without a valid answer, the stored one is used.
    if (isRead) {
        FileUtility::WriteTextFileAsync(CacheFileOf(queueName), *text, TargetDirectory::PersistentDataPath);
    } else if (auto kept =
                   FileUtility::ReadTextFile(CacheFileOf(queueName), TargetDirectory::PersistentDataPath)) {
        ProcessQueueResponse(queueName, *kept);
    }
}

// Answers of the campaign server

bool CrossPromoWaterfallSource::ProcessQueueResponse(const std::string& queueName, const std::string& text) {
    using namespace Serialization;
    CrossPromoWaterfallResponse response;
    try {
        JsonDocument document(text);
        if (document.Root().Kind() != JsonObjectType::Object) {
            Log::InfoFormat("{0} Queue response was successful, but the response body is null!", LogPreamble);
            lastResponses[queueName] = {};
            return false;
        }
        JsonDeserializer::ReadInto(TypeOf<CrossPromoWaterfallResponse>(), &response, document,
                                   StringNullTreatment::Default);
    } catch (const std::exception& error) {
        Log::ErrorFormat("{0} Exception occured while querying for ads. Exception: {1}.", LogPreamble,
                         error.what());
        return false;
    }
    if (response.productId != appId) {
        Log::WarningFormat(
            "{0} Queue response has a different app id than queried!. Queried: `{1}` Got: `{2}`", LogPreamble,
            appId, response.productId);
    }
    if (!configNode) {
        Log::WarningFormat(
            "{0} Service has been de-initialized before the response has arrived from the server, therefore "
            "it cannot be processed.",
            LogPreamble);
        return true;
    }
    for (auto unit : {AdUnit::Banner, AdUnit::EmbeddedSquare, AdUnit::InteractiveIcon, AdUnit::Interstitial,
                      AdUnit::Rewarded}) {
        if (!configNode->IsQueried(unit)) continue;
        auto queue = CrossPromoWaterfallSourceUtils::GetQueueForAdUnit(response, unit);
        if (queue && !queue->queue.empty()) {
            ProcessResponse(*queue, unit, response.waterfallId, queueName);
        } else {
            Log::WarningFormat("{0} No Fill. Response for {1} was successful, but the queue is empty.",
                               LogPreamble, ToText(unit));
        }
    }
    lastResponses[queueName] = std::move(response);
    isInitialized = true;
    return true;
}

void CrossPromoWaterfallSource::ProcessResponse(const CrossPromoQueue& queue, AdUnit adUnit,
                                                const std::string& campaignId, const std::string& queueName) {
    Log::InfoFormat("{0} processing {1} response {2} count.", LogPreamble, ToText(adUnit),
                    queue.queue.size());
    auto controller = GetAdController ? GetAdController(adUnit) : nullptr;
    if (!controller) {
        return Log::ErrorFormat("{0} Could not communicate with Ad Controller to set waterfalls data",
                                LogPreamble);
    }
    ItemOrigin origin{adUnit, campaignId, queueName, configNode->bannerHtmlContainer};
    std::vector<WaterfallEntry> entries;
    for (auto& item : queue.queue) {
        if (!item) {
            Log::WarningFormat("{0} Malformed ad during processing. Queue returned missing element.",
                               LogPreamble);
        } else if (auto entry = ConvertToWaterfallEntry(*item, origin)) {
            entries.push_back(std::move(*entry));
        }
    }
    Log::InfoFormat("{0} {1} processing queue of items {2} found {3} waterfall items.", LogPreamble,
                    ToText(adUnit), queue.queue.size(), entries.size());
    controller->SetWaterfallsData(entries);
}

// Data for the "more games" page and for the selection of advertisements

void CrossPromoWaterfallSource::AttachMoreGamesController(IMoreGamesController* controller) {
    if (moreGamesWaterfallSource) moreGamesWaterfallSource->AttachController(controller);
}

Task<std::shared_ptr<IAdSignature>> CrossPromoWaterfallSource::GetSkAdNetworkSignatureAsync(
    const std::string&, AdUnit, uint16_t) {
    TaskSource<std::shared_ptr<IAdSignature>> signature;
    signature.Succeed(std::make_shared<SignResponse>());
    return signature.Task();
}

Task<std::optional<SelectorData>> CrossPromoWaterfallSource::GetPatternSelectorDataAsync(
    AdUnit adUnit, std::string queueName, CancellationToken token, std::optional<float> timeout) {
    constexpr float DefaultTimeout = 30, Pause = 0.1f;
    auto self = shared_from_this();
    auto end = Clock::Current().RealTime() + timeout.value_or(DefaultTimeout);
    while (!lastResponses.Contains(queueName)) {
        auto hasTimedOut = Clock::Current().RealTime() >= end;
        if (hasTimedOut) {
            Log::InfoFormat("{0} Timeout waiting for selector data for queue {1}", LogPreamble, queueName);
            co_return std::nullopt;
        }
        if (token.IsCancelled() || !configNode) {
            Log::InfoFormat("{0} Cancellation requested, stopping waiting for selector data.", LogPreamble);
            co_return std::nullopt;
        }
        co_await Delay(Pause);
    }
    auto queue = CrossPromoWaterfallSourceUtils::GetQueueForAdUnit(*lastResponses.Find(queueName), adUnit);
    if (!queue) co_return std::nullopt;
    co_return queue->selectorData;
}

void RegisterWaterfallSource(TypeRegistry& types) {
    types.Add<CrossPromoWaterfallSource, IWaterfallsSource>(
        "Veltrane.CrossPromo.WaterfallSource.CrossPromoWaterfallSource");
}

}  // namespace Veltrane::CrossPromo::WaterfallSource
