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

/// A part of a tree of things to read and to work. The tree is plain data, built and read without a screen. A
/// Panel gives each element that can be seen a body: a copy of the template that its look names.
///
///     auto row = std::make_shared<Element>("Row");
///     row->Add(std::make_shared<Label>("Sound"));
///
/// Elements belong to whoever holds them and to the element that they were added to.
class Element : public std::enable_shared_from_this<Element> {
public:
    using Handle = std::shared_ptr<Element>;

    /// The name of a template in the panel's folder. Such a template stacks what is added to it.
    explicit Element(std::string look = "Box") : look(std::move(look)) {}
    virtual ~Element();
    Element(const Element&) = delete;
    Element& operator=(const Element&) = delete;

    // Tree
    const std::vector<Handle>& Children() const { return children; }
    Element* Parent() const { return parent; }
    void Add(const Handle& child) { Insert(children.size(), child); }
    void Insert(size_t place, const Handle& child);  ///< takes it from where it was
    void Remove(Element& child);
    void Clear();
    /// For the end of a panel: nobody below it hears anything any more, whoever still holds it.
    virtual void Dismantle();

    // What all have in common
    const std::string& Look() const { return look; }
    void SetLook(std::string value);  ///< before it is seen
    bool IsShown() const { return isShown; }
    void SetShown(bool value);  ///< otherwise it takes no room
    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool value);  ///< otherwise it is grey, and nothing on and below it reacts
    float Opacity() const { return opacity; }
    void SetOpacity(float value);
    const std::optional<Color>& OwnColor() const { return color; }
    void SetColor(const Color& value);  ///< of its area, or of a label's letters, in place of its look's
    void SetHeight(float value);        ///< in place of its look's
    const std::optional<Frame>& OwnFrame() const { return frame; }
    void SetFrame(const Frame& value);  ///< around it; none at first

    /// Calls again and again while the element is in a panel that is shown.
    void Every(float seconds, std::function<void()> call);
    void EachFrame(std::function<bool()> call);  ///< likewise, until it answers false

    SceneObject* Body() const;  ///< none while it can't be seen

protected:
    friend class Panel;

    virtual void Connect(SceneObject& /*body*/) {}  ///< once for each body
    virtual void Disconnect() {}                    ///< likewise, as it goes
    virtual void Renew(SceneObject& body);          ///< makes the body show what the element holds
    virtual SceneObject* Room(SceneObject& body) { return &body; }  ///< where the children's bodies are
    virtual bool ShowsChildren() const { return true; }
    void Changed();
    void ShowChildren();  ///< gives those a body that lack one
    Panel* OwnPanel() const { return panel; }
    void ShowPart(Element& part, SceneObject& room);  ///< one that is none of the children
    void WearPart(Element& part, SceneObject& itsBody);
    static void HidePart(Element& part) { part.Join(nullptr); }

    std::vector<ScopedConnection> connections;  ///< to the body

private:
    struct Repeated {
        float seconds;
        std::function<bool()> call;
        double next = 0;
    };
    void Repeat(float seconds, std::function<bool()> call);
    void RunRepeated(double now);
    void Join(Panel* newPanel);
    SceneObject* OpenRoom();  ///< none while the children have no bodies
    void Embody(SceneObject& room, size_t place);
    void Wear(SceneObject& newBody);
    void Disembody();
    SceneObject& Whole(SceneObject& object) const { return around ? around->Owner() : object; }

    std::string look;
    std::vector<Handle> children;
    Element* parent = nullptr;
    Panel* panel = nullptr;
    Ref<SceneObject> body;
    Ref<FrameArea> around;  ///< the body, when it has a frame
    std::vector<std::shared_ptr<Repeated>> repeated;
    std::optional<Color> color;
    std::optional<Frame> frame;
    float opacity = 1, height = 0;
    bool isShown = true, isEnabled = true;
};

}  // namespace platform::Elements
