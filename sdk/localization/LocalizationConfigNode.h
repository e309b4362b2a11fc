#pragma once

#include <memory>
#include <string>
#include <vector>

#include "sdk/config/ConfigNode.h"
#include "sdk/json/JsonMarkers.h"
#include "sdk/localization/ILocalizationService.h"

namespace Veltrane::Localization::Configuration {

class Language : public ILanguage {
public:
    static void Describe(TypeBuilder<Language>& type);

    std::string name;
    bool isSupported = true;
    std::string translatedName;
    bool rightToLeft = false;
    NullableString cultureInfoName;  ///< none: the device's; empty: what is known for the name

    const std::string& Name() const override { return name; }
    const std::string& TranslatedName() const override { return translatedName; }
    bool RightToLeft() const override { return rightToLeft; }
    std::string CultureInfo() const override;
};

struct TranslationKeyValue {
    static void Describe(TypeBuilder<TranslationKeyValue>& type);
    std::string key;
    std::string value;
};

struct LanguageTranslations {
    static void Describe(TypeBuilder<LanguageTranslations>& type);
    std::string languageName;
    std::vector<TranslationKeyValue> translationKeyValues;
};

/// What tools write translations with. The running program reads texts from the configuration's tree, where
/// remote patches arrive.
class LanguageTranslationsCollection : public Serialization::ICustomJsonSerialization {
public:
    static void Describe(TypeBuilder<LanguageTranslationsCollection>& type);
    static std::string ConvertLanguageToConfigString(std::string_view language);

    std::vector<LanguageTranslations> languageTranslations;

    std::shared_ptr<PropertyTree> Serialize() const override;
    void Deserialize(const std::shared_ptr<PropertyTree>&) override {}
};

struct FontConfiguration {
    static void Describe(TypeBuilder<FontConfiguration>& type);
    std::string fontName;
    float lineHeightOffset = 0;  ///< added to the font's line height at its own size
    std::vector<std::string> unsupportedLanguages;
};

class LocalizationConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "localization";
    static void Describe(TypeBuilder<LocalizationConfigNode>& type);
    std::string_view Key() const override { return ConfigKey; }
    bool WantsExternalUpdates() const override { return false; }  ///< others hold its languages

    LocalizationConfigNode();

    // For tools only
    bool useSystemLanguageDetectionInEditor = false;
    bool markLanguagesAsSupportedInIOSBuild = true;
    bool forceEditorLanguage = false;
    std::string activeEditorLanguage = "English";
    int32_t googleSheetsDownloaderTimeout = 10;

    bool forceDefaultLanguage = false;  ///< instead of the device's; a saved choice wins over both
    std::string defaultLanguage = "English";
    bool returnDebugInfoInLocalizedStrings = false;  ///< instead of bare keys
    std::vector<Language> languages;
    LanguageTranslationsCollection languageTranslationsCollection;
    std::vector<FontConfiguration> fontsConfiguration;
};

}  // namespace Veltrane::Localization::Configuration
