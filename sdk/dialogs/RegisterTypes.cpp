/*
 * Adds the registration functions of the message dialog's content and window to a type registry
 * under "Core.UI".
 */
#include "sdk/dialogs/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

TypeSource RegisterMessageDialogContent, RegisterMessageDialogWindow;

void RegisterDialogTypes(TypeRegistry& types) {
    AddTypes(types, "Core.UI", {RegisterMessageDialogContent, RegisterMessageDialogWindow});
}

}  // namespace Veltrane::UI
