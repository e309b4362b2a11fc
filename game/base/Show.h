#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"
#include "platform/scene/World.h"

namespace Game {

// What a window's parts show. Each may be missing: a scene places what it wants to show.

/// By its path below the whole.
template <class T>
T* FindPart(SceneObject* whole, std::string_view path) {
    auto object = whole ? whole->FindChild(path) : nullptr;
    return object ? object->Find<T>() : nullptr;
}

inline void ShowText(const Ref<TextBox>& label, std::string text) {
    if (label) label->SetText(std::move(text));
}
/// In the place of {0} when the label has a translation: "Level {0}".
void ShowNumber(const Ref<TextBox>& label, int32_t number);
/// A label of the SDK goes on following the language. A key without translation shows itself.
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
/// A part's object.
template <class T>
void SetActive(const Ref<T>& part, bool active) {
    if (part) part->Owner().SetActive(active);
}
inline void SetAllActive(const std::vector<Ref<SceneObject>>& objects, bool active) {
    for (auto& object : objects) SetActive(object, active);
}
/// Of several, only the one at the index; none when there is no such one.
inline void SetOneActive(const std::vector<Ref<SceneObject>>& objects, int32_t index) {
    for (size_t i = 0; i < objects.size(); ++i) SetActive(objects[i], static_cast<int32_t>(i) == index);
}

/// Another entry of a list, from the one that the scene has for copying. It is inactive as long as that is.
template <class T>
T* CopyEntry(const Ref<T>& original, SceneObject* parent) {
    return original->World().Copy(original->Owner(), parent)->template Find<T>();
}

}  // namespace Game
