/*
 * Declares the controls' registration functions and passes them to AddTypes as one list under the
 * name "Core.UI". A new control needs an entry in both places.
 */
#include "sdk/controls/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

TypeSource RegisterSelectable, RegisterButton, RegisterSlider, RegisterToggleGroup, RegisterToggle,
    RegisterInputCaret, RegisterInputField;

void RegisterControlTypes(TypeRegistry& types) {
    AddTypes(types, "Core.UI",
             {RegisterSelectable, RegisterButton, RegisterSlider, RegisterToggleGroup, RegisterToggle,
              RegisterInputCaret, RegisterInputField});
}

}  // namespace Veltrane::UI
