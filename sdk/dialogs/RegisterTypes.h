/*
 * Declares the dialogs' registration function, with TypeRegistry only declared in advance.
 */
#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::UI {

void RegisterDialogTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::UI
