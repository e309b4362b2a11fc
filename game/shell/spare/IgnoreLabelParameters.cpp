#include "game/shell/spare/IgnoreLabelParameters.h"

#include <algorithm>

#include "sdk/core/Core.h"

namespace Game {

void IgnoreLabelParameters::Describe(TypeBuilder<IgnoreLabelParameters>& type) {
    type.Field<&IgnoreLabelParameters::ignoreLanguages>();
}

void IgnoreLabelParameters::OnCreate() {
    label = Find<Veltrane::UI::Label>();
    if (!label || !Core::Localization) return;
    defaultParameters = label->Parameters();
    changes = Core::Localization->LanguageChanged().Add(this, &IgnoreLabelParameters::OnLanguageChanged);
    if (auto language = Core::Localization->ActiveLanguage()) OnLanguageChanged(*language);
}

void IgnoreLabelParameters::OnLanguageChanged(const Veltrane::Localization::ILanguage& language) {
    auto isIgnored = std::ranges::find(ignoreLanguages, language.Name()) != ignoreLanguages.end();
    if (label) label->ReplaceParameters(isIgnored ? std::vector<std::string>() : defaultParameters);
}

void RegisterIgnoreLabelParameters(TypeRegistry& types) {
    AddComponent<IgnoreLabelParameters>(types, "Game.IgnoreLabelParameters");
}

}  // namespace Game
