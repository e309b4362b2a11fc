/*
 * Puts one label into the document's status bar and animates it: DisplayStatus sets the text and
 * rewinds fadePhase, from which Fade derives colour and opacity in each frame.
 */
#include "sdk/tester/StatusDisplayer.h"

#include <algorithm>

#include "platform/canvas/TextBox.h"
#include "platform/core/Clock.h"
#include "platform/elements/Panel.h"
#include "sdk/tester/DocumentBinding.h"
#include "sdk/tester/UIObjectNames.h"

namespace Veltrane::TesterGUI {

StatusDisplayer::StatusDisplayer(SceneObject& document) : statusLabel(std::make_shared<Label>()) {
    auto& bar = *FindNamed(document, UIObjectNames::StatusBar, true);
    auto& panel = *document.Find<platform::Elements::Panel>();
    if (auto text = bar.FindBelow<TextBox>()) {
        panel.Adopt(statusLabel, text->Owner());
    } else {
        panel.Show(statusLabel, bar);
    }
}

void StatusDisplayer::DisplayStatus(const std::string& message) {
    statusLabel->SetText(message);
    fadePhase = 0;
    if (std::exchange(isFading, true)) return;  // the running fade starts again from the new fadePhase
    statusLabel->EachFrame([this] { return Fade(); });
}

bool StatusDisplayer::Fade() {
    constexpr Color Start{0, 1, 0.2f, 1};
    // With fadeSpeed 2, a frame of 0.1 s adds 0.2. The limit keeps a long frame from passing 1.
    fadePhase = std::min(fadePhase + Clock::Current().Delta() * fadeSpeed, 1.0f);
    // Moves each component towards 1, so green turns white: at phase 0.5, blue has gone from 0.2
    // to 0.6.
    auto mix = [&](float from) { return from + (1 - from) * fadePhase; };
    statusLabel->SetColor({mix(Start.red), mix(Start.green), mix(Start.blue), 1});
    statusLabel->SetOpacity(1 + fadePhase * (targetOpacity - 1));
    // isFading gets the returned value too, so that the next message knows whether Fade must be
    // registered again.
    return isFading = fadePhase < 1;
}

}  // namespace Veltrane::TesterGUI
