#include "sdk/crosspromo/targets/SendLink.h"

#include "sdk/core/Core.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/crosspromo/NetworkHandler.h"

namespace Veltrane::CrossPromo {

Task<WebAnswer> SendLink(std::string url, bool followRedirects) {
    auto service = Core::GetService<CrossPromoService>();
    auto ending = service ? service->Ending() : CancellationToken();
    platform::WebRequest request;
    request.url = std::move(url);
    request.timeLimit = NetworkHandler::LinkLimit;
    request.followRedirects = followRedirects;
    auto answer = co_await platform::Web::Current().Send(std::move(request), ending);
    ending.ThrowIfCancelled();
    co_return answer;
}

}  // namespace Veltrane::CrossPromo
