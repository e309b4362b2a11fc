#pragma once

#include <memory>
#include <string>
#include <vector>

#include "sdk/config/ConfigNode.h"
#include "sdk/json/JsonMarkers.h"
#include "sdk/localization/ILocalizationService.h"

namespace Veltrane::Localization::Configuration {

/// A language in the configuration.
class Language : public ILanguage {
public:
    static void Describe(TypeBuilder<Language>& type);

    std::string name;
    bool isSupported = true;
    std::string translatedName;
    bool rightToLeft = false;
    NullableString cultureInfoName;  ///< null: the device's culture; empty: the usual culture for `name`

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

/// Translations, as tools write them into the configuration. The program itself reads texts from the
/// configuration's property tree, because patches change the tree.
class LanguageTranslationsCollection : public Serialization::ICustomJsonSerialization {
public:
    static void Describe(TypeBuilder<LanguageTranslationsCollection>& type);
    static std::string ConvertLanguageToConfigString(std::string_view language);
    [[deprecated("Use ConvertLanguageToConfigString instead.")]]
    static std::string ConverLanguageToConfigString(std::string_view language) {
        return ConvertLanguageToConfigString(language);
    }

    std::vector<LanguageTranslations> languageTranslations;

    std::shared_ptr<PropertyTree> Serialize() const override;
    void Deserialize(const std::shared_ptr<PropertyTree>&) override {}
};

/// Settings for a font, which is found by its name.
struct FontConfiguration {
    static void Describe(TypeBuilder<FontConfiguration>& type);
    std::string fontName;
    float lineHeightOffset = 0;  ///< pixels, added to the line height at LabelFitter::ReferenceFontSize
    std::vector<std::string> unsupportedLanguages;
};

class LocalizationConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "localization";
    static void Describe(TypeBuilder<LocalizationConfigNode>& type);
    std::string_view Key() const override { return ConfigKey; }
    /// False, because patches of this object would invalidate the ILanguage pointers that callers hold.
    bool WantsExternalUpdates() const override { return false; }

    LocalizationConfigNode();

    // Settings for editing tools; the program itself ignores them
    bool useSystemLanguageDetectionInEditor = false;
    bool markLanguagesAsSupportedInIOSBuild = true;
    bool forceEditorLanguage = false;
    std::string activeEditorLanguage = "English";
    int32_t googleSheetsDownloaderTimeout = 10;

    /// Start with `defaultLanguage` instead of the device's language. A language that the player has chosen
    /// before has priority over both.
    bool forceDefaultLanguage = false;
    std::string defaultLanguage = "English";
    /// If a text is missing, show the reason together with its key, not only the key.
    bool returnDebugInfoInLocalizedStrings = false;
    std::vector<Language> languages;
    LanguageTranslationsCollection languageTranslationsCollection;
    std::vector<FontConfiguration> fontsConfiguration;
};

}  // namespace Veltrane::Localization::Configuration
