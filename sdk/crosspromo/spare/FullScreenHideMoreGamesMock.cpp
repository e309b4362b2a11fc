/*
 * Wires a button to Close(), which raises an event and then destroys the owning object; without a
 * button, nothing here closes the page.
 */
#include "sdk/crosspromo/spare/FullScreenHideMoreGamesMock.h"

#include "platform/canvas/Button.h"
#include "platform/scene/SceneObject.h"
#include "sdk/crosspromo/IAd.h"

namespace Veltrane::CrossPromo {

void FullScreenHideMoreGamesMock::OnCreate() {
    Owner().KeepThroughLoads();
    if (auto button = Owner().FindBelow<Button>())
        button->Clicked.Add(this, &FullScreenHideMoreGamesMock::Close);
}

void FullScreenHideMoreGamesMock::Close() {
    // Raised first, while the object still exists for the listeners.
    Clicked.RaiseLogged(IAd::ListenerError);
    Owner().Destroy();
}

void RegisterMoreGamesMock(TypeRegistry& types) {
    AddComponent<FullScreenHideMoreGamesMock>(types, "Veltrane.CrossPromo.FullScreenHideMoreGamesMock");
}

}  // namespace Veltrane::CrossPromo
