#pragma once

#include "platform/elements/Worded.h"

namespace platform::Elements {

/// A title with content below it, which a click on the title shows or hides. Bodies for the content are
/// created when it is opened for the first time.
class Foldout : public Worded {
public:
    explicit Foldout(std::string text = "", std::string look = "Foldout")
        : Worded(std::move(look), std::move(text)) {}

    bool IsOpen() const { return isOpen; }
    void SetOpen(bool value);
    Signal<bool> Opened;  ///< raised after opening (true) and closing (false)

    /// Shows an element in the title.
    void SetHeader(const Handle& element);
    const Handle& Header() const { return header; }

    void Dismantle() override;

protected:
    void Connect(SceneObject& body) override;
    void Disconnect() override;
    void Renew(SceneObject& body) override;
    std::string_view WordsPath() const override { return "Header/Words"; }
    SceneObject* Room(SceneObject& body) override;
    bool ShowsChildren() const override { return isOpen; }

private:
    void ShowHeader();

    Handle header;
    bool isOpen = false;
};

}  // namespace platform::Elements
