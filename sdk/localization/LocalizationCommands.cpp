#include "sdk/localization/LocalizationCommands.h"

#include "sdk/core/Core.h"
#include "sdk/localization/ILocalizationService.h"
#include "sdk/log/EventMethodAttribute.h"
#include "sdk/log/Log.h"

namespace Veltrane::Localization {

void LanguageParam::Describe(TypeBuilder<LanguageParam>& type) { type.Field<&LanguageParam::language>(); }

void LocalizationCommands::Describe(TypeBuilder<LocalizationCommands>& type) {
    type.Method("SetActiveLanguage", &LocalizationCommands::SetActiveLanguage,
                Events::EventMethodAttribute());
}

void LocalizationCommands::SetActiveLanguage(Ref<LanguageParam> langParam) {
    if (langParam && Core::Localization) Core::Localization->SetActiveLanguage(langParam->language);
}

void LocaleCommands::Describe(TypeBuilder<LocaleCommands>& type) {
    type.Method("SetActiveLanguage", &LocaleCommands::SetActiveLanguage, Events::EventMethodAttribute());
}

void LocaleCommands::SetActiveLanguage(Ref<LanguageParam> langParam) {
    Log::Warning(
        "LocaleCommands is obsolete and will be removed in the future. Use LocalizationCommands instead.");
    LocalizationCommands::SetActiveLanguage(langParam);
}

void RegisterLocalizationCommands(TypeRegistry& types) {
    AddComponent<LanguageParam, Events::EventParameterComponent>(types,
                                                                 "Veltrane.Localization.LanguageParam");
    types.Add<LocalizationCommands>("Veltrane.Localization.LocalizationCommands");
    types.Add<LocaleCommands>("Veltrane.Localization.LocaleCommands");
}

}  // namespace Veltrane::Localization
