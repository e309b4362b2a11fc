/*
 * Declares the service that finds texts by key, in the active language or in one given by name or
 * pointer. The list of languages comes straight from the configuration controller, while the
 * active language is a plain pointer that starts as null. Other code can learn of a language
 * change through a signal or as a registered observer. Observers are held as raw pointers next to
 * their own mutex, and the results of font checks are remembered per font.
 */
#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <unordered_set>
#include <vector>

#include "sdk/json/SmartProperty.h"
#include "sdk/localization/ILocalizationService.h"
#include "sdk/localization/LocalizationConfigNodeController.h"

namespace Veltrane::Localization {

/// Takes texts from the configuration, and stores which language the player has chosen.
class LocalizationService : public AsyncCoreService, public ILocalizationService {
public:
    static void Describe(TypeBuilder<LocalizationService>& type);
    // The body runs before the members are destroyed, so the observer set and its mutex still
    // exist here.
    ~LocalizationService() override { LetObserversGo(); }

    // Null until a language has been set, so callers have to check it.
    const ILanguage* ActiveLanguage() const override { return activeLanguage; }
    const ILanguage* GetLanguage(std::string_view languageName) const override;

    std::string GetString(std::string_view key) const override;
    std::string GetString(std::string_view key, std::string_view language) const override;
    std::string GetString(std::string_view key, const ILanguage* language) const override;
    std::string GetStringFormat(std::string_view key, std::span<const std::string> values) const override;
    bool TryGetString(std::string_view key, std::string& stringValue) const override;
    bool TryGetString(std::string_view key, std::string_view language,
                      std::string& stringValue) const override;
    bool TryGetString(std::string_view key, const ILanguage* language,
                      std::string& stringValue) const override;
    // Here `stringValue` comes before the values, unlike in TryGetString(), where it is last.
    bool TryGetStringFormat(std::string_view key, std::string& stringValue,
                            std::span<const std::string> values) const override;
    std::string ApplyBiDi(std::string_view text) const override;

    void SetActiveLanguage(const SystemLanguage& language) override;
    void SetActiveLanguage(std::string_view language) override;
    void SetActiveLanguage(const ILanguage* language) override;

    std::vector<std::string> GetAllLanguageNames() const override;
    const std::vector<const ILanguage*>& GetAllLanguages() const override {
        return controller.GetAllLanguages();
    }
    std::vector<std::string> GetAllStrings(const ILanguage* language) const override;
    std::vector<std::string> GetAllStrings() const override;

    bool FontSupportsLanguage(const std::shared_ptr<Font>& font, const ILanguage* language) override;
    std::shared_ptr<Font> ValidateFontForCurrentLanguage(const std::shared_ptr<Font>& font) override;

    void RegisterILanguageChangeObserver(ILanguageChangeObserver& observer) override;
    void UnregisterILanguageChangeObserver(ILanguageChangeObserver& observer) override;
    Signal<const ILanguage&>& LanguageChanged() override { return languageChanged; }

protected:
    void Initialize(std::function<void(bool succeeded)> callback) override;
    void Deinitialize(std::function<void()> callback) override;

private:
    /// For one font: the languages that were checked, and those of them that the font supports. The entry is
    /// removed after the font is destroyed.
    struct FontValidationData {
        // Weak, so that remembering a result doesn't keep the font alive.
        std::weak_ptr<Font> font;
        // Two lists tell "not supported" from "not checked yet": with A and B checked and only A
        // supported, B is known to fail, but C still has to be checked.
        std::vector<const ILanguage*> checkedLanguages, supportedLanguages;
    };

    void ChooseFirstLanguage();
    void FindStoredLanguage(const std::string& byDefault);
    std::string FirstIdentifier() const;
    std::string FallbackIdentifier() const;
    bool IsUsable(std::string_view identifier) const;

    bool IsExcluded(const Font& font, const ILanguage& language) const;
    bool HasAllLetters(const Font& font, const ILanguage& language) const;
    FontValidationData& DataOf(const std::shared_ptr<Font>& font);

    void LetObserversGo();
    // Returns a copy, which can be gone through without holding the lock. It doesn't keep the
    // observers alive.
    std::vector<ILanguageChangeObserver*> Observers() const;
    bool IsRegistered(ILanguageChangeObserver& observer) const;

    // Declared first and therefore destroyed last, after the members below.
    Configuration::LocalizationConfigNodeController controller;
    const ILanguage* activeLanguage = nullptr;
    /// Name of the active language, stored on the device for the next start.
    std::shared_ptr<SmartProperty<NullableString>> activeLanguageProperty;
    Signal<const ILanguage&> languageChanged;
    // Growing or erasing moves entries, so don't keep a reference to one across such changes.
    std::vector<FontValidationData> fontSupport;

    // Mutable, so that const methods can lock it too.
    mutable std::mutex observersLock;
    // Not owned: an observer has to be unregistered before it is destroyed. Adding one twice keeps
    // a single entry.
    std::unordered_set<ILanguageChangeObserver*> languageChangeObservers;
};

}  // namespace Veltrane::Localization
