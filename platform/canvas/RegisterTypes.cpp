/*
 * Hands the registration functions of the canvas components to AddTypes() as one list, under the
 * name "Platform".
 */
#include "platform/canvas/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace platform {

// TypeSource is a function type, so this declares functions and spares the component headers. A
// new function has to be named here and in the list below.
TypeSource RegisterRectangle, RegisterCanvas, RegisterRaycaster, RegisterElementGroup, RegisterClipArea,
    RegisterGraphic, RegisterImage, RegisterTextBox, RegisterControl, RegisterButton, RegisterEventSystem,
    RegisterStandardInput, RegisterStack, RegisterScrollArea, RegisterGrowWithText, RegisterInputNames;

void RegisterCanvasTypes(TypeRegistry& types) {
    AddTypes(types, "Platform",
             {RegisterRectangle, RegisterCanvas, RegisterRaycaster, RegisterElementGroup, RegisterClipArea,
              RegisterGraphic, RegisterImage, RegisterTextBox, RegisterControl, RegisterButton,
              RegisterEventSystem, RegisterStandardInput, RegisterStack, RegisterScrollArea,
              RegisterGrowWithText, RegisterInputNames});
}

}  // namespace platform
