#pragma once

#include "sdk/crosspromo/waterfall/QueueRecords.h"

namespace Veltrane::CrossPromo::WaterfallSource {

/// Fetches the page of all our games, with a target and links for each. The first answer with a page
/// serves for the rest of the process.
class MoreGamesWaterfallSource : public std::enable_shared_from_this<MoreGamesWaterfallSource> {
public:
    static constexpr const char* LogPreamble = "[MoreGames Waterfall Source] ";

    void QueryForMoreGames(const std::string& appId, const std::string& advertisingId);
    void AttachController(IMoreGamesController* newController);  ///< before or after the answer; or none
    bool ContentFetched() const { return response.has_value(); }

private:
    Task<> FetchContent(std::string serverUrl);
    bool OnContentFetched(const std::string& content);  ///< false when it has no page

    IMoreGamesController* controller = nullptr;
    std::optional<MoreGamesResponse> response;
    IMoreGamesController::AdInfos adInfos;
    CrossPromoWaterfallQuery lastQuery;
};

}  // namespace Veltrane::CrossPromo::WaterfallSource
