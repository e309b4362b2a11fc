#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"
#include "platform/scene/World.h"

namespace Game {

// Functions that change the parts of a window. A part may be null: then they do nothing, because a scene
// may leave out parts that it doesn't need.

/// Finds a part by the path of its object below `whole`, for example "Panel/Title". Null if it is missing.
template <class T>
T* FindPart(SceneObject* whole, std::string_view path) {
    auto object = whole ? whole->FindChild(path) : nullptr;
    return object ? object->Find<T>() : nullptr;
}

inline void ShowText(const Ref<TextBox>& label, std::string text) {
    if (label) label->SetText(std::move(text));
}
/// Shows a number. If the label has a translated text that contains {0}, for example "Level {0}", the
/// number is shown in place of the {0}.
void ShowNumber(const Ref<TextBox>& label, int32_t number);
/// Shows a translated text, or the key if there is no translation. If the language changes later, only a
/// Label of the SDK changes its text, other text boxes don't.
void ShowTranslation(const Ref<TextBox>& text, const std::string& key);

inline void ShowPicture(const Ref<Image>& image, const std::shared_ptr<Picture>& picture) {
    if (image) image->SetPicture(picture);
}
inline void ShowShare(const Ref<Image>& bar, float share) {
    if (bar) bar->SetFillAmount(share);
}

inline void SetActive(const Ref<SceneObject>& object, bool active) {
    if (object) object->SetActive(active);
}
/// Activates or deactivates the object of a component.
template <class T>
void SetActive(const Ref<T>& part, bool active) {
    if (part) part->Owner().SetActive(active);
}
inline void SetAllActive(const std::vector<Ref<SceneObject>>& objects, bool active) {
    for (auto& object : objects) SetActive(object, active);
}
/// Activates only the object at `index`, and deactivates all others.
inline void SetOneActive(const std::vector<Ref<SceneObject>>& objects, int32_t index) {
    for (size_t i = 0; i < objects.size(); ++i) SetActive(objects[i], static_cast<int32_t>(i) == index);
}

/// Creates an entry of a list as a copy of `original`, an entry in the scene that is made for copying.
/// The copy is active if the original is.
template <class T>
T* CopyEntry(const Ref<T>& original, SceneObject* parent) {
    return original->World().Copy(original->Owner(), parent)->template Find<T>();
}

}  // namespace Game
