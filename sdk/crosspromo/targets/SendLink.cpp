#include "sdk/crosspromo/targets/SendLink.h"

#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/crosspromo/NetworkHandler.h"

namespace Veltrane::CrossPromo {

Task<WebAnswer> SendLink(std::string url, bool followRedirects) {
    auto ending = CrossPromoService::Ending();
    platform::WebRequest request;
    request.url = std::move(url);
    request.timeLimit = NetworkHandler::LinkLimit;
    request.sizeLimit = NetworkHandler::MostBytes;
    request.followRedirects = followRedirects;
    auto answer = co_await platform::Web::Current().Send(std::move(request), ending);
    ending.ThrowIfCancelled();
    // An answer that is too large is no failure, because nobody reads its body.
    if (answer.problem == WebProblem::TooLarge) answer.problem = WebProblem::None;
    co_return answer;
}

}  // namespace Veltrane::CrossPromo
