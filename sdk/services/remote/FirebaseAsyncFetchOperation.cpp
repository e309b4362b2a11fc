/*
 * Takes a fetch from Ready through Running to one final status and then tells the requesters:
 * first through the shared task, then through the signal that fits the outcome.
 */
#include "sdk/services/remote/FirebaseAsyncFetchOperation.h"

#include <array>

#include "sdk/log/Log.h"

namespace Veltrane::Firebase {
namespace {
constexpr std::string_view ClassName = "FirebaseAsyncFetchOperation";
constexpr std::string_view ListenerError = "Error after a fetch of remote values: ";
}  // namespace

FirebaseAsyncFetchOperation::FirebaseAsyncFetchOperation() { Log::InfoFormat("Created new {0}", ClassName); }

void FirebaseAsyncFetchOperation::Become(FetchStatus next) {
    // Indexed by the numeric status, so the order must match FetchStatus: Fail is 3 and gives
    // "Fail".
    constexpr std::array names = {"Ready", "Running", "Success", "Fail", "Canceled"};
    status = next;
    Log::InfoFormat("Fetching status change: '{0}'.", names[static_cast<size_t>(next)]);
}

void FirebaseAsyncFetchOperation::Start(const std::function<void()>& fetch) {
    if (status != FetchStatus::Ready) return;
    // Set before fetch() runs. Otherwise an answer that comes during the call would have its final
    // status overwritten by Running.
    Become(FetchStatus::Running);
    fetch();
}

void FirebaseAsyncFetchOperation::End(FetchStatus how, std::string_view signalName,
                                      const RemoteValues* values) {
    if (IsCompleted()) return;
    auto self = shared_from_this();  // keeps this object alive if a callback starts another fetch
    Log::InfoFormat("{0} {1}.", ClassName, signalName);
    Become(how);
    fetchToken.Succeed(values);
    // Only SignalSuccess() passes Success, so `values` isn't null here.
    if (how == FetchStatus::Success) Succeeded.RaiseLogged(ListenerError, *values);
    if (how == FetchStatus::Fail) Failed.RaiseLogged(ListenerError);
}

}  // namespace Veltrane::Firebase
