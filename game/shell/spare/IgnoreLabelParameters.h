#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"
#include "sdk/localization/Label.h"
#include "sdk/localization/LanguageFollower.h"

namespace Game {

/// For a label whose translated text contains parameters, for example a number. In some languages the text
/// has none. While one of these is active, this component removes the parameters from the label on its
/// object.
class IgnoreLabelParameters : public Component {
public:
    static void Describe(TypeBuilder<IgnoreLabelParameters>& type);

    std::vector<std::string> ignoreLanguages;  ///< names of the languages without parameters
    WeakRef<Veltrane::UI::Label> label;
    std::vector<std::string> defaultParameters;  ///< the label's own parameters, for all other languages

    void OnCreate() override;
    void OnDestroy() override { language.End(); }

private:
    void Update();

    Veltrane::Localization::LanguageFollower language{Action<>(this, &IgnoreLabelParameters::Update)};
};

}  // namespace Game
