#include "sdk/ads/PrepareAsync.h"

#include "platform/core/Clock.h"
#include "sdk/ads/AdvertisementsConfigNode.h"
#include "sdk/ads/TypeLabel.h"
#include "sdk/log/Log.h"

namespace Veltrane::Advertisements {
namespace {

/// Logs the next state that the provider reports, except Preparing, and then ends the returned task.
/// Cancelling the token doesn't end the task: it only changes the logged message.
Task<> NextReportOf(IAdProvider& provider, CancellationToken token) {
    TaskSource<> reported;
    auto connection = std::make_shared<Connection>();
    *connection = provider.StateChanged.Add([&provider, token, reported, connection](AdState state) {
        if (state == AdState::Preparing) return;
        connection->Disconnect();
        auto name = ClassNameOf(provider);
        if (token.IsCancelled()) {
            Log::InfoFormat("[Advertisements:{0}] Cancellation requested, provider: {1}",
                            "OnProviderStateChanged", name);
        } else if (state == AdState::Ready || provider.IsReady()) {
            Log::InfoFormat("[Advertisements:{0}] Prepare SUCCESS, provider: {1} is ready {2}",
                            "PrepareAsync", name, TimeSinceStartup());
        } else {
            Log::InfoFormat("[Advertisements:{0}] Prepare FAILED for {1}, state:{2} {3}.", "PrepareAsync",
                            name, NameOf(state), TimeSinceStartup());
        }
        reported.Succeed();
    });
    return reported.Task();
}

}  // namespace

Task<> NextTurn() {
    TaskSource<> turn;
    MainThread::Current().Post([turn] { turn.Succeed(); });
    return turn.Task();
}

std::string TimeSinceStartup() { return Format("(time={0:F2}s)", Clock::Current().RealTime()); }

Task<bool> PrepareAsync(std::shared_ptr<IAdProvider> provider, std::string placement,
                        CancellationToken token) {
    if (!provider) co_return false;
    if (provider->IsReady()) co_return true;
    auto timeout = Configuration::AdvertisementsConfigNode::Current()->timeoutPrepareAfterMs;
    auto name = ClassNameOf(*provider);
    Log::InfoFormat("[Advertisements:{0}] Calling Prepare on {1} {2}", "PrepareAsync", name,
                    TimeSinceStartup());

    auto report = NextReportOf(*provider, token);
    try {
        provider->Prepare(placement);
    } catch (const std::exception& error) {
        Log::ErrorFormat("[Advertisements:PrepareAsync] Exception in PrepareAsync: {0}", error.what());
        co_return true;
    }
    auto limit = Delay(static_cast<float>(timeout) / 1000, token);
    std::vector<Task<>> ends{report, limit};
    co_await WhenAny(ends);
    if (token.IsCancelled()) {
        Log::InfoFormat("[Advertisements:{0}] Cancellation requested, provider: {1} {2}", "PrepareAsync",
                        name, TimeSinceStartup());
        co_return false;
    }
    if (!limit.IsDone()) co_return true;
    limit.Result();  // throws TaskCancelled when the program ends
    if (provider->IsReady()) co_return true;
    Log::InfoFormat("[Advertisements:{0}] Prepare TIMEOUT after {1}, provider: {2} {3}", "PrepareAsync",
                    timeout, name, TimeSinceStartup());
    co_return false;
}

}  // namespace Veltrane::Advertisements
