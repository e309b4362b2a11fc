#include "sdk/tester/FrameRateSlider.h"

#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "sdk/core/Core.h"
#include "sdk/tester/TesterGUIService.h"

namespace Veltrane::TesterGUI {

std::shared_ptr<Slider> AddFrameRateSlider(IElementFactory& factory, std::function<void(int rate)> changed) {
    auto slider = factory.GetSlider("Target Frame Rate", 5, 60, 60);
    slider->ValueChanged.Add([slider = slider.get(), changed = std::move(changed)](float value) {
        auto& clock = Clock::Current();
        clock.SetTargetFrameRate(static_cast<int>(value));
        auto rate = clock.TargetFrameRate();
        slider->SetValueSilently(static_cast<float>(rate));
        if (changed) changed(rate);
        if (auto service = Core::GetService<TesterGUIService>())
            service->DisplayStatus(Format("Set target frame rate = {0} ", rate));
    });
    factory.Add(slider);
    return slider;
}

}  // namespace Veltrane::TesterGUI
