#pragma once

#include "platform/elements/Element.h"
#include "platform/scene/Component.h"

namespace platform::Elements {

class DropDown;

/// Gives trees of elements their bodies on the canvas that its object is on.
class Panel : public Component {
public:
    static void Describe(TypeBuilder<Panel>& type);

    std::string templates;  ///< the folder with the elements' looks, below assets

    /// The root and what is added to it later.
    void Show(const Element::Handle& root, SceneObject& room);
    /// With a body that is there already, as a part of a layout.
    void Adopt(const Element::Handle& element, SceneObject& body);
    void Clear();  ///< takes the bodies back
    /// Over everything else, until one is chosen or something else is pressed.
    void ShowChoices(DropDown& asking);
    bool HideChoices();  ///< false when there were none

    void OnFrame() override;
    void OnDestroy() override;

private:
    friend class Element;
    SceneObject& Make(const std::string& look, SceneObject& room);
    void Remember(Element& element) { timed.push_back(element.weak_from_this()); }

    std::vector<Element::Handle> roots;
    std::vector<std::weak_ptr<Element>> timed;  ///< that want to be called again and again
    Ref<SceneObject> choices;
};

}  // namespace platform::Elements
