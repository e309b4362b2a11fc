#include "sdk/tester/ProgressBar.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/Image.h"
#include "platform/elements/Bodies.h"
#include "sdk/tester/UIStyles.h"

namespace Veltrane::TesterGUI {

ProgressBar::ProgressBar(std::string text) : VisualElement(UIStyles::progressBar), text(std::move(text)) {}

void ProgressBar::SetText(const std::string& value) {
    text = value;
    Changed();
}

void ProgressBar::SetRightToLeft(bool value) {
    rightToLeft = value;
    Changed();
}

void ProgressBar::SetIsWarning(bool value) {
    isWarning = value;
    Changed();
}

int ProgressBar::Percent() const { return static_cast<int>(std::nearbyint(normalizedValue * 100)); }

void ProgressBar::SetNormalizedValue(float value) {
    normalizedValue = std::clamp(value, 0.0f, 1.0f);
    Changed();
}

void ProgressBar::SetIsActive(bool value) {
    constexpr float Dim = 0.4f;
    isActive = value;
    SetOpacity(value ? 1 : Dim);
}

void ProgressBar::Renew(SceneObject& body) {
    VisualElement::Renew(body);
    platform::Elements::ShowText(body, "Words", text);
    auto track = body.FindChild("Track"), fill = body.FindChild("Track/Fill");
    if (!track || !fill) return;
    track->Find<Image>()->SetColor(isWarning ? Color{0.3f, 0.2764706f, 0.0047058826f, 0.3f}
                                             : Color{0, 0.3f, 0, 0.3f});
    fill->Find<Image>()->SetColor(isWarning ? Color{0.65f, 0.5990196f, 0.010196079f, 0.65f}
                                            : Color{0, 0.65f, 0, 0.65f});
    // With `rightToLeft`, the coloured part is at the right end and shows the remaining share: it shrinks as
    // the value grows.
    Rectangle::Of(*fill).SetAnchors({rightToLeft ? normalizedValue : 0, 0},
                                    {rightToLeft ? 1 : normalizedValue, 1});
}

}  // namespace Veltrane::TesterGUI
