/*
 * Declares a tester element with a fixed text and a changeable flag.
 */
#pragma once

#include "sdk/core/TesterContract.h"

namespace Veltrane::TesterGUI {

class BoolStatusDisplay : public VisualElement, public Elements::IBoolStatusDisplay {
public:
    BoolStatusDisplay(std::string text, bool value);

    bool Value() const override { return value; }
    void SetValue(bool newValue) override;
    // Needs a shared pointer that already owns this object.
    VisualElementRef GetVisualElement() override { return shared_from_this(); }

protected:
    void Renew(SceneObject& body) override;

private:
    std::string text;
    bool value;
};

}  // namespace Veltrane::TesterGUI
