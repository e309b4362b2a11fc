#pragma once

#include "platform/elements/Label.h"
#include "platform/elements/Row.h"
#include "sdk/log/Namespaces.h"
#include "sdk/tester/UIStyles.h"

namespace Veltrane::TesterGUI {

/// A name, followed by elements side by side. An empty name is hidden.
class Row : public platform::Elements::Row {
public:
    explicit Row(const std::string& text)
        : name(std::make_shared<platform::Elements::Label>("", UIStyles::rowName)) {
        Add(name);
        SetName(text);
    }
    void SetName(const std::string& text) {
        name->SetText(text);
        name->SetShown(!text.empty());
    }

    const std::shared_ptr<platform::Elements::Label> name;
};

}  // namespace Veltrane::TesterGUI
