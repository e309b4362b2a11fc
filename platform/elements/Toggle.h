#pragma once

#include "platform/elements/Element.h"

namespace platform::Elements {

/// Something that is on or off.
class Toggle : public Element {
public:
    explicit Toggle(std::string text = "", bool isOn = false, std::string look = "Toggle")
        : Element(std::move(look)), text(std::move(text)), isOn(isOn) {}

    const std::string& Text() const { return text; }
    void SetText(std::string value);
    bool Value() const { return isOn; }
    void SetValue(bool value);  ///< tells of a change
    Signal<bool> ValueChanged;

    void Dismantle() override;

protected:
    void Connect(SceneObject& body) override;
    void Renew(SceneObject& body) override;

private:
    std::string text;
    bool isOn;
};

}  // namespace platform::Elements
