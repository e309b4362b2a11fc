#include "sdk/localization/LocalizationConfigNode.h"

#include <algorithm>
#include <iterator>

#include "platform/core/TypeRegistry.h"
#include "sdk/json/JsonSchemaAttributes.h"
#include "sdk/json/PropertyTree.h"
#include "sdk/json/TextUtility.h"

namespace Veltrane::Localization::Configuration {
namespace {

constexpr std::pair<std::string_view, std::string_view> Cultures[] = {{"English", "en-US"},
                                                                      {"Arabic", "ar-SA"},
                                                                      {"ChineseSimplified", "zh-CN"},
                                                                      {"ChineseTraditional", "zh-HK"},
                                                                      {"Danish", "da-DK"},
                                                                      {"Dutch", "nl-NL"},
                                                                      {"Finnish", "fi-FI"},
                                                                      {"French", "fr-FR"},
                                                                      {"German", "de-DE"},
                                                                      {"Hindi", "hi-IN"},
                                                                      {"Indonesian", "id-ID"},
                                                                      {"Italian", "it-IT"},
                                                                      {"Japanese", "ja-JP"},
                                                                      {"Korean", "ko-KR"},
                                                                      {"Malay", "ms-MY"},
                                                                      {"Norwegian", "nb-NO"},
                                                                      {"Polish", "pl-PL"},
                                                                      {"Portuguese", "pt-PT"},
                                                                      {"Russian", "ru-RU"},
                                                                      {"Spanish", "es-ES"},
                                                                      {"Swedish", "sv-SE"},
                                                                      {"Thai", "th-TH"},
                                                                      {"Turkish", "tr-TR"},
                                                                      {"Vietnamese", "vi-VN"}};

}  // namespace

void Language::Describe(TypeBuilder<Language>& type) {
    type.Field<&Language::name>()
        .Field<&Language::isSupported>()
        .Field<&Language::translatedName>()
        .Field<&Language::rightToLeft>()
        .Field<&Language::cultureInfoName>();
}

std::string Language::CultureInfo() const {
    auto chosen = cultureInfoName ? *cultureInfoName : Utility::TextUtility::CurrentCulture();
    if (!chosen.empty()) return chosen;
    auto known = std::ranges::find(Cultures, name, [](auto& row) { return row.first; });
    return known == std::end(Cultures) ? "" : std::string(known->second);
}

void TranslationKeyValue::Describe(TypeBuilder<TranslationKeyValue>& type) {
    type.Field<&TranslationKeyValue::key>().Field<&TranslationKeyValue::value>().FormerlyKnownAs(
        "Veltrane.Localization.Configuration.LocaleRecord");
}

void LanguageTranslations::Describe(TypeBuilder<LanguageTranslations>& type) {
    type.Field<&LanguageTranslations::languageName>()
        .Field<&LanguageTranslations::translationKeyValues>()
        .FormerlyKnownAs("Veltrane.Localization.Configuration.LocaleLanguageData");
}

void LanguageTranslationsCollection::Describe(TypeBuilder<LanguageTranslationsCollection>& type) {
    type.Field<&LanguageTranslationsCollection::languageTranslations>();
}

std::string LanguageTranslationsCollection::ConvertLanguageToConfigString(std::string_view language) {
    return Utility::TextUtility::ToLowerCase(language, "");
}

std::shared_ptr<PropertyTree> LanguageTranslationsCollection::Serialize() const {
    auto tree = std::make_shared<PropertyTree>();
    for (auto& language : languageTranslations) {
        if (language.languageName.empty()) continue;
        auto texts = std::make_shared<PropertyTree>();
        for (auto& [key, value] : language.translationKeyValues) {
            if (!key.empty()) texts->AddOrUpdateProperty(key, value);
        }
        tree->AddPropertyTree(ConvertLanguageToConfigString(language.languageName), texts);
    }
    return tree;
}

void FontConfiguration::Describe(TypeBuilder<FontConfiguration>& type) {
    type.Field<&FontConfiguration::fontName>()
        .Field<&FontConfiguration::lineHeightOffset>()
        .Field<&FontConfiguration::unsupportedLanguages>();
}

LocalizationConfigNode::LocalizationConfigNode() {
    auto& english = languages.emplace_back();
    english.name = english.translatedName = "English";
    english.cultureInfoName = "en-US";
    fontsConfiguration.push_back({"Arial", 0.94873f, {}});
}

void LocalizationConfigNode::Describe(TypeBuilder<LocalizationConfigNode>& type) {
    using Node = LocalizationConfigNode;
    using namespace Serialization::JsonSchema;
    type.With(JsonDisplayFidelityAttribute{DisplayFidelityLevel::All})
        .Field<&Node::useSystemLanguageDetectionInEditor>()
        .Field<&Node::markLanguagesAsSupportedInIOSBuild>()
        .Field<&Node::forceEditorLanguage>()
        .Field<&Node::activeEditorLanguage>()
        .Field<&Node::forceDefaultLanguage>()
        .Field<&Node::defaultLanguage>()
        .Field<&Node::googleSheetsDownloaderTimeout>()
        .Field<&Node::returnDebugInfoInLocalizedStrings>()
        .Field<&Node::languages>()
        .Field<&Node::languageTranslationsCollection>()
        .Field<&Node::fontsConfiguration>()
        .FormerlyKnownAs("Veltrane.Localization.Configuration.LocaleConfigNode");
}

void RegisterLocalizationConfigNode(TypeRegistry& types) {
    types.Add<Language>("Veltrane.Localization.Configuration.Language");
    types.Add<TranslationKeyValue>("Veltrane.Localization.Configuration.TranslationKeyValue");
    types.Add<LanguageTranslations>("Veltrane.Localization.Configuration.LanguageTranslations");
    types.Add<LanguageTranslationsCollection, Serialization::ICustomJsonSerialization>(
        "Veltrane.Localization.Configuration.LanguageTranslationsCollection");
    types.Add<FontConfiguration>("Veltrane.Localization.Configuration.FontConfiguration");
    types.Add<LocalizationConfigNode>("Veltrane.Localization.Configuration.LocalizationConfigNode");
}

}  // namespace Veltrane::Localization::Configuration
