#pragma once

#include "sdk/config/ConfigNode.h"
#include "sdk/crosspromo/AdUnit.h"

namespace Veltrane::CrossPromo {

struct AdUnitConfiguration {
    static void Describe(TypeBuilder<AdUnitConfiguration>& type);

    std::string defaultPlacementIdentifier = "default";
    int32_t adsDownloadedInAdvance = 1;
};

enum class EmbeddedSquareBehaviourOnClick : int32_t { DoNothing = 0, ShowNextVideo = 1, Hide = 2 };
void DescribeType(TypeBuilder<EmbeddedSquareBehaviourOnClick>& type);

struct EmbeddedSquareAdUnitConfiguration : AdUnitConfiguration {
    static void Describe(TypeBuilder<EmbeddedSquareAdUnitConfiguration>& type);
    EmbeddedSquareAdUnitConfiguration() { adsDownloadedInAdvance = 2; }

    EmbeddedSquareBehaviourOnClick behaviourOnClick = EmbeddedSquareBehaviourOnClick::ShowNextVideo;
    float nextVideoDelay = 0.5f;  ///< seconds
};
using BannerAdUnitConfiguration = AdUnitConfiguration;
using InterstitialConfiguration = AdUnitConfiguration;
using RewardedConfiguration = AdUnitConfiguration;
using MoreGamesConfiguration = AdUnitConfiguration;
using InteractiveIconsConfiguration = AdUnitConfiguration;

/// Only for tools: what the editor tells when an advertisement is asked for.
enum class EditorEventBehaviour : int32_t {
    SendSuccessEvents = 0,
    SendFailedEvents = 1,
    DoNotSendEvents = 2
};
void DescribeType(TypeBuilder<EditorEventBehaviour>& type);

class CrossPromoConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigNodeKey = "CrossPromo";
    static constexpr std::string_view ConfigKey = ConfigNodeKey;
    static constexpr const char* OfflineQueueName = "offline";
    static constexpr const char* DefaultCrossPromoWaterfallSourceType =
        "Veltrane.CrossPromo.WaterfallSource.CrossPromoWaterfallSource";
    /// Pages with a video are told to run this when they are covered.
    static constexpr const char* VideoPauseJsCallString = "document.getElementById('main_video').pause();";

    static void Describe(TypeBuilder<CrossPromoConfigNode>& type);
    /// The one in force; with its defaults while the SDK has no configuration.
    static std::shared_ptr<CrossPromoConfigNode> Current();

    std::string_view Key() const override { return ConfigNodeKey; }
    bool Validate() override;

    std::string waterfallsSource = DefaultCrossPromoWaterfallSourceType;  ///< the campaign source's class
    bool prepareQueuesOnInit = true;
    EmbeddedSquareAdUnitConfiguration embeddedSquareConfiguration;
    BannerAdUnitConfiguration bannerConfiguration;
    InterstitialConfiguration interstitialConfiguration;
    RewardedConfiguration rewardedConfiguration;
    MoreGamesConfiguration moreGamesConfiguration;
    InteractiveIconsConfiguration interactiveIconsConfiguration;
    std::string iosSchemaTranslationUrl;  ///< for another platform
    int32_t maximumConcurrentDownloads = 3;
    EditorEventBehaviour editorEventBehaviour = EditorEventBehaviour::SendSuccessEvents;
    std::vector<std::string> additionalQueues;

    /// Throws ArgumentOutOfRangeError for an unknown unit.
    const AdUnitConfiguration& For(AdUnit unit) const;
};

}  // namespace Veltrane::CrossPromo
