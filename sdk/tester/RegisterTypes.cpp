#include "sdk/tester/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "platform/elements/RegisterTypes.h"

namespace Veltrane::TesterGUI {

platform::TypeSource RegisterTesterGUIConfigNode, RegisterTesterGUIService, RegisterTesterGUIDocumentHandler,
    RegisterTesterGUILauncherService, RegisterOpenTesterGUIButton, RegisterFpsCounterService,
    RegisterConsoleFoldout, RegisterBuiltInFoldouts, RegisterBasicInspectorFoldout;

void RegisterTesterTypes(platform::TypeRegistry& types) {
    platform::RegisterElementTypes(types);
    platform::AddTypes(
        types, "Core.TesterGUI",
        {RegisterTesterGUIConfigNode, RegisterTesterGUIService, RegisterTesterGUIDocumentHandler,
         RegisterTesterGUILauncherService, RegisterOpenTesterGUIButton, RegisterFpsCounterService,
         RegisterConsoleFoldout, RegisterBuiltInFoldouts, RegisterBasicInspectorFoldout});
}

}  // namespace Veltrane::TesterGUI
