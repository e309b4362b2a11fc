#include "sdk/services/remote/FirebaseAsyncFetchOperation.h"

#include <array>

#include "sdk/log/Log.h"

namespace Veltrane::Firebase {
namespace {
constexpr std::string_view ListenerError = "Error after a fetch of remote values: ";
}

FirebaseAsyncFetchOperation::FirebaseAsyncFetchOperation() {
    Log::InfoFormat("Created new {0}", "FirebaseAsyncFetchOperation");
}

void FirebaseAsyncFetchOperation::Become(FetchStatus next) {
    constexpr std::array names = {"Ready", "Running", "Success", "Fail", "Canceled"};
    status = next;
    Log::InfoFormat("Fetching status change: '{0}'.", names[static_cast<size_t>(next)]);
}

void FirebaseAsyncFetchOperation::Start(const std::function<void()>& fetch) {
    if (status != FetchStatus::Ready) return;
    Become(FetchStatus::Running);
    fetch();
}

void FirebaseAsyncFetchOperation::SignalSuccess(const RemoteValues& values) {
    if (IsCompleted()) return;
    Become(FetchStatus::Success);
    fetchToken.Succeed(&values);
    Succeeded.RaiseLogged(ListenerError, values);
}

void FirebaseAsyncFetchOperation::SignalFail() {
    if (IsCompleted()) return;
    Become(FetchStatus::Fail);
    fetchToken.Succeed(nullptr);
    Failed.RaiseLogged(ListenerError);
}

void FirebaseAsyncFetchOperation::Cancel() {
    if (!IsRunning()) return;
    Become(FetchStatus::Canceled);
    fetchToken.Succeed(nullptr);
}

}  // namespace Veltrane::Firebase
