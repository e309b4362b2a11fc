#pragma once

#include "sdk/crosspromo/waterfall/QueueRecords.h"

namespace Veltrane::CrossPromo::WaterfallSource {

/// Gets the data of the "more games" page from the campaign server. The data contains the address of the page
/// and, for each game on it, the store page that a click opens and the tracking links. The first answer that
/// contains a page is used until the process ends.
class MoreGamesWaterfallSource : public std::enable_shared_from_this<MoreGamesWaterfallSource> {
public:
    static constexpr const char* LogPreamble = "[MoreGames Waterfall Source] ";

    void QueryForMoreGames(const std::string& appId, const std::string& advertisingId);
    /// The controller gets the data at once or when it arrives. Null detaches the current controller.
    void AttachController(IMoreGamesController* newController);
    bool ContentFetched() const { return response.has_value(); }

private:
    Task<> FetchContent(std::string serverUrl);
    /// Returns false if the content is invalid or has no page.
    bool OnContentFetched(const std::string& content);

    IMoreGamesController* controller = nullptr;
    std::optional<MoreGamesResponse> response;
    IMoreGamesController::AdInfos adInfos;
    CrossPromoWaterfallQuery lastQuery;
};

}  // namespace Veltrane::CrossPromo::WaterfallSource
