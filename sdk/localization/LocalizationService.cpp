#include "sdk/localization/LocalizationService.h"

#include <algorithm>

#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "platform/device/Screen.h"
#include "platform/resources/Resources.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/data/IDataService.h"
#include "sdk/host/LoggerConfigurator.h"
#include "sdk/json/Exceptions.h"
#include "sdk/json/Json.h"
#include "sdk/json/TextUtility.h"
#include "sdk/localization/BidiEngine.h"
#include "sdk/localization/SystemLanguage.h"
#include "sdk/log/Log.h"
#include "sdk/util/FontUtility.h"

namespace Veltrane::Localization {
namespace {

constexpr std::string_view NoSuchLanguage =
    "Language to set is null, or the used language identifier is incorrect and the language is not defined "
    "in Config";

constexpr std::string_view ListenerError = "Error after a change of language: ";

void LoadLetters() {
    auto text = Resources::Current().LoadText("Localization/bidi");
    if (!text) {
        Log::Error("Could not find bidi asset under Localization/bidi!");
        return;
    }
    Bidi::BidiEngine::SetData(Serialization::Json::DeserializeFromString<Bidi::BidiData>(*text));
    Bidi::BidiEngine::PreallocateBidi();
}

}  // namespace

void ILocalizationService::Describe(TypeBuilder<ILocalizationService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/localizationServiceType",
                                      "Veltrane.Localization.LocalizationService"})
        .With(ServiceInitializationConfigurationAttribute{true});
}

void LocalizationService::Describe(TypeBuilder<LocalizationService>& type) {
    type.FormerlyKnownAs("Veltrane.Localization.LocaleService")
        .FormerlyKnownAs("Veltrane.Localization.Locale")
        .With(RequiredServicesAttribute())
        .With(InitializeAfterServicesAttribute::Of<ILoggerConfiguratorService, Data::IDataService>());
}

// Starting the service. The stored language becomes active. If none is stored, it is the device's language,
// or the default language if forceDefaultLanguage is set. If that language isn't available, the first
// available one of these is used: the default language, English, any other.

void LocalizationService::Initialize(std::function<void(bool)> callback) {
    LoadLetters();
    controller.Load(Core::Config, false);
    if (!controller.Node().languages.empty()) ChooseFirstLanguage();
    callback(true);
}

void LocalizationService::ChooseFirstLanguage() {
    auto identifier = FirstIdentifier();
    Log::InfoFormat("Resolved initial language identifier: '{0}'.", identifier);
    FindStoredLanguage(identifier);
    Log::InfoFormat("Language identifier after save: '{0}'.", activeLanguageProperty->Value());
    if (!IsUsable(activeLanguageProperty->Value().value_or(""))) {
        activeLanguageProperty->SetValue(FallbackIdentifier());
        Log::InfoFormat("Language identifier after fallback: '{0}'.", activeLanguageProperty->Value());
    }
    auto final = activeLanguageProperty->Value().value_or("");
    Log::InfoFormat("Starting localization with language identifier '{0}'.", final);
    if (auto language = GetLanguage(final)) {
        SetActiveLanguage(language);
    } else {
        Log::Error(NoSuchLanguage);
    }
}

/// Gets the property that stores the language. Called again before each change, because clearing the save
/// data removes the property, and a removed property isn't saved.
void LocalizationService::FindStoredLanguage(const std::string& byDefault) {
    if (auto data = Core::GetService<Data::IDataService>()) {
        activeLanguageProperty =
            data->GetProperty<NullableString>("localeLang", byDefault, data->DefaultLocalContainerKey());
    }
    if (!activeLanguageProperty) {
        activeLanguageProperty = std::make_shared<SmartProperty<NullableString>>(byDefault);
    }
}

std::string LocalizationService::FirstIdentifier() const {
    auto& node = controller.Node();
    auto device = SystemLanguage::OfDevice();
    return node.forceDefaultLanguage || !device.IsKnown() ? node.defaultLanguage : std::string(device.Name());
}

