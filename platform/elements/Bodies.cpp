#include "platform/elements/Bodies.h"

#include "platform/canvas/Button.h"
#include "platform/canvas/TextBox.h"

namespace platform::Elements {

SceneObject& PartOf(SceneObject& body, std::string_view path) {
    auto part = path.empty() ? nullptr : body.FindChild(path);
    return part ? *part : body;
}

void ShowText(SceneObject& body, std::string_view path, const std::string& text, int fontSize) {
    auto box = PartOf(body, path).Find<TextBox>();
    if (!box) return;
    box->SetText(text);
    if (fontSize > 0) box->SetFontSize(fontSize);
}

void ShowColor(SceneObject& body, std::string_view path, const Color& color) {
    if (auto graphic = PartOf(body, path).Find<Graphic>()) graphic->SetColor(color);
}

platform::Button* ButtonAt(SceneObject& body, std::string_view path) {
    return PartOf(body, path).Find<platform::Button>();
}

}  // namespace platform::Elements
