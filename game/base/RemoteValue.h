#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

#include "game/base/Static.h"
#include "sdk/core/Lasting.h"
#include "sdk/services/IFirebaseRemoteConfigService.h"

namespace Game {

/// What the makers can change without a new build: texts by key, fetched once after the start, and as they
/// are now. Each read names what holds without them, which is also what one gets for a text that doesn't fit:
///
///     auto delay = RemoteValue::GetParameter("_GAME_MISSION_GET_REWARD_BUTTON_DELAY", 2.0f);
///
/// A last argument that only the editor of scenes once used is accepted and ignored.
class RemoteValue {
public:
    static inline StaticEvent<> RemoteConfigLoadingSucceeded;  ///< also at once, for those that are there
    static inline StaticEvent<> RemoteConfigLoadingFailed;

    /// Fetches them, unless they are there and nobody forces it. Fails at once without a service.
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

    /// The pieces between separators; those at both ends don't count.
    static std::vector<std::string> GetSplitParameters(char separator, std::string_view keyName,
                                                       std::string_view defaultValue,
                                                       std::string_view editorDefaultValue = "");
    /// None when a single piece is no number.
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
    /// The service's own, in which changes arrive while the game runs. Forgotten when that is.
    static inline Veltrane::Lasting<const Values*> remoteConfig;
};

}  // namespace Game
