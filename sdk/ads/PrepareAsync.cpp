/*
 * Turns a provider's state events into a task that a coroutine can await with a time limit.
 * PrepareAsync subscribes through NextReportOf, calls Prepare(), and then waits for either the
 * report or the delay, whichever ends first. NextReportOf only logs and signals; the result is
 * decided in PrepareAsync from the token, the delay and IsReady().
 */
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
    // The connection exists only after Add() has returned, but the listener needs it to disconnect
    // itself. The shared holder lets the listener see the value that is assigned afterwards.
    auto connection = std::make_shared<Connection>();
    *connection = provider.StateChanged.Add([&provider, token, reported, connection](AdState state) {
        if (state == AdState::Preparing) return;
        // One report is enough. After a timeout the listener is still connected, so a late answer
        // is logged too and the provider must still exist then.
        connection->Disconnect();
        auto name = ClassNameOf(provider);
        auto unit = provider.ResultType().Name();
        // The order of the cases matters. With a token that isn't cancelled, PrepareFailed counts
        // as success if IsReady() is true, and Clicked without readiness is logged as "didn't
        // result".
        if (token.IsCancelled()) {
            Log::InfoFormat("[Advertisements:{0}] Cancellation requested {1}, provider: {2}",
                            "OnProviderStateChanged", unit, name);
        } else if (state == AdState::Ready || provider.IsReady()) {
            Log::InfoFormat("[Advertisements:{0}] Prepare SUCCESS for {1}, provider: {2} is ready {3}",
                            "PrepareAsync", unit, name, TimeSinceStartup());
        } else if (state != AdState::PrepareFailed) {
            Log::InfoFormat(
                "[Advertisements:{0}] Prepare FAILED - didn't result with provider {1}  being ready, "
                "state:{2}, returning null {3}.",
                "PrepareAsync", name, NameOf(state), TimeSinceStartup());
        } else {
            Log::InfoFormat("[Advertisements:{0}] Prepare FAILED for {1}, state:{2} {3}.", "PrepareAsync",
                            name, NameOf(state), TimeSinceStartup());
        }
        // The task succeeds after a failure too: it says that an answer came, not which one.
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

Task<IAdProvider*> AdvertisementsExtensions::PrepareAsync(std::shared_ptr<IAdProvider> provider,
                                                          std::string placement, CancellationToken token) {
    // A null provider leaves here as null, and a ready one is returned without another Prepare().
    if (!provider || provider->IsReady()) co_return provider.get();
    auto timeout = Configuration::AdvertisementsConfigNode::Current()->timeoutPrepareAfterMs;
    auto name = ClassNameOf(*provider);
    auto unit = provider->ResultType().Name();
    Log::InfoFormat("[Advertisements:{0}] Calling Prepare on {1} {2}", "PrepareAsync", name,
                    TimeSinceStartup());

    // Subscribe before calling Prepare(): a provider may report during that call, and the report
    // would otherwise be missed and end in a timeout.
    auto report = NextReportOf(*provider, token);
    try {
        provider->Prepare(placement);
    } catch (const std::exception& error) {
        Log::ErrorFormat("[Advertisements:PrepareAsync] Exception in PrepareAsync: {0}", error.what());
        co_return provider.get();
    }
    // The cast comes before the division to keep fractions: 2500 ms gives 2.5 s.
    auto limit = Delay(static_cast<float>(timeout) / 1000, token);
    std::vector<Task<>> ends{report, limit};
    co_await WhenAny(ends);
    // Cancellation is tested first, so a cancelled call returns null even if the provider has
    // answered in the meantime.
    if (token.IsCancelled()) {
        Log::InfoFormat("[Advertisements:{0}] Cancellation requested  {1}, provider: {2} {3}", "PrepareAsync",
                        unit, name, TimeSinceStartup());
        co_return nullptr;
    }
    // If the delay is still running, the report ended the wait. If both have ended, the code below
    // lets readiness decide.
    if (!limit.IsDone()) co_return provider.get();
    limit.Result();  // throws TaskCancelled when the program ends
    if (provider->IsReady()) co_return provider.get();
    Log::InfoFormat("[Advertisements:{0}] Prepare TIMEOUT after {4} for {1}, provider: {2} {3}",
                    "PrepareAsync", unit, name, TimeSinceStartup(), timeout);
    co_return nullptr;
}

}  // namespace Veltrane::Advertisements
