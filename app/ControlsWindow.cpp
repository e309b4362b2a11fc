#include "app/ControlsWindow.h"

#include "platform/canvas/EventSystem.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/dialogs/MessageDialogWindow.h"
#include "sdk/ui/IUIService.h"

using namespace platform;
using Veltrane::Localization::LocalizedEntry;
using Veltrane::Localization::LocalizedText;

void ControlsWindow::Describe(TypeBuilder<ControlsWindow>& type) {
    type.Field<&ControlsWindow::answer>().Field<&ControlsWindow::first>().Method("Ask", &ControlsWindow::Ask);
}

void ControlsWindow::OnShown() {
    StandardWindow::OnShown();
    if (first) first->Select();
}

void ControlsWindow::Ask() {
    auto dialog = Core::UI ? Core::UI->GetWindow<Veltrane::UI::IMessageDialogWindow>() : nullptr;
    if (!dialog) return;
    auto literal = [](const char* text) { return LocalizedText(LocalizedEntry(text, false)); };
    Veltrane::UI::MessageDialogContent content;
    content.titleContent = literal("Ready?");
    content.textContent = literal("Esc answers like the yellow key.");
    content.buttonsContent = {literal("Go"), literal("Later"), literal("Never")};
    auto events = EventSystem::Current();
    Ref<SceneObject> asking(events ? events->Selected() : nullptr);
    dialog->Show(content, [window = Ref(this), asking](int32_t button) {
        // Select what was selected before the dialog opened.
        if (auto events = EventSystem::Current()) events->Select(asking);
        if (window && window->answer) window->answer->SetTextDirectly("Answer " + std::to_string(button + 1));
    });
}

void RegisterControlsWindow(TypeRegistry& types) {
    AddComponent<ControlsWindow, Veltrane::UI::StandardWindow>(types, "Start.ControlsWindow");
}