std::string LocalizationService::FallbackIdentifier() const {
    auto& byDefault = controller.Node().defaultLanguage;
    if (IsUsable(byDefault)) return byDefault;
    auto& usable = GetAllLanguages();
    auto english = std::ranges::find_if(usable, [](const ILanguage* language) {
        return ToLower(language->Name()).find("english") != std::string::npos;
    });
    if (english != usable.end()) return (*english)->Name();
    return usable.empty() ? "" : usable.front()->Name();
}

bool LocalizationService::IsUsable(std::string_view identifier) const {
    return GetLanguage(identifier) != nullptr;
}

void LocalizationService::Deinitialize(std::function<void()> callback) {
    LetObserversGo();
    callback();
}

// Finding and choosing languages

const ILanguage* LocalizationService::GetLanguage(std::string_view languageName) const {
    return controller.GetLanguage(languageName);
}

void LocalizationService::SetActiveLanguage(const SystemLanguage& language) {
    SetActiveLanguage(language.Name());
}

void LocalizationService::SetActiveLanguage(std::string_view language) {
    SetActiveLanguage(GetLanguage(language));
}

void LocalizationService::SetActiveLanguage(const ILanguage* language) {
    if (!language) {
        Exceptions::Throw(ArgumentError(std::string(NoSuchLanguage) + " Parameter name: language"));
        return;
    }
    if (language == activeLanguage) return;
    if (std::ranges::find(GetAllLanguages(), language) == GetAllLanguages().end()) {
        Log::ErrorFormat("Attempting to set language '{0}' but it is not defined in Config",
                         language->Name());
        return;
    }
    activeLanguage = language;
    Screen::Current().SetMirrored(language->RightToLeft());
    FindStoredLanguage(language->Name());
    activeLanguageProperty->SetValue(language->Name());
    for (auto observer : Observers()) {
        if (!IsRegistered(*observer)) continue;
        RunLogged([&] { observer->OnLanguageChanged(*activeLanguage); }, ListenerError);
    }
    languageChanged.RaiseLogged(ListenerError, *activeLanguage);
}

std::vector<std::string> LocalizationService::GetAllLanguageNames() const {
    std::vector<std::string> names;
    for (auto language : GetAllLanguages()) names.push_back(language->Name());
    return names;
}

// Finding texts

std::string LocalizationService::GetString(std::string_view key) const {
    return GetString(key, activeLanguage);
}

std::string LocalizationService::GetString(std::string_view key, std::string_view language) const {
    return GetString(key, GetLanguage(language));
}

std::string LocalizationService::GetString(std::string_view key, const ILanguage* language) const {
    std::string text;
    TryGetString(key, language, text);
    return text;
}

std::string LocalizationService::GetStringFormat(std::string_view key,
                                                 std::span<const std::string> values) const {
    std::string text;
    TryGetStringFormat(key, text, values);
    return text;
}

bool LocalizationService::TryGetString(std::string_view key, std::string& stringValue) const {
    return TryGetString(key, activeLanguage, stringValue);
}

bool LocalizationService::TryGetString(std::string_view key, std::string_view language,
                                       std::string& stringValue) const {
    return TryGetString(key, GetLanguage(language), stringValue);
}

bool LocalizationService::TryGetString(std::string_view key, const ILanguage* language,
                                       std::string& stringValue) const {
    return controller.TryGetString(key, language, stringValue);
}

bool LocalizationService::TryGetStringFormat(std::string_view key, std::string& stringValue,
                                             std::span<const std::string> values) const {
    return controller.TryGetStringFormat(key, activeLanguage, stringValue, values);
}

std::vector<std::string> LocalizationService::GetAllStrings(const ILanguage* language) const {
    return controller.GetAllStrings(language);
}

std::vector<std::string> LocalizationService::GetAllStrings() const { return GetAllStrings(activeLanguage); }

std::string LocalizationService::ApplyBiDi(std::string_view text) const {
    return Bidi::BidiEngine::LogicalToVisual(text);
}

// Choosing fonts that have all letters of a language

