#include "platform/elements/Foldout.h"

#include "platform/canvas/Button.h"
#include "platform/elements/Bodies.h"
#include "platform/scene/SceneObject.h"

namespace platform::Elements {

void Foldout::SetOpen(bool value) {
    if (isOpen == value) return;
    isOpen = value;
    ShowChildren();
    Changed();
    // A handler may release the last pointer to this element, so keep it alive until all handlers have run.
    // The pointer is null if a constructor calls this function.
    auto kept = weak_from_this().lock();
    Opened.Raise(value);
}

void Foldout::SetHeader(const Handle& element) {
    Disconnect();
    header = element;
    ShowHeader();
}

void Foldout::ShowHeader() {
    auto title = header && Body() ? Body()->FindChild("Header") : nullptr;
    if (title) ShowPart(*header, *title);
}

void Foldout::Disconnect() {
    if (header) HidePart(*header);
}

void Foldout::DisconnectAll() {
    Element::DisconnectAll();
    Opened.Clear();
    if (header) header->DisconnectAll();
}

void Foldout::Connect(SceneObject& body) {
    if (auto key = ButtonAt(body, "Header"))
        connections.push_back(key->Clicked.Add([this] { SetOpen(!isOpen); }));
    ShowHeader();
}

void Foldout::Renew(SceneObject& body) {
    TextElement::Renew(body);
    if (auto content = body.FindChild("Content")) content->SetActive(isOpen);
    if (auto arrow = body.FindChild("Header/Arrow"))
        arrow->SetLocalRotation(Quaternion::FromEuler({0, 0, isOpen ? 0.0f : 90.0f}));
}

SceneObject* Foldout::Room(SceneObject& body) { return body.FindChild("Content"); }

}  // namespace platform::Elements
