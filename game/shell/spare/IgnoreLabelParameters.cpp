#include "game/shell/spare/IgnoreLabelParameters.h"

#include <algorithm>

namespace Game {

void IgnoreLabelParameters::Describe(TypeBuilder<IgnoreLabelParameters>& type) {
    type.Field<&IgnoreLabelParameters::ignoreLanguages>();
}

void IgnoreLabelParameters::OnCreate() {
    label = Find<Veltrane::UI::Label>();
    if (!label) return;
    defaultParameters = label->Parameters();
    language.Begin();  // calls Update() again when the SDK has started or the language changes
    Update();
}

void IgnoreLabelParameters::Update() {
    auto service = Veltrane::Localization::LanguageFollower::ReadyService();
    auto active = service ? service->ActiveLanguage() : nullptr;
    if (!active || !label) return;
    auto isIgnored = std::ranges::find(ignoreLanguages, active->Name()) != ignoreLanguages.end();
    label->ReplaceParameters(isIgnored ? std::vector<std::string>() : defaultParameters);
}

void RegisterIgnoreLabelParameters(TypeRegistry& types) {
    AddComponent<IgnoreLabelParameters>(types, "Game.IgnoreLabelParameters");
}

}  // namespace Game
