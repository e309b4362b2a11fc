#pragma once

#include <string>
#include <string_view>

#include "platform/core/Math.h"

namespace platform {
class Button;
class SceneObject;
class TextBox;
}  // namespace platform

// Functions for elements to change their bodies. A body is the scene object that shows an element, see Panel.
// `path` is the path of an object below the body, as for SceneObject::FindChild(). An empty path means the
// body itself.
namespace platform::Elements {

/// The object at the path, or the body itself if there is no such object.
SceneObject& PartOf(SceneObject& body, std::string_view path);
/// Sets the text of the object at the path. A font size of 0 keeps the template's size.
void ShowText(SceneObject& body, std::string_view path, const std::string& text, int fontSize = 0);
void ShowColor(SceneObject& body, std::string_view path, const Color& color);
platform::Button* ButtonAt(SceneObject& body, std::string_view path);  ///< the button at the path, or null

}  // namespace platform::Elements
