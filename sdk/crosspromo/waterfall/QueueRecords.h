#pragma once

#include "sdk/crosspromo/IWaterfallsSource.h"

// What travels between the game and the campaign server, as JSON. A text that may be none is written as null.

namespace Veltrane::CrossPromo {

/// What is to be told when an advertisement was seen or clicked.
struct CrossPromoAnalytics {
    struct CrossPromoAnalyticsItem {
        static void Describe(TypeBuilder<CrossPromoAnalyticsItem>& type);
        std::string uri, method;
        bool openInForeground = false;  ///< the click opens it
    };
    static void Describe(TypeBuilder<CrossPromoAnalytics>& type);
    std::optional<std::vector<CrossPromoAnalyticsItem>> onClick, onImpression;  ///< none: left out
};

/// Where a click leads, by store.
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

    // Each may be none.
    std::shared_ptr<CrossPromoAppStoreClickTarget> appStore;
    std::shared_ptr<CrossPromoWebTarget> web;
    std::shared_ptr<CrossPromoAndroidTarget> googlePlay, amazonStore, samsungStore;
};

namespace WaterfallSource {

struct CrossPromoScreenResolution {
    static void Describe(TypeBuilder<CrossPromoScreenResolution>& type);
    int32_t width = 0, height = 0;
};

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

struct QueueAsset {
    static void Describe(TypeBuilder<QueueAsset>& type);
    std::string url, adUnitFormat, assetId, originalName, size;
    bool isSplitScreen = false, isMoreGames = false;
};

struct QueueItem {
    static void Describe(TypeBuilder<QueueItem>& type);
    std::string productName, productId;
    std::vector<QueueAsset> assets;
    CrossPromoClickTarget clickTargets;
    std::optional<CrossPromoAnalytics> analytics;
    std::string creativeId, creativeName;
};

struct CrossPromoQueue {
    static void Describe(TypeBuilder<CrossPromoQueue>& type);
    std::string adUnit;
    std::vector<QueueItem> queue;
    std::optional<SelectorData> selectorData;
};

struct CrossPromoWaterfallResponse {
    static void Describe(TypeBuilder<CrossPromoWaterfallResponse>& type);
    std::string productId, productName;
    std::string waterfallId;  ///< the campaign of all that it holds
    std::string queueName;
    std::vector<CrossPromoQueue> queues;
};

struct MoreGamesResponse {
    static void Describe(TypeBuilder<MoreGamesResponse>& type);
    std::string htmlUrl;
    // By the promoted apps' packages
    OrderedMap<std::string, CrossPromoClickTarget> clickTargets;
    OrderedMap<std::string, CrossPromoAnalytics> analytics;
};

}  // namespace WaterfallSource

}  // namespace Veltrane::CrossPromo
