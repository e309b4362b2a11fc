#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"
#include "sdk/localization/ILocalizationService.h"
#include "sdk/localization/Label.h"

namespace Game {

/// Takes away the parameters of the label beside it in languages that say it without them.
class IgnoreLabelParameters : public Component {
public:
    static void Describe(TypeBuilder<IgnoreLabelParameters>& type);

    std::vector<std::string> ignoreLanguages;  ///< by name
    WeakRef<Veltrane::UI::Label> label;
    std::vector<std::string> defaultParameters;  ///< what the label had at first

    void OnCreate() override;

private:
    void OnLanguageChanged(const Veltrane::Localization::ILanguage& language);
    ScopedConnection changes;
};

}  // namespace Game
