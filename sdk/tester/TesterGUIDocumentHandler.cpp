/*
 * Keeps one component that copies the panel's template into the scene and destroys the copy again.
 * Showing runs from ShowUIDocument through a single CheckDocument to BuildUI, which hands the
 * panel to TesterGUIService; the service in turn hides it through HideStatic. The two classes
 * therefore call each other, and each first looks at its own state, document here and isVisible
 * there, which ends the circle.
 */
#include "sdk/tester/TesterGUIDocumentHandler.h"

#include <ranges>
#include <utility>
#include <vector>

#include "platform/canvas/Canvas.h"
#include "platform/core/TypeRegistry.h"
#include "platform/elements/Panel.h"
#include "platform/input/Input.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/log/Log.h"
#include "sdk/tester/TesterGUIConfigNode.h"
#include "sdk/tester/TesterGUIService.h"

namespace Veltrane::TesterGUI {

void TesterGUIDocumentHandler::Describe(TypeBuilder<TesterGUIDocumentHandler>& type) {
    type.Field<&TesterGUIDocumentHandler::showOnStart>()
        .Method("ShowUIDocument", &TesterGUIDocumentHandler::ShowUIDocument)
        .Method("HideUIDocument", &TesterGUIDocumentHandler::HideUIDocument)
        .Method("ShowStatic", &TesterGUIDocumentHandler::ShowStatic)
        .Method("HideStatic", &TesterGUIDocumentHandler::HideStatic);
}

TesterGUIDocumentHandler& TesterGUIDocumentHandler::Instance() {
    auto& world = World::Current();
    // A handler that came with a scene is used before a new one is made.
    if (!instance) instance = world.FindAny<TesterGUIDocumentHandler>();
    if (!instance) instance = world.Create("TesterGUI")->Add<TesterGUIDocumentHandler>();
    instance->Owner().KeepThroughLoads();
    return *instance;
}

void TesterGUIDocumentHandler::ShowStatic() {
    if (!Instance().ShowUIDocument()) Log::Error("[TesterGUI] Could not show UI Document.");
}

void TesterGUIDocumentHandler::HideStatic() {
    // Instance() would create a handler here just to hide nothing.
    if (instance) instance->HideUIDocument();
}

void TesterGUIDocumentHandler::OnStart() {
    // A second handler, for example from a scene that is loaded again, removes itself, and the
    // first one keeps its panel.
    if (&Instance() != this) return Destroy();
    if (!showOnStart) return;
    if (!Core::IsInitializing()) {
        ShowUIDocument();
        return;
    }
    started = Core::InitializationSucceeded.Add([this] {
        started.Disconnect();  // later starts of the SDK don't show the panel again
        ShowUIDocument();
    });
}

bool TesterGUIDocumentHandler::ShowUIDocument() {
    if (document) return true;
    // BuildUI attaches the panel to the service, which must be ready by then. Without a service,
    // the panel is shown on its own.
    if (auto service = Core::GetService<TesterGUIService>(); service && !service->IsReady()) return false;
    // The first result is kept, even a failure: later calls neither load the templates for a check
    // nor repeat its messages.
    if (!std::exchange(wasChecked, true)) isDocumentValid = CheckDocument();
    if (!isDocumentValid) return false;
    auto display = TesterGUIConfigNode::Current()->displayConfiguration;
    // Open pages lie above the panel. They get the input before it if their event systems are enabled after
    // its own.
    std::vector<Ref<EventSystem>> pages;
    while (UI::IsPageOpen()) {
        pages.emplace_back(EventSystem::Current());
        pages.back()->SetEnabled(false);
    }
    document = World().Copy(*Resources::Current().LoadTemplate(display.uxmlFileName), &Owner());
    // In reverse order, the page that was disabled first is enabled last and gets the input again:
    // 1, 2, 3 come back as 3, 2, 1.
    for (auto& page : std::views::reverse(pages)) page->SetEnabled(true);
    // Without pages the panel has the input at once, so the back key already works in its first
    // frame.
    hadInput = pages.empty();
    backKey.Take();
    return BuildUI();
}

bool TesterGUIDocumentHandler::CheckDocument() {
    auto display = TesterGUIConfigNode::Current()->displayConfiguration;
    if (!Resources::Current().LoadTemplate(display.uxmlFileName)) {
        Log::ErrorFormat("[{0}:{1}] Failed to load UXML Layout.", "TesterGUIDocumentHandler",
                         "CheckDocument");
        return false;
    }
    auto settings = Resources::Current().LoadTemplate(display.panelSettingsFileName);
    // The settings are as necessary as the layout, although the message is only informative:
    // BuildUI takes the scaling from this canvas.
    if (!settings || !settings->Find<Canvas>()) {
        Log::InfoFormat("[{0}:{1}] Failed to load panel settings.", "TesterGUIDocumentHandler",
                        "CheckDocument");
        return false;
    }
    return true;
}

bool TesterGUIDocumentHandler::BuildUI() {
    auto display = TesterGUIConfigNode::Current()->displayConfiguration;
    auto canvas = document->Find<Canvas>();
    if (!canvas) {
        Log::Error("[TesterGUI] Could not find root visual element, loading document failed?");
        return false;
    }
    canvas->SetScaling(
        Resources::Current().LoadTemplate(display.panelSettingsFileName)->Find<Canvas>()->Scaling());
    // The fraction is dropped: 100.7 becomes 100.
    canvas->SetOrder(static_cast<int>(display.sortingOrder));
    if (auto service = Core::GetService<TesterGUIService>()) service->AttachToDocument(*document);
    return true;
}

void TesterGUIDocumentHandler::HideUIDocument() {
    // Comes before the test for a panel, so that the key is given back even if the panel has
    // already gone.
    backKey.Release();
    if (!document) return;
    // Deactivate the panel first, because it is only destroyed at the end of the frame: its event system must
    // make room for the scene's at once.
    document->SetActive(false);
    document->Destroy();
    // The object lives until the end of the frame, but from here on the panel counts as hidden and
    // a new one can be shown.
    document = nullptr;
}

void TesterGUIDocumentHandler::OnLateFrame() {
    if (!document) return;
    // While a page above the panel gets the input, for example an advertisement, the key belongs to the page.
    // This includes the frame in which the key has closed the page.
    auto hasInput = document->Find<EventSystem>() == EventSystem::Current();
    auto hadInputBefore = std::exchange(hadInput, hasInput);
    // Both frames must have had the input. When a page has just closed, hasInput is true but
    // hadInputBefore is still false, so that press is ignored.
    if (!hasInput || !hadInputBefore || !Input::Current().WentDown(Key::Back) || UI::IsTyping()) return;
    auto panel = document->Find<platform::Elements::Panel>();
    if (panel && panel->HideChoices()) return;
    auto service = Core::GetService<TesterGUIService>();
    // The service's Hide() comes back to HideUIDocument after it has informed the console. The
    // direct call below serves a panel without a visible service.
    if (service && service->IsVisible()) return service->Hide();
    HideUIDocument();
}

void RegisterTesterGUIDocumentHandler(TypeRegistry& types) {
    AddComponent<TesterGUIDocumentHandler>(types, "Veltrane.TesterGUI.TesterGUIDocumentHandler");
}

}  // namespace Veltrane::TesterGUI
