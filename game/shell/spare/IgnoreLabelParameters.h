#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"
#include "sdk/localization/Label.h"
#include "sdk/localization/LanguageFollower.h"

namespace Game {

/// Takes away the parameters of the label beside it in languages that say it without them.
class IgnoreLabelParameters : public Component {
public:
    static void Describe(TypeBuilder<IgnoreLabelParameters>& type);

    std::vector<std::string> ignoreLanguages;  ///< by name
    WeakRef<Veltrane::UI::Label> label;
    std::vector<std::string> defaultParameters;  ///< what the label had at first

    void OnCreate() override;
    void OnDestroy() override { language.End(); }

private:
    void Update();

    Veltrane::Localization::LanguageFollower language{Action<>(this, &IgnoreLabelParameters::Update)};
};

}  // namespace Game
