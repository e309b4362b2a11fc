#pragma once

#include <memory>

#include "platform/android/Java.h"
#include "sdk/core/Lasting.h"
#include "sdk/services/remote/NativeFirebaseRemoteConfig.h"

namespace Veltrane::Firebase {

/// Fetches the remote values through an Android plug-in, which answers on its own threads.
class AndroidFirebaseRemoteConfig : public NativeFirebaseRemoteConfig,
                                    public std::enable_shared_from_this<AndroidFirebaseRemoteConfig> {
public:
    static constexpr const char* FirebaseRemoteConfigJavaClass =
        "com.veltrane.firebase.remoteconfig.FirebaseRemoteConfigWrapper";
    static constexpr const char* JavaListenerInterface =
        "com.veltrane.firebase.remoteconfig.hostproxy.JavaNativeProxy";
    static constexpr int64_t MinimumFetchInterval = 3600;  ///< seconds

protected:
    void OnInitialize() override;
    void OnDeinitialize() override { remoteConfigJava = nullptr; }
    void NativeFetchCall() override;

private:
    JavaRef MakeNativeProxy();

    JavaRef remoteConfigJava;  ///< null while this object isn't initialized
};

inline Lasting<AndroidFirebaseRemoteConfig> RemoteConfigBridge;

}  // namespace Veltrane::Firebase
