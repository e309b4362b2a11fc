/*
 * Connects a Java plug-in for remote values with the handlers of NativeFirebaseRemoteConfig.
 * OnInitialize() gives the plug-in a listener and starts it. Its answers are read on its own
 * thread into FetchData, which is then passed to the main thread, where the handlers run if the
 * object still exists. In the other direction, NativeFetchCall() starts a fetch from the main
 * thread.
 */
#include "sdk/services/remote/AndroidFirebaseRemoteConfig.h"

#include "platform/android/Android.h"
#include "platform/core/MainThread.h"
#include "sdk/log/Log.h"

namespace Veltrane::Firebase {
namespace {

/// Reads the plug-in's answer. Called on the plug-in's thread.
FetchData Parse(const JavaArguments& arguments) {
    // A missing argument or one of another type throws here, so each caller needs a try block.
    auto java = std::get<JavaRef>(arguments.at(0));
    FetchData data;
    data.Fetched = java->GetField<bool>("fetched");
    for (auto& item : ItemsOf(java->Call("getChangedEntries"))) {
        auto entry = std::get<JavaRef>(item);
        data.ChangedEntries.emplace_back(entry->GetField<std::string>("key"),
                                         entry->GetField<std::string>("value"));
    }
    for (auto& key : ItemsOf(java->Call("getRemovedEntries"))) {
        data.RemovedKeys.push_back(std::get<std::string>(key));
    }
    return data;
}

}  // namespace

void AndroidFirebaseRemoteConfig::OnInitialize() {
    auto java = Android::Current().Class(FirebaseRemoteConfigJavaClass)->Get<JavaRef>("getInstance");
    // The listener is set before `initialize`, so that it can't miss the answer to that call.
    java->Call("setHostProxyListener", {MakeNativeProxy()});
    remoteConfigJava = java;
    java->Call("initialize", {MinimumFetchInterval});
}

/// Creates the listener for the plug-in. It passes all calls on to the main thread, and drops them if this
/// object no longer exists.
JavaRef AndroidFirebaseRemoteConfig::MakeNativeProxy() {
    using Self = AndroidFirebaseRemoteConfig;
    auto post = [known = weak_from_this()](std::function<void(Self&)> step) -> JavaValue {
        MainThread::Current().Post([known, step = std::move(step)] {
            if (auto living = known.lock()) step(*living);
        });
        return {};
    };
    JavaProxy::Methods methods;
    methods["InitializeSucceeded"] = [post](auto&) {
        return post([](Self& self) { self.OnInitializeSucceeded(); });
    };
    methods["FetchSucceeded"] = [post](const JavaArguments& arguments) {
        std::optional<FetchData> data;
        try {
            data = Parse(arguments);
        } catch (const std::exception& unreadable) {
            Log::WarningFormat("Firebase Remote Config failed to fetch. Error: {0}", unreadable.what());
        }
        // Posted even if the answer was unreadable; OnFetchSucceeded() then gets an empty
        // optional.
        return post([data = std::move(data)](Self& self) { self.OnFetchSucceeded(data); });
    };
    methods["FetchFailed"] = [post](auto&) { return post([](Self& self) { self.OnFetchFailed(""); }); };
    methods["UpdateValues"] = [post](const JavaArguments& arguments) -> JavaValue {
        try {
            // Parse() runs while the lambda is being made, thus before post(). If it throws,
            // nothing is posted and the update is dropped.
            return post([data = Parse(arguments)](Self& self) { self.OnValuesUpdated(data); });
        } catch (const std::exception& unreadable) {
            Log::WarningFormat("Firebase Remote Config failed to update. Error: {0}", unreadable.what());
            return {};
        }
    };
    return std::make_shared<JavaProxy>(JavaListenerInterface, std::move(methods));
}

void AndroidFirebaseRemoteConfig::NativeFetchCall() {
    MainThread::Current().Post([known = weak_from_this()] {
        auto self = known.lock();
        if (!self) return;
        // Checked in the posted step, not by the caller, because OnDeinitialize() may have reset
        // the reference in the meantime.
        if (!self->remoteConfigJava)
            return self->OnFetchFailed("The plug-in for remote values is not there.");
        try {
            self->remoteConfigJava->Call("fetch");
        } catch (const std::exception& error) {
            // Errors of the call itself end in the same handler as the plug-in's FetchFailed.
            self->OnFetchFailed(error.what());
        }
    });
}

}  // namespace Veltrane::Firebase
