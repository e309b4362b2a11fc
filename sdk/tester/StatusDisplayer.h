#pragma once

#include "sdk/core/TesterContract.h"

namespace Veltrane::TesterGUI {

/// The line that tells what just happened: green at first, then it fades.
class StatusDisplayer {
public:
    explicit StatusDisplayer(SceneObject& document);
    ~StatusDisplayer() { statusLabel->Dismantle(); }  // the panel may last longer
    void DisplayStatus(const std::string& message);

private:
    bool Fade();

    static constexpr float targetOpacity = 0.4f, fadeSpeed = 2;  ///< per second
    std::shared_ptr<Label> statusLabel;
    float fadePhase = 1;
    bool isFading = false;
};

}  // namespace Veltrane::TesterGUI
