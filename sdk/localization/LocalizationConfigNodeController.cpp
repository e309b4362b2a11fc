#include "sdk/localization/LocalizationConfigNodeController.h"

#include <algorithm>

#include "platform/core/Text.h"
#include "sdk/config/Config.h"
#include "sdk/json/JsonProperty.h"
#include "sdk/localization/CompositeText.h"
#include "sdk/log/Log.h"

namespace Veltrane::Localization::Configuration {
namespace {

/// The text of a property. Null if a patch has removed the text: the property is still there then, but as
/// JSON null.
const std::string* TextIn(const PropertyTree::PropertyRef& leaf) {
    using namespace Serialization;
    auto known = leaf ? JsonProperty::From(*leaf) : nullptr;
    auto isText = leaf && leaf->Value() && !(known && known->ObjectType == JsonObjectType::Null);
    return isText ? &*leaf->Value() : nullptr;
}

}  // namespace

void LocalizationConfigNodeController::Load(Config* coreConfig, bool useUnsupportedLanguages) {
    if (!coreConfig) return;
    localizationPropertyTree = coreConfig->GetPropertyTree("localization/languageTranslationsCollection");
    configNode = coreConfig->GetConfigNode<LocalizationConfigNode>();
    languagesCache.clear();
    for (auto& language : configNode->languages) {
        if (language.isSupported || useUnsupportedLanguages) languagesCache.push_back(&language);
    }
}

const ILanguage* LocalizationConfigNodeController::GetLanguage(std::string_view languageName) const {
    auto wanted = ToLower(languageName);
    auto language = std::ranges::find(configNode->languages, wanted,
                                      [](const Language& each) { return ToLower(each.name); });
    if (language == configNode->languages.end()) {
        Log::ErrorFormat("There's no language with identifier: '{0}' in the Localization Config Node.",
                         languageName);
        return nullptr;
    }
    if (!language->isSupported) {
        Log::WarningFormat("Language `{0}` is in config, but is unsupported.", language->name);
        return nullptr;
    }
    return &*language;
}

bool LocalizationConfigNodeController::TryGetString(std::string_view key, const ILanguage* language,
                                                    std::string& text) const {
    return Find(key, language, text, "TryGetString");
}

bool LocalizationConfigNodeController::TryGetStringFormat(std::string_view key, const ILanguage* language,
                                                          std::string& text,
                                                          std::span<const std::string> values) const {
    if (!Find(key, language, text, "TryGetStringFormat")) return false;
    text = ComposeText(text, values);
    return true;
}

bool LocalizationConfigNodeController::Find(std::string_view key, const ILanguage* language,
                                            std::string& text, std::string_view operation) const {
    auto showsReason = configNode->returnDebugInfoInLocalizedStrings;
    if (key.empty()) {
        text = showsReason ? "key is empty" : "";
        return false;
    }
    if (!language) {
        Log::WarningFormat("Language passed to '{0}' is null.", operation);
        text = (showsReason ? "language is null / " : "") + std::string(key);
        return false;
    }
    auto texts = TextsOf(*language);
    if (auto found = texts ? TextIn(texts->GetProperty(key)) : nullptr) {
        text = *found;
        return true;
    }
    Log::WarningFormat("Key '{0}' not found in localization data for '{1}'", key, language->Name());
    text = showsReason ? "key not found in lang " + language->Name() + " / " : "";
    text += key;
    return false;
}

std::shared_ptr<PropertyTree> LocalizationConfigNodeController::TextsOf(const ILanguage& language) const {
    if (!localizationPropertyTree) return nullptr;
    return localizationPropertyTree->GetPropertyTree(
        LanguageTranslationsCollection::ConvertLanguageToConfigString(language.Name()));
}

std::vector<std::string> LocalizationConfigNodeController::GetAllStrings(const ILanguage* language) const {
    std::vector<std::string> all;
    auto add = [&](auto& self, const PropertyTree& texts) -> void {
        for (auto [key, leaf] : texts.Properties()) {
            if (auto text = TextIn(leaf)) all.push_back(*text);
        }
        for (auto [key, below] : texts.PropertyTrees()) self(self, *below);
    };
    if (auto texts = language ? TextsOf(*language) : nullptr) add(add, *texts);
    return all;
}

}  // namespace Veltrane::Localization::Configuration
