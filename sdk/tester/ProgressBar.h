/*
 * A progress bar element whose fill is kept as one float share. The percent has no field of its
 * own and is set through that share.
 */
#pragma once

#include "sdk/core/TesterContract.h"

namespace Veltrane::TesterGUI {

class ProgressBar : public VisualElement, public Elements::IProgressBar {
public:
    explicit ProgressBar(std::string text);

    std::string Text() const override { return text; }
    void SetText(const std::string& value) override;
    bool RightToLeft() const override { return rightToLeft; }
    void SetRightToLeft(bool value) override;
    bool IsWarning() const override { return isWarning; }
    void SetIsWarning(bool value) override;
    int Percent() const override;
    // Dividing as float keeps the fraction: 37 becomes 0.37, where an integer division would give
    // 0.
    void SetPercent(int value) override { SetNormalizedValue(static_cast<float>(value) / 100); }
    float NormalizedValue() const override { return normalizedValue; }
    void SetNormalizedValue(float value) override;
    bool IsActive() const override { return isActive; }
    void SetIsActive(bool value) override;
    // Needs a bar that is already owned by a shared_ptr; shared_from_this fails otherwise, for
    // example in the constructor.
    VisualElementRef GetVisualElement() override { return shared_from_this(); }

protected:
    void Renew(SceneObject& body) override;

private:
    std::string text;
    float normalizedValue = 0;
    bool rightToLeft = false, isWarning = false, isActive = true;
};

}  // namespace Veltrane::TesterGUI
