/*
 * Collects the registration functions of the UI and passes them to AddTypes() as one group.
 */
#include "sdk/ui/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

// Declared outside the UI namespace because a function's declaration must be in the namespace of
// its definition.
TypeSource RegisterActivityService;

namespace UI {

// TypeSource is a function type, so these are declarations, not variables. A new function must
// also be added to the list below.
TypeSource RegisterUIElement, RegisterWindow, RegisterFocusableWindow, RegisterStandardWindow,
    RegisterModalWindow, RegisterFreeWindow, RegisterHudWindow, RegisterPredefinedWindows,
    RegisterSafeAreaStretch, RegisterWindowGroup, RegisterUIConfigNode, RegisterUIService, RegisterKeyChoice;

void RegisterUITypes(TypeRegistry& types) {
    AddTypes(types, "Core.UI",
             {RegisterUIElement, RegisterWindow, RegisterFocusableWindow, RegisterStandardWindow,
              RegisterModalWindow, RegisterFreeWindow, RegisterHudWindow, RegisterPredefinedWindows,
              RegisterSafeAreaStretch, RegisterWindowGroup, RegisterUIConfigNode, RegisterUIService,
              RegisterKeyChoice, RegisterActivityService});
}

}  // namespace UI
}  // namespace Veltrane
