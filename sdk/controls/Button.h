#pragma once

#include <string>

#include "sdk/controls/Selectable.h"
#include "sdk/events/Event.h"

namespace Veltrane::UI {

/// A button. A click first runs the actions in `events`, then calls OnClick(). If you override OnClick(),
/// call the base's OnClick(), too: it raises Click and reports the tracking id.
class Button : public Selectable, public platform::SubmitHandler {
public:
    static void Describe(TypeBuilder<Button>& type);

    std::string trackingId;  ///< reported by IUIService::ButtonClicked() at each click, unless empty
    Events::Event<> events;
    Signal<Button&> Click;

    void OnCreate() override { events.Initialize(); }
    void OnPointerClick(platform::PointerEvent& event) override;
    void OnSubmit() override;

protected:
    virtual void OnClick();

private:
    void Press();
    static Routine FinishSubmit(Button& button);
};

}  // namespace Veltrane::UI
