#include "app/ControlsWindow.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/dialogs/MessageDialogWindow.h"
#include "sdk/ui/IUIService.h"

using namespace platform;
using Veltrane::Localization::LocalizedEntry;
using Veltrane::Localization::LocalizedText;

void ControlsWindow::Describe(TypeBuilder<ControlsWindow>& type) {
    type.Field<&ControlsWindow::answer>().Method("Ask", &ControlsWindow::Ask);
}

void ControlsWindow::Ask() {
    auto dialog = Core::UI ? Core::UI->GetWindow<Veltrane::UI::IMessageDialogWindow>() : nullptr;
    if (!dialog) return;
    auto literal = [](const char* text) { return LocalizedText(LocalizedEntry(text, false)); };
    Veltrane::UI::MessageDialogContent content;
    content.titleContent = literal("Ready?");
    content.textContent = literal("Esc answers like the yellow key.");
    content.buttonsContent = {literal("Go"), literal("Later"), literal("Never")};
    dialog->Show(content, [window = Ref(this)](int32_t button) {
        if (window && window->answer) window->answer->SetTextDirectly("Answer " + std::to_string(button + 1));
    });
}

void RegisterControlsWindow(TypeRegistry& types) {
    AddComponent<ControlsWindow, Veltrane::UI::StandardWindow>(types, "Start.ControlsWindow");
}
