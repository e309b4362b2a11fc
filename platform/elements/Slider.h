#pragma once

#include "platform/elements/Element.h"

namespace platform::Elements {

/// A slider for a number, with its name (`text`) and its value beside it.
class Slider : public Element {
public:
    explicit Slider(std::string text = "", float low = 0, float high = 1, float value = 0);

    const std::string& Text() const { return text; }
    float Low() const { return low; }
    float High() const { return high; }
    void SetRange(float newLow, float newHigh);
    float Value() const { return value; }
    void SetValue(float newValue);          ///< raises ValueChanged if the value has changed
    void SetValueSilently(float newValue);  ///< doesn't raise ValueChanged
    Signal<float> ValueChanged;

    void DisconnectAll() override;

protected:
    void Connect(SceneObject& body) override;
    void Renew(SceneObject& body) override;

private:
    float Within(float newValue) const;

    std::string text;
    float low, high, value;
};

}  // namespace platform::Elements
