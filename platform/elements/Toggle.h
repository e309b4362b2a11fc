#pragma once

#include "platform/elements/TextElement.h"

namespace platform::Elements {

/// A switch that is on or off.
class Toggle : public TextElement {
public:
    explicit Toggle(std::string text = "", bool isOn = false, std::string templateName = "Toggle")
        : TextElement(std::move(templateName), std::move(text)), isOn(isOn) {}

    bool Value() const { return isOn; }
    void SetValue(bool value);  ///< raises ValueChanged if the value has changed
    Signal<bool> ValueChanged;

    void DisconnectAll() override;

protected:
    void Connect(SceneObject& body) override;
    void Renew(SceneObject& body) override;

private:
    bool isOn;
};

}  // namespace platform::Elements
