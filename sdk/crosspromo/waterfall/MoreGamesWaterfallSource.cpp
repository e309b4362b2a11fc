/*
 * Requests the "more games" page, turns the answer into one record per promoted game and gives the
 * result to the controller. A query starts a detached task, which takes the answer from the
 * process-wide cache or from the server and decodes it into the members. The controller may be
 * attached before or after that: whichever comes second triggers the delivery.
 */
#include "sdk/crosspromo/waterfall/MoreGamesWaterfallSource.h"

#include "sdk/core/Lasting.h"
#include "sdk/crosspromo/NetworkHandler.h"
#include "sdk/crosspromo/waterfall/CrossPromoWaterfallSourceConfigNode.h"
#include "sdk/crosspromo/waterfall/CrossPromoWaterfallSourceUtils.h"
#include "sdk/crosspromo/waterfall/WaterfallQuery.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo::WaterfallSource {
namespace {

// Shared by all instances. It holds the raw text, so each instance that uses it decodes it for
// itself.
Lasting<NullableString> cachedWaterfallsResponse;

// A missing list and an empty one both give no links. The request method and the foreground flag
// are dropped.
std::vector<std::string> LinksOf(
    const std::optional<std::vector<CrossPromoAnalytics::CrossPromoAnalyticsItem>>& items) {
    std::vector<std::string> links;
    if (!items) return links;
    for (auto& item : *items) links.push_back(item.uri);
    return links;
}

}  // namespace

void MoreGamesWaterfallSource::QueryForMoreGames(const std::string& appId, const std::string& advertisingId) {
    // The query must be complete before FetchContent() starts, because that reads it from the
    // member.
    lastQuery = MakeQuery(appId, advertisingId);
    lastQuery.adUnits = {"moreGames"};
    FetchContent(CrossPromoWaterfallSourceConfigNode::Current()->MoreGamesServiceUrl()).Detach();
}

// The pointer isn't owned, so a controller must be detached before it is destroyed.
void MoreGamesWaterfallSource::AttachController(IMoreGamesController* newController) {
    controller = newController;
    if (controller && response) controller->SetMoreGamesData(response->htmlUrl, adInfos);
}

// The address is taken by value because the task can outlive the caller's string.
Task<> MoreGamesWaterfallSource::FetchContent(std::string serverUrl) {
    // Keeps the object alive while the detached task waits for the server. The object must
    // therefore be owned by a shared_ptr.
    auto self = shared_from_this();
    try {
        auto content = *cachedWaterfallsResponse;
        if (!content) {
            content = co_await NetworkHandler::Create()->SendJsonPostAsync(
                serverUrl, CrossPromoWaterfallSourceConfigNode::MoreGamesApiRoute, lastQuery, LogPreamble);
        }
        // An answer that is invalid or has no page isn't cached, so the next query asks the server
        // again.
        if (content && OnContentFetched(*content)) *cachedWaterfallsResponse = content;
    } catch (const TaskCancelled&) {
    } catch (const std::exception& error) {
        Log::ErrorFormat("{0} Exception occured while querying for ads (More Games). Exception: {1}.",
                         LogPreamble, error.what());
    }
}

bool MoreGamesWaterfallSource::OnContentFetched(const std::string& content) {
    try {
        // If decoding throws, the previous response and ad records stay in use.
        response = Serialization::Json::DeserializeFromString<MoreGamesResponse>(content);
    } catch (const std::exception& error) {
        Log::ErrorFormat("{0} Error deserializing response. Error message: {1}.", LogPreamble, error.what());
        return false;
    }
    // Removes the games of an earlier answer, which may be missing from this one.
    adInfos = {};
    for (auto [bundleId, clickTargets] : response->clickTargets) {
        auto [target, store] = CrossPromoWaterfallSourceUtils::ChooseStore(clickTargets, LogPreamble);
        if (!target) {
            Log::ErrorFormat(
                "{0} There is missing a click target. The entry will be skipped!. ProductId: {1}",
                LogPreamble, bundleId);
            // A game without a usable store is left out, and the others are still delivered.
            continue;
        }
        DisplayedAdInfo info;
        // Tracking is optional: without an entry, the game is added with empty link lists.
        if (auto analytics = response->analytics.Find(bundleId)) {
            info.clickTrackingUrls = LinksOf(analytics->onClick);
            info.impressionTrackingUrls = LinksOf(analytics->onImpression);
        }
        info.bundleId = target->bundleId;
        info.vendorBundleId = store;
        info.useDefaultPage = target->useDefaultPage;
        info.storeUrl = target->url;
        info.utmSource = target->utmSource;
        adInfos.Add(bundleId, std::move(info));
    }
    // The controller is told even if the address is empty; the return value only decides about
    // caching.
    if (controller) controller->SetMoreGamesData(response->htmlUrl, adInfos);
    return !response->htmlUrl.empty();
}

}  // namespace Veltrane::CrossPromo::WaterfallSource
