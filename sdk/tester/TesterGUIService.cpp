/*
 * Runs the overlay: it owns the console and the sections, ties them to the panel and stores
 * whether the overlay is open. Show only asks TesterGUIDocumentHandler for a panel; the handler
 * builds it and calls AttachToDocument, where the service becomes visible. Hide undoes this and is
 * also called when the panel is destroyed from elsewhere. Console and sections outlive a panel,
 * while binding and statusDisplayHandler are made anew for each one.
 */
#include "sdk/tester/TesterGUIService.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"
#include "platform/storage/Storage.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/host/BehaviourWatcher.h"
#include "sdk/json/ReflectionUtility.h"
#include "sdk/log/Log.h"
#include "sdk/tester/DocumentBinding.h"
#include "sdk/tester/FpsCounterService.h"
#include "sdk/tester/OutputPanel.h"
#include "sdk/tester/StatusDisplayer.h"
#include "sdk/tester/TesterGUIDocumentHandler.h"

namespace Veltrane::TesterGUI {

void TesterGUIService::Describe(TypeBuilder<TesterGUIService>& type) {
    type.With(RequiredServicesAttribute::Of<Host::IBehaviourHostService>());
}

TesterGUIService::TesterGUIService() = default;
// The types behind the unique_ptr members are complete here, which their destruction requires.
TesterGUIService::~TesterGUIService() = default;

void TesterGUIService::Initialize() {
    // Made at once and not with the panel, so the console exists while the overlay is hidden. Its
    // status messages are dropped until a panel is shown.
    console = std::make_unique<OutputPanel>([this](const std::string& message) { DisplayStatus(message); });
    console->Setup();
    if (Core::IsInitialized()) return OnCoreInitialized();
    started = Core::InitializationSucceeded.Add(this, &TesterGUIService::OnCoreInitialized);
}

void TesterGUIService::OnCoreInitialized() {
    started.Disconnect();
    if (TesterGUIConfigNode::Current()->ShouldShowOnStart()) Show();
}

void TesterGUIService::Deinitialize() {
    started.Disconnect();
    // Keeps the stored state: the end of the service is no wish to close the overlay, and
    // ShouldShowOnStart reads the value at the next start.
    Hide(false);
    for (auto& section : toolFoldouts) {
        // The counterpart to OnInitialize in MakeSection. Each call is guarded by itself, so one
        // failing section doesn't keep the others from ending.
        if (auto told = dynamic_cast<IStartOnTesterGUIServiceInitialize*>(section.get()))
            RunLogged([&] { told->OnDeinitialize(); }, "A section failed to end: ");
    }
    console->Teardown();
}

// Showing and hiding the overlay

bool TesterGUIService::IsReady() const { return console && Core::IsInitialized(); }

void TesterGUIService::Show() {
    if (!isVisible && IsReady()) TesterGUIDocumentHandler::ShowStatic();
}

void TesterGUIService::AttachToDocument(SceneObject& document) {
    try {
        statusDisplayHandler = std::make_unique<StatusDisplayer>(document);
        // The sections are made for the first panel and kept for later ones. The flag is set
        // before the call, so a failure isn't followed by a second attempt.
        if (!std::exchange(areSectionsMade, true)) CreateToolInstances();
        binding = std::make_unique<DocumentBinding>(document, *this);
        // Covers a panel that disappears without Hide, for example together with its scene. The
        // stored state stays as it was.
        panelDestroyed = document.Add<BehaviourWatcher>()->Destroyed.Add([this] { Hide(false); });
        // Must be set before DisplayStatus below, which ignores messages while the overlay isn't
        // visible.
        isVisible = true;
        Storage::Current().SetInt(TesterGUIConfigNode::VisibilityPrefsKey, 1);
        Storage::Current().Save();
        console->OnVisibilityChanged(true);
        OnVisibilityChanged.Raise(true);
        DisplayStatus(Format("TesterGUI started with {0} foldouts.", toolFoldouts.size()));
    } catch (const std::exception& error) {
        Log::ErrorFormat("[TesterGUI] Exception {0}", error.what());
    }
}

void TesterGUIService::Hide(bool savePreference) {
    if (!isVisible) return;
    if (savePreference) {
        Storage::Current().SetInt(TesterGUIConfigNode::VisibilityPrefsKey, 0);
        Storage::Current().Save();
    }
    // Cleared before others are informed, so that a nested call of Hide returns at once.
    isVisible = false;
    // HideStatic destroys the panel, which would otherwise report back to this service.
    panelDestroyed.Disconnect();
    console->OnVisibilityChanged(false);
    // The binding and the status line let go of the panel before HideStatic removes it.
    binding = nullptr;
    statusDisplayHandler = nullptr;
    TesterGUIDocumentHandler::HideStatic();
    // Listeners come last, when the panel is already hidden. If one fails, this is logged and
    // Hidden is still raised.
    OnVisibilityChanged.RaiseLogged("A listener of the overlay failed: ", false);
    Hidden.RaiseLogged("A listener of the overlay failed: ");
}

void TesterGUIService::DisplayStatus(const std::string& message) {
    if (isVisible && statusDisplayHandler) statusDisplayHandler->DisplayStatus(message);
}

// Creating the overlay's sections

void TesterGUIService::CreateToolInstances() {
    auto start = Clock::Current().RealTime();
    auto types = ReflectionUtility::GetInheritingTypes(TypeOf<ITesterGUIFoldout>());
    // Sorts without regard to case, and equal names by their spelling: "alpha" comes before
    // "Beta", where a plain comparison would put the capital first.
    std::ranges::stable_sort(types, {},
                             [](auto type) { return std::pair(ToLower(type->Name()), type->Name()); });
    auto visibility = TesterGUIConfigNode::Current()->enabledStatusConfiguration;
    std::string skipped;
    auto skippedCount = 0;
    for (auto type : types) {
        if (!visibility.ShouldDisplayFoldout(*type)) {
            // The separator is left out before the first name: "First,  Second".
            skipped += (skippedCount++ > 0 ? ",  " : "") + type->Name();
        } else if (auto section = MakeSection(*type)) {
            toolFoldouts.push_back(std::move(section));
        }
    }
    auto milliseconds = static_cast<int>((Clock::Current().RealTime() - start) * 1000);
    if (skippedCount == 0) {
        Log::InfoFormat("[TesterGUI] Generation for {0} foldouts took {1} ms.", types.size(), milliseconds);
    } else {
        Log::InfoFormat(
            "[TesterGUI] not displaying {0} foldouts ({1}) as they were disabled in ConfigNode. "
            "Generation took {2} ms.",
            skippedCount, skipped, milliseconds);
    }
}

// A section that throws while it is made or initialized is logged and left out, and the others
// still appear.
std::shared_ptr<ITesterGUIFoldout> TesterGUIService::MakeSection(const Type& type) const {
    try {
        auto made = type.Create();
        // The interface may lie at another address than the start of the object, so the type
        // itself has to convert the untyped pointer.
        auto section = static_cast<ITesterGUIFoldout*>(type.Cast(made.get(), TypeOf<ITesterGUIFoldout>()));
        if (auto told = dynamic_cast<IStartOnTesterGUIServiceInitialize*>(section)) told->OnInitialize();
        // Points to the interface but shares ownership with made, so the whole object lives as
        // long as the section is held.
        return {made, section};
    } catch (const std::exception& error) {
        Log::ErrorFormat("[{0}] Error while  creating foldout of type {1}: {2}.", "TesterGUIService",
                         type.FullName(), error.what());
        return nullptr;
    }
}

// The frame-time graph

void TesterGUIService::ShowFPSCounter() {
    // The counter is optional; without it, this and the next three methods do nothing.
    if (auto counter = Core::GetService<FpsCounterService>()) counter->Show();
}

void TesterGUIService::HideFPSCounter() {
    if (auto counter = Core::GetService<FpsCounterService>()) counter->Hide();
}

void TesterGUIService::PlaceFPSMarker(const std::string& description) {
    if (auto counter = Core::GetService<FpsCounterService>()) counter->PlaceFPSMarker(description);
}

void TesterGUIService::SetFPSPosition(const Rect& normalizedRect) {
    if (auto counter = Core::GetService<FpsCounterService>())
        counter->Displayer().SetRect(normalizedRect, true);
}

void RegisterTesterGUIService(TypeRegistry& types) {
    // The interface is registered too, because the launcher looks the service up by it, while the
    // document handler asks for the class.
    types.AddInterface<ITesterGUIService, ICoreService>("Veltrane.TesterGUI.ITesterGUIService");
    types.Add<TesterGUIService, CoreService, ITesterGUIService>("Veltrane.TesterGUI.TesterGUIService");
}

}  // namespace Veltrane::TesterGUI
