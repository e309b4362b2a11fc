#include "game/base/LocalizeString.h"

#include <algorithm>
#include <vector>

#include "game/base/LocalizeKeys.h"
#include "platform/core/Text.h"
#include "sdk/core/Core.h"
#include "sdk/localization/ILocalizationService.h"

namespace Game {
namespace {

using Service = Veltrane::Localization::ILocalizationService;

Service* ReadyService() { return Core::IsInitialized() ? Core::Localization.Get() : nullptr; }

std::string PickAny(void (*pick)(std::string& key, std::string& defaultMessage)) {
    std::string key, defaultMessage;
    pick(key, defaultMessage);
    return LocalizeString::GetLocalize(key, defaultMessage);
}

}  // namespace

std::string Replaced(std::string text, std::string_view what, std::string_view by) {
    for (auto at = text.find(what); at != std::string::npos; at = text.find(what, at + by.size()))
        text.replace(at, what.size(), by);
    return text;
}

std::string LocalizeString::GetLocalize(std::string_view key, std::string_view defaultString) {
    std::string text;
    auto service = ReadyService();
    auto isFound = service && service->TryGetString(key, text) && !text.empty() && text != key;
    return isFound ? text : std::string(defaultString);
}

std::string LocalizeString::GetLocalizeOrReplaceKey(std::string_view key) {
    auto text = GetLocalize(key);
    if (!text.empty()) return text;
    text = key;
    std::ranges::replace(text, '_', ' ');
    return text;
}

std::string LocalizeString::GetStringFormat(std::string_view key, std::string_view defaultString,
                                            std::span<const std::string> values) {
    std::string text;
    auto service = ReadyService();
    if (service && service->TryGetStringFormat(key, text, values) && !text.empty() && text != key)
        return text;
    return platform::Format(defaultString,
                            std::vector<platform::FormatArgument>(values.begin(), values.end()));
}

std::string LocalizeString::GetRandomShareTitle() { return PickAny(ShareKeys::GetRandomShareTitle); }
std::string LocalizeString::GetRandomShareText() { return PickAny(ShareKeys::GetRandomShareKey); }
std::string LocalizeString::GetRandomNotificationMessage() {
    return PickAny(ShareKeys::GetRandomNotificationMessage);
}

}  // namespace Game
