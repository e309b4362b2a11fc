/*
 * Adds FreeWindow to the type registry, with FocusableWindow as its base.
 */
#include "sdk/ui/FreeWindow.h"

#include "platform/core/TypeRegistry.h"

namespace Veltrane::UI {

void RegisterFreeWindow(TypeRegistry& types) {
    AddComponent<FreeWindow, FocusableWindow>(types, "Veltrane.UI.FreeWindow");
}

}  // namespace Veltrane::UI
