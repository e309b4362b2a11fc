#pragma once

#include <string>

#include "sdk/controls/Selectable.h"
#include "sdk/events/Event.h"

namespace Veltrane::UI {

/// Something to press. A press runs the configured calls, then OnClick(): derive from it to add to a click,
/// and call the base's OnClick() to keep what it does.
class Button : public Selectable, public platform::SubmitHandler {
public:
    static void Describe(TypeBuilder<Button>& type);

    std::string trackingId;  ///< the window manager's ButtonClicked tells it; empty: none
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
