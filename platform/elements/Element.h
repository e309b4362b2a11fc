#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/Math.h"
#include "platform/core/Signal.h"
#include "platform/elements/Frame.h"
#include "platform/scene/SceneObject.h"

namespace platform::Elements {

class Panel;

/// Base class of texts, buttons, sliders and other parts of a user interface that is built by code. Elements
/// form a tree of plain data, which also works without a screen. Panel shows a tree: each visible element
/// then has a "body", a scene object that is a copy of a template.
///
///     auto row = std::make_shared<Element>("Row");
///     row->Add(std::make_shared<Label>("Sound"));
///
/// An element lives as long as its parent or any other owner of a shared pointer keeps it.
class Element : public std::enable_shared_from_this<Element> {
public:
    using Handle = std::shared_ptr<Element>;

    /// `templateName` is the name of a template in the folder Panel::templates. If the element has
    /// children, the template needs the component Stack, which arranges them.
    explicit Element(std::string templateName = "Box") : templateName(std::move(templateName)) {}
    virtual ~Element();
    Element(const Element&) = delete;
    Element& operator=(const Element&) = delete;

    // Parent and children
    const std::vector<Handle>& Children() const { return children; }
    Element* Parent() const { return parent; }
    void Add(const Handle& child) { Insert(children.size(), child); }
    void Insert(size_t place, const Handle& child);  ///< removes the child from its previous parent
    void Remove(Element& child);
    void Clear();
    /// Ends the repeated calls of this element and of all elements below it, and removes the handlers of
    /// their signals. Call it before the objects that the handlers use are destroyed.
    virtual void DisconnectAll();

    // Properties of all elements

    /// Call SetTemplate() before the element is added to a Panel. An existing body keeps its template.
    void SetTemplate(std::string value);
    bool IsShown() const { return isShown; }
    void SetShown(bool value);  ///< a hidden element takes no room
    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool value);  ///< a disabled element and its children are grey and don't react
    float Opacity() const { return opacity; }
    void SetOpacity(float value);
    const std::optional<Color>& OwnColor() const { return color; }
    /// Replaces the colour that the template gives to the image of the element, or to the text of a label.
    void SetColor(const Color& value);
    void SetHeight(float value);  ///< in the canvas's units; replaces the template's height
    const std::optional<Frame>& OwnFrame() const { return frame; }
    /// Sets border, background and margins. If the element has no parent, call it before Panel::Show().
    void SetFrame(const Frame& value);

    /// Calls a function every `seconds` of real time, while the element is in an active Panel.
    void Every(float seconds, std::function<void()> call);
    /// Calls a function in each frame until it returns false, while the element is in an active Panel.
    void EachFrame(std::function<bool()> call);

    SceneObject* Body() const;  ///< the scene object that shows the element, or null

protected:
    friend class Panel;

    /// Called once for each new body, to add handlers to its controls.
    virtual void Connect(SceneObject& /*body*/) {}
    virtual void Disconnect() {}            ///< called before the body is destroyed
    virtual void Renew(SceneObject& body);  ///< updates the body from the element's data
    virtual SceneObject* Room(SceneObject& body) { return &body; }  ///< the parent of the children's bodies
    virtual bool ShowsChildren() const { return true; }
    void Changed();       ///< call this after a change of the element's data, to update its body
    void ShowChildren();  ///< creates the missing bodies of the children
    Panel* OwnPanel() const { return panel; }
    // For parts: elements that belong to this one, but aren't in Children(), such as the header of a Foldout
    void ShowPart(Element& part, SceneObject& room);        ///< creates the part's body as a child of `room`
    void SetPartBody(Element& part, SceneObject& itsBody);  ///< uses an existing object as its body
    static void HidePart(Element& part) { part.Join(nullptr); }

    std::vector<ScopedConnection> connections;  ///< to signals of the body; removed together with the body

private:
    struct Repeated {
        float seconds;
        std::function<bool()> call;
        double next = 0;  ///< time of the next call, in seconds of Clock::UnscaledTime()
    };
    void Repeat(float seconds, std::function<bool()> call);
    void RunRepeated(double now);
    void Join(Panel* newPanel);
    SceneObject* OpenRoom();  ///< the same as Room(), or null while the children aren't shown
    void CreateBody(SceneObject& room, size_t place);
    void SetBody(SceneObject& newBody);
    void DestroyBody();
    SceneObject& OuterObject(SceneObject& object) const { return frameArea ? frameArea->Owner() : object; }

    std::string templateName;
    std::vector<Handle> children;
    Element* parent = nullptr;
    Panel* panel = nullptr;
    Ref<SceneObject> body;
    Ref<FrameArea> frameArea;  ///< the parent object of the body if the element has a frame, or null
    std::vector<std::shared_ptr<Repeated>> repeated;
    std::optional<Color> color;
    std::optional<Frame> frame;
    float opacity = 1, height = 0;
    bool isShown = true, isEnabled = true;
};

}  // namespace platform::Elements
