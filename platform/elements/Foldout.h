#pragma once

#include "platform/elements/TextElement.h"

namespace platform::Elements {

/// A title with content below it, which a click on the title shows or hides. Bodies for the content are
/// created when it is opened for the first time.
class Foldout : public TextElement {
public:
    explicit Foldout(std::string text = "", std::string templateName = "Foldout")
        : TextElement(std::move(templateName), std::move(text)) {}

    bool IsOpen() const { return isOpen; }
    void SetOpen(bool value);
    Signal<bool> Opened;  ///< raised after opening (true) and closing (false)

    /// Shows an element in the title.
    void SetHeader(const Handle& element);
    const Handle& Header() const { return header; }

    void DisconnectAll() override;

protected:
    void Connect(SceneObject& body) override;
    void Disconnect() override;
    void Renew(SceneObject& body) override;
    std::string_view TextPath() const override { return "Header/Words"; }
    SceneObject* Room(SceneObject& body) override;
    bool ShowsChildren() const override { return isOpen; }

private:
    void ShowHeader();

    Handle header;
    bool isOpen = false;
};

}  // namespace platform::Elements
