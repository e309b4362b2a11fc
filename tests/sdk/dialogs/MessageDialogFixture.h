#pragma once

#include "platform/app/App.h"
#include "sdk/dialogs/MessageDialogWindow.h"
#include "sdk/dialogs/RegisterTypes.h"
#include "sdk/events/RegisterTypes.h"
#include "sdk/localization/RegisterTypes.h"
#include "tests/sdk/ui/UITest.h"

namespace Veltrane::UI {

using Localization::LocalizedEntry;
using Localization::LocalizedText;

/// A dialog with three buttons.
class MessageDialogTest : public UITest {
protected:
    MessageDialogTest() {
        auto& types = TypeRegistry::Instance();
        Events::RegisterEventTypes(types);
        Localization::RegisterLocalizationTypes(types);
        RegisterDialogTypes(types);
        auto& object = dialog.Owner();
        dialog.title = AddLabel("Title", object);
        dialog.message = AddLabel("Message", object);
        for (auto name : {"A", "B", "C"}) {
            auto slot = World::Current().Create(name, &object);
            dialog.buttons.push_back({Ref(slot->Add<Selectable>()), Ref(AddLabel("Label", *slot))});
        }
        dialog.ButtonPressed().Add([this](int32_t button) { pressed.push_back(button); });
    }
    static Label* AddLabel(const char* name, SceneObject& parent) {
        return World::Current().Create(name, &parent)->Add<Label>();
    }
    static MessageDialogContent Question(const char* text, int buttons = 2, int whenHiding = 0) {
        MessageDialogContent content;
        content.textContent = LocalizedText(LocalizedEntry(text, false));
        content.buttonsContent.emplace(buttons, LocalizedText(LocalizedEntry("Button", false)));
        content.buttonToPressWhenHiding = whenHiding;
        return content;
    }
    IMessageDialogWindow::PressCallback Note() {
        return [this](int32_t button) { answers.push_back(button); };
    }
    using Buttons = std::vector<int32_t>;

    MessageDialogWindow& dialog = Make<MessageDialogWindow>("Dialog");
    Buttons answers, pressed;
};

}  // namespace Veltrane::UI
