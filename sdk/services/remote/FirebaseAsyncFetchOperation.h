#pragma once

#include <functional>

#include "platform/core/Signal.h"
#include "platform/core/Task.h"
#include "sdk/services/IFirebaseRemoteConfigService.h"

namespace Veltrane::Firebase {

/// One fetch of the remote values. Requests that are made while it runs share its result. Main thread only.
class FirebaseAsyncFetchOperation : public std::enable_shared_from_this<FirebaseAsyncFetchOperation> {
public:
    enum class FetchStatus : int32_t { Ready = 0, Running = 1, Success = 2, Fail = 3, Canceled = 4 };

    FirebaseAsyncFetchOperation();

    Signal<const RemoteValues&> Succeeded;
    Signal<> Failed;

    FetchStatus Status() const { return status; }
    bool IsRunning() const { return status == FetchStatus::Running; }
    bool IsCompleted() const { return status > FetchStatus::Running; }
    /// The result is null if the fetch didn't succeed.
    Task<const RemoteValues*> Result() const { return fetchToken.Task(); }

    void Start(const std::function<void()>& fetch);  ///< ignored unless the status is Ready
    // Each of these functions ends the operation. Later calls are ignored.
    void SignalSuccess(const RemoteValues& values) { End(FetchStatus::Success, "SignalSuccess", &values); }
    void SignalFail() { End(FetchStatus::Fail, "SignalFail"); }
    void Cancel() {  ///< raises no signal; ignored before Start()
        if (IsRunning()) End(FetchStatus::Canceled, "SignalCanceled");
    }

private:
    void Become(FetchStatus next);
    void End(FetchStatus how, std::string_view signalName, const RemoteValues* values = nullptr);

    FetchStatus status = FetchStatus::Ready;
    TaskSource<const RemoteValues*> fetchToken;
};

}  // namespace Veltrane::Firebase
