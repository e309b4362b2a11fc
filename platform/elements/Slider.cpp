#include "platform/elements/Slider.h"

#include <algorithm>
#include <charconv>

#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/PointerEvent.h"
#include "platform/canvas/Rectangle.h"
#include "platform/elements/Bodies.h"

namespace platform::Elements {
namespace {

/// Reports the position of the finger on the slider's track, from 0 to 1.
class Grip : public Component, public PressHandler, public DragHandler {
public:
    Signal<float> Moved;

    void OnPress(PointerEvent& event) override {
        auto corners = Rectangle::Of(PartOf(Owner(), "Track")).Corners();
        start = corners[0].x, end = corners[3].x;
        Follow(event);
    }
    void OnDragPrepare(PointerEvent& event) override { event.needsDragStart = false; }
    void OnDrag(PointerEvent& event) override { Follow(event); }

private:
    void Follow(const PointerEvent& event) {
        if (end <= start || !ElementGroup::LetsReact(Owner())) return;
        Moved.Raise(std::clamp((event.position.x - start) / (end - start), 0.0f, 1.0f));
    }

    /// Left and right end of the track at the time of the press, in pixels. Not measured again during a drag:
    /// if the slider changes the scale of the user interface, its track moves, and the value would jump.
    float start = 0, end = 0;
};

/// The shortest text that reads back as the same number.
std::string ExactText(float value) {
    char text[32];
    return {text, std::to_chars(text, std::end(text), value).ptr};
}

}  // namespace

Slider::Slider(std::string text, float low, float high, float value)
    : Element("Slider"), text(std::move(text)), low(low), high(high), value(Within(value)) {}

float Slider::Within(float newValue) const { return std::max(low, std::min(newValue, high)); }

void Slider::SetRange(float newLow, float newHigh) {
    low = newLow;
    high = newHigh;
    SetValue(value);
    Changed();
}

void Slider::SetValue(float newValue) {
    auto before = value;
    SetValueSilently(newValue);
    if (value == before) return;
    auto kept = shared_from_this();
    ValueChanged.Raise(value);
}

void Slider::SetValueSilently(float newValue) {
    value = Within(newValue);
    Changed();
}

void Slider::DisconnectAll() {
    Element::DisconnectAll();
    ValueChanged.Clear();
}

void Slider::Connect(SceneObject& body) {
    auto grip = body.Find<Grip>();
    if (!grip) grip = body.Add<Grip>();
    connections.push_back(grip->Moved.Add([this](float share) { SetValue(low + share * (high - low)); }));
}

void Slider::Renew(SceneObject& body) {
    Element::Renew(body);
    if (!text.empty()) ShowText(body, "Words", text);
    ShowText(body, "Value", ExactText(value));
    auto share = high > low ? (value - low) / (high - low) : 0;
    if (auto fill = body.FindChild("Track/Fill")) Rectangle::Of(*fill).SetAnchors({0, 0}, {share, 1});
    if (auto knob = body.FindChild("Track/Knob")) Rectangle::Of(*knob).SetAnchors({share, 0.5f});
}

}  // namespace platform::Elements
