#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"
#include "sdk/localization/Label.h"
#include "sdk/localization/LanguageFollower.h"

namespace Game {

/// Removes the parameters of the label on the same object in languages whose text doesn't use them.
class IgnoreLabelParameters : public Component {
public:
    static void Describe(TypeBuilder<IgnoreLabelParameters>& type);

    std::vector<std::string> ignoreLanguages;  ///< names of those languages
    WeakRef<Veltrane::UI::Label> label;
    std::vector<std::string> defaultParameters;  ///< the label's own parameters, for all other languages

    void OnCreate() override;
    void OnDestroy() override { language.End(); }

private:
    void Update();

    Veltrane::Localization::LanguageFollower language{Action<>(this, &IgnoreLabelParameters::Update)};
};

}  // namespace Game
