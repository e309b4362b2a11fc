/*
 * Describes the configuration to the type builder, finds the current node and selects the settings
 * of an ad unit. Current() supplies the node, and For() then returns the part of it that belongs
 * to the unit. Validate() fills in the source of the campaigns if it is empty.
 */
#include "sdk/crosspromo/CrossPromoConfigNode.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"

namespace Veltrane::CrossPromo {

void DescribeType(TypeBuilder<EmbeddedSquareBehaviourOnClick>& type) {
    type.Row("DoNothing", EmbeddedSquareBehaviourOnClick::DoNothing)
        .Row("ShowNextVideo", EmbeddedSquareBehaviourOnClick::ShowNextVideo)
        .Row("Hide", EmbeddedSquareBehaviourOnClick::Hide);
}

void DescribeType(TypeBuilder<EditorEventBehaviour>& type) {
    type.Row("SendSuccessEvents", EditorEventBehaviour::SendSuccessEvents)
        .Row("SendFailedEvents", EditorEventBehaviour::SendFailedEvents)
        .Row("DoNotSendEvents", EditorEventBehaviour::DoNotSendEvents);
}

void AdUnitConfiguration::Describe(TypeBuilder<AdUnitConfiguration>& type) {
    type.Field<&AdUnitConfiguration::defaultPlacementIdentifier>()
        .Field<&AdUnitConfiguration::adsDownloadedInAdvance>();
}

// Lists the inherited fields itself and doesn't call AdUnitConfiguration::Describe(), so a field
// added to the base has to be entered in both functions.
void EmbeddedSquareAdUnitConfiguration::Describe(TypeBuilder<EmbeddedSquareAdUnitConfiguration>& type) {
    using Unit = EmbeddedSquareAdUnitConfiguration;
    type.Field<&Unit::defaultPlacementIdentifier>()
        .Field<&Unit::adsDownloadedInAdvance>()
        .Field<&Unit::behaviourOnClick>()
        .Field<&Unit::nextVideoDelay>();
}

void CrossPromoConfigNode::Describe(TypeBuilder<CrossPromoConfigNode>& type) {
    using Node = CrossPromoConfigNode;
    type.Field<&Node::waterfallsSource>()
        .Field<&Node::prepareQueuesOnInit>()
        .Field<&Node::embeddedSquareConfiguration>()
        .Field<&Node::bannerConfiguration>()
        .Field<&Node::interstitialConfiguration>()
        .Field<&Node::rewardedConfiguration>()
        .Field<&Node::moreGamesConfiguration>()
        .Field<&Node::interactiveIconsConfiguration>()
        .Field<&Node::iosSchemaTranslationUrl>()
        .Field<&Node::maximumConcurrentDownloads>()
        .Field<&Node::editorEventBehaviour>()
        .Field<&Node::additionalQueues>();
}

std::shared_ptr<CrossPromoConfigNode> CrossPromoConfigNode::Current() {
    // Without a configuration, each call creates a new node, so changes made to one are not seen
    // by the next caller.
    return Core::Config ? Core::Config->GetConfigNode<CrossPromoConfigNode>()
                        : std::make_shared<CrossPromoConfigNode>();
}

bool CrossPromoConfigNode::Validate() {
    // The result tells whether the node was changed, not whether it was valid: a source that is
    // already set gives false.
    if (!waterfallsSource.empty()) return false;
    waterfallsSource = DefaultCrossPromoWaterfallSourceType;
    return true;
}

// The result refers to a member of this node and is valid only as long as the node lives. A caller
// that gets the node from Current() must keep the pointer or copy what it needs in the same
// expression.
const AdUnitConfiguration& CrossPromoConfigNode::For(AdUnit unit) const {
    switch (unit) {
        case AdUnit::EmbeddedSquare:
            // The reference shows only the common settings; read behaviourOnClick and
            // nextVideoDelay from the member itself.
            return embeddedSquareConfiguration;
        case AdUnit::Banner:
            return bannerConfiguration;
        case AdUnit::Interstitial:
            return interstitialConfiguration;
        case AdUnit::Rewarded:
            return rewardedConfiguration;
        case AdUnit::MoreGames:
            return moreGamesConfiguration;
        case AdUnit::InteractiveIcon:
            return interactiveIconsConfiguration;
    }
    // Reached by a number without an enumerator, such as 6. As the switch has no default case,
    // compilers can warn about an enumerator that it lacks.
    throw ArgumentOutOfRangeError("adUnit");
}

void RegisterCrossPromoConfigNode(TypeRegistry& types) {
    types.Add<CrossPromoConfigNode>("Veltrane.CrossPromo.CrossPromoConfigNode");
}

}  // namespace Veltrane::CrossPromo
