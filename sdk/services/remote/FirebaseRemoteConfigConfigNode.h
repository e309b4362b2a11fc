#pragma once

#include <string>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::Firebase::Configuration {

/// Only for tools: whose project the editor asks.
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

    bool delayFetchUntilConsent = false;  ///< of the analytics; the start then never waits for the values
    RemoteConfigEditorMode remoteConfigEditorMode = RemoteConfigEditorMode::Disabled;
    std::string appId, apiKey, projectId;          ///< for the editor
    std::string coreDiffKey = "CORE_CONFIG_DIFF";  ///< the value that is a patch of the configuration

    static void Describe(TypeBuilder<FirebaseRemoteConfigConfigNode>& type);
};

}  // namespace Veltrane::Firebase::Configuration
