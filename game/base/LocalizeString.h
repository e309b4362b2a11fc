#pragma once

#include <span>
#include <string>
#include <string_view>

namespace Game {

std::string Replaced(std::string text, std::string_view what, std::string_view by);  ///< wherever it stands

/// Translations with a text to fall back on: before the SDK is up, and for what nobody translated.
class LocalizeString {
public:
    static std::string GetLocalize(std::string_view key, std::string_view defaultString = "");
    static std::string GetLocalizeOrKey(std::string_view key) { return GetLocalize(key, key); }
    static std::string GetLocalizeOrReplaceKey(std::string_view key);  ///< "free_coins": "free coins"
    static std::string GetStringFormat(std::string_view key, std::string_view defaultString,
                                       std::span<const std::string> values);

    static std::string GetRandomShareTitle();
    static std::string GetRandomShareText();
    static std::string GetRandomNotificationMessage();
};

}  // namespace Game
