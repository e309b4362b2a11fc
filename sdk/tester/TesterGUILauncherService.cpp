/*
 * Recognizes a stroke through the screen's corners and asks the overlay's service to show itself.
 * Once the SDK has started, OnCoreInitialized copies the settings, computes the corner areas and
 * connects OnUpdate to the frames. From there the first pointer's movements go to TrackTouch,
 * which keeps the progress in currentSequenceIndex and lastCorner.
 */
#include "sdk/tester/TesterGUILauncherService.h"

#include "platform/core/TypeRegistry.h"
#include "platform/device/Screen.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/core/TesterContract.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/log/Log.h"
#include "sdk/tester/TesterGUIDocumentHandler.h"

namespace Veltrane::TesterGUI {

void TesterGUILauncherService::Describe(TypeBuilder<TesterGUILauncherService>& type) {
    // No service is strictly required: a missing host or overlay is handled where it is used. If
    // they exist, they start first.
    type.With(RequiredServicesAttribute{})
        .With(InitializeAfterServicesAttribute::Of<Host::IBehaviourHostService, ITesterGUIService>());
}

void TesterGUILauncherService::Initialize() {
    // The signal for a finished start has already passed in this case, so waiting for it would be
    // in vain.
    if (Core::IsInitialized()) return OnCoreInitialized();
    started = Core::InitializationSucceeded.Add(this, &TesterGUILauncherService::OnCoreInitialized);
}

void TesterGUILauncherService::OnCoreInitialized() {
    constexpr size_t Shortest = 3;
    started.Disconnect();
    auto node = TesterGUIConfigNode::Current();
    configuration = node->launcherConfiguration;
    // From here on the sequence isn't empty, so TrackTouch can read its entry at index 0.
    if (configuration.sequence.size() < Shortest)
        return Log::InfoFormat("[{0}] Not starting, sequence too short", "TesterGUILauncherService");
    if (node->generalConfiguration.disableTesterGUI || !Core::BehaviourHost) return;
    CalculateScreenCorners();
    resizes = Screen::Current().Changed.Add(this, &TesterGUILauncherService::CalculateScreenCorners);
    frames = Core::BehaviourHost->FrameUpdate().Add(this, &TesterGUILauncherService::OnUpdate);
}

void TesterGUILauncherService::Deinitialize() {
    // Still connected if the service ends before the SDK has started.
    started.Disconnect();
    frames.Disconnect();
    resizes.Disconnect();
}

void TesterGUILauncherService::ShowTesterGUI() {
    if (auto service = Core::GetService<ITesterGUIService>()) service->Show();
}

void TesterGUILauncherService::HideTesterGUI() {
    if (auto service = Core::GetService<ITesterGUIService>()) service->Hide();
}

void TesterGUILauncherService::ToggleTesterGUI() {
    TesterGUIDocumentHandler::IsDocumentVisible() ? HideTesterGUI() : ShowTesterGUI();
}

// The gesture that opens the overlay

void TesterGUILauncherService::OnUpdate() {
    auto& pointers = Input::Current().Pointers();
    if (pointers.empty()) return;
    auto& first = pointers.front();
    // A new touch discards an unfinished stroke, which is why lifting the finger needs no case of
    // its own.
    if (first.phase == Pointer::Phase::Began) {
        ResetTracking();
    } else if (first.phase == Pointer::Phase::Moved) {
        TrackTouch(first.position);
    }
}

// The areas are kept in screen units and so depend on the size. With 1000 x 500 and a cornerSize
// of 0.2, vTopLeft is (200, 400) and vBottomRight is (800, 100); y grows upwards.
void TesterGUILauncherService::CalculateScreenCorners() {
    auto size = Screen::Current().Size();
    auto near = configuration.cornerSize, far = 1 - near;
    vTopLeft = size * Vector2{near, far};
    vBottomLeft = size * Vector2{near, near};
    vTopRight = size * Vector2{far, far};
    vBottomRight = size * Vector2{far, near};
}

// The edges belong to the areas. In the same example (150, 450) is TopLeft and (500, 250) is None.
// If cornerSize is above 0.5 the areas overlap, and the first match wins.
ScreenCorner TesterGUILauncherService::GetCorner(Vector2 point) const {
    if (point.x <= vTopLeft.x && point.y >= vTopLeft.y) return ScreenCorner::TopLeft;
    if (point.x <= vBottomLeft.x && point.y <= vBottomLeft.y) return ScreenCorner::BottomLeft;
    if (point.x >= vTopRight.x && point.y >= vTopRight.y) return ScreenCorner::TopRight;
    if (point.x >= vBottomRight.x && point.y <= vBottomRight.y) return ScreenCorner::BottomRight;
    return ScreenCorner::None;
}

void TesterGUILauncherService::TrackTouch(Vector2 point) {
    auto corner = GetCorner(point);
    auto& sequence = configuration.sequence;
    // A finger that stays in one area for many frames counts once. None is stored too, so the way
    // between two corners keeps the progress.
    if (corner == lastCorner) return;
    lastCorner = corner;
    if (corner == sequence[currentSequenceIndex]) {
        if (++currentSequenceIndex < sequence.size()) return;
        // The index equals the sequence's size here and must return to 0 before the next movement
        // reads it.
        ResetTracking();
        ShowTesterGUI();
    } else if (corner != ScreenCorner::None) {
        ResetTracking();  // the next movement may start the gesture anew in this corner
    }
}

void TesterGUILauncherService::ResetTracking() {
    currentSequenceIndex = 0;
    // If the wrong corner stayed stored, further movements in it would be skipped and couldn't
    // begin the gesture.
    lastCorner = ScreenCorner::None;
}

void RegisterTesterGUILauncherService(TypeRegistry& types) {
    types.Add<TesterGUILauncherService, CoreService>("Veltrane.TesterGUI.TesterGUILauncherService");
}

}  // namespace Veltrane::TesterGUI