bool LocalizationService::FontSupportsLanguage(const std::shared_ptr<Font>& font, const ILanguage* language) {
    if (!language || !font) {
        Exceptions::Throw(ArgumentError(language ? "Font to validate cannot be null Parameter name: font"
                                                 : "Language cannot be null Parameter name: language"));
        return false;
    }
    if (IsExcluded(*font, *language)) return false;
    auto& data = DataOf(font);
    if (std::ranges::count(data.checkedLanguages, language) == 0) {
        data.checkedLanguages.push_back(language);
        if (HasAllLetters(*font, *language)) data.supportedLanguages.push_back(language);
    }
    return std::ranges::count(data.supportedLanguages, language) > 0;
}

bool LocalizationService::IsExcluded(const Font& font, const ILanguage& language) const {
    return std::ranges::any_of(controller.Node().fontsConfiguration, [&](auto& configured) {
        return configured.fontName == font.Name() &&
               std::ranges::count(configured.unsupportedLanguages, language.Name()) > 0;
    });
}

LocalizationService::FontValidationData& LocalizationService::DataOf(const std::shared_ptr<Font>& font) {
    std::erase_if(fontSupport, [](auto& data) { return data.font.expired(); });
    auto found = std::ranges::find_if(fontSupport, [&](auto& data) { return data.font.lock() == font; });
    if (found != fontSupport.end()) return *found;
    return fontSupport.emplace_back(FontValidationData{font, {}, {}});
}

/// Whether the font has all characters of the language's texts, except for placeholders such as {0}. "{{" and
/// "}}" stand for single braces.
bool LocalizationService::HasAllLetters(const Font& font, const ILanguage& language) const {
    for (auto& text : GetAllStrings(&language)) {
        auto isInside = false;
        for (size_t at = 0; at < text.size();) {
            auto letter = NextCodePoint(text, at);
            if (letter == U'{' || letter == U'}') {
                auto isDouble = at < text.size() && text[at] == char(letter);
                auto opens = letter == U'{';
                if (!isDouble && opens != isInside) {
                    isInside = opens;
                    continue;
                }
                if (isDouble) ++at;
                if (isInside || !isDouble) {
                    Log::WarningFormat("Incorrect curly brackets sequence in phrase '{0}'", text);
                    continue;
                }
            }
            // Characters above U+FFFF, for example emojis, always count as missing. So a language whose texts
            // contain one is shown in the default font.
            if (isInside || (letter < 0x10000 && Utility::FontUtility::FontHasCharacter(font, letter)))
                continue;
            Log::WarningFormat("Unsupported character '{0}' ({1}) in text \"{2}\"", ToUtf8(letter),
                               uint32_t(letter), text);
            return false;
        }
    }
    return true;
}

std::shared_ptr<Font> LocalizationService::ValidateFontForCurrentLanguage(const std::shared_ptr<Font>& font) {
    return FontSupportsLanguage(font, activeLanguage) ? font : Utility::FontUtility::DefaultFont();
}

// Notifying observers of language changes

void LocalizationService::RegisterILanguageChangeObserver(ILanguageChangeObserver& observer) {
    {
        std::lock_guard hold(observersLock);
        languageChangeObservers.insert(&observer);
    }
    observer.OnRegisteredToLanguageChanges();
}

void LocalizationService::UnregisterILanguageChangeObserver(ILanguageChangeObserver& observer) {
    {
        std::lock_guard hold(observersLock);
        languageChangeObservers.erase(&observer);
    }
    observer.OnUnregisteredFromLanguageChanges();
}

void LocalizationService::LetObserversGo() {
    for (auto observer : Observers()) {
        if (IsRegistered(*observer)) UnregisterILanguageChangeObserver(*observer);
    }
}

std::vector<ILanguageChangeObserver*> LocalizationService::Observers() const {
    std::lock_guard hold(observersLock);
    return {languageChangeObservers.begin(), languageChangeObservers.end()};
}

bool LocalizationService::IsRegistered(ILanguageChangeObserver& observer) const {
    std::lock_guard hold(observersLock);
    return languageChangeObservers.contains(&observer);
}

void RegisterLocalizationService(TypeRegistry& types) {
    types.AddInterface<ILocalizationService, ICoreService>("Veltrane.Localization.ILocalizationService");
    types.Add<LocalizationService, AsyncCoreService, ILocalizationService>(
        "Veltrane.Localization.LocalizationService");
}

}  // namespace Veltrane::Localization
