#pragma once

#include <span>
#include <string>
#include <string_view>

namespace Game {

/// Returns the text with each `what` replaced by `by`.
std::string Replaced(std::string text, std::string_view what, std::string_view by);

/// Translates texts by their keys. Returns a default text if there is no translation, or if the SDK
/// hasn't started yet.
class LocalizeString {
public:
    static std::string GetLocalize(std::string_view key, std::string_view defaultString = "");
    static std::string GetLocalizeOrKey(std::string_view key) { return GetLocalize(key, key); }
    /// Without a translation, the key "free_coins" becomes "free coins".
    static std::string GetLocalizeOrReplaceKey(std::string_view key);
    static std::string GetStringFormat(std::string_view key, std::string_view defaultString,
                                       std::span<const std::string> values);

    static std::string GetRandomShareTitle();
    static std::string GetRandomShareText();
    static std::string GetRandomNotificationMessage();
};

}  // namespace Game
