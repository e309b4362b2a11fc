/*
 * Records the duration of each frame while measuring, and provides the overlay section that
 * controls the graph. StartMeasurements connects OnFrame to the host's frame signal; it runs at
 * initialization, when the overlay is shown, or when the graph is shown. Hiding the overlay or the
 * graph doesn't end the measuring, which goes on until StopMeasurements. The section's sliders and
 * SetVisbile share the graph's position through four stored values with the same keys.
 */
#include "sdk/tester/FpsCounterService.h"

#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/tester/FrameRateSlider.h"
#include "sdk/tester/PrefsParam.h"
#include "sdk/tester/TesterGUIService.h"

namespace Veltrane::TesterGUI {

void FpsCounterService::Describe(TypeBuilder<FpsCounterService>& type) {
    type.With(RequiredServicesAttribute::Of<TesterGUIService, Host::IBehaviourHostService>());
}

FpsCounterService::FpsCounterService() {
    auto settings = TesterGUIConfigNode::Current()->fpsCounterSettings;
    // The buffer must exist before the displayer, which is constructed from it.
    samples = std::make_unique<FrameTimeBuffer>(settings.sampleCount);
    displayer = std::make_unique<FpsGraphDisplayer>(settings, *samples);
}

void FpsCounterService::Initialize() {
    // Without background capture, measuring begins when the overlay is first shown. Later events
    // change nothing, as StartMeasurements returns early while it is running.
    if (TesterGUIConfigNode::Current()->fpsCounterSettings.captureInTheBackground) return StartMeasurements();
    if (auto service = Core::GetService<ITesterGUIService>()) {
        overlay = service->OnVisibilityChanged.Add([this](bool isShown) {
            if (isShown) StartMeasurements();
        });
    }
}

void FpsCounterService::Deinitialize() {
    SetVisbile(false);
    // Disconnected before measuring stops, so that showing the overlay can't start it again.
    overlay.Disconnect();
    StopMeasurements();
}

void FpsCounterService::StartMeasurements() {
    // Without a host, isMeasuring stays false, so a later call can still succeed.
    if (isMeasuring || !Core::BehaviourHost) return;
    isMeasuring = true;
    frames = Core::BehaviourHost->FrameUpdate().Add(this, &FpsCounterService::OnFrame);
}

void FpsCounterService::StopMeasurements() {
    isMeasuring = false;
    frames.Disconnect();
}

void FpsCounterService::OnFrame() {
    samples->Add(Clock::Current().UnscaledDelta());
    // Samples are also taken while the graph is hidden, so it has a history as soon as it appears;
    // only the drawing is skipped.
    if (isVisible) displayer->RedrawTexture();
}

void FpsCounterService::SetVisbile(bool visible) {
    if (visible == isVisible || !IsInitialized()) return;
    isVisible = visible;
    if (visible) {
        // The corners are read from storage each time the graph appears. This comes before
        // SetVisible, which places the new canvas by them.
        displayer->SetXStart(FloatParam("fpsXStart", 0.02f).Value());
        displayer->SetXEnd(FloatParam("fpsXEnd", 0.98f).Value());
        displayer->SetYStart(FloatParam("fpsYStart", 0.86f).Value());
        displayer->SetYEnd(FloatParam("fpsYEnd", 0.95f).Value());
        StartMeasurements();
    }
    displayer->SetVisible(visible);
}

// The graph's section in the tester overlay

void FpsCounterFoldout::FillContent(IElementFactory& factory) {
    using Rows = ElementFactoryExtensions;
    auto service = Core::GetService<FpsCounterService>();
    // Without the service, the section stays empty.
    if (!service) return;
    auto show = Rows::AddButton(factory, "Show Fps Counter", [service] { service->Show(); });
    auto hide = Rows::AddButton(factory, "Hide Fps Counter", [service] { service->Hide(); });
    auto tell = [show = show.get(), hide = hide.get()](bool isShown) {
        show->SetEnabled(!isShown);
        hide->SetEnabled(isShown);
    };
    show->Clicked.Add([tell] { tell(true); });
    hide->Clicked.Add([tell] { tell(false); });
    tell(false);

    auto& graph = service->Displayer();
    auto opacity = factory.GetSlider("Opacity", "fpsOpacity", 0.8f, nullptr);
    // The stored-value overload of GetSlider starts with the range 0 to 1; the lower limit of 0.2
    // keeps the graph from fading out completely.
    opacity->SetRange(0.2f, 1);
    opacity->ValueChanged.Add([&graph](float value) { graph.SetOpacity(value); });
    factory.Add(opacity);

    struct Corner {
        const char *name, *key;
        void (FpsGraphDisplayer::*set)(float);
        float top, bottom;  ///< slider values for a graph at the top or at the bottom of the screen
    };
    // Must be static: the slider and button handlers refer to these entries long after FillContent
    // has returned.
    static constexpr Corner Corners[] = {
        {"X Start", "fpsXStart", &FpsGraphDisplayer::SetXStart, 0.025f, 0.02f},
        {"X End", "fpsXEnd", &FpsGraphDisplayer::SetXEnd, 0.98f, 0.98f},
        {"Y Start", "fpsYStart", &FpsGraphDisplayer::SetYStart, 0.01f, 0.86f},
        {"Y End", "fpsYEnd", &FpsGraphDisplayer::SetYEnd, 0.12f, 0.95f},
    };
    auto positioning = Rows::AddSubFactory(factory, "Positioning");
    std::vector<Slider*> sliders;
    for (auto& corner : Corners) {
        auto slider = positioning->GetSlider(corner.name, corner.key, corner.top,
                                             [&graph, &corner](float value) { (graph.*corner.set)(value); });
        (graph.*corner.set)(slider->Value());
        positioning->Add(slider);
        sliders.push_back(slider.get());
    }
    // Relies on `sliders` having the same order as Corners. With &Corner::top, the Y sliders go to
    // 0.01 and 0.12, so the graph covers the strip from 1 to 12 percent below the screen's upper
    // edge.
    auto place = [&graph, sliders](float Corner::* where) {
        for (size_t i = 0; i < sliders.size(); ++i) {
            sliders[i]->SetValue(Corners[i].*where);
            // Move the graph directly, too: if the slider already has this value, it raises no event, but the
            // graph may have been moved.
            (graph.*Corners[i].set)(Corners[i].*where);
        }
    };
    Rows::AddButton(*positioning, "Position on top", [place] { place(&Corner::top); });
    Rows::AddButton(*positioning, "Position on Bottom", [place] { place(&Corner::bottom); });

    AddFrameRateSlider(factory);
    // A marker takes the place of a sample in the buffer, and RedrawTexture gives it a column in
    // the marker colour.
    Rows::AddButton(factory, "Place marker", [service] { service->PlaceFPSMarker(""); });
}

void RegisterFpsCounterService(TypeRegistry& types) {
    types.Add<FpsCounterService, CoreService>("Veltrane.TesterGUI.FpsCounterService");
    types.Add<FpsCounterFoldout, ITesterGUIFoldout>("Veltrane.TesterGUI.FpsCounterFoldout");
}

}  // namespace Veltrane::TesterGUI
