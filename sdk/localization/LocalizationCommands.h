#pragma once

#include <string>

#include "sdk/events/EventParameterComponent.h"

namespace Veltrane::Localization {

/// Names the language for LocalizationCommands.
class LanguageParam : public Events::EventParameterComponent {
public:
    static void Describe(TypeBuilder<LanguageParam>& type);
    std::string language;
};

/// What scene-authored calls can do with languages. Without localization they do nothing.
class LocalizationCommands {
public:
    static void Describe(TypeBuilder<LocalizationCommands>& type);
    static void SetActiveLanguage(Ref<LanguageParam> langParam);
};

/// Older scenes call it.
class LocaleCommands {
public:
    static void Describe(TypeBuilder<LocaleCommands>& type);
    static void SetActiveLanguage(Ref<LanguageParam> langParam);
};

}  // namespace Veltrane::Localization
