#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Signal.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"
#include "sdk/log/Namespaces.h"

namespace platform {
class Font;
}

namespace Veltrane::Localization {

class SystemLanguage;

class ILanguage {
public:
    virtual ~ILanguage() = default;
    /// The language's name in the configuration, like "English".
    virtual const std::string& Name() const = 0;
    /// The language's name in the language itself, like "Deutsch".
    virtual const std::string& TranslatedName() const = 0;
    virtual bool RightToLeft() const = 0;
    /// The culture whose rules for upper and lower case apply, like "tr-TR".
    virtual std::string CultureInfo() const = 0;
};

/// Interface for objects that show texts. They get these calls while registered with ILocalizationService.
class ILanguageChangeObserver {
public:
    virtual ~ILanguageChangeObserver() = default;
    virtual void OnRegisteredToLanguageChanges() = 0;
    virtual void OnUnregisteredFromLanguageChanges() = 0;  ///< also called when the service stops
    virtual void OnLanguageChanged(const ILanguage& language) = 0;
};

/// The texts of the active language, by key.
///
///     title = Core::Localization->GetString("garage_title");
///     Core::Localization->SetActiveLanguage("Arabic");
///
/// Upper and lower case don't matter in names of languages. ILanguage objects exist as long as the service.
class ILocalizationService : public virtual IAsyncCoreService {
public:
    static void Describe(TypeBuilder<ILocalizationService>& type);

    virtual const ILanguage* ActiveLanguage() const = 0;  ///< null if no language is configured
    /// Logs a message and returns null if the language is unknown or not supported.
    virtual const ILanguage* GetLanguage(std::string_view languageName) const = 0;

    /// If there is no text for the key, logs a warning and returns the key.
    virtual std::string GetString(std::string_view key) const = 0;
    virtual std::string GetString(std::string_view key, std::string_view language) const = 0;
    virtual std::string GetString(std::string_view key, const ILanguage* language) const = 0;
    /// Replaces {0}, {1}, … in the text by the values. If they don't match, logs a warning and returns the
    /// text unchanged.
    virtual std::string GetStringFormat(std::string_view key, std::span<const std::string> values) const = 0;
    /// Returns false if there is no text for the key. `stringValue` is then what GetString() returns.
    virtual bool TryGetString(std::string_view key, std::string& stringValue) const = 0;
    virtual bool TryGetString(std::string_view key, std::string_view language,
                              std::string& stringValue) const = 0;
    virtual bool TryGetString(std::string_view key, const ILanguage* language,
                              std::string& stringValue) const = 0;
    virtual bool TryGetStringFormat(std::string_view key, std::string& stringValue,
                                    std::span<const std::string> values) const = 0;

    /// Converts a text to drawing order, see BidiEngine. Break the text into lines first.
    virtual std::string ApplyBiDi(std::string_view text) const = 0;
    /// The result is the same for all languages.
    std::string ApplyBiDi(std::string_view text, const ILanguage*) const { return ApplyBiDi(text); }

    virtual void SetActiveLanguage(const SystemLanguage& language) = 0;
    virtual void SetActiveLanguage(std::string_view language) = 0;
    virtual void SetActiveLanguage(const ILanguage* language) = 0;

    virtual std::vector<std::string> GetAllLanguageNames() const = 0;
    virtual const std::vector<const ILanguage*>& GetAllLanguages() const = 0;
    virtual std::vector<std::string> GetAllStrings(const ILanguage* language) const = 0;
    virtual std::vector<std::string> GetAllStrings() const = 0;
    std::vector<std::string> GetAllLocales(std::string_view language) const {
        return GetAllStrings(GetLanguage(language));
    }
    std::vector<std::string> GetAllLocales() const { return GetAllStrings(); }

    /// Whether the font has all characters of the language's texts. The result is remembered for each font.
    virtual bool FontSupportsLanguage(const std::shared_ptr<Font>& font, const ILanguage* language) = 0;
    bool ValidateFont(const std::shared_ptr<Font>& font, std::string_view language) {
        return FontSupportsLanguage(font, GetLanguage(language));
    }
    /// Returns the font if it supports the active language, or else the default font.
    virtual std::shared_ptr<Font> ValidateFontForCurrentLanguage(const std::shared_ptr<Font>& font) = 0;

    /// Any thread may register and unregister observers.
    virtual void RegisterILanguageChangeObserver(ILanguageChangeObserver& observer) = 0;
    virtual void UnregisterILanguageChangeObserver(ILanguageChangeObserver& observer) = 0;
    virtual Signal<const ILanguage&>& LanguageChanged() = 0;
};

}  // namespace Veltrane::Localization

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::Localization::ILocalizationService> Localization;
[[deprecated("Locale is obsolete and will be removed in the future. Use Localization instead.")]]
inline auto& Locale = Localization;
}  // namespace Core
