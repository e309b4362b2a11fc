#pragma once

#include "sdk/crosspromo/IWaterfallsSource.h"

// Queries to the campaign server and its answers, which are sent as JSON. A NullableString without a value is
// written as null.

namespace Veltrane::CrossPromo {

/// Tracking links to request when an advertisement was clicked or seen.
struct CrossPromoAnalytics {
    struct CrossPromoAnalyticsItem {
        static void Describe(TypeBuilder<CrossPromoAnalyticsItem>& type);
        std::string uri, method;
        /// If true, a click opens this link instead of the store. Otherwise it is only requested, for
        /// tracking.
        bool openInForeground = false;
    };
    static void Describe(TypeBuilder<CrossPromoAnalytics>& type);
    /// std::nullopt if the server's answer doesn't contain these links.
    std::optional<std::vector<CrossPromoAnalyticsItem>> onClick, onImpression;
};

/// The pages that a click can open: one for each store, and a web page.
struct CrossPromoClickTarget {
    struct CrossPromoAppStoreClickTarget {
        static void Describe(TypeBuilder<CrossPromoAppStoreClickTarget>& type);
        std::string url;
        bool useDefaultPage = false;
        std::string appleId, productPageId;
        bool ignoreWhitelist = false;
    };
    struct CrossPromoWebTarget {
        static void Describe(TypeBuilder<CrossPromoWebTarget>& type);
        std::string url;
        bool ignoreWhitelist = false;
    };
    struct CrossPromoAndroidTarget {
        static void Describe(TypeBuilder<CrossPromoAndroidTarget>& type);
        std::string url;
        bool useDefaultPage = false;
        std::string bundleId, utmSource;
        bool ignoreWhitelist = false;
    };
    static void Describe(TypeBuilder<CrossPromoClickTarget>& type);

    // Null if the server's answer has no such page.
    std::shared_ptr<CrossPromoAppStoreClickTarget> appStore;
    std::shared_ptr<CrossPromoWebTarget> web;
    std::shared_ptr<CrossPromoAndroidTarget> googlePlay, amazonStore, samsungStore;
};

namespace WaterfallSource {

struct CrossPromoScreenResolution {
    static void Describe(TypeBuilder<CrossPromoScreenResolution>& type);
    int32_t width = 0, height = 0;
};

/// A query for campaigns.
struct CrossPromoWaterfallQuery {
    static void Describe(TypeBuilder<CrossPromoWaterfallQuery>& type);

    NullableString productId, queueName, idfa, idfv, gaid, userCountry, userRegion;
    CrossPromoScreenResolution resolution;
    NullableString osType, osVersion;
    int32_t deviceMemory = 0;
    NullableString userAgent;
    std::vector<std::string> supportedClickTargets, adUnits;
    NullableString deviceModel;
};

/// A file of an advertisement, for example a video, a picture or an HTML page.
struct QueueAsset {
    static void Describe(TypeBuilder<QueueAsset>& type);
    std::string url, adUnitFormat, assetId, originalName, size;
    bool isSplitScreen = false, isMoreGames = false;
};

/// An advertisement for one app.
struct QueueItem {
    static void Describe(TypeBuilder<QueueItem>& type);
    std::string productName, productId;
    std::vector<QueueAsset> assets;
    CrossPromoClickTarget clickTargets;
    std::optional<CrossPromoAnalytics> analytics;
    std::string creativeId, creativeName;
};

/// The advertisements for one ad unit.
struct CrossPromoQueue {
    static void Describe(TypeBuilder<CrossPromoQueue>& type);
    std::string adUnit;
    std::vector<std::optional<QueueItem>> queue;  ///< std::nullopt for items that the server sent as null
    std::optional<SelectorData> selectorData;
};

/// The answer to a query for campaigns.
struct CrossPromoWaterfallResponse {
    static void Describe(TypeBuilder<CrossPromoWaterfallResponse>& type);
    std::string productId, productName;
    std::string waterfallId;  ///< campaign identifier of all advertisements in the answer
    std::string queueName;
    std::vector<CrossPromoQueue> queues;
};

/// The answer to a query for the "more games" page.
struct MoreGamesResponse {
    static void Describe(TypeBuilder<MoreGamesResponse>& type);
    std::string htmlUrl;
    // The keys are the package names of the promoted apps.
    OrderedMap<std::string, CrossPromoClickTarget> clickTargets;
    OrderedMap<std::string, CrossPromoAnalytics> analytics;
};

}  // namespace WaterfallSource

}  // namespace Veltrane::CrossPromo
