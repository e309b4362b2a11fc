#pragma once

#include "platform/elements/Element.h"

namespace platform::Elements {

/// A title that opens and closes what was added. What was never open costs no bodies.
class Foldout : public Element {
public:
    explicit Foldout(std::string text = "", std::string look = "Foldout")
        : Element(std::move(look)), text(std::move(text)) {}

    const std::string& Text() const { return text; }
    void SetText(std::string value);
    bool IsOpen() const { return isOpen; }
    void SetOpen(bool value);
    Signal<bool> Opened;  ///< or closed

    /// Stands in the title.
    void SetHeader(const Handle& element);
    const Handle& Header() const { return header; }

    void Dismantle() override;

protected:
    void Connect(SceneObject& body) override;
    void Disconnect() override;
    void Renew(SceneObject& body) override;
    SceneObject* Room(SceneObject& body) override;
    bool ShowsChildren() const override { return isOpen; }

private:
    void ShowHeader();

    std::string text;
    Handle header;
    bool isOpen = false;
};

}  // namespace platform::Elements
