#pragma once

#include "sdk/config/ConfigNode.h"
#include "sdk/crosspromo/AdUnit.h"

namespace Veltrane::CrossPromo {

/// Settings that each ad unit has.
struct AdUnitConfiguration {
    static void Describe(TypeBuilder<AdUnitConfiguration>& type);

    std::string defaultPlacementIdentifier = "default";
    /// Number of ads per placement whose files are downloaded as soon as the campaigns have arrived.
    int32_t adsDownloadedInAdvance = 1;
};

enum class EmbeddedSquareBehaviourOnClick : int32_t { DoNothing = 0, ShowNextVideo = 1, Hide = 2 };
void DescribeType(TypeBuilder<EmbeddedSquareBehaviourOnClick>& type);

struct EmbeddedSquareAdUnitConfiguration : AdUnitConfiguration {
    static void Describe(TypeBuilder<EmbeddedSquareAdUnitConfiguration>& type);
    EmbeddedSquareAdUnitConfiguration() { adsDownloadedInAdvance = 2; }

    EmbeddedSquareBehaviourOnClick behaviourOnClick = EmbeddedSquareBehaviourOnClick::ShowNextVideo;
    float nextVideoDelay = 0.5f;  ///< seconds from a click to the next video; the first click doesn't count
};
using BannerAdUnitConfiguration = AdUnitConfiguration;
using InterstitialConfiguration = AdUnitConfiguration;
using RewardedConfiguration = AdUnitConfiguration;
using MoreGamesConfiguration = AdUnitConfiguration;
using InteractiveIconsConfiguration = AdUnitConfiguration;

/// The events that an advertisement sends in an editor. The game doesn't use this.
enum class EditorEventBehaviour : int32_t {
    SendSuccessEvents = 0,
    SendFailedEvents = 1,
    DoNotSendEvents = 2
};
void DescribeType(TypeBuilder<EditorEventBehaviour>& type);

/// Configuration of CrossPromoService and its ad units.
class CrossPromoConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigNodeKey = "CrossPromo";
    static constexpr std::string_view ConfigKey = ConfigNodeKey;
    static constexpr const char* OfflineQueueName = "offline";
    static constexpr const char* DefaultCrossPromoWaterfallSourceType =
        "Veltrane.CrossPromo.WaterfallSource.CrossPromoWaterfallSource";
    /// A line in the HTML pages of campaigns that pauses their video. It is removed when the game shows a
    /// page, so that the video plays.
    static constexpr const char* VideoPauseJsCallString = "document.getElementById('main_video').pause();";

    static void Describe(TypeBuilder<CrossPromoConfigNode>& type);
    /// The current configuration, or one with default values while the SDK has no configuration.
    static std::shared_ptr<CrossPromoConfigNode> Current();

    std::string_view Key() const override { return ConfigNodeKey; }
    bool Validate() override;

    /// Full name of the class that fetches the campaigns, an IWaterfallsSource.
    std::string waterfallsSource = DefaultCrossPromoWaterfallSourceType;
    bool prepareQueuesOnInit = true;  ///< if false, the game has to call PrepareQueues()
    EmbeddedSquareAdUnitConfiguration embeddedSquareConfiguration;
    BannerAdUnitConfiguration bannerConfiguration;
    InterstitialConfiguration interstitialConfiguration;
    RewardedConfiguration rewardedConfiguration;
    MoreGamesConfiguration moreGamesConfiguration;
    InteractiveIconsConfiguration interactiveIconsConfiguration;
    std::string iosSchemaTranslationUrl;  ///< not used on this platform
    int32_t maximumConcurrentDownloads = 3;
    EditorEventBehaviour editorEventBehaviour = EditorEventBehaviour::SendSuccessEvents;
    std::vector<std::string> additionalQueues;  ///< names of further queues to request at the start

    /// Throws ArgumentOutOfRangeError for an unknown unit.
    const AdUnitConfiguration& For(AdUnit unit) const;
};

}  // namespace Veltrane::CrossPromo
