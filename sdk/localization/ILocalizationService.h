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
    virtual const std::string& Name() const = 0;            ///< identifies it: "English"
    virtual const std::string& TranslatedName() const = 0;  ///< for pickers: "Deutsch"
    virtual bool RightToLeft() const = 0;
    virtual std::string CultureInfo() const = 0;  ///< for the case of letters: "tr-TR"
};

/// Whoever shows texts, for as long as it is registered.
class ILanguageChangeObserver {
public:
    virtual ~ILanguageChangeObserver() = default;
    virtual void OnRegisteredToLanguageChanges() = 0;
    virtual void OnUnregisteredFromLanguageChanges() = 0;
    virtual void OnLanguageChanged(const ILanguage& language) = 0;
};

/// The texts of the active language, by key.
///
///     title = Core::Localization->GetString("garage_title");
///     Core::Localization->SetActiveLanguage("Arabic");
///
/// Languages are named without regard to case. They live as long as the service.
class ILocalizationService : public virtual IAsyncCoreService {
public:
    static void Describe(TypeBuilder<ILocalizationService>& type);

    virtual const ILanguage* ActiveLanguage() const = 0;  ///< none while no language is configured
    /// None, with a message, for one that is unknown or not supported.
    virtual const ILanguage* GetLanguage(std::string_view languageName) const = 0;

    /// A missing key is logged and gives itself.
    virtual std::string GetString(std::string_view key) const = 0;
    virtual std::string GetString(std::string_view key, std::string_view language) const = 0;
    virtual std::string GetString(std::string_view key, const ILanguage* language) const = 0;
    /// With the values in place of {0}, {1}, … A text that doesn't fit them is logged and stays as it is.
    virtual std::string GetStringFormat(std::string_view key, std::span<const std::string> values) const = 0;
    /// False when the key is missing; the text is what GetString() gives all the same.
    virtual bool TryGetString(std::string_view key, std::string& stringValue) const = 0;
    virtual bool TryGetString(std::string_view key, std::string_view language,
                              std::string& stringValue) const = 0;
    virtual bool TryGetString(std::string_view key, const ILanguage* language,
                              std::string& stringValue) const = 0;
    virtual bool TryGetStringFormat(std::string_view key, std::string& stringValue,
                                    std::span<const std::string> values) const = 0;

    /// For whoever draws strictly from left to right. Break the text into lines before.
    virtual std::string ApplyBiDi(std::string_view text) const = 0;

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

    /// Whether the font has all letters of the language's texts. Looked up once.
    virtual bool FontSupportsLanguage(const std::shared_ptr<Font>& font, const ILanguage* language) = 0;
    bool ValidateFont(const std::shared_ptr<Font>& font, std::string_view language) {
        return FontSupportsLanguage(font, GetLanguage(language));
    }
    /// The font itself, or the default one.
    virtual std::shared_ptr<Font> ValidateFontForCurrentLanguage(const std::shared_ptr<Font>& font) = 0;

    /// Any thread.
    virtual void RegisterILanguageChangeObserver(ILanguageChangeObserver& observer) = 0;
    virtual void UnregisterILanguageChangeObserver(ILanguageChangeObserver& observer) = 0;
    virtual Signal<const ILanguage&>& LanguageChanged() = 0;
};

}  // namespace Veltrane::Localization

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::Localization::ILocalizationService> Localization;
}
