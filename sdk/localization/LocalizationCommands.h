#pragma once

#include <string>

#include "sdk/events/EventParameterComponent.h"

namespace Veltrane::Localization {

/// A component with the name of a language, for LocalizationCommands::SetActiveLanguage().
class LanguageParam : public Events::EventParameterComponent {
public:
    static void Describe(TypeBuilder<LanguageParam>& type);
    std::string language;
};

/// Methods that events in a scene can call. They do nothing if there is no localization service.
class LocalizationCommands {
public:
    static void Describe(TypeBuilder<LocalizationCommands>& type);
    static void SetActiveLanguage(Ref<LanguageParam> langParam);
};

/// The former name of LocalizationCommands. Older scenes still use it.
class LocaleCommands {
public:
    static void Describe(TypeBuilder<LocaleCommands>& type);
    static void SetActiveLanguage(Ref<LanguageParam> langParam);
};

}  // namespace Veltrane::Localization
