#pragma once

#include <string>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::Firebase::Configuration {

/// Used only by the editor: the platform whose remote values it fetches.
enum class RemoteConfigEditorMode : int32_t {
    Disabled = 0,
    UseAndroidConfiguration = 1,
    UseWebglConfiguration = 2,
    UseIosConfiguration = 3,
};
void DescribeType(TypeBuilder<RemoteConfigEditorMode>& type);

class FirebaseRemoteConfigConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "core_firebaseRemoteConfig";
    std::string_view Key() const override { return ConfigKey; }

    /// If set, the values are fetched only after the user's consent to the analytics, and the SDK starts
    /// without waiting for them.
    bool delayFetchUntilConsent = false;
    RemoteConfigEditorMode remoteConfigEditorMode = RemoteConfigEditorMode::Disabled;
    std::string appId, apiKey, projectId;          ///< used only by the editor
    std::string coreDiffKey = "CORE_CONFIG_DIFF";  ///< key of the remote value with the configuration patch

    static void Describe(TypeBuilder<FirebaseRemoteConfigConfigNode>& type);
};

}  // namespace Veltrane::Firebase::Configuration
