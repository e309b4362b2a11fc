/*
 * Hands the registration functions of the tester's types to the registry as one group, after the
 * platform's element types.
 */
#include "sdk/tester/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "platform/elements/RegisterTypes.h"

namespace Veltrane::Advertisements {
// Declared in its own namespace, because inside TesterGUI the same line would name a different
// function.
platform::TypeSource RegisterAdvertisementsFoldout;
}

namespace Veltrane::TesterGUI {

// TypeSource is a function type, so these are declarations without a header. A name that has no
// matching definition shows up only when linking.
platform::TypeSource RegisterTesterGUIConfigNode, RegisterTesterGUIService, RegisterTesterGUIDocumentHandler,
    RegisterTesterGUILauncherService, RegisterOpenTesterGUIButton, RegisterFpsCounterService,
    RegisterConsoleFoldout, RegisterBuiltInFoldouts, RegisterBasicInspectorFoldout, RegisterVendorFoldouts;

void RegisterTesterTypes(platform::TypeRegistry& types) {
    platform::RegisterElementTypes(types);
    platform::AddTypes(
        types, "Core.TesterGUI",
        {RegisterTesterGUIConfigNode, RegisterTesterGUIService, RegisterTesterGUIDocumentHandler,
         RegisterTesterGUILauncherService, RegisterOpenTesterGUIButton, RegisterFpsCounterService,
         RegisterConsoleFoldout, RegisterBuiltInFoldouts, RegisterBasicInspectorFoldout,
         Advertisements::RegisterAdvertisementsFoldout, RegisterVendorFoldouts});
}

}  // namespace Veltrane::TesterGUI
