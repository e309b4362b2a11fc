#pragma once

#include "sdk/core/TesterContract.h"

namespace Veltrane::TesterGUI {

/// The panel's status line. A new message is green at first, then fades.
class StatusDisplayer {
public:
    explicit StatusDisplayer(SceneObject& document);
    ~StatusDisplayer() { statusLabel->DisconnectAll(); }  // the panel may outlive this object and call Fade()
    void DisplayStatus(const std::string& message);

private:
    bool Fade();

    /// A message fades to targetOpacity within 1 / fadeSpeed seconds.
    static constexpr float targetOpacity = 0.4f, fadeSpeed = 2;
    std::shared_ptr<Label> statusLabel;
    float fadePhase = 1;  ///< 0: new message, 1: faded
    bool isFading = false;
};

}  // namespace Veltrane::TesterGUI
