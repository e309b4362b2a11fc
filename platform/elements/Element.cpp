#include "platform/elements/Element.h"

#include <algorithm>
#include <limits>

#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/Graphic.h"
#include "platform/canvas/Stack.h"
#include "platform/core/Clock.h"
#include "platform/core/Errors.h"
#include "platform/elements/Panel.h"

namespace platform::Elements {

constexpr auto RepeatedError = "A repeated call of an element failed: ";

Element::~Element() {
    for (auto& child : children) {
        child->parent = nullptr;
        child->Join(nullptr);
    }
    DestroyBody();
}

// Adding and removing children

void Element::Insert(size_t place, const Handle& child) {
    if (!child) throw ArgumentNullError("child");
    for (auto above = this; above; above = above->parent) {
        if (above == child.get()) throw ArgumentError("An element can't be added below itself.");
    }
    if (child->parent) child->parent->Remove(*child);
    place = std::min(place, children.size());
    children.insert(children.begin() + static_cast<ptrdiff_t>(place), child);
    child->parent = this;
    child->Join(panel);
    if (auto room = OpenRoom()) {
        child->CreateBody(*room, place);
        Changed();
    }
}

void Element::Remove(Element& child) {
    auto found = std::ranges::find(children, &child, [](auto& each) { return each.get(); });
    if (found == children.end()) return;
    auto kept = *found;
    children.erase(found);
    kept->parent = nullptr;
    kept->Join(nullptr);
    Changed();
}

void Element::Clear() {
    for (auto& child : std::exchange(children, {})) {
        child->parent = nullptr;
        child->Join(nullptr);
    }
    Changed();
}

void Element::DisconnectAll() {
    repeated.clear();
    for (auto& child : children) child->DisconnectAll();
}

// Properties of all elements

void Element::SetTemplate(std::string value) { templateName = std::move(value); }

void Element::SetShown(bool value) {
    if (std::exchange(isShown, value) == value) return;
    Changed();
    if (parent) parent->Changed();
}

void Element::SetEnabled(bool value) {
    isEnabled = value;
    Changed();
}

void Element::SetOpacity(float value) {
    opacity = value;
    Changed();
}

void Element::SetColor(const Color& value) {
    color = value;
    Changed();
}

void Element::SetHeight(float value) {
    height = value;
    Changed();
}

void Element::SetFrame(const Frame& value) {
    frame = value;
    if (!body || frameArea || !parent) return Changed();
    DestroyBody();
    parent->ShowChildren();
}

// Repeated calls

void Element::Every(float seconds, std::function<void()> call) {
    Repeat(seconds, [call = std::move(call)] { return RunLogged(call, RepeatedError), true; });
}

void Element::EachFrame(std::function<bool()> call) { Repeat(0, std::move(call)); }

void Element::Repeat(float seconds, std::function<bool()> call) {
    repeated.push_back(std::make_shared<Repeated>(seconds, std::move(call)));
    if (panel && repeated.size() == 1) panel->Remember(*this);
}

void Element::RunRepeated(double now) {
    for (size_t i = 0; i < repeated.size(); ++i) {
        auto one = repeated[i];  // a copy, because the call may change the list
        if (one->next > now + Clock::Rounding) continue;
        one->next = now + one->seconds;
        auto goesOn = false;
        RunLogged([&] { goesOn = one->call(); }, RepeatedError);
        if (!goesOn && std::erase(repeated, one)) --i;
    }
}

// Creating, updating and destroying the body, which is the scene object that shows the element

SceneObject* Element::Body() const { return body; }

void Element::Changed() {
    if (body) Renew(*body);
}

void Element::Renew(SceneObject& object) {
    constexpr float Grey = 0.4f;
    auto& whole = OuterObject(object);
    whole.SetActive(isShown);
    auto alpha = opacity * (isEnabled ? 1 : Grey);
    auto group = whole.Find<ElementGroup>();
    if (!group && (alpha != 1 || !isEnabled)) group = whole.Add<ElementGroup>();
    if (group) {
        group->SetAlpha(alpha);
        group->SetInteractable(isEnabled);
    }
    auto graphic = color ? object.Find<Graphic>() : nullptr;
    if (graphic) graphic->SetColor(*color);
    if (height > 0) {
        auto& place = Rectangle::Of(object);
        place.SetSize({place.Size().x, height});
    }
    if (frameArea) frameArea->Show(*frame, object);
}

SceneObject* Element::OpenRoom() { return body && ShowsChildren() ? Room(*body) : nullptr; }

void Element::ShowChildren() {
    auto room = OpenRoom();
    if (!room) return;
    for (size_t i = 0; i < children.size(); ++i) {
        if (!children[i]->body) children[i]->CreateBody(*room, i);
    }
    Changed();
}

void Element::Join(Panel* newPanel) {
    if (!newPanel) DestroyBody();
    if (panel == newPanel) return;
    panel = newPanel;
    if (panel && !repeated.empty()) panel->Remember(*this);
    for (auto& child : children) child->Join(newPanel);
}

void Element::CreateBody(SceneObject& room, size_t place) {
    if (frame) frameArea = &FrameArea::Make(room);
    auto& made = panel->Make(templateName, frameArea ? frameArea->Owner() : room);
    OuterObject(made).SetPlaceAmongSiblings(static_cast<int>(place));
    SetBody(made);
}

void Element::SetBody(SceneObject& newBody) {
    body = &newBody;
    Connect(*body);
    Renew(*body);
    ShowChildren();
}

void Element::ShowPart(Element& part, SceneObject& room) {
    part.Join(panel);
    part.CreateBody(room, room.Children().size());
}

void Element::SetPartBody(Element& part, SceneObject& itsBody) {
    part.Join(panel);
    part.SetBody(itsBody);
}

void Element::DestroyBody() {
    connections.clear();
    auto object = std::exchange(body, nullptr);
    if (!object) return;
    Disconnect();
    Ref<SceneObject> whole = &OuterObject(*object);
    frameArea = nullptr;
    whole->SetActive(false);
    // The object is destroyed only when the frame ends. Until then it is the last sibling, so that it doesn't
    // shift the places of the other bodies.
    whole->SetPlaceAmongSiblings(std::numeric_limits<int>::max());
    whole->Destroy();
}

}  // namespace platform::Elements
