#pragma once

#include <string>
#include <string_view>

#include "platform/core/Math.h"

namespace platform {
class Button;
class SceneObject;
class TextBox;
}  // namespace platform

// What the elements know of their templates: names of objects within them.
namespace platform::Elements {

/// The object at the path, or the body itself when there is none.
SceneObject& PartOf(SceneObject& body, std::string_view path);
void ShowText(SceneObject& body, std::string_view path, const std::string& text, int fontSize = 0);
void ShowColor(SceneObject& body, std::string_view path, const Color& color);
platform::Button* KeyOf(SceneObject& body, std::string_view path);  ///< none without one

}  // namespace platform::Elements
