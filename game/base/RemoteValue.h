#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

#include "game/base/Static.h"
#include "sdk/core/Lasting.h"
#include "sdk/services/IFirebaseRemoteConfigService.h"

namespace Game {

/// Reads values that we can change over the network, without a new build. They are texts with a key. They
/// are fetched after the start, and can change while the game runs. GetParameter() returns the given
/// default if the value is missing, or if it can't be converted to the type of the default:
///
///     auto delay = RemoteValue::GetParameter("_GAME_MISSION_GET_REWARD_BUTTON_DELAY", 2.0f);
///
/// The parameter `editorDefaultValue` is ignored.
class RemoteValue {
public:
    /// Raised after each successful request. Also raised at once by InitializeAndFetch() if it needn't
    /// fetch the values again.
    static inline StaticEvent<> RemoteConfigLoadingSucceeded;
    static inline StaticEvent<> RemoteConfigLoadingFailed;

    /// Fetches the values. Values that have already arrived are only fetched again if `forceFetch` is set.
    /// Without the SDK's service, RemoteConfigLoadingFailed is raised at once.
    static void InitializeAndFetch(bool forceFetch);
    static bool IsFetching() { return isRemoteConfigFetching; }
    static bool IsRemoteConfigLoaded() { return isRemoteConfigReady; }
    static Veltrane::Firebase::IFirebaseRemoteConfigService* RemoteConfigService();
    static void EDITOR_RemoteConfigFetchedSuccess() {
        static const Values None;
        Succeed(None);
    }

    static std::string GetParameter(std::string_view keyName) { return GetParameter(keyName, ""); }
    static std::string GetParameter(std::string_view keyName, std::string_view defaultValue,
                                    std::string_view editorDefaultValue = "");
    static std::string GetParameter(std::string_view keyName, std::string_view defaultValue,
                                    std::same_as<bool> auto toUpper,
                                    std::string_view /*editorDefaultValue*/ = "") {
        auto text = GetParameter(keyName, defaultValue);
        return toUpper ? ToUpper(text) : text;
    }
    static int32_t GetParameter(std::string_view keyName, int32_t defaultValue,
                                int32_t editorDefaultValue = 0);
    static float GetParameter(std::string_view keyName, float defaultValue, float editorDefaultValue = 0);
    static bool GetParameter(std::string_view keyName, std::same_as<bool> auto defaultValue,
                             bool /*editorDefaultValue*/ = false) {
        return GetFlag(keyName, defaultValue);
    }

    /// Splits a value at each separator. Separators at its beginning and end are ignored.
    static std::vector<std::string> GetSplitParameters(char separator, std::string_view keyName,
                                                       std::string_view defaultValue,
                                                       std::string_view editorDefaultValue = "");
    /// Returns an empty list if any part isn't a number.
    static std::vector<int32_t> GetSplitParametersInt(char separator, std::string_view keyName,
                                                      std::string_view defaultValue,
                                                      std::string_view editorDefaultValue = "");
    static std::vector<float> GetSplitParametersFloat(char separator, std::string_view keyName,
                                                      std::string_view defaultValue,
                                                      std::string_view editorDefaultValue = "");

private:
    using Values = Veltrane::Firebase::IFirebaseRemoteConfigService::Values;
    static void Succeed(const Values& values);
    static void Fail();
    static void ForgetFetch();
    static const std::string* Find(std::string_view keyName);
    static bool GetFlag(std::string_view keyName, bool defaultValue);
    static std::string ToUpper(std::string_view text);

    static inline Static<bool> isRemoteConfigReady{false}, isRemoteConfigFetching{false};
    /// The values, or null before they arrive. They belong to the service, which changes them while the
    /// game runs.
    static inline Veltrane::Lasting<const Values*> remoteConfig;
};

}  // namespace Game
