/*
 * Lists the fields of the records that are exchanged with the campaign server, so that they can be
 * converted to and from JSON. An answer for ad units nests queues, items, and then each item's
 * files, click targets and tracking links. The answer for the "more games" page reuses the last
 * two records, so a change to them affects both kinds of answer. A member added to a record must
 * also be added to its Describe() function to be part of this description.
 */
#include "sdk/crosspromo/waterfall/QueueRecords.h"

namespace Veltrane::CrossPromo {

void CrossPromoAnalytics::CrossPromoAnalyticsItem::Describe(TypeBuilder<CrossPromoAnalyticsItem>& type) {
    using Item = CrossPromoAnalyticsItem;
    // For the "more games" page, LinksOf() passes on only `uri`.
    type.Field<&Item::uri>().Field<&Item::method>().Field<&Item::openInForeground>();
}

// Both lists are optional, so a list that is absent can be told from one that is empty.
void CrossPromoAnalytics::Describe(TypeBuilder<CrossPromoAnalytics>& type) {
    type.Field<&CrossPromoAnalytics::onClick>().Field<&CrossPromoAnalytics::onImpression>();
}

// ChooseStore() doesn't consider this target, as it returns only Android targets.
void CrossPromoClickTarget::CrossPromoAppStoreClickTarget::Describe(
    TypeBuilder<CrossPromoAppStoreClickTarget>& type) {
    using Target = CrossPromoAppStoreClickTarget;
    type.Field<&Target::url>()
        .Field<&Target::useDefaultPage>()
        .Field<&Target::appleId>()
        .Field<&Target::productPageId>()
        .Field<&Target::ignoreWhitelist>();
}

void CrossPromoClickTarget::CrossPromoWebTarget::Describe(TypeBuilder<CrossPromoWebTarget>& type) {
    type.Field<&CrossPromoWebTarget::url>().Field<&CrossPromoWebTarget::ignoreWhitelist>();
}

// One layout serves Google Play, Amazon and Samsung, which lets ChooseStore() return the same
// pointer type for each. `bundleId` here names the promoted app, not the store.
void CrossPromoClickTarget::CrossPromoAndroidTarget::Describe(TypeBuilder<CrossPromoAndroidTarget>& type) {
    using Target = CrossPromoAndroidTarget;
    type.Field<&Target::url>()
        .Field<&Target::useDefaultPage>()
        .Field<&Target::bundleId>()
        .Field<&Target::utmSource>()
        .Field<&Target::ignoreWhitelist>();
}

// The targets are pointers because null has a meaning: if the platform is "amazon" and
// `amazonStore` is null, ChooseStore() takes `googlePlay`, which can be null too.
void CrossPromoClickTarget::Describe(TypeBuilder<CrossPromoClickTarget>& type) {
    using Target = CrossPromoClickTarget;
    type.Field<&Target::appStore>()
        .Field<&Target::web>()
        .Field<&Target::googlePlay>()
        .Field<&Target::amazonStore>()
        .Field<&Target::samsungStore>();
}

namespace WaterfallSource {

void CrossPromoScreenResolution::Describe(TypeBuilder<CrossPromoScreenResolution>& type) {
    type.Field<&CrossPromoScreenResolution::width>().Field<&CrossPromoScreenResolution::height>();
}

// `deviceMemory` and the resolution are plain numbers, so they are 0 if they aren't filled in,
// whereas the nullable strings become null. `adUnits` selects what is requested, for example
// {"moreGames"}.
void CrossPromoWaterfallQuery::Describe(TypeBuilder<CrossPromoWaterfallQuery>& type) {
    using Query = CrossPromoWaterfallQuery;
    type.Field<&Query::productId>()
        .Field<&Query::queueName>()
        .Field<&Query::idfa>()
        .Field<&Query::idfv>()
        .Field<&Query::gaid>()
        .Field<&Query::userCountry>()
        .Field<&Query::userRegion>()
        .Field<&Query::resolution>()
        .Field<&Query::osType>()
        .Field<&Query::osVersion>()
        .Field<&Query::deviceMemory>()
        .Field<&Query::userAgent>()
        .Field<&Query::supportedClickTargets>()
        .Field<&Query::adUnits>()
        .Field<&Query::deviceModel>();
}

// GetFromAssets() selects a file by `adUnitFormat`. CreateFromQueueModel() then uses `url` as the
// remote address and passes the other fields on in AssetInfo; `size` is text, not a number.
void QueueAsset::Describe(TypeBuilder<QueueAsset>& type) {
    type.Field<&QueueAsset::url>()
        .Field<&QueueAsset::adUnitFormat>()
        .Field<&QueueAsset::assetId>()
        .Field<&QueueAsset::originalName>()
        .Field<&QueueAsset::size>()
        .Field<&QueueAsset::isSplitScreen>()
        .Field<&QueueAsset::isMoreGames>();
}

// `analytics` can be absent as a whole. `clickTargets` always exists, but each pointer in it can
// be null.
void QueueItem::Describe(TypeBuilder<QueueItem>& type) {
    type.Field<&QueueItem::productName>()
        .Field<&QueueItem::productId>()
        .Field<&QueueItem::assets>()
        .Field<&QueueItem::clickTargets>()
        .Field<&QueueItem::analytics>()
        .Field<&QueueItem::creativeId>()
        .Field<&QueueItem::creativeName>();
}

// `adUnit` must match a name from GetAdUnitTypeString() exactly: "interactiveIcons" is found,
// "InteractiveIcons" isn't. Code that walks `queue` must expect entries without a value.
void CrossPromoQueue::Describe(TypeBuilder<CrossPromoQueue>& type) {
    type.Field<&CrossPromoQueue::adUnit>()
        .Field<&CrossPromoQueue::queue>()
        .Field<&CrossPromoQueue::selectorData>();
}

// `queues` is a list and not a map. If two entries name the same unit, GetQueueForAdUnit() returns
// the first.
void CrossPromoWaterfallResponse::Describe(TypeBuilder<CrossPromoWaterfallResponse>& type) {
    using Response = CrossPromoWaterfallResponse;
    type.Field<&Response::productId>()
        .Field<&Response::productName>()
        .Field<&Response::waterfallId>()
        .Field<&Response::queueName>()
        .Field<&Response::queues>();
}

// The keys of `clickTargets` decide which games are used. An entry that is only in `analytics` is
// ignored, and one that is only in `clickTargets` gives a game without tracking links.
void MoreGamesResponse::Describe(TypeBuilder<MoreGamesResponse>& type) {
    type.Field<&MoreGamesResponse::htmlUrl>()
        .Field<&MoreGamesResponse::clickTargets>()
        .Field<&MoreGamesResponse::analytics>();
}

}  // namespace WaterfallSource

}  // namespace Veltrane::CrossPromo
