#include "sdk/ads/selectors/RazirFirebaseConfigurationImporter.h"

#include "platform/core/Text.h"
#include "sdk/ads/AdResult.h"
#include "sdk/core/Core.h"
#include "sdk/log/Log.h"
#include "sdk/util/ParseAmount.h"

namespace Veltrane::Advertisements {
namespace {

constexpr const char* ClassName = "RazirFirebaseConfigurationImporter";

std::optional<int32_t> ReadNumber(const RazirFirebaseConfigurationImporter::Values& values,
                                  const std::string& key, const std::string& secondKey) {
    auto text = values.Find(key);
    if (!text) text = values.Find(secondKey);  // only if the first value is missing, not if it is invalid
    auto number = text ? ParseInteger(Trim(*text)) : std::nullopt;
    if (!number || *number != static_cast<int32_t>(*number)) return std::nullopt;
    return static_cast<int32_t>(*number);
}

}  // namespace

void RazirFirebaseConfigurationImporter::ImportConfig(
    const Configuration::RazirSelectorConfigNode& configNode) {
    adUnitConfig = configNode.RecordOf(unit);
    if (!adUnitConfig) return Log::InfoFormat("[{0}] AdUnitConfig is null.", ClassName);
    auto service = Core::GetService<Firebase::IFirebaseRemoteConfigService>();
    if (!service) return;
    isWaitingForFirebaseConfig = true;
    if (service->IsRemoteConfigInitialized()) {
        Fetch();
    } else {
        whenInitialized = service->FirebaseRemoteConfigInitializedSuccessful().Add([this] { Fetch(); });
    }
}

bool RazirFirebaseConfigurationImporter::IsWaitingForFirebaseConfig() const {
    if (!isWaitingForFirebaseConfig) return false;
    auto service = Core::GetService<Firebase::IFirebaseRemoteConfigService>();
    return service && (service->IsInitialized() || !Core::IsInitialized());
}

void RazirFirebaseConfigurationImporter::Fetch() {
    auto service = Core::GetService<Firebase::IFirebaseRemoteConfigService>();
    if (!service) return;
    std::weak_ptr<RazirFirebaseConfigurationImporter*> self = mark;
    service->FetchRemoteConfig(
        [self](const Values& values) {
            if (auto importer = self.lock()) (*importer)->GetConfiguration(values);
        },
        [self] {
            if (auto importer = self.lock()) (*importer)->isWaitingForFirebaseConfig = false;
        });
}

void RazirFirebaseConfigurationImporter::GetConfiguration(const Values& remoteConfig) {
    Log::InfoFormat("[{0}] RemoteConfig fetched.", ClassName);
    isWaitingForFirebaseConfig = false;
    if (!adUnitConfig) return;
    auto kind = AdUnitNameOf(unit);  // "Interstitial", "Rewarded", "Banner"
    if (auto cap = ReadNumber(remoteConfig, "CP" + kind + "MaxNumber", "Quib" + kind + "MaxNumber"))
        adUnitConfig->crossPromoMaxNumber = *cap;
    if (auto interval = ReadNumber(remoteConfig, "CP" + kind + "Interval", "Quib" + kind + "Interval")) {
        adUnitConfig->cpAdInterval = *interval;
        Log::InfoFormat("[{0}] CrossPromoAdInterval set from firebase for {1} {2}.", ClassName, unit.Name(),
                        *interval);
    }
    auto threshold = remoteConfig.Find("Mediation" + kind + "RevenueThreshold");
    if (auto value = threshold ? Utility::ParseAmount(*threshold) : std::nullopt)
        adUnitConfig->revenueThreshold = *value;
}

}  // namespace Veltrane::Advertisements
