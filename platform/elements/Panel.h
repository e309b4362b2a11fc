#pragma once

#include "platform/elements/Element.h"
#include "platform/scene/Component.h"

namespace platform::Elements {

class DropDown;

/// Shows trees of elements on a canvas: it creates a scene object, the "body", for each visible element. Put
/// this component on an object of the canvas.
class Panel : public Component {
public:
    static void Describe(TypeBuilder<Panel>& type);

    std::string templates;  ///< folder below assets/ with the templates of the elements

    /// Shows an element with all its children, also those added later. Its body becomes a child of `room`.
    void Show(const Element::Handle& root, SceneObject& room);
    /// Shows an element, but uses an existing object of the scene as its body instead of a new copy of a
    /// template. The object is destroyed when the element is removed.
    void Adopt(const Element::Handle& element, SceneObject& body);
    void Clear();  ///< removes all elements and destroys their bodies
    /// Opens the list of a drop-down over everything else. It closes when the player presses anywhere.
    void ShowChoices(DropDown& asking);
    bool HideChoices();  ///< returns false if no list was open

    void OnFrame() override;
    void OnDestroy() override;

private:
    friend class Element;
    SceneObject& Make(const std::string& templateName, SceneObject& room);
    void Remember(Element& element) { timed.push_back(element.weak_from_this()); }

    std::vector<Element::Handle> roots;
    std::vector<std::weak_ptr<Element>> timed;  ///< elements with repeated calls, see Element::Every()
    Ref<SceneObject> choices;
};

}  // namespace platform::Elements
